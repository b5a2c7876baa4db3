#pragma once

#include <array>

#include "gui/menu/MainMenuTab.h"

namespace Runtime {
class SnappingView;
}
namespace Korvath::GUI::ChapterSelection {
class ChapterSelectionWindow;
}
namespace Korvath::GUI::Main {
class BottomMenu;
class EnergyPurchaseBox;
class MapMenu;
class SettingsMenu;
class TopMenu;
}  // namespace Korvath::GUI::Main
namespace Korvath::GUI::Scene {
class SceneMenu;
}

namespace Korvath::GUI {

// Home between two runs: holds the menu's screens and leads from one to the other.
class MainMenu : public Runtime::Component {
public:
    using MainMenuScreenIndex = Common::MainMenuScreenIndex;

    void Init();  // once, when the profile is ready

    // Nothing happens for a tab that is locked or missing.
    void GoToScreen(MainMenuScreenIndex screen, bool instant);
    // A counter whose flag is false keeps its number, so that what was earned can fly in.
    void UpdateAllParameters(bool updateCoins, bool updateCredits);
    void Show(bool updateCoins, bool updateCredits);  // back from a run
    void Hide();                                      // into one
    bool IsShowed() const;
    void OnExit();
    void SetEnableTabRender(bool enable, bool mindTopPanel);  // off behind a window that fills the screen

    Main::MainMenuTab& GetSelectedTab() const;
    MainMenuScreenIndex GetSelectedIndex() const { return GetSelectedTab().Type; }
    MainMenuScreenIndex GetTabIndex(const Runtime::SceneObject& tab) const;
    bool IsTabActive(MainMenuScreenIndex screen) const;

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Main::TopMenu> topMenu;
    Runtime::Ref<Main::BottomMenu> bottomMenu;
    Runtime::Ref<Main::MapMenu> mapMenu;
    Runtime::Ref<Main::SettingsMenu> settingsMenu;
    Runtime::Ref<Main::EnergyPurchaseBox> energyPurchaseBox;
    Runtime::Ref<ChapterSelection::ChapterSelectionWindow> chapterSelectionWindow;
    Runtime::Ref<Scene::SceneMenu> sceneMenu;
    Runtime::Ref<Runtime::SnappingView> screenMenuScrollView;
    Runtime::Signal<MainMenuScreenIndex> OnScreenChanged;

private:
    Main::MainMenuTab* Find(MainMenuScreenIndex screen) const;
    void OnTabChanged(Runtime::SceneObject* selected);

    Runtime::Ref<Runtime::SceneObject> background;  // the chapter's world
    std::array<Runtime::Ref<Main::MainMenuTab>, 5> tabs;
};

}  // namespace Korvath::GUI
