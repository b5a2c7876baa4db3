/*
 * Shows the consent popup at the first start of a player below chapter 2, and otherwise runs the
 * given action at once.
 */
#include "app/GdprService.h"

#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/rewards/GdprPopup.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::Services {

namespace Preferences = Runtime::Preferences;

void GdprService::ShowPopupIfNeed(Runtime::Action<> onCloseAction) {
    const int32_t chapter = Preferences::whole(GUI::Main::MapMenu::SELECTED_CHAPTER_NUMBER_PREF);
    // The key is saved before the popup opens, so closing the game without an answer doesn't bring
    // it back.
    if (!Preferences::has(GdprServicePref)) {
        Preferences::set(GdprServicePref, DontShowGdpr);
        Preferences::save();
        if (chapter < 2) return GameRegister::Get<GUI::AppMenu>()->mainMenu->gdprPopup->Show(std::move(onCloseAction));
    }
    onCloseAction();
}

}  // namespace Korvath::Services
