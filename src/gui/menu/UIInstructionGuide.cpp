/*
 * Leads the player with an arrow through one first action, wearing an item or upgrading a talent,
 * and reports when it is done. The arrow belongs to the menu and is moved from target to target.
 * Screen changes and window toggles come in from outside, and each guide keeps a stage, so that
 * the arrow moves when the step changes and not with every event. Both guides end in the base's
 * Finish(), which returns the arrow and runs the callback.
 */
#include "gui/menu/UIInstructionGuide.h"

#include <utility>

#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/equipment/InventorySections.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/talents/TalentsMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"
#include "windows/ArrowPointer.h"

namespace Korvath::GUI::Helpers {

UIInstructionGuide::UIInstructionGuide(MainMenu& menu, std::function<void()> onFinish)
    : menu(menu), onFinish(std::move(onFinish)), pointer(menu.GetArrowPointer()) {
    pointer->object().setParent(&menu.object(), Runtime::Keep::Local);
    pointer->Hide();
}

// Hidden before it changes parents, so that it isn't seen in the new place while still aimed at
// the old target.
void UIInstructionGuide::ShowPointer(Runtime::SceneObject& target, Runtime::SceneObject& parent) {
    pointer->Hide();
    pointer->object().setParent(&parent, Runtime::Keep::Local);
    pointer->Show(target, Common::ArrowPointer::Direction::Down, 0, 150, 1, true);
}

void UIInstructionGuide::StopPointing() { pointer->Hide(); }

void UIInstructionGuide::PointAtTab(MainMenuScreenIndex tab) {
    ShowPointer(menu->bottomMenu->GetButton(tab).btn->object(), menu->bottomMenu->object());
}

// Derived guides settle their own state before they call this, as nothing may touch a member once
// told() has run.
void UIInstructionGuide::Finish() {
    pointer->Hide();
    pointer->Return();
    const auto told = std::move(onFinish);  // whoever hears it lets this guide go
    told();
}

// Until the tab has come into view, its cells hold what the player owned before.
EquipmentInstructionGuide::EquipmentInstructionGuide(MainMenu& menu, std::function<void()> onFinish)
    : UIInstructionGuide(menu, std::move(onFinish)) {
    filled = menu.equipmentMenu->OnFilled.connect([this] {
        if (stage == Stage::ClickOnItem) PointAtItemToWear();
    });
}

void EquipmentInstructionGuide::OnScreenChanged(MainMenuScreenIndex screen) {
    if (!menu->IsTabActive(MainMenuScreenIndex::EQUIPMENTS)) return;
    if (screen == MainMenuScreenIndex::EQUIPMENTS) return PointAtItem();
    // From None the stage becomes ClickOnTab and the arrow goes to the tab; a further move between
    // other screens finds ClickOnTab already and leaves the arrow alone.
    if (std::exchange(stage, Stage::ClickOnTab) != Stage::ClickOnTab) PointAtTab(MainMenuScreenIndex::EQUIPMENTS);
}

// After a card was closed the stage is still ClickOnEquip, so this points at an item again.
void EquipmentInstructionGuide::PointAtItem() {
    if (std::exchange(stage, Stage::ClickOnItem) != Stage::ClickOnItem) PointAtItemToWear();
}

// Runs when the step begins and again when OnFilled fires during it. With no item to wear, the
// arrow stays as it was.
void EquipmentInstructionGuide::PointAtItemToWear() {
    Runtime::SceneObject* item = menu->equipmentMenu->backpackSection->ItemToWear();
    if (item) ShowPointer(*item, menu->equipmentMenu->object());
}

// Only the card of an item that he does well to put on matters.
void EquipmentInstructionGuide::OnWindowToggle(Common::BaseUIWindow& window, bool shown) {
    const auto* card = dynamic_cast<Equipment::ItemSpecificationMenu*>(&window);
    if (!card) return;
    // Judged when the card opens and kept for its closing, because wearing the item in between
    // would change the answer.
    if (shown)
        leadsOn = !card->ShowsWornItem() && menu->equipmentMenu->backpackSection->IsWorthWearing(card->ShownKind());
    if (!leadsOn) return;
    if (!shown) return card->IsEquipped() ? Finish() : PointAtItem();
    stage = Stage::ClickOnEquip;
    ShowPointer(card->equipBtn->object(), menu->object());
}

void EquipmentInstructionGuide::Finish() {
    stage = Stage::Finish;
    UIInstructionGuide::Finish();
}

TalentsInstructionGuide::TalentsInstructionGuide(MainMenu& menu, std::function<void()> onFinish)
    : UIInstructionGuide(menu, std::move(onFinish)) {
    upgrade = menu.talentsMenu->OnTalentUpgrade.connect([this] { Finish(); });
}

bool TalentsInstructionGuide::CheckIsFinished() {
    // An upgrade the profile already counts is enough, whether or not the signal was heard.
    if (player().GetTalentUpgrade() < 1) return false;
    Finish();
    return true;
}

void TalentsInstructionGuide::OnWindowToggle(Common::BaseUIWindow&, bool) { CheckIsFinished(); }

void TalentsInstructionGuide::OnScreenChanged(MainMenuScreenIndex screen) {
    if (CheckIsFinished()) return;
    if (!menu->IsTabActive(MainMenuScreenIndex::TALENTS)) {  // the coins for it went elsewhere
        // With None here, the exchange below sees a new stage once the tab is active again, and
        // the arrow comes back.
        stage = Stage::None;
        return StopPointing();
    }
    const Stage next = screen == MainMenuScreenIndex::TALENTS ? Stage::UpgradeClick : Stage::ClickOnTab;
    if (std::exchange(stage, next) == next) return;
    if (next == Stage::UpgradeClick)
        ShowPointer(menu->talentsMenu->upgradeBtn->object(), menu->talentsMenu->object());
    else
        PointAtTab(MainMenuScreenIndex::TALENTS);
}

void TalentsInstructionGuide::Finish() {
    // Ended before the callback runs, so that a later upgrade doesn't lead here again.
    upgrade.end();
    stage = Stage::Finish;
    UIInstructionGuide::Finish();
}

}  // namespace Korvath::GUI::Helpers
