/*
 * Times an Arena from two sides: a frame with 0 or 50 monsters, where 0 gives the cost of the bare
 * field, and the filling of a stage with 30.
 */
#include <benchmark/benchmark.h>

#include "Arena.h"
#include "runtime/base/Random.h"

namespace {

void frameOfMonsters(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    Arena arena(count);
    // Seeded before begin(), so that random choices made while placing the monsters repeat too.
    Runtime::Random::seed(7);
    arena.begin(count);
    arena.probe.run(3);  // until all are awake
    for (auto _ : state) arena.probe.step();
}
BENCHMARK(frameOfMonsters)->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

void populateStage(benchmark::State& state) {
    constexpr int MONSTERS_OF_A_STAGE = 30;
    Arena arena(MONSTERS_OF_A_STAGE);
    for (auto _ : state) {
        arena.begin(MONSTERS_OF_A_STAGE);
        state.PauseTiming();
        // The next begin() needs the old stage gone and its objects back in the pools.
        arena.end();
        arena.probe.step();
        state.ResumeTiming();
    }
}
BENCHMARK(populateStage)->Unit(benchmark::kMicrosecond);

}  // namespace
