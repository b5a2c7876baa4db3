/*
 * Leads a gold or epic chest to the product under its family's usual key and returns other
 * products unchanged.
 */
#include "features/economy/SureEpic.h"

#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"

namespace Korvath::GUI::Bank {

Product GetUsualChestResource(const Product& chest) {
    if (IsResourceOfGoldChestFamily(chest)) return FindProduct(CHEST_GOLD_PAYMENT_KEY);
    return IsResourceOfEpicChestFamily(chest) ? FindProduct(CHEST_EPIC_PAYMENT_KEY) : chest;
}

}  // namespace Korvath::GUI::Bank
