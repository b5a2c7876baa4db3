#pragma once

#include "features/economy/Prices.h"
#include "runtime/base/Signal.h"

namespace Korvath::GUI::Bank {

// For what costs money. There is no store here: the player is told so, and gets the product for nothing. A real store
// would come in here, and call `onPaid` when it has been paid.
void PayWithMoney(const Product& product, Runtime::Action<> onPaid);

}  // namespace Korvath::GUI::Bank
