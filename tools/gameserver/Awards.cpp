/*
 * Changes a player's profile by what he is given and what he pays. Grant sorts an award by its
 * kind into a plain balance, a counted entry in a list, or a new item in the backpack. Experience
 * can raise the level, and a level's awards go through Grant again, so the two call each other.
 * Pay looks at what is there before it takes anything, and for bonuses it works on the same
 * entries that Grant fills.
 */
#include "gameserver/Awards.h"

#include <algorithm>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/run/UserProgressController.h"
#include "runtime/base/Numbers.h"
#include "services/GameRegister.h"

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Network::Controllers::UserProgressController;
using Korvath::Resources::ResourceManager;

namespace {

// Adds to the first entry of the wanted kind, or appends one if there is none; empty slots are
// passed over. The pointer to a member tells which field holds the kind, so scrolls and bonuses
// share this code. A negative count takes away, and an entry that comes down to 0 stays in the
// list.
template <class Item, class Kind>
void add(Quorvane::List<Quorvane::Slot<Item>>& items, Kind Item::*kind, Kind wanted, int32_t count) {
    const auto found =
        std::ranges::find_if(items, [&](const auto& item) { return item.has_value() && (*item).*kind == wanted; });
    if (found != items.end())
        Add((*found)->count, count);
    else
        items.push_back(Item(wanted, count));
}

// Stops at the first match as add does, so both look at the same entry. A kind without an entry
// counts as 0.
template <class Item, class Kind>
int32_t countOf(const Quorvane::List<Quorvane::Slot<Item>>& items, Kind Item::*kind, Kind wanted) {
    for (const auto& item : items)
        if (item.has_value() && (*item).*kind == wanted) return item->count;
    return 0;
}

}  // namespace

// The sum is made in 64 bits, where two 32-bit numbers can't overflow, and only then cut to the
// range: 2147483647 and 1 stay 2147483647.
void Add(int32_t& balance, int32_t count) { balance = Runtime::saturated(int64_t{balance} + count); }

void AddScroll(UserProfileStructure& profile, CurrencyType kind, int32_t count) {
    add(profile.scrolls, &ScrollItem::currency, kind, count);
}

void AddBonus(UserProfileStructure& profile, BonusType kind, int32_t count) {
    add(profile.bonuses, &BonusItem::bonus, kind, count);
}

// Who takes his first find apart keeps the way to his gear.
void AddItem(UserProfileStructure& profile, const Shared<EquipmentItem>& item) {
    // Looks up what sort of gear the item is. A sort that players have from the start opens the
    // inventory, and the flag is not taken back here.
    const auto& kind = Korvath::GameRegister::Get<ResourceManager>()->GetCurrencyResource(item->currency);
    if (std::ranges::count(UserProgressController::InitialEquipTypes, kind.inventoryType) > 0)
        profile.inventoryBeenUnlocked = true;
    profile.backpack.push_back(item);
}

void AddExperience(UserProfileStructure& profile, int32_t gained) {
    const auto* resources = Korvath::GameRegister::Get<ResourceManager>();
    Add(profile.exp, gained);
    // The row is looked up again after each level, for the price changes with it. With rows of 100
    // and 150, a gain of 260 from 0 pays both, rises two levels and leaves 10. A missing row, or
    // one that asks for 0, ends the climb, and the experience stays on the balance.
    for (const auto* row = resources->GetExpResource(profile.level);
         row && row->experience > 0 && profile.exp >= row->experience; row = resources->GetExpResource(profile.level)) {
        profile.exp -= row->experience;
        Grant(profile, row->awards);
        ++profile.level;
    }
}

void Grant(UserProfileStructure& profile, const GenericAwardStructure& award) {
    // Has a meaning just for scrolls and equipment, the two branches that use it.
    const auto currency = static_cast<CurrencyType>(award.itemId);
    if (award.awardKind == AwardKindEnum::CREDITS) {
        Add(profile.credits, award.count);
    } else if (award.awardKind == AwardKindEnum::COINS) {
        Add(profile.coins, award.count);
    } else if (award.awardKind == AwardKindEnum::ENERGY) {
        Add(profile.energy, award.count);
    } else if (award.awardKind == AwardKindEnum::EXPERIENCE) {
        AddExperience(profile, award.count);
    } else if (award.awardKind == AwardKindEnum::SCROLL) {
        AddScroll(profile, currency, award.count);
    } else if (award.awardKind == AwardKindEnum::EQUIPMENT) {
        // Makes a single item whatever the count is: here the count is a 16-bit property of the
        // item, not a number of pieces.
        const auto item = Quorvane::makeShared<EquipmentItem>(currency, static_cast<int16_t>(award.count));
        item->props = award.props;
        AddItem(profile, item);
    } else if (const auto bonus = Runtime::parseEnum<BonusType>(Runtime::nameOf(award.awardKind))) {
        // Reached by kinds whose name is also the name of a bonus. The two enums are matched by
        // that text, so renaming a value in one of them cuts the link, and a kind without a
        // namesake changes nothing.
        AddBonus(profile, *bonus, award.count);
    }
}

