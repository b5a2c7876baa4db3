#include "gameserver/Gifts.h"

#include <algorithm>

#include "data/DropSlotParams.h"
#include "data/Items.h"
#include "data/Loot.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "runtime/base/Console.h"
#include "runtime/base/Random.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Model::ItemProperty;
using Korvath::Common::CurrencyCategory;
using Korvath::Common::CurrencyType;
using Korvath::Resources::ResourceManager;
using Korvath::Resources::Loot::DropSlotParams;

namespace {

ResourceManager& resources() { return *Korvath::GameRegister::Get<ResourceManager>(); }

// One thing of a gift's text: its name and what stands behind the colon, without blanks and braces.
struct Gift {
    std::string name;
    std::string params;

    // "count:2" gives "2", "chances:[RARE:70,EPIC:30]" what stands in the brackets.
    std::string_view Param(std::string_view key) const {
        const size_t at = params.find(std::string(key) + ":");
        if (at == params.npos) return {};
        const std::string_view value = std::string_view(params).substr(at + key.size() + 1);
        return value.starts_with('[') ? value.substr(1, value.find(']') - 1) : value.substr(0, value.find(','));
    }
    std::optional<int32_t> Count() const { return Runtime::parseWhole<int32_t>(Param("count")); }
    // Of what has no other parameters: "COINS:100".
    int32_t PlainCount() const { return Count().value_or(Runtime::parseWhole<int32_t>(params).value_or(1)); }
};

std::vector<Gift> giftsOf(std::string_view text) {
    std::string bare;
    std::ranges::copy_if(text, std::back_inserter(bare),
                         [](char c) { return std::string_view(" \t\r\n{}").find(c) == std::string_view::npos; });
    std::vector<Gift> gifts;
    for (const std::string_view piece : Runtime::split(bare, ';')) {
        const size_t colon = piece.find(':');
        if (colon != piece.npos)
            gifts.push_back({std::string(piece.substr(0, colon)), std::string(piece.substr(colon + 1))});
        else if (!piece.empty())
            Runtime::Console::error("A gift needs a name, a colon and a count: " + std::string(piece));
    }
    return gifts;
}

// RANDOM_RING gives rings alone, RANDOM_EQUIP whatever its categories name.
bool isOfCategory(const Gift& gift, CurrencyCategory category) {
    const std::string name(Runtime::nameOf(category));
    if (gift.name != "RANDOM_EQUIP") return gift.name == "RANDOM_" + name;
    const auto named = Runtime::split(gift.Param("categories"), ',');
    return named.front().empty() || std::ranges::find(named, name) != named.end();
}

void drawItems(Awards& awards, const Gift& gift, int32_t heroId) {
    using Chances = DropSlotParams::Chances;
    const std::string_view rarities = gift.Param("chances");
    auto chances = DropSlotParams::ParseDropChances(rarities.empty() ? "COMMON:1" : rarities, {}, resources());
    chances = Chances::Filter(
        chances, [&](CurrencyType kind) { return isOfCategory(gift, resources().GetCurrencyResource(kind).category); },
        true);
    const auto foreign = static_cast<float>(Korvath::Settings::GameSettings::ForeignHeroEquipDropChancePercent);
    const auto slot =
        std::make_shared<const DropSlotParams>(nullptr, chances)
            ->AdjustChancesByPartition([&](CurrencyType kind) { return resources().CanEquip(kind, heroId); },
                                       100 - foreign, foreign);
    for (int32_t left = gift.Count().value_or(1); left > 0; --left) {
        const CurrencyType kind = slot->dropChances->Dice();
        awards.push_back(ItemAward(kind, 1));
        awards.back()->props = WithRolledProperties(kind);
    }
}

void drawScrolls(Awards& awards, int32_t count) {
    static const auto chances =
        DropSlotParams::ParseDropChances(resources().GetPossibleDrop("scrolls").dropString, {}, resources());
    const size_t first = awards.size();
    for (int32_t i = 0; i < count; ++i) {
        const auto kind = static_cast<int16_t>(chances->Dice());
        const auto same = std::find_if(awards.begin() + static_cast<ptrdiff_t>(first), awards.end(),
                                       [kind](const auto& award) { return award->itemId == kind; });
        if (same != awards.end())
            ++(*same)->count;
        else
            awards.push_back(ItemAward(static_cast<CurrencyType>(kind), 1));
    }
}

std::vector<int16_t> limitsOf(const Korvath::Resources::Items::ItemPropertyResource& property,
                              Korvath::Common::ResourceRarity rarity) {
    std::vector<int16_t> limits;
    for (const std::string_view limit : Runtime::split(property.GetRangeByRarity(rarity), '-'))
        limits.push_back(Runtime::parseWhole<int16_t>(limit).value_or(0));
    return limits;
}

}  // namespace

Awards Draw(std::string_view gifts, const UserProfileStructure& profile) {
    Awards awards = Quorvane::Empty{};
    for (const Gift& gift : giftsOf(gifts)) {
        if (gift.name == "RANDOM_SCROLL")
            drawScrolls(awards, gift.PlainCount());
        else if (gift.name.starts_with("RANDOM_"))
            drawItems(awards, gift, profile.currentHeroId);
        else if (const auto kind = Runtime::parseEnum<AwardKindEnum>(gift.name))
            awards.push_back(Award(*kind, gift.PlainCount()));
        else if (const auto item = Runtime::parseEnum<CurrencyType>(gift.name))
            awards.push_back(ItemAward(*item, gift.PlainCount()));
        else
            Runtime::Console::error("Nobody knows what this gift is: " + gift.name);
    }
    return awards;
}

std::optional<int16_t> RollProperty(CurrencyType kind, int16_t propertyId) {
    const auto rarity = resources().GetCurrencyResource(kind).rarity;
    for (const auto* property : resources().GetPossibleItemProperties(static_cast<int32_t>(kind))) {
        const auto limits = limitsOf(*property, rarity);
        if (property->id == propertyId)
            return static_cast<int16_t>(Runtime::Random::whole(limits.front(), limits.back() + 1));
    }
    return {};
}

Properties WithRolledProperties(CurrencyType kind, Properties known) {
    const auto* rarity = resources().GetItemPropertyPriceResource(resources().GetCurrencyResource(kind).rarity);
    auto possible = resources().GetPossibleItemProperties(static_cast<int32_t>(kind));
    std::erase_if(possible, [&](const auto* property) {
        return std::ranges::any_of(known, [&](const auto& other) { return other && other->id == property->id; });
    });
    Runtime::Random::shuffle(possible);
    for (const auto* property : possible) {
        if (!rarity || static_cast<int32_t>(known.size()) >= rarity->propertiesCount) break;
        const auto id = static_cast<int16_t>(property->id);
        known.push_back(ItemProperty(id, RollProperty(kind, id).value_or(0)));
    }
    return known;
}

}  // namespace GameServer
