#include "gui/menu/GuiInstructorController.h"

#include "runtime/system/Preferences.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Helpers {

bool GuiInstructorController::IsTutorialPassed() const {
    const auto passed = [](const char* guide) { return Runtime::Preferences::whole(guide) == 1; };
    return !Settings::GameSettings::GUI_TUTORIAL || (passed(EQUIP_TUTORIAL_PASSED) && passed(TALENTS_TUTORIAL_PASSED));
}

}  // namespace Korvath::GUI::Helpers
