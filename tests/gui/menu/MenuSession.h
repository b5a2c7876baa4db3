#pragma once

#include "../../network/GameSession.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/MainMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"

// A player with a server, back on the map.
struct MenuSession : GameSession {
    MenuSession() { goHome(); }
    void goHome() {
        ASSERT_TRUE(checkedIn());
        ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
        profile().SetLevel(6);  // nobody is taken back into the tutorial
        screens().sceneMenu()->QuitToMainMenu();
        ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
        probe->run(1);
    }
    static Korvath::GUI::AppMenu& screens() { return *GameRegister::Get<Korvath::GUI::AppMenu>(); }
    static Korvath::GUI::MainMenu& menu() { return *screens().mainMenu; }
    std::string text(std::string_view path) const { return probe->object(path)->get<Runtime::Text>()->text(); }
    void closeRewards() {
        ASSERT_TRUE(until([&] { return probe->visible("Dialogs/Rewards/Panel"); }));
        probe->run(2);  // until it says that a tap closes it
        ASSERT_TRUE(tap("Dialogs/Rewards/Panel/TapToClose"));
        probe->run(1);
        EXPECT_FALSE(probe->visible("Dialogs/Rewards/Panel"));
    }
    // Once a finger can reach it.
    bool tap(std::string_view path) {
        bool tapped = false;
        return until([&] { return tapped = tapped || probe->tap(path); });
    }
};
