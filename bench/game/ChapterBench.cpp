#include <benchmark/benchmark.h>

#include "../../tests/common/ChapterPlayer.h"
#include "runtime/base/Time.h"

namespace {

// The first chapter from the splash to its results. "faster": how many times faster than a player could watch it.
void playTheFirstChapter(benchmark::State& state) {
    double played = 0;
    for (auto _ : state) {
        Runtime::Options options;
        options.assets = KORVATH_ASSETS;
        options.seed = 7;
        Runtime::Probe probe(options);
        if (!ChapterPlayer(probe).playToResults()) state.SkipWithError("no results");
        played += Runtime::Time::realTime();
    }
    state.counters["faster"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(playTheFirstChapter)->Unit(benchmark::kSecond)->Iterations(3)->UseRealTime();

}  // namespace
