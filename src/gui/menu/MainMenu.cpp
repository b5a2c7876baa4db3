#include "gui/menu/MainMenu.h"

#include <algorithm>

#include "common/ObjectPool.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/ExitApplicationUtils.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/SnappingView.h"

namespace Korvath::GUI {

using Main::MainMenuTab;

static const Runtime::Registered<Runtime::Component(), MainMenu> registered;

void MainMenu::describe(Runtime::Fields& fields) {
    fields.ref("topMenu", topMenu);
    fields.ref("bottomMenu", bottomMenu);
    fields.ref("mapMenu", mapMenu);
    fields.ref("settingsMenu", settingsMenu);
    fields.ref("energyPurchaseBox", energyPurchaseBox);
    fields.ref("chapterSelectionWindow", chapterSelectionWindow);
    fields.ref("resourceCellsPool", resourceCellsPool);
    fields.ref("sceneMenu", sceneMenu);
    fields.ref("screenMenuScrollView", screenMenuScrollView);
    fields.ref("graphicRaycaster", graphicRaycaster);
    fields.ref("background", background);
}

void MainMenu::Init() {
    tabs = {nullptr, nullptr, mapMenu, nullptr, settingsMenu};
    topMenu->Init();
    bottomMenu->Init();
    mapMenu->Init();
    chapterSelectionWindow->Init();
    sceneMenu->Init();
    sceneMenu->SetEnabled(false);
    GoToScreen(MainMenuScreenIndex::MAP, true);
    screenMenuScrollView->onSelected.add({this, &MainMenu::OnTabChanged});
}

MainMenuTab* MainMenu::Find(MainMenuScreenIndex screen) const {
    const auto found = std::ranges::find_if(tabs, [&](const auto& tab) { return tab && tab->Type == screen; });
    return found == tabs.end() ? nullptr : found->get();
}

void MainMenu::GoToScreen(MainMenuScreenIndex screen, bool instant) {
    const MainMenuTab* tab = Find(screen);
    if (!tab || !tab->object().active()) return;
    const auto elements = screenMenuScrollView->elements();
    const auto element =
        std::ranges::find_if(elements, [&](const auto* rectangle) { return &rectangle->object() == &tab->object(); });
    const int index = static_cast<int>(element - elements.begin());
    if (instant)
        screenMenuScrollView->jump(index);
    else
        screenMenuScrollView->glide(index);
    OnScreenChanged.raise(screen);
}

void MainMenu::OnTabChanged(Runtime::SceneObject* selected) {
    for (const auto& tab : tabs)
        if (tab) tab->OnNewTabSelected(selected);
}

void MainMenu::UpdateAllParameters(bool updateCoins, bool updateCredits) {
    mapMenu->UpdateMenu();
    topMenu->UpdateAllParameters(updateCoins, updateCredits);
}

void MainMenu::Show(bool updateCoins, bool updateCredits) {
    Runtime::Time::setScale(1);
    object().setActive(true);
    background->setActive(true);
    screenMenuScrollView->reread();
    GoToScreen(MainMenuScreenIndex::MAP, true);
    UpdateAllParameters(updateCoins, updateCredits);
    sceneMenu->SetEnabled(false);
}

void MainMenu::Hide() {
    sceneMenu->SetEnabled(true);
    object().setActive(false);
    background->setActive(false);
}

bool MainMenu::IsShowed() const { return object().active(); }

void MainMenu::OnExit() { Utils::ExitApplicationUtils::OnExit(); }

void MainMenu::SetEnableTabRender(bool enable, bool mindTopPanel) {
    if (mindTopPanel) topMenu->object().setActive(enable);
    bottomMenu->object().setActive(enable);
    background->setActive(enable);
    GetSelectedTab().SetEnable(enable);
}

MainMenuTab& MainMenu::GetSelectedTab() const {
    const auto* selected = screenMenuScrollView->selectedObject();
    for (const auto& tab : tabs)
        if (tab && &tab->object() == selected) return *tab;
    throw Runtime::InvalidOperationError("No tab is selected.");
}

Common::MainMenuScreenIndex MainMenu::GetTabIndex(const Runtime::SceneObject& object) const {
    for (const auto& tab : tabs)
        if (tab && &tab->object() == &object) return tab->Type;
    throw Runtime::InvalidOperationError(object.name() + " is no tab.");
}

bool MainMenu::IsTabActive(MainMenuScreenIndex screen) const {
    if (const MainMenuTab* tab = Find(screen)) return tab->object().active();
    throw Runtime::InvalidOperationError("There is no such tab.");
}

}  // namespace Korvath::GUI
