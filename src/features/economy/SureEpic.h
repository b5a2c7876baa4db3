#pragma once

#include "features/economy/Prices.h"

namespace Korvath::GUI::Bank {

// Every so many chests of a kind surely hold something epic. Those at a lower price, and ten at once, count as the
// usual one, which this gives; what is no such chest stands for itself.
Product GetUsualChestResource(const Product& chest);

}  // namespace Korvath::GUI::Bank
