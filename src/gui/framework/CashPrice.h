#pragma once

#include <string>

#include "runtime/base/Decimal.h"

namespace Korvath::GUI::Utils {

// "4,99 $", with the decimal mark of the game's language.
std::string CashPrice(const Runtime::Decimal& price);

}  // namespace Korvath::GUI::Utils
