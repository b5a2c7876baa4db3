#include "gameserver/Awards.h"

#include <algorithm>

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;

namespace {

template <class Item, class Kind>
void add(Quorvane::List<Quorvane::Slot<Item>>& items, Kind Item::*kind, Kind wanted, int32_t count) {
    const auto found =
        std::ranges::find_if(items, [&](const auto& item) { return item.has_value() && (*item).*kind == wanted; });
    if (found != items.end())
        (*found)->count += count;
    else
        items.push_back(Item(wanted, count));
}

}  // namespace

void AddScroll(UserProfileStructure& profile, CurrencyType kind, int32_t count) {
    add(profile.scrolls, &ScrollItem::currency, kind, count);
}

void AddBonus(UserProfileStructure& profile, BonusType kind, int32_t count) {
    add(profile.bonuses, &BonusItem::bonus, kind, count);
}

void Grant(UserProfileStructure& profile, const GenericAwardStructure& award) {
    const auto currency = static_cast<CurrencyType>(award.itemId);
    if (award.awardKind == AwardKindEnum::CREDITS) {
        profile.credits += award.count;
    } else if (award.awardKind == AwardKindEnum::COINS) {
        profile.coins += award.count;
    } else if (award.awardKind == AwardKindEnum::ENERGY) {
        profile.energy += award.count;
    } else if (award.awardKind == AwardKindEnum::SCROLL) {
        AddScroll(profile, currency, award.count);
    } else if (award.awardKind == AwardKindEnum::EQUIPMENT) {
        const auto item = Quorvane::makeShared<EquipmentItem>(currency, static_cast<int16_t>(award.count));
        item->props = award.props;
        profile.backpack.push_back(item);
    } else if (const auto bonus = Runtime::parseEnum<BonusType>(Runtime::nameOf(award.awardKind))) {
        AddBonus(profile, *bonus, award.count);
    }
}

}  // namespace GameServer
