/*
 * Fills a window with a chapter's picture, description and newly unlocked abilities, then opens
 * it. Show gets the chapter number from the scene and keeps the caller's action, which Hide later
 * passes on to the closing. The number stays in a field because each late frame hands it to
 * ChapterIslands again.
 */
#include "gui/menu/NewChapterUnblockedWindow.h"

#include <utility>

#include "common/ObjectPool.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "gui/battle/AbilityCell.h"
#include "gui/menu/ChapterIslands.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Localisation.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::ChapterSelection {

void NewChapterUnblockedWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("chapterIcon", chapterIcon);
    fields.ref("chapterDescription", chapterDescription);
    fields.ref("newAbilitiesText", newAbilitiesText);
    fields.ref("abilityCellsContainer", abilityCellsContainer);
    fields.ref("abilityCellsPool", abilityCellsPool);
    fields.call("Hide", &NewChapterUnblockedWindow::Hide);
}

void NewChapterUnblockedWindow::Show(int16_t sceneId, Runtime::Action<> closed) {
    onClose = std::move(closed);
    const int32_t chapter = shownChapter = resources().GetSceneById(sceneId).chapterNumber;
    const std::string number = std::to_string(chapter);
    chapterIcon->setPicture(ChapterIslands::PictureOf(chapter));
    chapterDescription->setText(Runtime::Localisation::translate("ChapterDescription" + number));
    ShowAbilities(chapter);
    Utils::WindowTweenHelper::ReOpen(*this);
}

void NewChapterUnblockedWindow::onLateFrame() { ChapterIslands::LookAt(shownChapter); }

void NewChapterUnblockedWindow::ShowAbilities(int32_t chapter) {
    // The window is used again for later chapters, so the cells of the last one go back first.
    abilityCellsPool->ReturnAll();
    for (const auto& [id, ability] : resources().GetAbilities()) {
        if (ability->unlockChapter != chapter) continue;
        auto& cell = *abilityCellsPool->GetObjectBelow(*abilityCellsContainer)->get<Ability::AbilityCell>();
        cell.SetAbility(ability->abilityType);
        cell.SetInteractable(false);
    }
    // Decided after the loop, because it goes by what the container holds by then.
    newAbilitiesText->object().setActive(!abilityCellsContainer->children().empty());
}

void NewChapterUnblockedWindow::Hide() {
    // The field is emptied before the action runs, so an action that shows this window again can
    // leave a new one there.
    Utils::WindowTweenHelper::Hide(*this, {this, [this] { std::exchange(onClose, {})(); }}, "Click");
}

}  // namespace Korvath::GUI::ChapterSelection

template struct Runtime::Registered<Korvath::GUI::ChapterSelection::NewChapterUnblockedWindow>;
