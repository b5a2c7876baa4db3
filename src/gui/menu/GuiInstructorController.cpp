/*
 * Locks the equipment and talents tabs until the player's progress opens them, and runs one guide
 * for each. Init decides from the preferences which lessons are pending and creates their guides;
 * after that, screen changes and window toggles are handed on to them. A guide that ends calls
 * OnInstructionFinished, which stores the result, and the last one to end raises
 * GuiTutorialComplete. The flag pending governs both the lock and the guide, and they are given up
 * together.
 */
#include "gui/menu/GuiInstructorController.h"

#include <algorithm>

#include "common/MobileLogger.h"
#include "data/UserProfile.h"
#include "features/run/UserProgressController.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/UIInstructionGuide.h"
#include "runtime/system/Preferences.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/UIManager.h"

namespace Korvath::GUI::Helpers {

using Network::Controllers::UserProgressController;
using Quorvane::Logging::MobileLogger;
namespace Preferences = Runtime::Preferences;

GuiInstructorController::GuiInstructorController()
    : progressController(GameRegister::Get<UserProgressController>()),
      equip{MainMenuScreenIndex::EQUIPMENTS, EQUIP_TUTORIAL_PASSED, &UserProgressController::HasEquipmentUnlocked},
      talents{MainMenuScreenIndex::TALENTS, TALENTS_TUTORIAL_PASSED, &UserProgressController::HasTalentsUnlocked} {}

GuiInstructorController::~GuiInstructorController() = default;

void GuiInstructorController::Init() {
    // With the setting off menu stays null and no lesson is pending: no tab gets locked and the
    // tutorial counts as passed.
    if (!Settings::GameSettings::GUI_TUTORIAL) return;
    menu = &GUI::menu();
    equip.pending = NeedToInstruct(equip);
    talents.pending = NeedToInstruct(talents);
    if (equip.pending)
        equip.guide = std::make_shared<EquipmentInstructionGuide>(*menu, [this] { OnInstructionFinished(equip); });
    if (talents.pending)
        talents.guide = std::make_shared<TalentsInstructionGuide>(*menu, [this] { OnInstructionFinished(talents); });
    CheckMainMenuTabs();
    menu->OnScreenChanged.add({this, &GuiInstructorController::OnScreenChanged});
    GameRegister::Get<Common::UIManager>()->OnWindowToggle.add({this, &GuiInstructorController::OnWindowToggle});
}

// Who had come that far before there were guides needs none.
bool GuiInstructorController::NeedToInstruct(const Lesson& lesson) const {
    // A stored 1 means no guide and a stored 0 means one. Without a key the progress decides:
    // already unlocked stores 1, still locked stores 0. That 0 keeps the guide due at the next
    // start, even if the tab has been unlocked by then.
    if (Preferences::has(lesson.key)) return Preferences::whole(lesson.key) == 0;
    const bool unlocked = (progressController->*lesson.isUnlocked)();
    Preferences::set(lesson.key, unlocked ? 1 : 0);
    Preferences::save();
    return !unlocked;
}

void GuiInstructorController::CheckMainMenuTabs() {
    if (!menu) return;
    for (const Lesson* lesson : {&equip, &talents})
        ToggleTab(lesson->tab, !lesson->pending || (progressController->*lesson->isUnlocked)());
}

void GuiInstructorController::ToggleTab(MainMenuScreenIndex type, bool enable) {
    // MainMenu answers a toggle by rearranging its view and going to a screen again, which raises
    // OnScreenChanged and leads back here. Doing nothing for a tab already in the right state ends
    // that circle.
    if (menu->IsTabActive(type) == enable) return;
    if (enable)
        menu->EnableTab(type);
    else
        menu->DisableTab(type);
}

void GuiInstructorController::OnProfileUpdated() {
    const bool shown = menu && menu->IsShowed();
    const auto worn = [this](auto type) { return progressController->IsEquippedByAnyHero(type); };
    // A player who already wears such an item, or has a talent upgrade, has done what the guide
    // would teach, so the lesson ends early.
    if (equip.pending && std::ranges::any_of(UserProgressController::InitialEquipTypes, worn)) Finish(equip);
    if (talents.pending && player().GetTalentUpgrade() > 0) Finish(talents);
    if (shown) CheckMainMenuTabs();
}

void GuiInstructorController::FinishTutorial() {
    // Asked before the lessons are finished. If one was pending, its end raises the signal through
    // OnInstructionFinished; only if none was is it raised here, so listeners hear of the new
    // profile either way.
    const bool passed = IsTutorialPassed();
    for (Lesson* lesson : {&equip, &talents})
        if (lesson->pending) Finish(*lesson);
    CheckMainMenuTabs();
    if (passed) OnGuiTutorialComplete();
}

void GuiInstructorController::Finish(Lesson& lesson) {
    // OnInstructionFinished clears lesson.guide while the guide is still at work. This copy keeps
    // it alive until its Finish returns.
    const auto guide = lesson.guide;
    guide->Finish();
    ToggleTab(lesson.tab, true);
}

void GuiInstructorController::OnInstructionFinished(Lesson& lesson) {
    lesson.guide = nullptr;
    lesson.pending = false;
    Preferences::set(lesson.key, 1);
    Preferences::save();
    // With equipment over and talents still pending nothing is raised yet; the second lesson to
    // end does it.
    if (IsTutorialPassed()) OnGuiTutorialComplete();
}

void GuiInstructorController::OnWindowToggle(Common::BaseUIWindow& window, bool shown) {
    // The local pointer again keeps a guide alive that ends during the call.
    for (const Lesson* lesson : {&equip, &talents})
        if (const auto guide = lesson->guide) guide->OnWindowToggle(window, shown);
}

void GuiInstructorController::OnScreenChanged(MainMenuScreenIndex screen) {
    // Tabs come first, so a guide meets them already locked or unlocked.
    CheckMainMenuTabs();
    for (const Lesson* lesson : {&equip, &talents})
        if (const auto guide = lesson->guide) guide->OnScreenChanged(screen);
}

void GuiInstructorController::OnGuiTutorialComplete() {
    MobileLogger::log("OnGuiTutorialComplete, notifying listeners...", true);
    // A listener that throws is logged and reported here, so the error doesn't reach the code that
    // finished the lesson.
    try {
        GuiTutorialComplete.raise();
    } catch (const std::exception& error) {
        MobileLogger::logError("OnGuiTutorialComplete notify error ", error, true);
        ::Korvath::Utils::DebugUtils::reportBug(error, false);
    }
}

}  // namespace Korvath::GUI::Helpers
