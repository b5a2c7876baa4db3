/*
 * Builds boosters from texts and applies their numbers. The part before the colon picks a maker
 * from a table, and the new object reads the part after it.
 */
#include "features/run/Boosters.h"

#include <cmath>
#include <utility>

#include "common/Compatibility.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Korvath::Services::Boosters {

namespace {

template <class T>
std::shared_ptr<IBooster> Make() {
    return std::make_shared<T>();
}

// CreateBooster knows the types listed here; a new one without an entry raises.
constexpr std::pair<BoosterType, std::shared_ptr<IBooster> (*)()> BOOSTERS[] = {
    {BoosterType::EXPERIENCE, Make<ExperienceBooster>},
    {BoosterType::ENERGY_REGEN, Make<EnergyRegenBooster>},
    {BoosterType::GUARANTEED_EQUIP_DROP, Make<GuaranteedEquipDropBooster>},
    {BoosterType::DISABLE_ADS, Make<DisableAdsBooster>},
};

}  // namespace

float AbstractBooster::ParseFloat(std::string_view text) {
    if (const auto number = Runtime::parseFloat(Runtime::trim(text))) return *number;
    throw Runtime::FormatError("\"" + std::string(text) + "\" is no number for a booster.");
}

// Gives the form that CreateBooster reads, rounded to two places: 1.5 becomes "EXPERIENCE:1.50".
std::string AbstractBooster::WithRatio(float ratio) const {
    return Runtime::format("{0}:{1:0.00}", Runtime::nameOf(GetBoosterType()), ratio);
}

// The ratio is a speed, so it divides: with 2, a period of 300 becomes 150. A ratio of about 0
// leaves the period alone instead of dividing by it.
float EnergyRegenBooster::ModifyEnergyRestorePeriod(float origPeriod) const {
    return std::abs(boostRatio) < 1e-7f ? origPeriod : origPeriod / boostRatio;
}

std::string GuaranteedEquipDropBooster::ToString() const { return std::string(Runtime::nameOf(GetBoosterType())); }
std::string DisableAdsBooster::ToString() const { return std::string(Runtime::nameOf(GetBoosterType())); }

std::shared_ptr<IBooster> BoosterService::CreateBooster(std::string_view boosterStr) {
    const auto parts = Runtime::split(boosterStr, ':');
    // The type may also be given as its number, so "1:1.5" means the same as "EXPERIENCE:1.5".
    const auto type = Runtime::parseEnum<BoosterType>(parts.front(), {.numbersToo = true});
    for (const auto& [known, make] : BOOSTERS) {
        if (type != known) continue;
        auto booster = make();
        booster->Parse(parts.size() > 1 ? Runtime::trim(parts[1]) : "");
        return booster;
    }
    throw Runtime::ArgumentError("\"" + std::string(boosterStr) + "\" is no booster.");
}

void BoosterService::SetActiveBoosters(const std::vector<std::string>& texts) {
    std::vector<Booster> parsed;
    // Parsed into a list of its own, so a text that raises midway leaves the active boosters
    // untouched.
    for (const std::string& text : texts) parsed.push_back(CreateBooster(text));
    active = std::move(parsed);
}

}  // namespace Korvath::Services::Boosters
