/*
 * Turns a bonus type into the key of its icon with a plain lookup that keeps no state.
 */
#pragma once

#include <string>

#include "protocol/Enums.h"

namespace Korvath::GUI::Utils {

class SupplyHelper {
public:
    static std::string GetIconKey(Korvath::Common::BonusType type) {
        using enum Korvath::Common::BonusType;
        switch (type) {
            // The keys follow no common spelling, so they can't be derived from the enumerators.
            case LIFE:
                return "resurrection";
            case GOLD_CHEST_KEY:
                return "gold_chest_key";
            case EPIC_CHEST_KEY:
                return "epic_chest_key";
            case ABILITY_TOKEN:
                return "abilityToken";
            case FAST_BATTLE_TOKEN:
                return "fastBattleToken";
            case EQUIP_REROLL_RUNE:
                return "MysticRune";
            // A type without a key of its own gives an empty string.
            default:
                return {};
        }
    }
};

}  // namespace Korvath::GUI::Utils
