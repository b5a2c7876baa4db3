/*
 * Leads a new player through two pages built from one set of widgets: premium first, then the
 * terms. The shared button carries the flow, as each page gives it the handler for the next step:
 * ShowPremium leads to ShowCompliance, and that to Agree. The caller's callback is not kept here
 * but in the premium popup, from which Agree runs it.
 */
#include "gui/offers/WelcomePopup.h"

#include <utility>

#include "features/economy/TutorialController.h"
#include "features/run/SavePointService.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Common {

namespace Preferences = Runtime::Preferences;
using Runtime::Localisation::translate;

void WelcomePopup::describe(Runtime::Fields& fields) {
    fields.ref("welcomeContainer", welcomeContainer);
    fields.ref("complianceContainer", complianceContainer);
    fields.ref("titleText", titleText);
    fields.ref("buttonText", buttonText);
    fields.ref("button", button);
    fields.ref("descriptions", descriptions);
    fields.call("OpenTermsOfUse", &WelcomePopup::OpenTermsOfUse);
    fields.call("OpenPrivacyPolicy", &WelcomePopup::OpenPrivacyPolicy);
}

// All the conditions must hold: no save point yet, the setting switched on, no earlier showing
// recorded, the main menu on screen and the tutorial not complete. If one fails, the caller's
// callback runs straight away.
bool WelcomePopup::IsNecessary() {
    return GameRegister::Get<Services::SavePointService>()->IsEmpty() &&
           Settings::GameSettings::ShowPrivacyAndPremiumOnStart && Preferences::whole(WELCOME_POPUP_IS_SHOWED) < 1 &&
           menu().IsShowed() &&
           !GameRegister::Get<Network::Controllers::TutorialController>()->IsTutorialSessionComplete();
}

void WelcomePopup::ShowOnStartIfNecessary(Runtime::Action<> callback) {
    if (!IsNecessary()) return callback();
    ShowPremium();
    // The premium popup has to hold the callback before the player can press the button, because
    // Agree fetches it from there.
    menu().premiumSubscriptionsPopup->ShowAfterWelcomePopup(std::move(callback));
    object().setActive(true);
    // Recorded when the popup opens, not when the player agrees, so quitting in between does not
    // bring it back at the next start.
    Preferences::set(WELCOME_POPUP_IS_SHOWED, 1);
    Preferences::save();
}

void WelcomePopup::ShowPremium() {
    welcomeContainer->setActive(true);
    complianceContainer->setActive(false);
    titleText->setText(translate("PremiumFirstWindowTitle"));
    buttonText->setText(translate("PremiumFirstWindowButtonTitle"));
    button->setHandler({this, &WelcomePopup::ShowCompliance});
    // Text keys count from 1 while the list counts from 0: descriptions[0] takes
    // "PremiumFirstWindowDesc1".
    for (size_t i = 0; i < descriptions.size(); ++i)
        descriptions[i]->setText(
            PremiumSubscriptionsPopup::Highlight(translate(Runtime::format("PremiumFirstWindowDesc{0}", i + 1))));
}

void WelcomePopup::ShowCompliance() {
    welcomeContainer->setActive(false);
    complianceContainer->setActive(true);
    titleText->setText(translate("PremiumSecondWindowTitle"));
    buttonText->setText(translate("PremiumSecondWindowButtonTitle"));
    button->setHandler({this, &WelcomePopup::Agree});
}

void WelcomePopup::Agree() {
    // The popup is switched off before the callback runs, so whatever that opens does not find
    // this one still active.
    object().setActive(false);
    menu().premiumSubscriptionsPopup->RunHeldCallback();
}

void WelcomePopup::OpenTermsOfUse() { menu().settingsMenu->OpenTermsOfUse(); }
void WelcomePopup::OpenPrivacyPolicy() { menu().settingsMenu->OpenPrivacyPolicy(); }

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::WelcomePopup>;
