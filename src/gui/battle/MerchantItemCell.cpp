/*
 * Fills one shop cell from a merchant's slot and passes clicks on together with that slot and its
 * number. Init has to come first, since OnClick hands out what it stores. Init can throw on a good
 * that can't be shown and then leaves the cell partly filled, so its caller has to hide the cell.
 */
#include "gui/battle/MerchantItemCell.h"

#include <utility>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "features/economy/Prices.h"
#include "gui/Shortcuts.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/ResourceCell.h"
#include "protocol/Awards.h"
#include "protocol/Profile.h"
#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Event::FortuneWheel {

void MerchantItemCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.ref("resourceCell", resourceCell);
    fields.ref("rewardCell", rewardCell);
    fields.ref("itemName", itemName);
    fields.ref("purchasedIcon", purchasedIcon);
    fields.ref("canvasGroup", canvasGroup);
}

void MerchantItemCell::Init(Slot offered, Listener listener, int32_t number) {
    slot = std::move(offered);
    slotNum = number;
    onClickAction = std::move(listener);
    SetListener({this, &MerchantItemCell::OnClick});
    // Set on every Init, so a cell used before for a sold slot becomes clickable again for a fresh
    // one.
    SetConsumed(slot->consumed);
    Label->setText(Runtime::format("x{0}", slot->withdraw->count));
    Icon->setPicture(resources().GetSprite(Bank::GetPriceIcon(slot->withdraw->withdrawKind)));
    ShowGood(*slot->awards.at(0));
}

void MerchantItemCell::ShowGood(const Generated::Korvath::Messages::Structures::GenericAwardStructure& good) {
    const auto& resource = resources().GetCurrencyResource(good.itemId);
    // Thrown before the name or either view is touched.
    if (!resource.IsKnown()) throw Runtime::KeyNotFoundError(Runtime::format("there is no item {0}.", good.itemId));
    itemName->setText(Runtime::Localisation::translate(resource.nameKey));
    const bool isScroll = good.awardKind == Generated::Korvath::Common::AwardKindEnum::SCROLL;
    rewardCell->object().setActive(isScroll);
    if (isScroll) {
        rewardCell->Init(good);
        // Just one of the two views may be seen: a scroll hides the resource, and any other kind
        // has switched the scroll view off above.
        return resourceCell->HideItem();
    }
    resourceCell->SetCurrencyResource(static_cast<Korvath::Common::CurrencyType>(good.itemId), good.count);
    resourceCell->ShowItem();
}

void MerchantItemCell::SetConsumed(bool value) {
    purchasedIcon->object().setActive(value);
    canvasGroup->setAlpha(value ? 0.5f : 1);
    // The button is locked too, since fading alone wouldn't stop a second purchase.
    Button->setInteractable(!value);
}

void MerchantItemCell::OnClick() { onClickAction(slot, slotNum); }

}  // namespace Korvath::GUI::Event::FortuneWheel

template struct Runtime::Registered<Korvath::GUI::Event::FortuneWheel::MerchantItemCell>;
