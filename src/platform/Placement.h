#pragma once

#include <string>
#include <string_view>

namespace Korvath::Advertising {

// A place in the game where a video can be watched.
struct Placement {
    std::string Name;    // for the advertising service
    std::string AdType;  // for marketing events

    static constexpr const char* UNKNOWN_AD_TYPE = "unknown";

    // Registers it. A name or type that is taken raises.
    static const Placement& Create(std::string_view name, std::string_view adType);
    static std::string GetAdType(const std::string& name);
    std::string ToString() const { return "Name: " + Name + ", Type: " + AdType; }

    static const Placement &REWARD_CHEST, &WHEEL, &ENERGY, &REVIVAL, &OFFER, &CREDIT, &BONUS_COINS, &BONUS_CREDITS,
        &BONUS_TIME_REWARD, &BONUS_STAGE_REWARD, &ABILITY_SPIN, &NPC_ABILITY, &COINS;
};

}  // namespace Korvath::Advertising
