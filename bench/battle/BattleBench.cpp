/*
 * Measures two loads on an Arena: a whole frame with monsters and missiles under way, and a
 * thousand damage calls in a row. Both set up their fight and run it for a while before the timed
 * loop, so that the cost of first use stays out of the result. The frame benchmark also reports
 * heap allocations per frame.
 */
#include <benchmark/benchmark.h>

#include "../runtime/Allocations.h"
#include "Arena.h"
#include "battle/AiCreature.h"
#include "battle/Missile.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamageNotifier.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/skills/SkillDef.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Canvas.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using Korvath::Model::Skills::MissileDef;
using Runtime::SceneObject;
namespace Effects = Korvath::Model::Effects;

// So large that effects and missiles made before the loop are still there at its last frame.
constexpr float LONG = 1e6f;

void shoot(Arena& arena, const MissileDef& def, Drund::Agent& spawner) {
    auto& view = *arena.stage->maker.CreateMissile(def, *arena.hero, spawner, 1, false, nullptr);
    // A unit vector along the ground: 0.36 + 0.64 = 1. It is set before the movement is made from
    // the view and before the missile is initialised again.
    view.missile->direction = {0.6, 0, 0.8};
    view.missile->movement = Korvath::Game::Movement::MissileMovementFactory::MakeMovement(view);
    view.ReInitMissile();
}

// 50 monsters with two effects each, and 200 missiles on their way, half of them flying by themselves.
void battleFrame(benchmark::State& state) {
    Arena arena(50);
    arena.begin(50);
    const auto& monsters = arena.stage->game.GetCreatures();
    for (auto* monster : monsters) {
        monster->effects->Add(std::make_shared<Effects::SlowdownEffect>(LONG, 0.5f));
        monster->effects->Add(std::make_shared<Effects::PeriodicImmunityEffect>(LONG));
    }
    MissileDef plain, circling;
    plain.templateName = "Seed";
    circling.templateName = "Orbiter";
    circling.movementType = "CircleMissileMovement";
    // Hardly any speed, no hits on creatures and a huge lifetime keep the number of missiles the
    // same from frame to frame.
    plain.speed = circling.speed = 0.001f;
    plain.ignoresCreatures = circling.ignoresCreatures = true;
    plain.maxLifetime = circling.maxLifetime = LONG;
    // Four missiles go to a monster, two of either kind: 0 to 3 start from monster 0, and 199 from
    // monster 49. Fewer than 50 monsters would make the index run past the end.
    for (int i = 0; i < 200; ++i) shoot(arena, i % 2 ? plain : circling, *monsters[static_cast<size_t>(i / 4)]);
    arena.probe.run(3);

    // Read after the warm-up, so setting up does not count; the counter then divides the
    // difference by the number of iterations.
    const size_t before = allocations();
    for (auto _ : state) arena.probe.step();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(battleFrame)->Unit(benchmark::kMicrosecond);

void thousandHits(benchmark::State& state) {
    Arena arena(5);
    arena.begin(5);
    SceneObject& camera = Runtime::Scene::create("Camera");
    camera.setTag("MainCamera");
    camera.add<Runtime::Camera>();
    SceneObject& overlay = Runtime::Scene::create("Overlay");
    overlay.add<Runtime::Canvas>();
    auto& numbers = Runtime::Scene::create("Numbers").add<Korvath::Utils::ObjectPool>();
    numbers.source = Runtime::Resources::objectTemplate("Gui/DamageNumbers");
    // The notifier gets its overlay and its pool before the first hit, so that the hits below can
    // show their numbers.
    GameRegister::Get<Korvath::Damage::DamageNotifier>()->Init(&overlay, &numbers);

    auto& target = *arena.stage->game.GetCreatures().front();
    // Enough for two million passes of 1000 hits at 1 each, and still within a 32-bit int.
    target.hp = Korvath::Model::Common::ParamValue(2'000'000'000);
    const auto hitAll = [&] {
        for (int i = 0; i < 1000; ++i)
            Korvath::Model::Damage::DamageController::CreatureDamage(
                {.source = arena.hero, .target = &target, .value = 1}, true);
    };
    // Runs 3.2 seconds in coarse steps of 0.1, about 32 frames, for the numbers to vanish.
    const auto untilGone = [&] { arena.probe.run(3.2f, 0.1f); };
    hitAll();  // the pools have their size then
    untilGone();
    for (auto _ : state) {
        hitAll();
        // Clearing away is not part of the price of a hit, but without it the numbers of one pass
        // would still be there in the next.
        state.PauseTiming();
        untilGone();
        state.ResumeTiming();
    }
}
BENCHMARK(thousandHits)->Unit(benchmark::kMicrosecond);

}  // namespace
