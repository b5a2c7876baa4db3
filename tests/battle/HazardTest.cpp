/*
 * Plays hazards against a hero and a monster in a running stage and measures what they do by the
 * health lost. Zones are built in code by add(), or taken from a pool or from the shipped
 * templates, and then time is played up to just before and just after the moment something is due.
 * Most of the cases therefore depend on the order and length of the play() calls, which add up
 * within a test. The last two fixtures load real assets and a scene without a stage, and look for
 * logged errors.
 */
#include "Battle.h"
#include "battle/effects/TemporalEffects.h"
#include "common/ObjectPoolContainer.h"
#include "game/run/PickupBehaviour.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Resources.h"
#include "scene/hazards/DamageZoneMovement.h"
#include "scene/hazards/DamageZones.h"
#include "scene/hazards/RollingSaw.h"
#include "scene/hazards/Spikes.h"
#include "scene/missiles/MissileBehaviour.h"

namespace {

using namespace Korvath::Game::Behaviours::Obstacles;
using Korvath::Model::Effects::StunEffect;
using Runtime::Vector3;

struct Hazards : Battle {
    // Enough health to outlive every hit here, so that lost() can add up the damage of a whole
    // test.
    Hazards() { hero.hp = Korvath::Model::Common::ParamValue(100000); }

    template <class T>
    T& add(Vector3 at, float radius = 1) {
        SceneObject& object = Runtime::Scene::create("Hazard");
        object.setLayer(Runtime::Layers::named("zone").value());
        object.setPosition(at);
        // The collider and its radius are in place before the hazard component is added, so the
        // hazard can find them from its start.
        object.add<Runtime::SphereCollider>().radius = radius;
        return object.add<T>();
    }
    // Settings made after add() may come too late for a zone that has already begun. Switching it
    // off and on makes it begin again with them.
    static void restart(Runtime::Component& zone) {
        zone.setEnabled(false);
        zone.setEnabled(true);
    }
    int32_t lost() const { return 100000 - hero.hp.value; }

