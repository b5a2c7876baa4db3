/*
 * Asks the player to confirm a purchase in crystals. Show stores the action, fills the window and
 * opens it; a tap on the button runs that action and closes the window, while Close alone leaves
 * it unrun.
 */
#include "gui/bank/CrystalPurchaseBox.h"

#include <utility>

#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Bank {

void CrystalPurchaseBox::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("buyButton", buyButton);
    fields.ref("TitleText", TitleText);
    fields.ref("Icon", Icon);
    fields.ref("CountText", CountText);
    fields.ref("PriceText", PriceText);
    fields.call("Close", &CrystalPurchaseBox::Close);
}

void CrystalPurchaseBox::Show(std::string_view iconName, int32_t priceInCrystals, int32_t count, int32_t,
                              Runtime::Action<> buyAction) {
    buyCallback = std::move(buyAction);
    // The button gets the box's own method and not the action itself, so that a tap also closes
    // the window.
    buyButton->setHandler({this, &CrystalPurchaseBox::OnBuyButtonClick});
    TitleText->setText(Runtime::Localisation::translate("Get"));
    Icon->setPictureAndSize(resources().GetSprite(iconName));
    CountText->setText(std::to_string(count));
    PriceText->setText(std::to_string(priceInCrystals));
    Utils::WindowTweenHelper::ReOpen(*this);
}

void CrystalPurchaseBox::OnBuyButtonClick() {
    // The action stays stored afterwards and is replaced by the next Show. If it throws, Close
    // isn't reached.
    buyCallback();
    Close();
}

void CrystalPurchaseBox::Close() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::CrystalPurchaseBox>;
