/*
 * Keeps the list of ad placements and finds the marketing type that belongs to an advertising
 * name. Create adds to one shared list, GetAdType searches it, and the constants at the end fill
 * it while the program starts.
 */
#include "platform/Placement.h"

#include <algorithm>
#include <deque>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Korvath::Advertising {

namespace {

// Built on first use, so Create works even while statics are being set up. A deque, because Create
// hands out references and adding at its end leaves them valid; a vector would move its elements.
std::deque<Placement>& placements() {
    static std::deque<Placement> all;
    return all;
}

}  // namespace

const Placement& Placement::Create(std::string_view name, std::string_view adType) {
    const auto refuseTaken = [](const char* what, std::string_view value, std::string Placement::*field) {
        if (std::ranges::find(placements(), value, field) != placements().end())
            throw Runtime::ArgumentError(Runtime::format("Placement with {0} '{1}' already exists", what, value));
    };
    // Both checks come before the insertion, so a refused placement leaves the list as it was.
    refuseTaken("name", name, &Placement::Name);
    refuseTaken("adType", adType, &Placement::AdType);
    return placements().emplace_back(Placement{std::string(name), std::string(adType)});
}

std::string Placement::GetAdType(const std::string& name) {
    const auto found = std::ranges::find(placements(), name, &Placement::Name);
    // "WheelAds" gives "wheel_ads"; a name that isn't in the list gives "unknown" and raises
    // nothing.
    return found == placements().end() ? UNKNOWN_AD_TYPE : found->AdType;
}

// Set up from top to bottom at program start, where nothing catches an error: a repeated name or
// type here would end the program.
const Placement& Placement::REWARD_CHEST = Create("DefaultRewardedVideo", "free_chest");
const Placement& Placement::WHEEL = Create("WheelAds", "wheel_ads");
const Placement& Placement::ENERGY = Create("EnergyAds", "energy_ads");
const Placement& Placement::REVIVAL = Create("RevivalAds", "revival_ads");
const Placement& Placement::OFFER = Create("OfferAds", "offer_ads");
const Placement& Placement::CREDIT = Create("CreditAds", "credit_ads");
const Placement& Placement::BONUS_COINS = Create("BonusCoinsAds", "bonus_coins_ads");
const Placement& Placement::BONUS_CREDITS = Create("BonusCreditsAds", "bonus_credits_ads");
const Placement& Placement::BONUS_TIME_REWARD = Create("BonusTimeRewardAds", "bonus_time_reward_ads");
const Placement& Placement::BONUS_STAGE_REWARD = Create("BonusStageRewardAds", "bonus_stage_reward_ads");
const Placement& Placement::ABILITY_SPIN = Create("AbilitySpinAds", "ability_spin_ads");
const Placement& Placement::NPC_ABILITY = Create("NpcAbilityAds", "npc_ability_ads");
const Placement& Placement::COINS = Create("CoinsAds", "coins_ads");

}  // namespace Korvath::Advertising
