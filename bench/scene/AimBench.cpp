/*
 * Times EnemyScanner::Scan for a hero at the origin, with monsters set around him in a spiral and
 * wall blocks strewn at random. The agents are made by a local game and attached to scene objects,
 * and one frame runs before the first scan.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "data/HeroParams.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/HeroBehaviour.h"
#include "scene/controls/EnemyScanner.h"

namespace {

using namespace Runtime;

SceneObject& put(const char* layer, Vector3 place) {
    SceneObject& object = Scene::create(layer);
    object.setPosition(place);
    // Throws if there is no such layer, so a wrong name stops the benchmark instead of skewing it.
    object.setLayer(Layers::named(layer).value());
    return object;
}

Vector3 somewhere() { return {Random::range(-6.0f, 6.0f), 0, Random::range(-10.0f, 10.0f)}; }

// One look around among 50 monsters and 60 blocks. The nearest comes last, so that each of them costs a ray.
void Aim(benchmark::State& state) {
    Options options;
    options.assets = KORVATH_ASSETS;
    options.scene = "";
    Probe probe(options);
    // Seeded just before the blocks are placed, so they stand in the same spots on every run.
    Random::seed(5);
    Drund::KorvathGame game;
    Korvath::Model::Agents::CreatureDef def;
    for (int i = 0; i < 60; ++i) put("walls", somewhere()).add<BoxCollider>().size = {1, 2, 1};
    for (int i = 0; i < 50; ++i) {
        // The first monster stands 10 away and the last 10 - 0.15 × 49 = 2.65. Each is turned 2.4
        // radians from the one before, close to the golden angle, which spreads them over all
        // directions.
        const float distance = 10 - 0.15f * static_cast<float>(i), way = static_cast<float>(i) * 2.4f;
        SceneObject& body = put("monster", {distance * std::sin(way), 0, distance * std::cos(way)});
        body.setTag("Enemy");
        body.add<CapsuleCollider>().trigger = true;
        body.add<Client::Engine::Behaviours::AiCreatureBehaviour>().SetAgent(
            game.Make<Drund::Agents::AiCreature>(def, nullptr));
        // Switched off, like the hero's view below, so that the behaviour's own frame logic stays
        // out of the picture; the agent remains attached.
        body.get<Client::Engine::Behaviours::AiCreatureBehaviour>()->setEnabled(false);
    }
    SceneObject& hero = put("hero", {});
    auto& view = hero.add<Client::Engine::HeroBehaviour>();
    view.SetAgent(game.Make<Drund::Agents::Hero>(std::make_shared<Korvath::Model::Agents::HeroParams>()));
    view.setEnabled(false);
    auto& scanner = hero.add<Korvath::Controls::Scan::EnemyScanner>();
    probe.step();
    for (auto _ : state) scanner.Scan();
}
BENCHMARK(Aim)->Unit(benchmark::kMicrosecond);

}  // namespace
