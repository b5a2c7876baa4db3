/*
 * Looks up, multiplies and sorts prices, each of which is a list of components with a kind and an
 * amount.
 */
#include "windows/PriceHelper.h"

#include <algorithm>

#include "data/Enums.h"
#include "runtime/base/Error.h"
#include "runtime/base/Numbers.h"

namespace Korvath::GUI::Utils {

using Model::Price::Price;
using Model::Price::PriceComponent;

int32_t PriceHelper::GetPriceAmount(const PriceSet& prices, Model::Price::WithdrawKindEnum kind) {
    int32_t amount = 0;
    // The search does not stop at a match, so the last one counts: 5 and then 8 of the same kind
    // give 8, not 13.
    for (const Price& price : prices.prices())
        for (const PriceComponent& component : price.Components())
            if (component.priceKind == kind) amount = component.amount;
    return amount;
}

PriceHelper::PriceSet PriceHelper::GetMultipliedPrice(const PriceSet& prices, int32_t multiplier) {
    std::vector<Price> multiplied;
    for (const Price& price : prices.prices()) {
        Price& copy = multiplied.emplace_back();
        for (PriceComponent component : price.Components()) {
            // Multiplying as double avoids an integer overflow before the conversion back. The
            // component is a copy, so the source set keeps its amount.
            component.amount = Runtime::toInt(static_cast<double>(component.amount) * multiplier);
            copy.AddComponent(component);
        }
    }
    PriceSet result;
    result.SetPrices(std::move(multiplied));
    return result;
}

void PriceHelper::MultiplyPrice(PriceSet& prices, int32_t multiplier) {
    prices = GetMultipliedPrice(prices, multiplier);
}

void PriceHelper::SortByPriority(PriceSet& prices) {
    const auto priority = [](const Price& price) {
        // The two enums are linked by name, not by value. Each price needs at least one component,
        // since the first is read unchecked here.
        const auto name = Runtime::nameOf(price.Item(0).priceKind);
        if (const auto place = Runtime::parseEnum<Model::Price::PricePriorityType>(name)) return *place;
        throw Runtime::ArgumentError(std::string(name) + " has no place in the order of prices.");
    };
    std::vector<Price> sorted = prices.prices();
    // Equal priorities keep their order. Sorting a copy leaves the set untouched if a priority
    // raises.
    std::ranges::stable_sort(sorted, {}, priority);
    prices.SetPrices(std::move(sorted));
}

}  // namespace Korvath::GUI::Utils
