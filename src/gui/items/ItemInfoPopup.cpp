/*
 * Fills a card with an item the player owns, puts the caller's two captions on the buttons and
 * ties the OK button to the caller's action. Show does the whole set-up. A tap on OK goes through
 * Hide to that action, while Hide on its own runs no action.
 */
#include "gui/items/ItemInfoPopup.h"

#include <utility>

#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/PopupMessage.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Runtime::Localisation::translate;

void ItemInfoPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    card.describe(fields);
    fields.ref("okBtnText", okBtnText);
    fields.ref("cancelBtnText", cancelBtnText);
    fields.ref("okBtn", okBtn);
    fields.call("Hide", &ItemInfoPopup::Hide);
}

void ItemInfoPopup::Show(const EquipmentRef& itemRef, Runtime::Action<> onOkClick, std::string_view okTextKey,
                         std::string_view cancelTextKey) {
    if (IsAnimating() || !ItemCard::IsOwned(itemRef)) return;
    BaseUIWindow::Show();
    GameRegister::Get<Popup::PopupMessage>()->Dismiss();  // it would float over the card
    Utils::WindowTweenHelper::ReOpen(*this, {this, [this] { okBtn->setInteractable(true); }});
    // The card gets a clone, so nothing it changes through its reference reaches the caller's.
    card.Fill(itemRef.Clone());
    okBtnText->setText(translate(okTextKey));
    cancelBtnText->setText(translate(cancelTextKey));
    // OK takes no tap until the callback handed to ReOpen above wakes it.
    okBtn->setInteractable(false);
    okBtn->setHandler({this, [this, onOkClick = std::move(onOkClick)] {
                           // Switched off before anything else, so that a second tap can't run the
                           // action twice.
                           okBtn->setInteractable(false);
                           Hide();
                           onOkClick();
                       }});
    card.Rebuild();
}

void ItemInfoPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    BaseUIWindow::Hide();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::ItemInfoPopup>;
