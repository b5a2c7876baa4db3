/*
 * Shows a hint on the first back press and quits on a second one while backButtonPressed is still
 * set.
 */
#include "windows/ExitApplicationUtils.h"

#include "common/Wait.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/PopupMessage.h"

namespace Korvath::GUI::Utils::ExitApplicationUtils {

namespace {

bool backButtonPressed = false;

// The flag is static and would otherwise keep its value beyond a clear.
const Runtime::OnClear clearing([] { backButtonPressed = false; });

}  // namespace

void OnExit() {
    if (backButtonPressed) return doExit();
    GameRegister::Get<Popup::PopupMessage>()->ShowStaticTextAtBottom(
        Runtime::Localisation::translate("OnExitDescription"), Popup::MessageColor::White, PRESS_DELAY);
    backButtonPressed = true;
    // Lasts as long as the hint above, so the text stands there while a second press counts.
    Korvath::Utils::Wait::ForSeconds(PRESS_DELAY, [] { backButtonPressed = false; });
}

void doExit() { Runtime::Application::quit(); }

}  // namespace Korvath::GUI::Utils::ExitApplicationUtils
