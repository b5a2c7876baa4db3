#pragma once

#include "../../common/PlayTest.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyController.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

// The menu of a player who has been through the tutorial of the fight, not through the menu's guides. There is no
// server, though it counts as reachable.
struct MenuTest : PlayTest {
    using Screen = Korvath::GUI::Common::MainMenuScreenIndex;
    using Guides = Korvath::GUI::Helpers::GuiInstructorController;

    static inline const std::string MAP = "Menu/Tabs/Map/Content/", TOP = "Menu/Top/In/", BAR = "Menu/Bottom/Buttons/";

    MenuTest() : PlayTest("boot", KORVATH_ASSETS) {
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        probe->step();
        profile().SetExperience(10);
        EXPECT_TRUE(probe->runUntil([&] { return probe->visible(MAP + "Play"); }));
        probe->run(0.5f);
    }

    template <class Service>
    static Service& the() {
        return *Korvath::GameRegister::Get<Service>();
    }
    static Korvath::Model::UserProfile& profile() { return the<Korvath::Model::UserProfile>(); }
    static Korvath::GUI::MainMenu& menu() { return *the<Korvath::GUI::AppMenu>().mainMenu; }
    std::string text(const std::string& path) const { return probe->object(path)->get<Runtime::Text>()->text(); }
    bool shown(const std::string& path) const { return probe->object(path)->active(); }
    float width(const std::string& path) const { return Runtime::rectangle(*probe->object(path)).width(); }
    // From what he has, so that none comes back at once.
    static void leaveEnergy(int32_t left) {
        the<Korvath::Network::Controllers::EnergyController>().SpendEnergy(profile().GetEnergy() - left);
    }
    void tap(const std::string& path) {
        ASSERT_TRUE(probe->tap(path)) << path;
        probe->run(0.5f);
    }
};
