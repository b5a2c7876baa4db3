/*
 * Shows one line of text about an item and, for a rolled property, a button that pays runes to
 * roll it again. SetStaticProperty and SetProperty put the cell into one of these two states, and
 * both start from Rest. A tap checks the server, the runes and whether another change is under
 * way, then locks the button and asks the controller. The answer goes to the owner's callback
 * first, which can pass the new item back through UpdateItem.
 */
#include "gui/items/ItemPropertyCell.h"

#include <utility>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "features/equipment/EquipmentController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/items/ItemLines.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Compare.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Equipment {

using Network::Controllers::EquipmentController;
using Runtime::Vector3;

namespace {

int32_t OwnedRunes() { return player().GetBonusCount(::Korvath::Common::BonusType::EQUIP_REROLL_RUNE); }

}  // namespace

void ItemPropertyCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    // May be absent from a layout, which is why ShowBusy tests it and not the foreground.
    fields.optional("screener", screener);
    fields.ref("foreground", foreground);
    fields.ref("textRT", textRT);
    fields.ref("btnRT", btnRT);
    fields.ref("price", price);
}

// Also unlocks the button, so a line filled anew in the middle of a reroll or a punch doesn't stay
// locked. The scale is reset because a killed punch can leave the label at any size.
void ItemPropertyCell::Rest() {
    ShowBusy(false);
    Runtime::killTweens(Label->object());
    Label->object().setLocalScale(Vector3::ONE);
}

// Asks for the objects' own flags, so the answer doesn't depend on whether the window around them
// is visible yet.
bool ItemPropertyCell::CanBeRolled() const { return object().activeSelf() && btnRT->object().activeSelf(); }

void ItemPropertyCell::ShowBusy(bool busy) {
    foreground->setActive(busy);
    if (screener) screener->setActive(busy);
    Button->setInteractable(!busy);
}

void ItemPropertyCell::SetStaticProperty(std::string_view text) {
    // Without a reference and an index the cell ignores both UpdateItem and a late answer to an
    // earlier reroll.
    itemRef = nullptr;
    index = -1;
    Rest();
    Label->setText(text);
    ToggleBtn(false);
    Button->clearHandlers();
}

void ItemPropertyCell::SetProperty(const Shared<EquipmentRef>& ref, int16_t id, int16_t value, int32_t place,
                                   bool enableBtn, ItemCallback callback) {
    Rest();
    Label->setText(ItemLines::Property({id, value}));
    itemRef = ref;
    index = place;
    propertyId = id;
    onPropertyUpdate = std::move(callback);
    const auto item = player().GetItemByRef(*ref).item;
    // No button without a price: the item must be found and its rarity must have a price row.
    // ShowPrice also sets the rerollPrice that OnBtnClick compares with.
    const bool hasPrice = item && ShowPrice(*item);
    ToggleBtn(enableBtn && hasPrice);
    Button->setHandler({this, &ItemPropertyCell::OnBtnClick});
}

// Each reroll makes the next one dearer, whichever property it is for.
bool ItemPropertyCell::ShowPrice(const EquipmentItem& item) {
    const auto* row = resources().GetItemPropertyPriceResource(resources().GetCurrencyResource(item.currency).rarity);
    if (!row) return false;
    // With a base of 10, a multiplier of 5 and 3 rolls so far, the price is 10 + 5 * 3 = 25.
    const float growth = row->rerollPriceMultiplier * static_cast<float>(item.rollCount);
    rerollPrice = Runtime::toInt(static_cast<float>(row->rerollPriceBase) + growth);
    const int32_t runes = OwnedRunes();
    price->setText(Runtime::format("{0}/{1}", runes, rerollPrice));
    price->setColor(runes < rerollPrice ? Runtime::Color{1, 0, 0} : Runtime::Color{0, 1, 0});
    return true;
}

// The text has the room that the button leaves.
void ItemPropertyCell::ToggleBtn(bool enable) {
    // The width below is changed by a difference, so a repeated call must stop here or the text
    // would shrink or grow again. With a text of 500 and a button of 120, showing gives 380 and
    // hiding gives 500 back.
    if (btnRT->object().activeSelf() == enable) return;
    btnRT->object().setActive(enable);
    const Runtime::Vector2 size = textRT->sizeDelta();
    textRT->setSizeDelta({size.x + (enable ? -btnRT->width() : btnRT->width()), size.y});
}

void ItemPropertyCell::OnBtnClick() {
    if (!BankMessage::CheckServerReachable()) return;
    if (OwnedRunes() < rerollPrice) {
        menu().LeadToShop(Button->object());
        menu().bankMenu->ScrollToRunes();
        return menu().itemSpecificationMenu->Hide();
    }
    auto& controller = *GameRegister::Get<EquipmentController>();
    if (controller.IsItemChanging()) return;
    ShowBusy(true);
    // By the time of the answer the line may tell of another item.
    const auto answer = [this, asked = itemRef->Clone()](const Shared<EquipmentItem>& item) {
        // The clone keeps the values as they were when asked, since the shared reference can be
        // changed in place. A cell that is now a plain line has no reference and drops the answer.
        if (itemRef && Quorvane::Serialization::sameValues(*itemRef, *asked)) OnItemUpdate(item);
    };
    controller.RerollItemProperty(*itemRef, propertyId, {this, answer});
}

void ItemPropertyCell::OnItemUpdate(const Shared<EquipmentItem>& item) {
    onPropertyUpdate(item);
    // Must precede the next two steps: it would unlock the button again and kill the punch.
    Rest();
    Button->setInteractable(false);  // a second tap would pay again, for a value that replaces one that nobody has read
    Runtime::punchScale(Label->object(), Vector3::ONE * 0.4f, 0.5f, {.vibrato = 6, .elasticity = 0.5f})
        .onComplete([this] { Button->setInteractable(true); })
        .play();
}

void ItemPropertyCell::UpdateItem(const EquipmentItem& item) {
    const auto place = static_cast<size_t>(index);
    if (index == -1 || !itemRef || !object().activeSelf() || place >= item.props.size() || !item.props[place]) return;
    // SetProperty looks the item up through this reference, so the new hash has to be in it first.
    itemRef->propsHash = item.GetPropsHash();
    const auto& property = *item.props[place];
    SetProperty(itemRef, property.id, property.value, index, true, onPropertyUpdate);
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::ItemPropertyCell>;
