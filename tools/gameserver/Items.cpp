/*
 * Carries out upgrades, fusions, disassembling and rerolls on a player's profile and fills in the
 * responses. Each public function hands the work to a helper of the same purpose, which returns OK
 * or the reason for a refusal. The helpers look up the item and the design data first, then take
 * payment, and only then change items or talents, so a refused request leaves those as they were.
 * Items are handled as pointers to their places in the backpack or in a hero's equipment, and
 * these hold only until the list changes.
 */
#include "gameserver/Items.h"

#include <algorithm>

#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "features/equipment/Finds.h"
#include "gameserver/Gifts.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "windows/RarityHelper.h"

namespace GameServer {

using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::EquipmentRef;
using Generated::Korvath::Model::TalentItem;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Common::ResourceRarity;
using Korvath::Common::TalentType;
using Korvath::Rewards::Chance;

namespace {

using Item = Shared<EquipmentItem>;

constexpr size_t EXTRA_ITEMS = 2;  // that a fuse consumes

// The place where the item lies that the client means. Equal items in the backpack are told apart by `taken`.
Item* find(UserProfileStructure& profile, const Shared<EquipmentRef>& ref, const std::vector<Item*>& taken = {}) {
    // A reference to a worn item is looked up in the equipment of the hero it names, any other in
    // the backpack. Null comes back when the hero or the item isn't there.
    if (!ref) return nullptr;
    auto* items = &profile.backpack;
    if (ref->IsEquipped()) {
        const auto hero = std::ranges::find_if(
            profile.heroes, [&](const auto& other) { return other && other->id == ref->equippedByHeroId; });
        if (hero == profile.heroes.end()) return nullptr;
        items = &(*hero)->equipment;
    }
    const auto fits = [&](Item& item) { return ref->Matches(item) && std::ranges::find(taken, &item) == taken.end(); };
    const auto slot = static_cast<size_t>(ref->equippedAt);
    // The named slot is tried first, so that of two equal worn items the right one is met. If it
    // doesn't fit, any matching item of that hero will do. A negative slot becomes a huge number
    // here and fails the size check.
    if (ref->IsEquipped() && slot < items->size() && fits((*items)[slot])) return &(*items)[slot];
    const auto found = std::ranges::find_if(*items, fits);
    return found == items->end() ? nullptr : &*found;
}

// Worn items leave an empty slot.
void remove(UserProfileStructure& profile, const std::vector<Item*>& places) {
    // All places are emptied before anything is erased, because erasing moves the later items and
    // would make the other pointers point to the wrong ones. Equipment lists aren't shortened, so
    // the remaining items keep their slots.
    for (Item* place : places) *place = nullptr;
    std::erase(profile.backpack, nullptr);
}

struct Spent {
    int32_t coins = 0;
    int32_t scrolls = 0;
};

// Takes the sums from the row of the item's level, so nothing has to be recorded at each upgrade.
// A level without a row counts as nothing spent.
Spent spentOn(const EquipmentItem& item) {
    const auto* level = resources().GetEquipmentLevelResource(item.level);
    return level ? Spent{level->totalCoinsToReach, level->totalScrollsToReach} : Spent{};
}

// Amounts of 0 are left out, and so are scrolls when the item has no kind of scroll to upgrade it.
// The list may therefore be empty.
Awards refundOf(Spent spent, CurrencyType scroll) {
    Awards refund = Quorvane::Empty{};
    if (spent.coins > 0) refund.push_back(Award(AwardKindEnum::COINS, spent.coins));
    if (spent.scrolls > 0 && scroll != CurrencyType::INDEFINITE) refund.push_back(ItemAward(scroll, spent.scrolls));
    return refund;
}

// Sends heroes and backpack along with the reason, so that the client can replace a picture of
// them that no longer holds.
template <class Response>
void refuse(Response& response, ErrorEnum reason, const UserProfileStructure& profile) {
    response.errCode = static_cast<int32_t>(reason);
    response.heroes = profile.heroes;
    response.backpack = profile.backpack;
}

// A talent is learnable when the design data has its next level: one known at level 3 needs a
// level 4, an unknown one a level 1. The ids are tried from 1 up to the first without a resource,
// so a gap in them would hide the talents behind it.
std::vector<TalentType> learnableTalents(const UserProfileStructure& profile) {
    std::vector<TalentType> learnable;
    for (int32_t id = 1; const auto* talent = resources().GetTalentResource(static_cast<TalentType>(id)); ++id) {
        const auto known = std::ranges::find_if(
            profile.talents, [&](const auto& item) { return item && item->talent == static_cast<TalentType>(id); });
        if (talent->HasLevel(known == profile.talents.end() ? 1 : (*known)->level + 1))
            learnable.push_back(static_cast<TalentType>(id));
    }
    return learnable;
}

// Has to agree with learnableTalents, which checked for level 1 or the known level plus 1.
void learn(UserProfileStructure& profile, TalentType talent) {
    for (auto& known : profile.talents)
        if (known && known->talent == talent) {
            ++known->level;
            return;
        }
    profile.talents.push_back(TalentItem(talent, 1));
}

ErrorEnum upgradeTalent(UserProfileStructure& profile, int16_t& chosen) {
    // The price depends on how many upgrades were made in total, not on the talent that comes out:
    // after 7 upgrades row 8 applies, whichever talent is drawn.
    const auto* next = resources().GetTalentLevelResource(profile.talentUpgradeCount + 1);
    const auto learnable = learnableTalents(profile);
    if (!next || learnable.empty()) return ErrorEnum::MAX_UPGRADE_REACHED;
    if (profile.level < next->levelCap) return ErrorEnum::NOT_ENOUGH_LEVEL;
    if (const auto lack = Pay(profile, WithdrawKindEnum::COINS, next->price); lack != ErrorEnum::OK) return lack;
    // Drawn only after paying, and each learnable talent is listed once, whatever its level.
    // `chosen` is set on success alone.
    const auto index = Runtime::Random::whole(0, static_cast<int32_t>(learnable.size()));
    const TalentType talent = learnable[static_cast<size_t>(index)];
    learn(profile, talent);
    ++profile.talentUpgradeCount;
    chosen = static_cast<int16_t>(talent);
    return ErrorEnum::OK;
}

ErrorEnum upgradeItem(UserProfileStructure& profile, const Shared<EquipmentRef>& ref) {
    const Item* item = find(profile, ref);
    if (!item) return ErrorEnum::THERE_IS_NO_ITEM;
    const auto& kind = resources().GetCurrencyResource((*item)->currency);
    // The row of the level that the item has now holds the price of the next step. With a level
    // cap of 20, an item at 19 can still go up and one at 20 can't.
    const auto* next = resources().GetEquipmentLevelResource((*item)->level);
    if (!next || (*item)->level >= Korvath::GUI::Utils::RarityHelper::GetLevelCap(kind.rarity))
        return ErrorEnum::MAX_UPGRADE_REACHED;
    // Scrolls are checked before the coins are paid, or a player short of scrolls would lose the
    // coins for nothing.
    if (ScrollsOf(profile, kind.resourceToUpgrade) < next->scrolls) return ErrorEnum::NOT_ENOUGH_SCROLLS;
    if (const auto lack = Pay(profile, WithdrawKindEnum::COINS, next->coins); lack != ErrorEnum::OK) return lack;
    AddScroll(profile, kind.resourceToUpgrade, -next->scrolls);
    ++(*item)->level;
    return ErrorEnum::OK;
}

ErrorEnum fuse(UserProfileStructure& profile, const FuseEquipRequest& request, FuseEquipResponse& response) {
    if (request.extraItems.size() != EXTRA_ITEMS) return ErrorEnum::WRONG_FUSE_COUNT;
    std::vector<Item*> places{find(profile, request.mainItem)};
    // The places found so far are passed along, so one item can't be used twice. Three equal
    // references need three equal items in the backpack.
    for (const auto& ref : request.extraItems) places.push_back(find(profile, ref, places));
    if (std::ranges::find(places, nullptr) != places.end()) return ErrorEnum::THERE_IS_NO_ITEM;
    EquipmentItem& main = **places.front();
    // The extra items must be of exactly the same kind as the main one, which also means the same
    // rarity. Their levels may differ.
    if (std::ranges::any_of(places, [&](const Item* place) { return (*place)->currency != main.currency; }))
        return ErrorEnum::ITEMS_MISMATCH;
    const auto& kind = resources().GetCurrencyResource(main.currency);
    // The result is the member of the same family that is one rarity higher: rarity 2 looks for
    // rarity 3. Without a family or such a member the item can't be fused any further.
    const auto rarity = static_cast<ResourceRarity>(static_cast<int32_t>(kind.rarity) + 1);
    const auto* better = kind.family.empty() ? nullptr : resources().GetCurrencyResource(kind.family, rarity);
    if (!better) return ErrorEnum::MAX_UPGRADE_REACHED;

    // From here on `places` holds only the items that are used up. The main item stays in its
    // place, worn or not, and keeps its level, so its upgrades aren't refunded.
    places.erase(places.begin());
    Spent spent;
    for (const Item* extra : places) {
        const Spent levels = spentOn(**extra);
        // Extras that took 100 coins with 2 scrolls and 300 coins with 5 scrolls give back 400
        // coins and 7 scrolls.
        spent = {spent.coins + levels.coins, spent.scrolls + levels.scrolls};
    }
    response.refund = refundOf(spent, kind.resourceToUpgrade);
    Chance chance;
    // Needs the old kind and the old properties, so it must run before the currency is replaced.
    main.props = Korvath::Rewards::FusedProperties(main.currency, better->type, main.props, chance);
    main.currency = better->type;
    // The price of a reroll starts at its base again.
    main.rollCount = 0;
    response.resultItem = main.Clone();
    remove(profile, places);
    Grant(profile, response.refund);
    return ErrorEnum::OK;
}

ErrorEnum disassemble(UserProfileStructure& profile, const Shared<EquipmentRef>& ref, Awards& refund) {
    if (!resources().IsDisassemblingEnabled()) return ErrorEnum::DISASSEMBLE_EQUIPMENT_DISABLED;
    Item* item = find(profile, ref);
    if (!item) return ErrorEnum::THERE_IS_NO_ITEM;
    const auto& kind = resources().GetCurrencyResource((*item)->currency);
    const auto* parts = resources().GetDisassemblingResource(kind.rarity);
    if (!parts) return ErrorEnum::DISASSEMBLE_EQUIPMENT_INVALID_RARITY;
    // Must be read before remove empties the place that `item` points to. If the rarity brings 50
    // coins and 1 scroll, and the levels took 400 coins and 7 scrolls, the refund is 450 coins and
    // 8 scrolls.
    const Spent levels = spentOn(**item);
    refund = refundOf({parts->coins + levels.coins, parts->scrollsCount + levels.scrolls}, kind.resourceToUpgrade);
    remove(profile, {item});
    profile.inventoryBeenUnlocked = true;  // also for who found it before the server took note of finds
    Grant(profile, refund);
    return ErrorEnum::OK;
}

ErrorEnum reroll(UserProfileStructure& profile, EquipmentItem& item, int16_t propertyId) {
    const auto* price = resources().GetItemPropertyPriceResource(resources().GetCurrencyResource(item.currency).rarity);
    const auto property =
        std::ranges::find_if(item.props, [&](const auto& other) { return other && other->id == propertyId; });
    if (!price || property == item.props.end()) return ErrorEnum::ITEM_PROPERTY_NOT_FOUND;
    Chance chance;
    // Rolled before paying, so no runes are taken when there is no value to be had. The item gets
    // the value only once the payment has succeeded.
    const auto value = Korvath::Rewards::RollProperty(item.currency, propertyId, chance, (*property)->value);
    if (!value) return ErrorEnum::ITEM_PROPERTY_NOT_FOUND;
    // The price grows with each reroll of the item, whichever property it was for: with base 10
    // and multiplier 5, an item rerolled 3 times costs 10 + 5 * 3 = 25 runes.
    const float runes =
        static_cast<float>(price->rerollPriceBase) + price->rerollPriceMultiplier * static_cast<float>(item.rollCount);
    const auto lack = Pay(profile, WithdrawKindEnum::EQUIP_REROLL_RUNE, Runtime::toInt(runes));
    if (lack != ErrorEnum::OK) return lack;
    (*property)->value = *value;
    ++item.rollCount;
    return ErrorEnum::OK;
}

}  // namespace

// The response carries the talents, their count and the coins after a refusal too.
void UpgradeTalent(Player& player, const UpgradeTalentRequest&, UpgradeTalentResponse& response) {
    UserProfileStructure& profile = *player.profile;
    response.errCode = static_cast<int32_t>(upgradeTalent(profile, response.resultTalent));
    response.talents = profile.talents;
    response.talentUpgradeCount = profile.talentUpgradeCount;
    response.coins = profile.coins;
}

void UpgradeItem(Player& player, const UpgradeEquipRequest& request, UpgradeEquipResponse& response) {
    UserProfileStructure& profile = *player.profile;
    // Heroes and backpack are sent only with a refusal; coins and scrolls go out either way.
    if (const auto reason = upgradeItem(profile, request.item); reason != ErrorEnum::OK)
        refuse(response, reason, profile);
    response.coins = profile.coins;
    response.scrolls = profile.scrolls;
}

void FuseItems(Player& player, const FuseEquipRequest& request, FuseEquipResponse& response) {
    const auto reason = fuse(*player.profile, request, response);
    // The refusals in fuse come before its first change, so what is sent here is the untouched
    // profile.
    if (reason != ErrorEnum::OK) refuse(response, reason, *player.profile);
}

void DisassembleItem(Player& player, const DisassembleEquipRequest& request, DisassembleEquipResponse& response) {
    const auto reason = disassemble(*player.profile, request.item, response.refund);
    if (reason != ErrorEnum::OK) refuse(response, reason, *player.profile);
}

void RerollProperty(Player& player, const RerollItemPropertiesRequest& request,
                    RerollItemPropertiesResponse& response) {
    UserProfileStructure& profile = *player.profile;
    const Item* item = find(profile, request.item);
    const auto reason = item ? reroll(profile, **item, request.propertyId) : ErrorEnum::THERE_IS_NO_ITEM;
    response.errCode = static_cast<int32_t>(reason);
    // Sent after a refusal as well, so the client sees the item's present values. Without a match
    // the response's item isn't set.
    if (item) response.item = *item;
    response.runeCount = BonusOf(profile, BonusType::EQUIP_REROLL_RUNE);
}

Disassembling DisassembleConfig() {
    Disassembling config = Quorvane::Empty{};
    for (const auto& row : DataProvider::Instance()->DisassemblingResources) {
        Generated::Korvath::Resources::DisassemblingResource parts;
        // A cell that can't be read becomes 0 or the default rarity. The row is still sent, and
        // the others aren't held up.
        parts.rarity = Runtime::parseEnum<ResourceRarity>(row.RarityKey).value_or(ResourceRarity{});
        parts.coins = Runtime::parseWhole<int32_t>(row.Coins).value_or(0);
        parts.scrollsCount = Runtime::parseWhole<int32_t>(row.Scrolls).value_or(0);
        config.push_back(parts);
    }
    return config;
}

}  // namespace GameServer
