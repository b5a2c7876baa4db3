#pragma once

#include "../../common/PlayTest.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyController.h"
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
#include "windows/AppMenu.h"

// The menu of a player who has been through the tutorial of the fight, not through the menu's guides unless told
// so. There is no server, though it counts as reachable.
struct MenuTest : PlayTest {
    using Screen = Korvath::GUI::Common::MainMenuScreenIndex;
    using Guides = Korvath::GUI::Helpers::GuiInstructorController;

    static inline const std::string MAP = "Menu/Tabs/Map/Content/", TOP = "Menu/Top/In/", BAR = "Menu/Bottom/Buttons/";

    explicit MenuTest(bool knowsItsWay = false) : PlayTest("boot", KORVATH_ASSETS) {
        if (knowsItsWay) skipGuides();
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        probe->step();
        profile().SetExperience(10);
        EXPECT_TRUE(until([&] { return probe->visible(MAP + "Play"); }));
        probe->run(0.5f);
    }

    float width(const std::string& path) const { return Runtime::rectangle(*probe->object(path)).width(); }
    // From what he has, so that none comes back at once.
    static void leaveEnergy(int32_t left) {
        the<Korvath::Network::Controllers::EnergyController>().SpendEnergy(profile().GetEnergy() - left);
    }
};
