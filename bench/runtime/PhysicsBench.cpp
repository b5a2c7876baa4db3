/*
 * Times four jobs of the physics and navigation code: moving bodies and finding their contacts,
 * casting rays, building walkable ground, and walking on it. Every benchmark furnishes the world
 * before its timed loop and clears it afterwards, so the next one does not inherit its objects.
 * The generator is seeded with 5 before anything is placed, which gives each run the same layout
 * to work on.
 */
#include <benchmark/benchmark.h>

#include "runtime/base/Random.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/physics/Physics.h"
#include "runtime/physics/PhysicsWorld.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

using namespace Runtime;

namespace {

SceneObject& at(Vector3 place, const char* layer = "default") {
    SceneObject& object = Scene::create("Thing");
    object.setPosition(place);
    // A name that has no layer ends up on layer 0 instead of failing.
    object.setLayer(Layers::named(layer).value_or(0));
    return object;
}

Vector3 somewhere() { return {Random::range(-4.5f, 4.5f), 0, Random::range(-5.5f, 5.5f)}; }

// An arena of 10 × 12 with a border and some boxes in it.
void furnish(int boxes) {
    Random::seed(5);
    for (const float side : {-1.0f, 1.0f}) {
        at({side * 5.5f, 0, 0}, "borders").add<BoxCollider>().size = {1, 4, 14};
        at({0, 0, side * 6.5f}, "borders").add<BoxCollider>().size = {12, 4, 1};
    }
    // Counts from 4 because the borders above are part of the number: furnish(60) makes 4 borders
    // and 56 boxes.
    for (int i = 4; i < boxes; ++i) at(somewhere(), "walls").add<BoxCollider>().size = {0.8f, 2, 0.8f};
}

void Movers(benchmark::State& state) {
    furnish(60);
    for (int i = 0; i < 250; ++i) {
        SceneObject& object = at(somewhere(), i % 2 ? "heroMissile" : "monsterMissile");
        object.add<SphereCollider>().radius = 0.1f;
        object.add<Body>().velocity = Vector3{Random::range(-1, 1), 0, Random::range(-1, 1)}.normalized() * 8;
    }
    for (auto _ : state) {
        // Bodies move first, so the contacts are looked for at their new places.
        PhysicsWorld::instance().moveBodies(1.0f / 60);
        PhysicsWorld::instance().findContacts();
    }
    World::clear();
}
BENCHMARK(Movers)->Unit(benchmark::kMicrosecond);

void Rays(benchmark::State& state) {
    furnish(60);
    // One iteration casts 1,000 rays, so the reported time is for a thousand of them.
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i)
            benchmark::DoNotOptimize(
                Physics::ray({}, {Random::range(-1, 1), 0, Random::range(-1, 1)}, 20, Physics::EVERYTHING));
    World::clear();
}
BENCHMARK(Rays)->Unit(benchmark::kMicrosecond);

SceneObject& arena() {
    Random::seed(5);
    SceneObject& surface = Scene::create("Surface");
    const auto box = [&](Vector3 place, Vector3 size, float turn) -> BoxCollider& {
        SceneObject& object = at(place);
        object.setParent(&surface);
        object.setAngles({0, turn, 0});
        auto& shape = object.add<BoxCollider>();
        shape.size = size;
        return shape;
    };
    // With its centre at -0.5 and a height of 1, the floor has its top at y = 0, the height at
    // which walkers are placed.
    box({0, -0.5f, 0}, {10, 1, 12}, 0).walking = Walking::Ground;
    for (int i = 0; i < 20; ++i) box(somewhere(), {0.8f, 2, 0.8f}, Random::range(0, 90));
    return surface;
}

void BuildGround(benchmark::State& state) {
    SceneObject& surface = arena();
    for (auto _ : state) Navigation::build(surface);
    World::clear();
}
BENCHMARK(BuildGround)->Unit(benchmark::kMicrosecond);

void Walkers(benchmark::State& state) {
    Navigation::build(arena());
    std::vector<Walker*> walkers;
    for (int i = 0; i < 50; ++i) walkers.push_back(&at(somewhere()).add<Walker>());
    int frame = 0;
    for (auto _ : state) {
        // Fires at frames 0, 60, 120 and so on: all 50 walkers get new destinations in one
        // iteration, and the average spreads that cost over sixty.
        if (frame++ % 60 == 0)
            for (Walker* walker : walkers) walker->setDestination(somewhere());
        walkAll(1.0f / 60);
    }
    World::clear();
}
BENCHMARK(Walkers)->Unit(benchmark::kMicrosecond);

}  // namespace
