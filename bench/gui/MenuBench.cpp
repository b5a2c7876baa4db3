/*
 * Times the main menu: starting up, resting on the map, refreshing, changing tabs, opening popups
 * and drawing. Home brings the game to the map with a saved player and removes its directory in
 * the end. Where the average would hide a stutter, the thread time of the slowest frame goes into
 * a counter beside the library's own time.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>
#include <memory>

#include "../../tests/common/Consent.h"
#include "../runtime/Allocations.h"
#include "../runtime/DrawnFrames.h"
#include "../runtime/ThreadTime.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::GameRegister;
using Korvath::GUI::MainMenu;
using Screen = MainMenu::MainMenuScreenIndex;

const std::string MAP = "Menu/Tabs/Map/Content/", PLAY = MAP + "Play";

// A player who has come home, on the disk and on the map. Nothing is drawn, and there is no server.
struct Home {
    // The profile is persisted before the constructor ends, so that a later start() on the same
    // directory finds this player and not a new one. startTheGame relies on this.
    Home() {
        start();
        answerConsent();
        probe->step();
        auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
        profile.SetExperience(10);
        profile.SetCoins(100'000);
        GameRegister::Get<Korvath::Dao::UserProfileDao>()->Persist();
        probe->run(1);
        GameRegister::Get<Korvath::GUI::Helpers::GuiInstructorController>()->FinishTutorial();
        probe->run(2);
    }
    // The game is ended first, so that the directory goes only when no probe is left to work in
    // it.
    ~Home() {
        probe.reset();
        std::filesystem::remove_all(data);
    }
    // The reset has to come first: make_unique would otherwise build the new probe while the old
    // one was still alive. On the first call there is none, and the reset does nothing.
    void start() {
        probe.reset();
        probe = std::make_unique<Runtime::Probe>(Runtime::Options{.data = data, .assets = KORVATH_ASSETS});
    }
    // Looked up on each call, since start() replaces the game and a kept reference would point
    // into the old one.
    MainMenu& menu() { return *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }
    // The slowest of the frames that follow, in milliseconds.
    double slowest(int frames = 40) {
        double most = 0;
        for (int i = 0; i < frames; ++i) {
            const double began = threadTime();
            probe->step();
            most = std::max(most, threadTime() - began);
        }
        return most * 1000;
    }

    // The name is the same for each Home, so two of them must not live at the same time.
    const std::filesystem::path data = std::filesystem::temp_directory_path() / "korvath-menu-bench";
    std::unique_ptr<Runtime::Probe> probe;
};

// From the program's start to a Play that can be tapped.
void startTheGame(benchmark::State& state) {
    Home home;
    for (auto _ : state) {
        home.start();
        // At least one frame is played, and the iteration ends with the first frame after which
        // Play is visible.
        do home.probe->step();
        while (!home.probe->visible(PLAY));
    }
}
BENCHMARK(startTheGame)->Unit(benchmark::kMillisecond)->UseRealTime();

void restOnTheMap(benchmark::State& state) {
    Home home;
    // Taken after Home is built, so that its allocations don't count. The difference is divided by
    // the iterations and gives the allocations per frame.
    const size_t before = allocations();
    for (auto _ : state) home.probe->step();
    state.counters["allocations"] =
        static_cast<double>(allocations() - before) / static_cast<double>(state.iterations());
}
BENCHMARK(restOnTheMap)->Unit(benchmark::kMicrosecond);

void refreshTheMenu(benchmark::State& state) {
    Home home;
    for (auto _ : state) home.menu().UpdateAllParameters(true, true);
}
BENCHMARK(refreshTheMenu)->Unit(benchmark::kMicrosecond);

// There and back; what counts is the slowest frame of all.
void changeTabs(benchmark::State& state) {
    Home home;
    double most = 0;
    for (auto _ : state)
        for (const Screen screen : {Screen::BANK, Screen::EQUIPMENTS, Screen::TALENTS, Screen::SETTINGS, Screen::MAP}) {
            // The map comes last, so each round starts from where the first one did. After each
            // change 40 frames are played within the timed loop, so the reported time is that of
            // 200 frames, and the counter tells of the worst one.
            home.menu().GoToScreen(screen, false);
            most = std::max(most, home.slowest());
        }
    state.counters["slowest ms"] = most;
}
BENCHMARK(changeTabs)->Iterations(5)->Unit(benchmark::kMillisecond);

// By the map's buttons, each for the first time.
void openPopups(benchmark::State& state) {
    static const char* const BUTTONS[] = {"Chapter", "Sides/Left/Rewards/Button"};
    double most = 0;
    for (auto _ : state) {
        // A popup can be opened for the first time only once per game, so each iteration gets a
        // new Home, built while the clock stands.
        state.PauseTiming();
        Home home;
        state.ResumeTiming();
        const double began = threadTime();
        home.probe->tap(MAP + BUTTONS[state.range(0)]);
        // The tap is weighed like a frame, as its own work may be the longest. The braces fix the
        // order from left to right: the tap's time is taken before slowest() plays its 40 frames.
        most = std::max({most, (threadTime() - began) * 1000, home.slowest()});
    }
    state.counters["slowest ms"] = most;
}
BENCHMARK(openPopups)->Arg(0)->Arg(1)->Iterations(3)->Unit(benchmark::kMillisecond);

void drawTheMap(benchmark::State& state) {
    // Set before measureDrawnFrames opens its window.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Home home;
    Runtime::measureDrawnFrames(state);
}
BENCHMARK(drawTheMap)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
