#include "platform/Placement.h"

#include <algorithm>
#include <deque>

#include "runtime/base/Error.h"

namespace Korvath::Advertising {

namespace {

std::deque<Placement>& placements() {
    static std::deque<Placement> all;
    return all;
}

}  // namespace

const Placement& Placement::Create(const std::string& name, const std::string& adType) {
    for (const Placement& other : placements()) {
        if (other.Name == name) throw Runtime::ArgumentError("Placement with name '" + name + "' already exists");
        if (other.AdType == adType)
            throw Runtime::ArgumentError("Placement with adType '" + adType + "' already exists");
    }
    return placements().emplace_back(Placement{name, adType});
}

std::string Placement::GetAdType(const std::string& name) {
    const auto found = std::ranges::find(placements(), name, &Placement::Name);
    return found == placements().end() ? UNKNOWN_AD_TYPE : found->AdType;
}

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
