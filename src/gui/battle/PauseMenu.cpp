/*
 * Fills the menu that holds a run still and carries out its buttons. Each opening reads the stored
 * sound setting and lists the run's abilities anew in pooled cells before the window itself opens.
 * The setting lives in the preferences: ReadSound brings it to the switch, and
 * OnSoundSettingsChanged writes the switch's answer back. Resuming only closes the menu, while
 * going home first asks in the shared message box and then leaves through SceneMenu.
 */
#include "gui/battle/PauseMenu.h"

#include "common/ObjectPool.h"
#include "data/Progress.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/battle/AbilityCell.h"
#include "gui/battle/SceneMenu.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Pause {

using Runtime::Localisation::translate;

constexpr const char* SOUND = "SoundSettings";

void PauseMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("abilityCellsContainer", abilityCellsContainer);
    fields.ref("abilityCellsPool", abilityCellsPool);
    // Both may be missing, so each use of them checks for null first.
    fields.optional("soundBtn", soundBtn);
    fields.optional("soundController", soundController);
    fields.call("OnResumeClick", &PauseMenu::OnResumeClick);
    fields.call("OnHomeClick", &PauseMenu::OnHomeClick);
}

void PauseMenu::Init() {
    GamePausingUIWindow::Init();
    ReadSound();
    // Added after ReadSound, so that the stored value set there doesn't come back as a click and
    // another save.
    if (soundBtn) soundBtn->addHandler({this, &PauseMenu::OnSoundSettingsChanged});
}

void PauseMenu::Show() {
    if (IsAnimating()) return;
    ReadSound();
    ShowAbilities();
    Utils::WindowTweenHelper::ReOpen(*this);
    GamePausingUIWindow::Show();
}

// The stage waits until it has closed.
void PauseMenu::Hide() { Utils::WindowTweenHelper::Hide(*this); }

void PauseMenu::ShowAbilities() {
    // Without this the cells of the last opening would stand beside the new ones.
    abilityCellsPool->ReturnAll();
    for (const AbilityType type : player().GetSceneData()->abilities) Runtime::guarded([&] { AddAbility(type); });
}

void PauseMenu::AddAbility(AbilityType type) {
    Runtime::SceneObject& taken = *abilityCellsPool->GetObject();
    auto& cell = *taken.get<Ability::AbilityCell>();
    cell.SetAbility(type);
    cell.SetInteractable(true);
    const auto describe = [&cell](AbilityType read) {
        cell.SetAbility(read);  // nothing was chosen, so no frame stays
        const auto& ability = *cell.Resource();
        GameRegister::Get<Popup::MessageBox>()->Show(translate(ability.nameKey), translate(ability.descriptionKey),
                                                     true);
        cell.SetInteractable(true);
    };
    cell.SetOnClickListener({&cell, describe});
    taken.setParent(abilityCellsContainer.get(), Runtime::Keep::Local);
}

void PauseMenu::ReadSound() {
    const std::string stored = Runtime::Preferences::text(SOUND);
    // With nothing stored, switch and controller stay as they are. Otherwise only the exact text
    // "on" means sound; "On" would count as off.
    if (Runtime::trim(stored).empty()) return;
    const bool on = stored == "on";
    if (soundBtn) soundBtn->setValue(on);
    if (soundController) soundController->setActive(on);
}

void PauseMenu::OnSoundSettingsChanged(bool on) {
    // A call that disagrees with the switch only turns it. With the switch off and a call with
    // true, setValue(true) brings a second call, which finds both equal and does the rest, so
    // click and save happen once.
    if (soundBtn && soundBtn->value() != on) return soundBtn->setValue(on);  // the switch calls again
    Runtime::Audio::play("Click");
    Runtime::Console::info("Sound is {0}", on);
    if (soundController) soundController->setActive(on);
    Runtime::Preferences::set(SOUND, on ? "on" : "off");
    Runtime::Preferences::save();
}

void PauseMenu::OnResumeClick() {
    Runtime::Audio::play("Click");
    // A description or the question about leaving may still stand over the menu; SceneMenu::OnExit
    // comes this way too.
    GameRegister::Get<Popup::MessageBox>()->Hide();
    Hide();
}

void PauseMenu::OnHomeClick() {
    Runtime::Audio::play("Click");
    const auto leave = [this](bool confirmed) {
        if (!confirmed) return;
        Hide();
        GameRegister::Get<AppMenu>()->sceneMenu()->QuitToMainMenu();
    };
    GameRegister::Get<Popup::MessageBox>()->ShowOkCancel(translate("Attention"), translate("BattleLeaveWarning"),
                                                         {this, leave}, translate("Yes"));
}

}  // namespace Korvath::GUI::Pause

template struct Runtime::Registered<Korvath::GUI::Pause::PauseMenu>;
