/*
 * Works out the offers for one battle and for many from prices, energy and tokens, and turns an
 * offer into a price that can be checked and paid.
 */
#include "gui/fastbattle/FastBattleOffer.h"

#include <algorithm>

#include "runtime/base/Enum.h"
#include "runtime/base/Text.h"
#include "windows/PriceHelper.h"

namespace Korvath::GUI::FastBattle {

using Utils::PriceHelper;
using enum Model::Price::WithdrawKindEnum;

// An offer of 20 CREDITS and 5 ENERGY becomes the text "CREDITS:20 & ENERGY:5", which the price
// then parses.
Model::Price::Price FastBattleOffer::AsPrice() const {
    Model::Price::Price price;
    price.ParseText(
        Runtime::format("{0}:{1} & {2}:{3}", Runtime::nameOf(kind), amount, Runtime::nameOf(ENERGY), energy));
    return price;
}

std::optional<FastBattleOffers> FastBattleOffers::Of(const Model::Price::PriceSet& prices, int32_t energy,
                                                     int32_t tokens) {
    const int32_t energyPrice = PriceHelper::GetPriceAmount(prices, ENERGY);
    if (energyPrice < 1) return std::nullopt;
    const int32_t credits = PriceHelper::GetPriceAmount(prices, CREDITS);
    // At least 1, because affordable divides by it; the check above does the same for the energy
    // price.
    const int32_t tokenPrice = std::max(PriceHelper::GetPriceAmount(prices, FAST_BATTLE_TOKEN), 1);
    const auto affordable = [](int32_t owned, int32_t price) {
        // With a price of 5, energy 60 would pay for 12 battles and gives 10, while energy 3 pays
        // for none and still gives 1. An offer may therefore cost more than the player has.
        return std::clamp(owned / price, BATTLE_MIN_COUNT, BATTLE_MAX_COUNT);
    };

    const int32_t byEnergy = affordable(energy, energyPrice);
    const auto multiplied = PriceHelper::GetMultipliedPrice(prices, byEnergy);
    FastBattleOffers offers{
        {1, CREDITS, credits, energyPrice},
        {byEnergy, CREDITS, PriceHelper::GetPriceAmount(multiplied, CREDITS),
         PriceHelper::GetPriceAmount(multiplied, ENERGY)},
    };
    // A single token pays for the one battle only if the energy would cover at least two; the
    // larger offer then stays in credits.
    if (tokens >= 2 || (tokens == 1 && byEnergy >= 2)) offers.one = {1, FAST_BATTLE_TOKEN, tokenPrice, energyPrice};
    if (tokens >= 2) {
        // The scarcer of the two decides: three tokens at a price of 1 and energy for five battles
        // give three battles, for three tokens and three times the energy price.
        const int32_t battles = std::min(affordable(tokens, tokenPrice), byEnergy);
        offers.many = {battles, FAST_BATTLE_TOKEN, battles * tokenPrice, battles * energyPrice};
    }
    return offers;
}

}  // namespace Korvath::GUI::FastBattle