    AiCreature& monster = addMonster(4, 5);
};

TEST_F(Hazards, HurtWhoeverStandsInThem) {
    auto& pool = Runtime::Scene::create("Zones").add<Korvath::Utils::ObjectPool>();
    pool.source = Runtime::Resources::objectTemplate("Battle/Zone");
    SceneObject& object = *pool.GetObject();
    auto& zone = *object.get<DamageZone>();
    zone.damageFactor = 0.3f;
    zone.damagePeriod = 1;
    zone.SetEffectOnDamage(std::make_shared<StunEffect>(9.0f));
    play(0.1f);
    EXPECT_EQ(lost(), 38);  // 37.5 goes to the even 38
    EXPECT_TRUE(hero.effects->HasEffect("Stun"));
    play(1);
    EXPECT_EQ(lost(), 2 * 38);
    // 1.1 s have passed, with hits at the start and after one period. Without his collider the
    // hero is out of reach, and the time away must not be charged when he returns.
    heroView.EnableCollider(false);
    play(1.5f);
    EXPECT_EQ(lost(), 2 * 38);
    heroView.EnableCollider(true);
    play(0.1f);
    EXPECT_EQ(lost(), 3 * 38);
    play(2.4f);
    EXPECT_FALSE(object.active());
    // A spent zone is switched off, not destroyed, so the pool hands out the same object again.
    EXPECT_EQ(pool.GetObject(), &object);
    play(0.5f);
    EXPECT_TRUE(object.active());
}

TEST_F(Hazards, GrowInAndShrinkOutOnce) {
    auto& zone = add<DamageZone>({3, 0, 0});
    zone.tweened = true;
    zone.duration = 1;
    restart(zone);
    play(0.2f);
    EXPECT_LT(zone.object().localScale().x, 1);
    play(0.3f);
    EXPECT_EQ(zone.object().localScale(), Vector3::ONE);
    const Runtime::Ref<DamageZone> alive(zone);
    // 1.3 s have passed, more than the duration of 1, but the zone is still shrinking. By 1.5 s it
    // must be gone, and since no pool owns it, it is destroyed.
    play(0.8f);
    EXPECT_TRUE(alive);
    play(0.2f);
    EXPECT_FALSE(alive);
}

TEST_F(Hazards, SlowWhoeverWades) {
    const float speed = hero.speed;
    auto& zone = add<SlowingDamageZone>({});
    // Duration 0 means no end: the zone still slows after 7.5 s. The speed is halved once, not
    // again with each contact.
    zone.duration = 0;
    restart(zone);
    play(0.5f);
    EXPECT_FLOAT_EQ(hero.speed, speed / 2);
    play(7);
    EXPECT_FLOAT_EQ(hero.speed, speed / 2);
}

TEST_F(Hazards, WarnBeforeTheyStrikeOnce) {
    auto& zone = add<DelayedDamageZone>({0.5f, 0, 0});
    int struck = 0;
    zone.SetTriggerCallback([&](IDamageZone& told) { struck += &told == &zone; });
    // The strike comes after 2 s: nothing at 1.95, the full 125 at 2.05.
    play(1.95f);
    EXPECT_EQ(lost(), 0);
    play(0.1f);
    EXPECT_EQ(lost(), 125);
    EXPECT_EQ(struck, 1);
    const Runtime::Ref<DelayedDamageZone> alive(zone);
    play(1.1f);
    EXPECT_FALSE(alive);

    // A critical hit would make the damage unpredictable.
    hero.heroParams->critChance = 0;
    auto& own = add<DelayedDamageZone>({4, 0, 5});
    own.isHeroZone = true;
    own.damageFactor = 0.5f;
    const int32_t full = monster.hp.value;
    play(2.1f);
    EXPECT_EQ(monster.hp.value, full - hero.heroParams->GetTotalDamage() / 2);
}

TEST_F(Hazards, WanderOnTheFloorAndStayInside) {
    // Walls 1 thick centred at 5 and 6 have their inner faces at 4.5 and 5.5, the limits asserted
    // below. The kill zone merely supplies an object, whose sphere is swapped for a box.
    for (const Vector3 at : {Vector3{5, 0, 0}, {-5, 0, 0}, {0, 0, 6}, {0, 0, -6}}) {
        auto& wall = add<CreatureKillZone>(at).object();
        wall.setLayer(Runtime::Layers::named("borders").value());
        wall.destroy(*wall.get<Runtime::Collider>());
        wall.add<Runtime::BoxCollider>().size = at.x == 0 ? Vector3{12, 3, 1} : Vector3{1, 3, 14};
    }
    auto& zone = add<DamageZoneMovement>({2, 0, 0}, 0.5f);
    zone.object().add<Runtime::Body>();
    float way = 0;
    for (int i = 0; i < 1200; ++i) {
        const Vector3 before = zone.object().position();
        frame();
        const Vector3 at = zone.object().position();
        way += Runtime::distance(before, at);
        ASSERT_EQ(at.y, 0);
        ASSERT_LT(std::abs(at.x), 4.5f);
        ASSERT_LT(std::abs(at.z), 5.5f);
    }
    // Staying inside would also hold for a zone that stood still, so the length of its path is
    // checked too.
    EXPECT_NEAR(way, 100, 5);
}

TEST_F(Hazards, SlideToAndFro) {
    auto& saw = add<HorizontalSaw>({1, 0, 3});
    saw.sawObject = saw.object();
    saw.targetMovement = {-8, 0, 0};
    saw.revertDelay = 1;
    const auto x = [&] { return saw.object().position().x; };
    // The way from 1 to -7 takes 2 s, so it is at -3 after one. At 2.2 s it waits at the end,
    // already mirrored. It leaves at 3 s and is back at 1 by 5 s, before the last check at 5.2.
    play(1);
    EXPECT_NEAR(x(), -3, 0.15f);
    play(1.2f);
    EXPECT_FLOAT_EQ(x(), -7);
    EXPECT_EQ(saw.object().localScale().x, -1);
    play(3);
    EXPECT_FLOAT_EQ(x(), 1);
    EXPECT_EQ(saw.object().localScale().x, 1);
}

TEST_F(Hazards, StingOnceForEachTouch) {
    auto& spikes = add<Spikes>({2, 0, 0}, 0.5f);
    play(0.2f);
    EXPECT_EQ(lost(), 0);
    spikes.object().setPosition({});
    // Two seconds of unbroken contact cost a single hit.
    play(2);
    EXPECT_EQ(lost(), 125);
    spikes.object().setPosition({2, 0, 0});
    // Time must pass while they are apart, or the parting goes unnoticed and the return is no new
    // touch.
    play(0.1f);
    spikes.object().setPosition({});
    play(0.1f);
    EXPECT_EQ(lost(), 250);
}

TEST_F(Hazards, EndMonstersThatAreNotImmune) {
    AiCreature& immune = addMonster(4, 4);
    // Both monsters stand within the radius of 2, so immunity to skills is what sets them apart.
    immune.SetImmune(Creature::Immunity::Skill, true);
    add<CreatureKillZone>({4, 0, 5}, 2);
    play(0.1f);
    EXPECT_FALSE(monster.active);
    EXPECT_TRUE(immune.active);
    EXPECT_EQ(lost(), 0);
}

// Every one that a fight may need, ready before it begins.
struct ShippedHazards : Battle {
    ShippedHazards() : Battle(KORVATH_ASSETS) {}
};

TEST_F(ShippedHazards, AreComplete) {
    const auto& pools = *Runtime::Resources::objectTemplate("Prefabs/Missiles/Pools");
    auto& container = *Runtime::copy(pools).get<Korvath::Utils::ObjectPoolContainer>();
    container.Init();
    frame();
    for (const auto& [source, count] : container.templates) {
        const std::string& name = Runtime::templateName(*source);
        const SceneObject& made = *container.GetObject(name);
        EXPECT_TRUE(made.get<Client::Engine::MissileBehaviour>() || made.get<IDamageZone>() ||
                    made.get<Korvath::Game::Behaviours::PickupBehaviour>())
            << name;
        const auto* blast = made.get<DelayedDamageZone>();
        // A hero's delayed blast may do without a collider. Anything else in the pools needs one
        // to touch its target.
        EXPECT_TRUE(made.get<Runtime::Collider>() || (blast && blast->isHeroZone)) << name;
    }
    for (const char* name : {"HorizontalSaw", "VerticalSaw", "Spikes", "SlowPool", "KillZone"})
        Runtime::copy(*Runtime::Resources::objectTemplate(std::string("Prefabs/Hazards/") + name));
    // Gives the copies time to start, so that errors from their first frames are in the console
    // before it is read.
    play(0.1f);
    for (const auto& entry : Runtime::Console::entries())
        EXPECT_NE(entry.kind, Runtime::Console::Kind::Error) << entry.message;
}

struct HazardsAlone : PlayTest {
    HazardsAlone() : PlayTest(KORVATH_TEST_ASSETS "/scenes/missiles.json", KORVATH_ASSETS) {}
};

TEST_F(HazardsAlone, StrikeNobodyWhereThereIsNoStage) {
    probe->run(5);
    // The object itself must still be there, but without a damage zone on it, and nothing may be
    // logged as an error.
    EXPECT_FALSE(probe->object("MoleQuake/It")->get<IDamageZone>());
    EXPECT_EQ(errors(), std::vector<std::string>{});
}

}  // namespace
