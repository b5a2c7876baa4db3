/*
 * Times the battle pass window with a season of 60 tiers: its opening up to the first frame, and
 * frames while its list scrolls. Season prepares both by starting the program in a temporary
 * folder, lifting the player past the tutorial and giving the controller a season and a pass. The
 * window is then reached through the registry.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "../../tests/common/Consent.h"
#include "data/UserProfile.h"
#include "features/rewards/BattlePassController.h"
#include "gui/battlepass/BattlePassWindow.h"
#include "gui/menu/MainMenu.h"
#include "protocol/BattlePass.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using namespace Korvath;
using namespace Generated::Korvath::Battlepass::Model;

// Removes its folder when it goes. As a member above the probe it is destroyed after it, so the
// program has shut down by then.
struct Folder {
    ~Folder() { std::filesystem::remove_all(path); }
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("korvath-season-" + std::to_string(getpid()));
};

// A player on his map, in the middle of a long season; nothing is drawn.
struct Season {
    Season() {
        // Comes before the first frame, so that the question of consent does not stand in the way
        // of the map.
        answerConsent();
        probe.step();
        GameRegister::Get<Model::UserProfile>()->SetLevel(6);  // past the tutorial
        probe.run(1);
        const auto season = makeShared<BattleSeason>();
        season->id = "bench";
        // The task needs a value before its type can be set through it.
        season->task = BattleTask();
        season->task->type = BattleTaskType::KILL_ENEMY;
        for (int i = 0; i < 60; ++i) {
            const auto tier = makeShared<BattlePassTier>();
            // With 100 for a tier, the progress of 3050 set below means 30 tiers done and 50
            // points into the next.
            tier->amount = 100;
            tier->baseAward = "COINS:150";
            tier->silverAward = "RANDOM_SCROLL:6";
            tier->goldAward = "RANDOM_WEAPON:{chances:[RARE:60, EPIC:40]}";
            season->tiers.push_back(tier);
        }
        const auto pass = makeShared<BattlePassStructure>();
        pass->seasonId = season->id;
        pass->taskProgress = 3050;
        auto& controller = *GameRegister::Get<Network::Controllers::BattlePassController>();
        // The season goes in first, since the pass refers to it by its id.
        controller.InitBattleSeason(season);
        controller.InitBattlePass(pass);
        probe.run(1);
    }

    Runtime::Options options() {
        Runtime::Options options;
        options.assets = KORVATH_ASSETS;
        options.data = folder.path;
        return options;
    }
    Folder folder;
    // options() reads folder.path, so folder has to be declared before this member.
    Runtime::Probe probe{options()};
    GUI::BattlePass::BattlePassWindow& window() {
        return *GameRegister::Get<GUI::AppMenu>()->mainMenu->battlePassWindow;
    }
};

void openTheSeason(benchmark::State& state) {
    Season season;
    for (auto _ : state) {
        season.window().Show();
        // The clock covers Show and the first frame after it; the rest of the opening and the
        // closing run while it is paused.
        season.probe.step();
        state.PauseTiming();
        season.probe.run(1);
        // Without hiding it, the next Show would meet a window that is already open.
        season.window().Hide();
        season.probe.run(1);
        state.ResumeTiming();
    }
}
BENCHMARK(openTheSeason)->Unit(benchmark::kMillisecond);

void scrollTheSeason(benchmark::State& state) {
    Season season;
    season.window().Show();
    // Lets the opening finish, so that it does not mix with the scrolling.
    season.probe.run(2);
    auto& road = *season.window().object().below<Runtime::ScrollArea>();
    float place = 0;
    for (auto _ : state) {
        // Goes from one end to the other in about 250 frames and then jumps back to the start, so
        // the loop can run for any number of iterations.
        place = place < 1 ? place + 0.004f : 0;  // a tier in four frames
        road.setVertical(place);
        season.probe.step();
    }
}
BENCHMARK(scrollTheSeason)->Unit(benchmark::kMillisecond);

}  // namespace