void Grant(UserProfileStructure& profile, const Awards& awards) {
    for (const auto& award : awards)
        if (award) Grant(profile, *award);
}

int32_t ScrollsOf(const UserProfileStructure& profile, CurrencyType kind) {
    return countOf(profile.scrolls, &ScrollItem::currency, kind);
}

int32_t BonusOf(const UserProfileStructure& profile, BonusType kind) {
    return countOf(profile.bonuses, &BonusItem::bonus, kind);
}

ErrorEnum Pay(UserProfileStructure& profile, WithdrawKindEnum kind, int32_t count) {
    using enum WithdrawKindEnum;
    // Compares before it subtracts, so a balance that is too low is left as it was. A balance of 5
    // pays 3 and keeps 2; it refuses 6.
    const auto take = [count](int32_t& balance, ErrorEnum lack) {
        if (balance < count) return lack;
        balance -= count;
        return ErrorEnum::OK;
    };
    if (kind == CREDITS) return take(profile.credits, ErrorEnum::NOT_ENOUGH_CREDITS);
    if (kind == COINS) return take(profile.coins, ErrorEnum::NOT_ENOUGH_COINS);
    if (kind == ENERGY) return take(profile.energy, ErrorEnum::NOT_ENOUGH_ENERGY);

    // The bonuses that can be a price, each with the error for too few of them. A new one needs a
    // row here and a BonusType of the same name, or Pay answers INVALID_ARGUMENT.
    constexpr std::pair<WithdrawKindEnum, ErrorEnum> LACKS[] = {
        {LIFE, ErrorEnum::NOT_ENOUGH_LIVES},
        {GOLD_CHEST_KEY, ErrorEnum::NOT_ENOUGH_GOLD_CHEST_KEYS},
        {EPIC_CHEST_KEY, ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY},
        {ABILITY_TOKEN, ErrorEnum::NOT_ENOUGH_ABILITY_TOKEN},
        {FAST_BATTLE_TOKEN, ErrorEnum::NOT_ENOUGH_FAST_BATTLE_TOKEN},
        {EQUIP_REROLL_RUNE, ErrorEnum::NOT_ENOUGH_EQUIP_REROLL_RUNE},
    };
    const auto lack = std::ranges::find(LACKS, kind, &std::pair<WithdrawKindEnum, ErrorEnum>::first);
    const auto bonus = Runtime::parseEnum<BonusType>(Runtime::nameOf(kind));
    if (lack == std::end(LACKS) || !bonus) return ErrorEnum::INVALID_ARGUMENT;
    // Has to come before AddBonus: for a kind without an entry, that would append one with a count
    // below zero.
    if (BonusOf(profile, *bonus) < count) return lack->second;
    AddBonus(profile, *bonus, -count);
    return ErrorEnum::OK;
}

Shared<GenericAwardStructure> Award(AwardKindEnum kind, int32_t count) {
    const auto award = Quorvane::makeShared<GenericAwardStructure>();
    award->awardKind = kind;
    award->count = count;
    return award;
}

// The resource decides between the two kinds, so callers needn't know which one a currency is.
// Grant turns itemId back into the currency, and reads the count as a number of scrolls or as the
// one item's property.
Shared<GenericAwardStructure> ItemAward(CurrencyType kind, int32_t count) {
    const bool scroll = Korvath::GameRegister::Get<ResourceManager>()->GetCurrencyResource(kind).IsScroll();
    const auto award = Award(scroll ? AwardKindEnum::SCROLL : AwardKindEnum::EQUIPMENT, count);
    award->itemId = static_cast<int16_t>(kind);
    return award;
}

}  // namespace GameServer
