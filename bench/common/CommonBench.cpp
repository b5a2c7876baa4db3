/*
 * Measures shared helpers one by one: logging from one or eight threads, a pool of scene copies, a
 * search in a sorted list and a random choice with exclusions. Input is built before the timed
 * loops, and results without a reader pass through DoNotOptimize, or the compiler could drop the
 * work.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "common/ArrayUtils.h"
#include "common/MobileLogger.h"
#include "common/ObjectPool.h"
#include "common/RandomUtils.h"
#include "runtime/base/Files.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"

namespace {

using namespace Quorvane::Collections;
using Korvath::Utils::ObjectPool;
using Quorvane::Logging::MobileLogger;

void logEntries(benchmark::State& state) {
    for (auto _ : state) MobileLogger::log("Chapter 12: the hero has entered stage 7");
    // One thread flushes for the rest, after the loop, so the flush is not timed.
    if (state.thread_index() == 0) MobileLogger::flush();
}
BENCHMARK(logEntries)->Threads(1)->Threads(8)->UseRealTime();

// A program whose only asset is a figure of 20 objects.
Runtime::Options withFigure() {
    Runtime::Options options;
    options.data = options.assets = std::filesystem::temp_directory_path() / "korvath-bench";
    options.scene.clear();
    std::string limbs;
    // A limb starts with its comma, and substr(1) below cuts off the first one to leave a valid
    // list. The 19 limbs and their root make the 20 objects.
    for (int i = 0; i < 19; ++i) limbs += R"(,{"name":"Limb","parts":[{"type":"Runtime.MeshRenderer"}]})";
    Runtime::Files::makeFolders(options.assets);
    Runtime::Files::replace(options.assets / "Figure.json",
                            R"({"name":"Figure","children":[)" + limbs.substr(1) + "]}");
    return options;
}

void takeAndReturnCopies(benchmark::State& state) {
    const Runtime::Probe probe(withFigure());
    auto& pool = Runtime::Scene::create("pool").add<ObjectPool>();
    pool.source = Runtime::Resources::objectTemplate("Figure");
    std::vector<Runtime::SceneObject*> taken(state.range(0));
    for (auto _ : state) {
        // The whole batch is out before the first copy goes back, so the pool has to serve that
        // many at once; returning them one by one would keep reusing a single copy.
        for (auto& copy : taken) copy = pool.GetObject();
        for (auto* copy : taken) pool.ReturnObject(copy);
    }
    // One item is a copy taken and returned, which makes the rates for 10 and 1000 comparable.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(takeAndReturnCopies)->Arg(10)->Arg(1000);

void findInSortedList(benchmark::State& state) {
    std::vector<int> ids(state.range(0));
    for (int i = 0; i < static_cast<int>(ids.size()); ++i) ids[i] = 3 * i;
    int wanted = 0;
    for (auto _ : state) {
        // Jumps about so that neighbouring searches differ. With 50 ids the range is 150 and the
        // search goes for 119, 88, then 57: the first two are no multiples of 3 and miss, the
        // third sits at index 19.
        wanted = (wanted + 7919) % static_cast<int>(3 * ids.size());
        benchmark::DoNotOptimize(ArrayUtils::indexOf(ids, wanted, [](int item, int id) { return item - id; }));
    }
}
BENCHMARK(findInSortedList)->Arg(50)->Arg(5000);

void pickFreeTile(benchmark::State& state) {
    std::vector<Runtime::Vector3> tiles;
    for (int i = 0; i < 120; ++i) tiles.push_back({static_cast<float>(i % 10), 0, static_cast<float>(i / 10)});
    // Tiles 10 to 29 are two full rows of ten, which leaves 100 of the 120 free.
    const std::vector<Runtime::Vector3> occupied(tiles.begin() + 10, tiles.begin() + 30);
    for (auto _ : state) benchmark::DoNotOptimize(Quorvane::Utils::RandomUtils::GetRandomExcluding(tiles, occupied));
}
BENCHMARK(pickFreeTile);

}  // namespace
