/*
 * Times the reading of definitions from JSON, once for the complete set and once for a single
 * chapter.
 */
#include <benchmark/benchmark.h>

#include "battle/CreatureDef.h"
#include "data/JsonConfigLoader.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterHelper.h"
#include "game/config/JsonConfigResolver.h"

namespace {

using namespace Korvath::Game::Config;

// What each start does before the game knows a weapon or a creature.
void readAllDefinitions(benchmark::State& state) {
    for (auto _ : state) {
        // A repository of its own for each pass: it starts empty, and the registered one is left
        // alone.
        ConfigRepository repository;
        JsonConfigResolver::ProcessAll(repository);
        benchmark::DoNotOptimize(repository.GetCreatures().size());
    }
}
BENCHMARK(readAllDefinitions)->Unit(benchmark::kMillisecond);

void readAChapter(benchmark::State& state) {
    // The returned owner is a temporary, so letting go of the chapter is timed as well.
    for (auto _ : state) benchmark::DoNotOptimize(JsonChapterHelper::LoadChapterDef("Chapter5").get());
}
BENCHMARK(readAChapter)->Unit(benchmark::kMillisecond);

}  // namespace
