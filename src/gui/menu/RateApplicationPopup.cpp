/*
 * Keeps one closing action for the prompt and gives it up as the player leaves. The rating and
 * refusing buttons both hide the window and run that action first, and only then turn to the
 * rating service.
 */
#include "gui/menu/RateApplicationPopup.h"

#include <utility>

#include "gui/menu/RateApplicationService.h"
#include "runtime/base/Factory.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Main {

using Services::RateApplicationService;

void RateApplicationPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("getCrystalsObject", getCrystalsObject);
    fields.call("Hide", &RateApplicationPopup::Hide);
    fields.call("HideNeverShow", &RateApplicationPopup::HideNeverShow);
    fields.call("RateClick", &RateApplicationPopup::RateClick);
}

void RateApplicationPopup::Show(Runtime::Action<> closeAction, bool showGetCrystalsObject) {
    onCloseAction = std::move(closeAction);
    getCrystalsObject->setActive(showGetCrystalsObject);
    Utils::WindowTweenHelper::ReOpen(*this);
}

void RateApplicationPopup::Hide() {
    HideWithoutAction();
    // Taken out before the call, so the action can show this popup again with a new one.
    std::exchange(onCloseAction, {})();
}

// The stored action stays, and a later Hide runs it unless Show has replaced it.
void RateApplicationPopup::HideWithoutAction() { Utils::WindowTweenHelper::Hide(*this); }

void RateApplicationPopup::HideNeverShow() {
    Hide();
    GameRegister::Get<RateApplicationService>()->DisableShowing();
}

void RateApplicationPopup::RateClick() {
    Hide();
    GameRegister::Get<RateApplicationService>()->RateApplication();
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::RateApplicationPopup>;
