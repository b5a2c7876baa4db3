#include <benchmark/benchmark.h>

#include "game/config/ChapterDef.h"
#include "game/run/ChapterPassManager.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"

namespace {

// All that the statistics server and the marketing services are told of a cleared stage, as far as its frame pays for
// it.
void tellOfAClearedStage(benchmark::State& state) {
    Runtime::Options options;
    options.assets = KORVATH_ASSETS;
    Runtime::Probe probe(options);
    probe.run(0.5f);
    Korvath::Game::Config::ChapterStagesDef stages;
    stages.stageType = Korvath::Game::Config::Chapter::StageType::Default;
    auto& listeners = *Korvath::GameRegister::Get<Korvath::Game::Utils::ChapterPassManager>();
    for (auto _ : state) {
        listeners.OnStageCleared(stages, 3, "Meadow3", 21.5f);
        state.PauseTiming();
        probe.run(0.1f);
        state.ResumeTiming();
    }
}
BENCHMARK(tellOfAClearedStage)->Unit(benchmark::kMicrosecond)->Iterations(3000);

}  // namespace
