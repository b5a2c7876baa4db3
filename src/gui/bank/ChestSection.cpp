/*
 * Spreads the chest products over the four cells of the chest shelf and passes refreshes, ticks
 * and holds on to them. Init finds the product for each cell and hides a cell that has none or
 * fails; only after it does RefreshAdsInfo do anything. The key methods spend a key that was just
 * bought without a tap, and fall back to the reward popup when the chest can't be had.
 */
#include "gui/bank/ChestSection.h"

#include <algorithm>

#include "features/economy/ProductFamilies.h"
#include "gui/economy/AwardPopups.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Bank {

void ChestSection::describe(Runtime::Fields& fields) {
    BaseBankSection::describe(fields);
    fields.ref("goldChest", goldChest);
    fields.ref("epicChest", epicChest);
    fields.ref("chestsBunch", chestsBunch);
    fields.ref("freeChest", freeChest);
}

void ChestSection::Init(const Products& chests, const CellCallback& buyBunch, const KindCallback& buyChest) {
    using ChestType = ChestCellBehaviour::ChestType;
    const auto show = [&](bool (*isMeant)(const Product&), Runtime::Component& cell, const auto& init) {
        // If several products fit a cell, the first in the list gets it.
        const auto chest = std::ranges::find_if(chests, isMeant);
        // Switched on before init, so a cell hidden by an earlier Init comes back; if init throws,
        // Try hides it again.
        cell.object().setActive(chest != chests.end());
        if (chest != chests.end())
            Try(
                NameOf(*chest), [&] { init(*chest); }, [&] { cell.object().setActive(false); });
    };
    show(IsDefaultGoldChestResource, *goldChest,
         [&](const Product& chest) { goldChest->Init(chest, ChestType::Gold, buyChest); });
    show(IsDefaultEpicChestResource, *epicChest,
         [&](const Product& chest) { epicChest->Init(chest, ChestType::Epic, buyChest); });
    show(IsDefaultEpicChestBunchResource, *chestsBunch,
         [&](const Product& chest) { chestsBunch->Init(chest, buyBunch); });
    show(IsDefaultFreeChestResource, *freeChest, [&](const Product& chest) { freeChest->Init(chest, buyChest); });
    // Set even if some cells failed, since those are inactive and passed over by the refresh.
    isInited = true;
}

void ChestSection::RefreshAdsInfo() {
    if (!isInited) return;
    // The check is needed: an inactive chest may never have been given a product, and its refresh
    // doesn't test for that.
    for (const auto& chest : {goldChest, epicChest})
        if (chest->object().activeSelf()) chest->RefreshByAdsInfo();
    if (freeChest->object().activeSelf()) freeChest->RefreshByAdsInfo();
}

void ChestSection::UpdateEverySecond() {
    for (const auto& chest : {goldChest, epicChest})
        if (chest->object().activeSelf()) chest->UpdateEverySecond();
    // No such check here, as CountDown copes with a missing product.
    freeChest->UpdateEverySecond();
}

// Whatever isn't of the epic family counts as gold.
void ChestSection::HoldPriceBack(const Product& chest) {
    (IsResourceOfEpicChestFamily(chest) ? epicChest : goldChest)->HoldPriceBack();
}

void ChestSection::OpenEpicChestByKey(const Awards& keys) {
    OpenByKey(*epicChest, WithdrawKindEnum::EPIC_CHEST_KEY, keys);
}

void ChestSection::OpenGoldChestByKey(const Awards& keys) {
    OpenByKey(*goldChest, WithdrawKindEnum::GOLD_CHEST_KEY, keys);
}

void ChestSection::OpenByKey(ChestCellBehaviour& chest, WithdrawKindEnum key, const Awards& keys) {
    // The keys are copied into the handler, because a failure may be reported after the caller's
    // awards are gone.
    chest.BuyByPriceKind(key, [keys] { ShowKeys(keys); });
}

void ChestSection::ShowKeys(const Awards& keys) {
    GameRegister::Get<AppMenu>()->rewardingPopup()->Show(keys, "PurchaseTitle", true, {}, true);
    ::Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(keys);
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::ChestSection>;
