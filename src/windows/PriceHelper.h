#pragma once

#include "data/Price.h"

namespace Korvath::GUI::Utils {

class PriceHelper {
public:
    using PriceSet = Model::Price::PriceSet;

    static int32_t GetPriceAmount(const PriceSet& prices, Model::Price::WithdrawKindEnum kind);  // 0 if none names it
    static PriceSet GetMultipliedPrice(const PriceSet& prices, int32_t multiplier);
    static void MultiplyPrice(PriceSet& prices, int32_t multiplier);
    static void SortByPriority(PriceSet& prices);  // by the first kind of each; one without a priority raises
};

}  // namespace Korvath::GUI::Utils
