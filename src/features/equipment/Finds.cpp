/*
 * Rolls the properties of equipment: for the drops of a chapter run, and for an item that is fused
 * into another kind. The currency type leads to the item's resource, whose rarity sets both the
 * range of a value and how many properties there are. FindsOf and FusedProperties both end in
 * WithRolledProperties, which fills the free places. All draws come from the Chance that is passed
 * along, so their order is part of the result.
 */
#include "features/equipment/Finds.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "protocol/ChapterRuns.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"

namespace Korvath::Rewards {

using Common::CurrencyType;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ItemProperty;
using Resources::Items::ItemPropertyResource;

namespace {

// An amulet's skill strikes with one element: more of the others would do nothing.
struct AmuletElement {
    std::string_view family;
    Common::ItemProperty damage;
};
constexpr AmuletElement AMULET_ELEMENTS[] = {{"FROZEN_AMULET", Common::ItemProperty::FrostDamage},
                                             {"FIRE_AMULET", Common::ItemProperty::FireDamage},
                                             {"ENERGY_AMULET", Common::ItemProperty::EnergyDamage},
                                             {"POISON_AMULET", Common::ItemProperty::PoisonDamage}};

Resources::ResourceManager& resources() { return *GameRegister::Get<Resources::ResourceManager>(); }

struct Limits {
    int32_t lowest, highest;
};

// None where it doesn't roll.
std::optional<Limits> limitsOf(int16_t propertyId, CurrencyType kind) {
    const auto* property = resources().GetItemPropertyResource(propertyId);
    const auto rarity = resources().GetCurrencyResource(kind).rarity;
    if (!property || property->GetRangeByRarity(rarity).empty()) return {};
    // The range is text such as "3-7", which gives 3 and 7. Text without a dash gives the same
    // number for both ends, and an end that can't be parsed counts as 0.
    const auto limits = Runtime::split(property->GetRangeByRarity(rarity), '-');
    return Limits{Runtime::parseWhole<int32_t>(limits.front()).value_or(0),
                  Runtime::parseWhole<int32_t>(limits.back()).value_or(0)};
}

// The value keeps its place between the lowest and the highest. Older ones may lie outside, but none gets lower.
int32_t raised(int32_t value, Limits from, Limits to) {
    // A value of 15 in 10 to 20 has place 0.5 and becomes 30 in 20 to 40. A range of a single
    // value has no places, so it counts as the top.
    const auto length = static_cast<float>(from.highest - from.lowest);
    const float place = length > 0 ? Runtime::clamp01(static_cast<float>(value - from.lowest) / length) : 1;
    const float better = Runtime::mix(static_cast<float>(to.lowest), static_cast<float>(to.highest), place);
    return std::max(value, Runtime::toInt(std::round(better)));
}

// The seed depends only on these values of the run, so the same run starts from the same seed.
// Their order counts too: parts 1, 2 and 3 give 1000008000018. The unsigned type lets large sums
// wrap around.
Chance chanceOf(const Generated::Korvath::Messages::Structures::ChapterRun& run) {
    uint64_t seed = 0;
    for (const int64_t part : {int64_t{run.timepoint}, int64_t{run.duration}, run.damageToEnemies})
        seed = seed * 1'000'003 + static_cast<uint64_t>(part);
    return Chance(seed);
}

}  // namespace

std::vector<const ItemPropertyResource*> PossibleProperties(CurrencyType kind) {
    const auto& item = resources().GetCurrencyResource(kind);
    auto possible = resources().GetPossibleItemProperties(item.id);
    // A FIRE_AMULET keeps fire damage and loses frost, energy and poison. An amulet of a family
    // outside the table loses all four.
    if (item.inventoryType == Common::EquipmentType::AMULET)
        std::erase_if(possible, [&](const auto* property) {
            return std::ranges::any_of(AMULET_ELEMENTS, [&](const AmuletElement& element) {
                return element.damage == property->property && element.family != item.family;
            });
        });
    return possible;
}

std::optional<int16_t> RollProperty(CurrencyType kind, int16_t propertyId, Chance& chance, int16_t last) {
    const auto limits = limitsOf(propertyId, kind);
    if (!limits) return {};
    const auto [lowest, highest] = *limits;
    // A reroll shouldn't give the last value again, unless the range holds no other. With 3 to 7
    // and last 5, the draw is from 3 to 6; 3 and 4 stay, while 5 and 6 become 6 and 7, so each of
    // the four remaining values has one draw.
    const bool skipsLast = lowest < highest && lowest <= last && last <= highest;
    const int32_t value = chance.whole(lowest, skipsLast ? highest : highest + 1);
    return static_cast<int16_t>(skipsLast && value >= last ? value + 1 : value);
}

Properties WithRolledProperties(CurrencyType kind, Properties known, Chance& chance) {
    const auto* rarity = resources().GetItemPropertyPriceResource(resources().GetCurrencyResource(kind).rarity);
    auto possible = PossibleProperties(kind);
    // What the item already has leaves the pool, and so does each drawn property below; that way
    // no id is added twice.
    std::erase_if(possible, [&](const auto* property) {
        return std::ranges::any_of(known, [&](const auto& other) { return other && other->id == property->id; });
    });
    // Ends when the rarity's count is reached or the pool is empty, so an item may get fewer.
    // Known properties beyond the count stay.
    while (rarity && !possible.empty() && static_cast<int32_t>(known.size()) < rarity->propertiesCount) {
        const auto drawn = possible.begin() + chance.whole(static_cast<int32_t>(possible.size()));
        // The id is copied before the erase, which makes the iterator invalid. A property without
        // a range gets the value 0.
        const auto id = static_cast<int16_t>((*drawn)->id);
        known.push_back(ItemProperty(id, RollProperty(kind, id, chance).value_or(0)));
        possible.erase(drawn);
    }
    return known;
}

Properties FusedProperties(CurrencyType from, CurrencyType to, Properties known, Chance& chance) {
    // Old values are raised before the free places are filled, because new ones are rolled in the
    // target's range from the start. A property that lacks a range in either kind keeps its value.
    for (auto& property : known) {
        const auto before = property ? limitsOf(property->id, from) : std::nullopt;
        const auto after = property ? limitsOf(property->id, to) : std::nullopt;
        if (before && after) property->value = static_cast<int16_t>(raised(property->value, *before, *after));
    }
    return WithRolledProperties(to, std::move(known), chance);
}

std::vector<Shared<EquipmentItem>> FindsOf(const Generated::Korvath::Messages::Structures::ChapterRun& run) {
    std::vector<Shared<EquipmentItem>> finds;
    // One Chance serves all drops in turn, so another order of drops would give other properties.
    Chance chance = chanceOf(run);
    for (const auto& drop : run.drops) {
        const auto kind = static_cast<CurrencyType>(drop->currency);
        const auto& find = finds.emplace_back(makeShared<EquipmentItem>(kind, drop->level));
        find->props = WithRolledProperties(kind, {}, chance);
    }
    return finds;
}

}  // namespace Korvath::Rewards
