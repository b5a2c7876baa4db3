/*
 * Brings the game up under the name "boot" and checks its console, its units of time and what
 * survives a change of scene. A second fixture starts from "no-data" and expects the program to
 * quit. StartUp takes the first step in its constructor, whereas BrokenStartUp leaves it to the
 * test.
 */
#include <gtest/gtest.h>

#include "../common/PlayTest.h"
#include "app/ApplicationManager.h"
#include "common/TimeUtils.h"
#include "runtime/scene/Scene.h"
#include "services/GameRegister.h"

namespace {

class StartUp : public PlayTest {
protected:
    StartUp() : PlayTest("boot", KORVATH_ASSETS) { probe->step(); }
};

TEST_F(StartUp, BringsTheGameUp) {
    ASSERT_TRUE(Korvath::GameRegister::Self());
    EXPECT_TRUE(Runtime::Scene::one<Korvath::ApplicationManager>()->IsInitialized());
    for (const auto& entry : probe->console()) {
        const bool noServer = entry.message.starts_with("NetworkMonitor: ");  // tells so as early as it can
        // Kinds are compared by their order: what ranks below Error may stand in the console.
        EXPECT_TRUE(noServer || entry.kind < Runtime::Console::Kind::Error) << entry.message;
    }
}

TEST_F(StartUp, KnowsTheUnitsOfTime) {
    using Korvath::Utils::TimeUtils::LongStringTime;
    // 93784 is 86400 + 2 × 3600 + 3 × 60 + 4; the parts after the days have two digits.
    EXPECT_EQ(LongStringTime(93784, true, true, true, true),
              say("1 {DaysShort} 02 {HoursShort} 03 {MinutesShort} 04 {SecondsShort}"));
}

TEST_F(StartUp, OutlivesAChangeOfScene) {
    const auto loading = Runtime::Scene::load("MainMenu");
    EXPECT_TRUE(probe->runUntil([&] { return loading.done(); }));
    EXPECT_TRUE(Korvath::GameRegister::Self());
    EXPECT_TRUE(Runtime::Scene::find("Ticker"));
}

class BrokenStartUp : public PlayTest {
protected:
    BrokenStartUp() : PlayTest("no-data") {}
};

TEST_F(BrokenStartUp, EndsTheProgramAndNamesTheStep) {
    probe->step();
    EXPECT_TRUE(probe->app().quitting());
    EXPECT_EQ(lines("its step \"design data\" failed"), 1);
}

}  // namespace
