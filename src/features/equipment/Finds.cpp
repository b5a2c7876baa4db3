#include "features/equipment/Finds.h"

#include <algorithm>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "protocol/ChapterRuns.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"

namespace Korvath::Rewards {

using Common::CurrencyType;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ItemProperty;

namespace {

Resources::ResourceManager& resources() { return *GameRegister::Get<Resources::ResourceManager>(); }

std::vector<int16_t> limitsOf(const Resources::Items::ItemPropertyResource& property, Common::ResourceRarity rarity) {
    std::vector<int16_t> limits;
    for (const std::string_view limit : Runtime::split(property.GetRangeByRarity(rarity), '-'))
        limits.push_back(Runtime::parseWhole<int16_t>(limit).value_or(0));
    return limits;
}

Chance chanceOf(const Generated::Korvath::Messages::Structures::ChapterRun& run) {
    uint64_t seed = 0;
    for (const int64_t part : {int64_t{run.timepoint}, int64_t{run.duration}, run.damageToEnemies})
        seed = seed * 1'000'003 + static_cast<uint64_t>(part);
    return Chance(seed);
}

}  // namespace

std::optional<int16_t> RollProperty(CurrencyType kind, int16_t propertyId, Chance& chance) {
    const auto rarity = resources().GetCurrencyResource(kind).rarity;
    for (const auto* property : resources().GetPossibleItemProperties(static_cast<int32_t>(kind))) {
        const auto limits = limitsOf(*property, rarity);
        if (property->id == propertyId) return static_cast<int16_t>(chance.whole(limits.front(), limits.back() + 1));
    }
    return {};
}

Properties WithRolledProperties(CurrencyType kind, Properties known, Chance& chance) {
    const auto* rarity = resources().GetItemPropertyPriceResource(resources().GetCurrencyResource(kind).rarity);
    auto possible = resources().GetPossibleItemProperties(static_cast<int32_t>(kind));
    std::erase_if(possible, [&](const auto* property) {
        return std::ranges::any_of(known, [&](const auto& other) { return other && other->id == property->id; });
    });
    while (rarity && !possible.empty() && static_cast<int32_t>(known.size()) < rarity->propertiesCount) {
        const auto drawn = possible.begin() + chance.whole(static_cast<int32_t>(possible.size()));
        const auto id = static_cast<int16_t>((*drawn)->id);
        known.push_back(ItemProperty(id, RollProperty(kind, id, chance).value_or(0)));
        possible.erase(drawn);
    }
    return known;
}

std::vector<Shared<EquipmentItem>> FindsOf(const Generated::Korvath::Messages::Structures::ChapterRun& run) {
    std::vector<Shared<EquipmentItem>> finds;
    Chance chance = chanceOf(run);
    for (const auto& drop : run.drops) {
        const auto kind = static_cast<CurrencyType>(drop->currency);
        const auto& find = finds.emplace_back(makeShared<EquipmentItem>(kind, drop->level));
        find->props = WithRolledProperties(kind, {}, chance);
    }
    return finds;
}

}  // namespace Korvath::Rewards
