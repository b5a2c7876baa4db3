/*
 * Measures what the scene's own machinery costs per frame: components, tweens, routines, pooled
 * trees and signals. Most scenes are filled first and then handed to playFrames(), which times the
 * frames, counts allocations and clears the world. The benchmarks that don't use it but change the
 * world clear it themselves, because the world is shared and what stayed would slow the next one.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "Allocations.h"
#include "runtime/base/Signal.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Routine.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

// Does next to nothing, so that the time is that of calling the components and not of their work.
struct Counter : Component {
    void onFrame() override { ++frames; }
    int frames = 0;
};

// Has no end of its own; it goes when the world is cleared.
Routine everyFrame() {
    while (true) co_await nextFrame();
}

Routine waitShort(float wait) { co_await seconds(wait); }

// Starts a second routine and ends after it, so each of these stands for two.
Routine waitForAnother(float wait) {
    const RoutineHandle other = start(Scene::persistentHost(), waitShort(wait));
    co_await ended(other);
}

Routine waitLong() { co_await seconds(1e9f); }

// Expects a filled scene and leaves an empty one. The two frames before the count let objects,
// tweens and routines get started, so that the allocations are those of a scene already running.
void playFrames(benchmark::State& state) {
    World::frame(0.01f);
    World::frame(0.01f);
    const size_t before = allocations();
    for (auto _ : state) World::frame(1e-4f);
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
    World::clear();
}

void FrameOfAFullScene(benchmark::State& state) {
    for (int i = 0; i < 500; ++i) {
        SceneObject& object = Scene::create("object");
        for (int component = 0; component < 10; ++component) object.add<Counter>();
        // So long a duration keeps the tween from ending during the measurement; the same holds
        // for waitLong().
        moveLocal(object, {1, 2, 3}, 1e6f).play();
    }
    // Half of the routines are resumed in each frame and half only wait, 100 of each.
    for (int i = 0; i < 200; ++i) start(Scene::persistentHost(), i % 2 ? everyFrame() : waitLong());
    playFrames(state);
}
BENCHMARK(FrameOfAFullScene)->Unit(benchmark::kMicrosecond);

void FrameOfComponents(benchmark::State& state) {
    SceneObject& object = Scene::create("object");
    for (int i = 0; i < 5000; ++i) object.add<Counter>();
    playFrames(state);
}
BENCHMARK(FrameOfComponents)->Unit(benchmark::kMicrosecond);

void FrameOfTweens(benchmark::State& state) {
    for (int i = 0; i < 500; ++i) moveLocal(Scene::create("object"), {1, 2, 3}, 1e6f).play();
    playFrames(state);
}
BENCHMARK(FrameOfTweens)->Unit(benchmark::kMicrosecond);

void FrameOfRoutines(benchmark::State& state) {
    for (int i = 0; i < 200; ++i) start(Scene::persistentHost(), everyFrame());
    playFrames(state);
}
BENCHMARK(FrameOfRoutines)->Unit(benchmark::kMicrosecond);

// Each waits for one of its own, and all are over in the same frame.
void WaitsThatEndTogether(benchmark::State& state) {
    for (auto _ : state) {
        // The frame of 1e-3 is longer than the wait of 1e-4, so one frame is enough to end them
        // all. An argument of 1000 means 2000 routines, and starting them is part of the time.
        for (int i = 0; i < state.range(0); ++i) start(Scene::persistentHost(), waitForAnother(1e-4f));
        World::frame(1e-3f);
    }
    World::clear();
}
BENCHMARK(WaitsThatEndTogether)->Range(1000, 16000)->Unit(benchmark::kMicrosecond);

// What a pool does with its copies of 20 objects and 40 components.
void TakeAndReturnTrees(benchmark::State& state) {
    SceneObject& pool = Scene::create("pool");
    std::vector<SceneObject*> trees;
    for (int i = 0; i < state.range(0); ++i) {
        SceneObject& tree = *trees.emplace_back(&Scene::create("tree"));
        for (int part = 0; part < 20; ++part) {
            SceneObject& child = Scene::create("part");
            child.setParent(&tree);
            child.add<Counter>();
            child.add<Counter>();
        }
        tree.setActive(false);
        tree.setParent(&pool);
    }
    // All trees are out before the first goes back, as when a pool is emptied. Each round ends as
    // it began, with the trees inactive beneath the pool, so the iterations are alike.
    for (auto _ : state) {
        for (SceneObject* tree : trees) {
            tree->setParent(nullptr, Keep::Local);
            tree->setActive(true);
        }
        for (SceneObject* tree : trees) {
            tree->setParent(&pool, Keep::Local);
            tree->setActive(false);
        }
    }
    // An item is one tree taken and returned, which makes the runs with 10 and 1000 trees
    // comparable.
    state.SetItemsProcessed(state.iterations() * state.range(0));
    World::clear();
}
BENCHMARK(TakeAndReturnTrees)->Arg(10)->Arg(1000);

void RaiseToAHundredListeners(benchmark::State& state) {
    Signal<int> signal;
    int sum = 0;
    for (int i = 0; i < 100; ++i) signal.add([&sum](int value) { sum += value; });
    for (auto _ : state) signal.raise(1);
    // The listeners' only effect is on sum, so using it keeps their work from being dropped.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(RaiseToAHundredListeners);

}  // namespace
}  // namespace Runtime
