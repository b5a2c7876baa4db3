#pragma once

#include <cstdint>
#include <optional>

#include "data/Price.h"

namespace Korvath::GUI::FastBattle {

// So many battles for so much.
struct FastBattleOffer {
    int32_t battles = 1;
    Model::Price::WithdrawKindEnum kind = Model::Price::WithdrawKindEnum::CREDITS;  // beside energy
    int32_t amount = 0;
    int32_t energy = 0;

    Model::Price::Price AsPrice() const;
};

struct FastBattleOffers {
    static constexpr int32_t BATTLE_MIN_COUNT = 1, BATTLE_MAX_COUNT = 10;

    FastBattleOffer one, many;

    // For a player with so much energy and so many tokens. Tokens come before crystals. None for a price without
    // energy: that alone limits the battles.
    static std::optional<FastBattleOffers> Of(const Model::Price::PriceSet& prices, int32_t energy, int32_t tokens);
};

}  // namespace Korvath::GUI::FastBattle
