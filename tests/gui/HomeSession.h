#pragma once

#include "../network/GameSession.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Graphic.h"

// On his map, a player whom the server knows to have played before.
struct HomeSession : GameSession {
    HomeSession() { beAtHome(); }
    void beAtHome() {
        skipGuides();
        Runtime::Preferences::set("Language", "English");
        server.tell("hold");
        probe->step();
        profile().SetLevel(2);  // until the server has heard of a run, or the tutorial begins
        probe->run(0.2f);
        server.tell("release");
        awaitCheckIn();
        play(1, 5, 30);
        ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
    }
};
