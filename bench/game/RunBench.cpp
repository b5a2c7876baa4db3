/*
 * Times three moments of a run: the change of stage, a frame with pickups in flight and the
 * writing of a save point. For the first and the last, Run starts the whole program in its own
 * data folder, registers a made-up chapter and enters the battle; the pickups make do with the
 * lighter Arena. Work between passes is done while the clock is paused.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <future>

#include "../battle/Arena.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/run/SavePointService.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/PickupMaker.h"
#include "game/run/SceneLoader.h"
#include "runtime/base/Json.h"
#include "runtime/base/Threads.h"
#include "runtime/system/Probe.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;

namespace {

// The last stage lies far beyond what the benchmark is expected to reach, so the chapter does not
// end under it.
constexpr int PIECES = 30, MONSTERS = 20, LAST_STAGE = 100'000;

// A chapter whose stages are all alike.
std::string chapter() {
    std::string pieces, monsters;
    // Pieces stand five to a row on even columns: piece 7 is a Block at x = 7 % 5 * 2 = 4 and y =
    // 1 + 7 / 5 * 2 = 3.
    for (int i = 0; i < PIECES; ++i)
        pieces += Runtime::format(R"({0}{"descriptor":{"id":"{1}"},"position":{"x":{2},"y":{3} },"rotation":{"y":0} })",
                                  i ? "," : "", i % 3 ? "Block" : "Tree", i % 5 * 2, 1 + i / 5 * 2);
    // Monsters take the odd columns 1 to 7 and so share no place with a piece: monster 6 has id
    // 102 and stands at x = 5, y = 3.
    for (int i = 0; i < MONSTERS; ++i)
        monsters += Runtime::format(R"({0}{"monsterId":{1},"position":{"x":{2},"y":{3} } })", i ? "," : "", 101 + i % 5,
                                    1 + i % 4 * 2, 1 + i / 4 * 2);
    return Runtime::format(
        R"({"name":"Chapter1","initialDamageBonusPc":0,"initialHpBonusPc":0,"initialCoinBonusPc":0,"hpGrowthPc":0,
            "coinGrowthPc":0,"xpGrowthPc":0,"height":14,"stageDefs":[{"stageType":"Default","fromStage":0,"toStage":{0},
            "levels":[{"name":"Full","meshes":[{1}],"creatures":[{2}]}]}]})",
        LAST_STAGE, pieces, monsters);
}

struct Run {
    Run() {
        using Korvath::Game::Config::ConfigRepository;
        probe.run(1);
        // Registered after the program has started and before the scene is loaded, which is when
        // the chapter is wanted.
        GameRegister::Get<ConfigRepository>()->AddChapterDef(
            "Chapter1", Korvath::Game::Config::JsonChapterHelper::MakeChapterDef(Runtime::parseJson(chapter())));
        bool entered = false;
        GameRegister::Get<Korvath::Scene::SceneLoader>()->LoadScene(2, [&](bool ok) { entered = ok; });
        // Waits for both the callback and the hero, as code further on relies on the context. The
        // callback writes to a local variable, so the wait must not leave this scope early.
        probe.runUntil([&] { return entered && context().playerHero; });
        probe.run(1);
    }
    ~Run() { std::filesystem::remove_all(data); }

    static Korvath::Game::GameContext& context() { return *GameRegister::Get<Korvath::Game::GameContext>(); }

    // Must stay above probe, whose options use this path.
    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("korvath-run-" + std::to_string(getpid()));
    Runtime::Probe probe{{.data = data, .assets = KORVATH_ASSETS, .seed = 7}};
};

// Behind a door: the old stage goes, the next one stands with everybody in it.
void nextStage(benchmark::State& state) {
    Run run;
    auto& runner = *run.context().levelRunner;
    for (auto _ : state) {
        runner.onStageFinished.raise();
        // Called right after the event, so that the change falls into the timed part and not into
        // a later frame.
        runner.Update();
        state.PauseTiming();
        run.probe.run(0.2f);
        state.ResumeTiming();
    }
    // Shows whether the stage was really filled: with everybody in place it reads 20.
    state.counters["monsters"] = static_cast<double>(run.context().currentGame->GetCreatures().size());
}
BENCHMARK(nextStage)->Unit(benchmark::kMillisecond);

// With 0 it is the frame without them.
void frameOfPickupsInFlight(benchmark::State& state) {
    constexpr int FLIGHT = 20;  // frames in which none arrives
    constexpr Runtime::Vector3 FAR{0, 0, 5};
    Arena arena(0);
    // Needed even without monsters, because it puts the maker into the context that is read next.
    arena.begin(0);
    auto& maker = *Run::context().maker->pickupMaker();
    int left = 0;
    for (auto _ : state) {
        // The first pass sets up, and then 19 more use the same flight, so new coins are made once
        // in 20 frames.
        if (left-- == 0) {
            state.PauseTiming();
            maker.ConsumeAll();
            // Counts in handfuls of MaxCoins, so the total can go a little over the argument; for
            // 0 nothing is made.
            for (int64_t made = 0; made < state.range(0); made += maker.MaxCoins)
                maker.CreateCoins(FAR, maker.MaxCoins, maker.MaxCoins);
            arena.probe.run(3);  // they lie
            maker.CollectAll();
            left = FLIGHT - 1;
            state.ResumeTiming();
        }
        arena.probe.step();
    }
}
BENCHMARK(frameOfPickupsInFlight)->Arg(0)->Arg(300)->Unit(benchmark::kMicrosecond);

// Near the end of a long run.
void writeSavePoint(benchmark::State& state) {
    using Korvath::Common::CurrencyType;
    Run run;
    auto& data = *GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData();
    // Twenty stages of progress give the save point a realistic size: 20 entries in each of the
    // three lists, 20 spears and 40 scrolls.
    for (int16_t stage = 1; stage <= 20; ++stage) {
        data.passedLevelsId.push_back(stage);
        data.passedLayouts.push_back(stage);
        data.abilities.push_back(Korvath::Model::Abilities::AbilityType::Multishot);
        data.AddItem(stage, CurrencyType::SPEAR, 1);
        data.AddScrolls(stage, CurrencyType::RING_SCROLL, 2);
    }
    auto& service = *GameRegister::Get<Korvath::Services::SavePointService>();
    for (auto _ : state) {
        service.Persist(true);
        state.PauseTiming();
        std::promise<void> settled;  // a run writes one every two seconds
        // Queued behind the work of Persist, so that writes do not pile up from pass to pass. The
        // wait also keeps the promise alive until the task has used it.
        Runtime::background([&] { settled.set_value(); });
        settled.get_future().wait();
        state.ResumeTiming();
    }
}
BENCHMARK(writeSavePoint)->Unit(benchmark::kMicrosecond);

}  // namespace
