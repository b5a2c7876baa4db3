/*
 * Fills a card with the picture, name, description and number of a scroll or a supply and opens
 * it. Both Show overloads only gather the picture and the text terms; Open sets all the fields
 * before it reopens the window, so nothing of an earlier item is left on the card.
 */
#include "gui/economy/CurrencyItemInfoPopup.h"

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/PopupMessage.h"
#include "windows/SupplyHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Inventory {

using Runtime::Localisation::translate;

void CurrencyItemInfoPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("itemName", itemName);
    fields.ref("itemDesc", itemDesc);
    fields.ref("icon", icon);
    fields.ref("quantity", quantity);
    fields.call("Hide", &CurrencyItemInfoPopup::Hide);
}

void CurrencyItemInfoPopup::Show(const Resources::Items::Currency::CurrencyResource& item, int32_t count) {
    Open(item.icon, item.nameKey, item.descriptionKey, count);
}

void CurrencyItemInfoPopup::Show(Korvath::Common::BonusType supply, int32_t count) {
    const std::string name(Runtime::nameOf(supply));
    // A supply's enum name doubles as its translation term: a value named Foo needs the terms Foo
    // and Foo_Description, so renaming the enum value changes both lookups.
    Open(resources().GetSprite(Utils::SupplyHelper::GetIconKey(supply)), name, name + "_Description", count);
}

void CurrencyItemInfoPopup::Open(const Runtime::Picture* picture, std::string_view nameTerm,
                                 std::string_view descriptionTerm, int32_t count) {
    icon->setPicture(picture);
    itemName->setText(translate(nameTerm));
    itemDesc->setText(translate(descriptionTerm));
    quantity->setText(Runtime::format("{0}: {1}", translate("Quantity"), count));
    // With a count of 0 or less the line is hidden, though its text is still set.
    quantity->setEnabled(count > 0);
    GameRegister::Get<Popup::PopupMessage>()->Dismiss();  // it would float over the card
    Utils::WindowTweenHelper::ReOpen(*this);
}

void CurrencyItemInfoPopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Inventory

template struct Runtime::Registered<Korvath::GUI::Inventory::CurrencyItemInfoPopup>;
