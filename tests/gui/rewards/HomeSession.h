#pragma once

#include "../../network/GameSession.h"
#include "features/dao/ChapterRunDao.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "protocol/ChapterRuns.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"

// On his map, a player whom the server knows to have played before.
struct HomeSession : GameSession {
    HomeSession() { beAtHome(); }
    void beAtHome() {
        using Korvath::GUI::Helpers::GuiInstructorController;
        Runtime::Preferences::set(GuiInstructorController::EQUIP_TUTORIAL_PASSED, 1);
        Runtime::Preferences::set(GuiInstructorController::TALENTS_TUTORIAL_PASSED, 1);
        Runtime::Preferences::set("Language", "English");
        server.tell("hold");
        probe->step();
        profile().SetLevel(2);  // until the server has heard of a run, or the tutorial begins
        probe->run(0.2f);
        server.tell("release");
        ASSERT_TRUE(checkedIn());
        play(1, 5, 30);
        ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
    }
    // A run that reached so many stages.
    void play(int16_t chapter, int32_t stages, int32_t experience, int32_t kills = 0) {
        const auto run = Korvath::makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
        run->chapter = chapter;
        run->heroId = 1;
        run->timepoint = ++played;
        run->expDelta = experience;
        run->enemiesKilled = kills;
        for (int32_t stage = 1; stage <= stages; ++stage) run->stages.push_back(static_cast<int16_t>(stage));
        GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
        sync();
    }
    void sync() {
        bool synced = false;
        GameRegister::Get<Korvath::Network::Controllers::CheckInController>()->BackgroundSyncProgress(
            [&](const auto&) { synced = true; });
        ASSERT_TRUE(until([&] { return synced; }));
    }

    static Korvath::GUI::MainMenu& menu() { return *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }
    std::string text(const std::string& path) const { return probe->object(path)->get<Runtime::Text>()->text(); }
    bool open(const std::string& path) const { return probe->object(path)->active(); }
    // Once a finger can reach it.
    bool tap(const std::string& path) {
        bool tapped = false;
        return until([&] { return tapped = tapped || probe->tap(path); });
    }
    // What was received is looked at, and closed as soon as that can be done.
    void closeRewards() {
        ASSERT_TRUE(until([&] { return open("Dialogs/Rewards"); }));
        ASSERT_TRUE(until([&] {
            probe->tap("Dialogs/Rewards/Panel/TapToClose");
            return !open("Dialogs/Rewards");
        }));
    }

    int32_t played = 0;
};
