/*
 * Fires single missiles in a small battle scene and checks where they go, whom they hurt and when
 * they end. A test sets up the shared MissileDef, takes a missile object from the pool and arms
 * it, mostly in one call, and may then add components such as Pierce or Bounce before the first
 * frame is played. Time passes frame by frame, and the outcome is read from the missile's position
 * and activity, the creatures' health and the recorded hits of the hero. The def is read while a
 * missile is being made, so changes to it have to come before the shot they are meant for.
 */
#include "Battle.h"
#include "battle/Missile.h"
#include "battle/effects/Effects.h"
#include "battle/missiles/MissileComponents.h"
#include "battle/skills/SkillDef.h"
#include "common/ObjectPoolContainer.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Layers.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"

namespace {

using Client::Engine::MissileBehaviour;
using Drund::Agents::Missile;
using Korvath::Game::Movement::MissileMovementFactory;
using Korvath::Model::Skills::MissileDef;
using Runtime::Vector3;
using namespace Korvath::Model::Agents::Missiles;

// The field initialisers run before the constructor body, so pools is bound by the time the
// missile pool is created there. With no critical hits the damage is exact, and the tests can
// compare whole numbers.
struct Missiles : Battle {
    Missiles() {
        def.speed = 6;
        hero.heroParams->critChance = 0;
        pools.CreatePool("Battle/Missile", 0);
        hero.OnHit.add([this](Hero&, Creature& target, const DamageInstance& hit, auto&) {
            EXPECT_EQ(hit.target, &target);
            values.push_back(hit.value);
        });
    }

    // From the hero unless somebody else is named.
    MissileBehaviour& make(Vector3 from, Runtime::Vector3 towards, Creature* owner = nullptr, bool flying = false) {
        // The pool is created as "Battle/Missile" but asked for by the last part of that name.
        SceneObject& object = *pools.GetObject("Missile");
        // The layer, the owner and ownerIsHero all follow from the same argument and have to
        // agree, as together they say whose side the missile is on.
        object.setLayer(Runtime::Layers::named(owner ? "monsterMissile" : "heroMissile").value());
        object.setPosition(from);
        // The tests in which a missile bounces off a wall or begins in one ask for a body that
        // isn't kinematic.
        object.get<Runtime::Body>()->kinematic = !flying;
        // 100 is the damage before damageFactor: a factor of 0.7 makes it 70.
        auto& missile = game.Make<Missile>(def, 100);
        missile.ignoresWalls = def.ignoresWalls;
        missile.owner = owner ? owner : &hero;
        missile.ownerIsHero = !owner;
        missile.direction = towards;
        auto& view = *object.get<MissileBehaviour>();
        view.SetAgent(missile);
        return view;
    }
    // Kept apart from make() so that a test can listen to the view's events before the missile is
    // initialised. The movement has to be there before ReInitMissile(). For an unknown
    // movementType the factory throws, and the two lines after it are not reached.
    Missile& arm(MissileBehaviour& view) {
        view.missile->movement = MissileMovementFactory::MakeMovement(view);
        view.ReInitMissile();
        return *view.missile;
    }
    Missile& shoot(Vector3 from, Vector3 towards, Creature* owner = nullptr, bool flying = false) {
        return arm(make(from, towards, owner, flying));
    }
    // Gives up quietly after limit seconds of played time, so a test that needs the missile to
    // have ended must check that, or where it ended, by itself.
    void untilOver(const Missile& missile, float limit = 9) {
        for (float played = 0; missile.active && played < limit; played += Runtime::Probe::FRAME) frame();
    }

    Korvath::Utils::ObjectPoolContainer& pools =
        Runtime::Scene::create("Missiles").add<Korvath::Utils::ObjectPoolContainer>();
    MissileDef def;
    std::vector<int32_t> values;  // of the hero's hits
};

// The hostile missile starts behind its own monster, at z 4 against 3, and has to pass through it
// unharmed on the way to the hero at the origin. The second shot goes the other way and must leave
// the hero alone.
TEST_F(Missiles, HitTheOtherSideAlone) {
    AiCreature& monster = addMonster(0, 3);
    const int32_t heroHp = hero.hp.value, monsterHp = monster.hp.value;
    Missile& hostile = shoot({0, 0.8f, 4}, {0, 0, -1}, &monster);
    hostile.damageFactor = 0.025f;  // 2.5 goes to the even 2
    untilOver(hostile);
    EXPECT_EQ(hero.hp.value, heroHp - 2);
    EXPECT_EQ(monster.hp.value, monsterHp);
    EXPECT_NEAR(hostile.pos.z, 0.5, 0.15);
    untilOver(shoot({0, 0.8f, 0}, {0, 0, 1}));
    EXPECT_EQ(monster.hp.value, monsterHp - 100);
    EXPECT_EQ(hero.hp.value, heroHp - 2);
}

// Each pierced creature takes 0.7 of the damage before it: 100, 70, 49. At 6 units a second the
// missile is past the first monster, at 2, after 0.4 s, and past the last, at 5, after a full
// second.
TEST_F(Missiles, PierceEachTimeWeakerAndPushTheFirst) {
    def.knockback = 1;
    AiCreature *first = &addMonster(0, 2), *second = &addMonster(0, 3.5);
    addMonster(0, 5);
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1});
    missile.components.Add(Pierce::Name, std::make_shared<Pierce>());
    missile.components.Add(Knockback::Name, std::make_shared<Knockback>());
    play(0.4f);
    EXPECT_TRUE(first->effects->HasEffect("Knockback"));
    play(0.6f);
    EXPECT_EQ(values, (std::vector<int32_t>{100, 70, 49}));
    EXPECT_TRUE(missile.active);
    // The push is spent on the first hit, though the missile hurts the others too.
    EXPECT_FALSE(second->effects->HasEffect("Knockback"));
}

// The walls' near faces are at 2.5 and -2.5. The missile turns after about 2.4 units, or 0.4 s,
// losing half its damage, and reaches the other wall 0.8 s later, where its single bounce is used
// up.
TEST_F(Missiles, BounceOffWallsAsOftenAsTheyMay) {
    addWall({0, 1.5f, 3}, {10, 3, 1});
    addWall({0, 1.5f, -3}, {10, 3, 1});
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1}, nullptr, true);
    missile.components.Add(Bounce::Name, std::make_shared<Bounce>(1, 0.5f));
    play(0.6f);
    EXPECT_TRUE(missile.active);
    EXPECT_NEAR(missile.direction.z, -1, 1e-5);
    EXPECT_FLOAT_EQ(missile.damageFactor, 0.5f);
    play(1);
    EXPECT_FALSE(missile.active);
    EXPECT_NEAR(missile.pos.z, -2.4, 0.15);
}

// The wall reaches from 2.5 to 3.5, so a start at 2.6 lies inside it. The Bounce it carries must
// not save the missile, and its object has to be inactive again as well.
TEST_F(Missiles, DontBounceOffWhatTheyBeginIn) {
    addWall({0, 1.5f, 3}, {10, 3, 1});
    MissileBehaviour& view = make({0, 0.8f, 2.6f}, {0, 0, 1}, nullptr, true);
    const Missile& missile = arm(view);
    view.missile->components.Add(Bounce::Name, std::make_shared<Bounce>(1, 0.5f));
    play(0.1f);
    EXPECT_FALSE(missile.active);
    EXPECT_FALSE(view.object().active());
}

// The start at 2.65 is inside the wall, whose face is at 2.5. A shot counts if it leaves at once
// towards the target in front; one that goes sideways, deeper in, or waits there ends without a
// hit.
TEST_F(Missiles, LeaveTheWallTheyBeginInOnlyThroughTheFoeInFrontOfIt) {
    addWall({0, 1.5f, 3}, {10, 3, 1});
    heroObject.setPosition({0, 0, 2.1f});
    heroObject.get<Runtime::Walker>()->setEnabled(false);  // nobody makes room
    AiCreature &near = addMonster(0, 2), &behind = addMonster(0, 5);
    hero.target = &near;
    frame();
    const struct {
        Creature* target;
        Vector3 way;
        size_t hits;
        float delay = 0;
    } THROWS[] = {{&near, {0, 0, -1}, 1},
                  {&near, {0, 0, -1}, 0, 1},  // it hovers at first
                  {&near, {1, 0, 0}, 0},
                  {&near, {0, 0, 1}, 0},
                  {&behind, {0, 0, 1}, 0}};
    for (const auto& [target, way, hits, delay] : THROWS) {
        hero.target = target;
        def.moveStartDelay = delay;
        // The hits of the throw before must not count for this one.
        values.clear();
        const Missile& missile = shoot({0, 0.8f, 2.65f}, way, nullptr, true);
        play(0.2f);
        EXPECT_EQ(values.size(), hits) << way.x << " " << way.z;
        EXPECT_FALSE(missile.active) << way.x << " " << way.z;
    }
}

// The stones span x from -1.08 to 0.02 and from 0 to 1.1, so the missile begins where they meet.
// It still has to get out diagonally to the monster, which stands on the same spot as the hero.
TEST_F(Missiles, ArentThrownOffByTheStonesTheyBeginIn) {
    for (const float x : {-0.53f, 0.55f}) addWall({x, 1.5f, 3}, {1.1f, 3, 1.1f});
    heroObject.setPosition({-0.4f, 0, 2.25f});
    heroObject.get<Runtime::Walker>()->setEnabled(false);  // nobody makes room
    hero.target = &addMonster(-0.4, 2.25);
    frame();
    shoot({0, 0.8f, 2.65f}, {-0.7f, 0, -0.7f}, nullptr, true);
    play(0.2f);
    EXPECT_EQ(values.size(), 1u);
}

// Calls the component directly, with the lifetime set by hand. A second wall 0.05 s after a bounce
// counts as part of the same corner: the missile lives on, and the factor stays at 0.5 rather than
// dropping to 0.25. By lifetime 2 that grace is over.
TEST_F(Missiles, LeaveACornerWithOneBounce) {
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1});
    Bounce bounce(1, 0.5f), none(0, 0.5f);
    const auto touch = [&](Bounce& with, float lifetime) {
        missile.lifetime = lifetime;
        // The component has to set this back to true if it saves the missile.
        missile.active = false;
        with.OnObstacleCollision(missile);
        return missile.active;
    };
    EXPECT_FALSE(touch(none, 0.05f)) << "there is no corner before the first wall";
    EXPECT_TRUE(touch(bounce, 1));
    EXPECT_TRUE(touch(bounce, 1.05f));
    EXPECT_FLOAT_EQ(missile.damageFactor, 0.5f);
    EXPECT_FALSE(touch(bounce, 2));
}

// The inner wall is passed, and the border, whose face is at 3.75, ends the flight. With
// ignoresBorders too, the lifetime alone does: 6.6 units at 6 a second are 1.1 s, a tenth more
// than maxLifetime.
TEST_F(Missiles, ThatIgnoreWallsEndAtTheBorder) {
    addWall({0, 1.5f, 2}, {10, 3, 0.5f});
    addWall({0, 1.5f, 4}, {10, 3, 0.5f}, "borders");
    def.ignoresWalls = true;
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1});
    untilOver(missile);
    EXPECT_NEAR(missile.pos.z, 3.65, 0.15);
    def.ignoresBorders = true;
    def.maxLifetime = 1;
    Missile& free = shoot({0, 0.8f, 0}, {0, 0, 1});
    untilOver(free);
    EXPECT_NEAR(free.pos.z, 6.6, 0.25);
}

// The missile turns at the wall, whose face is at 3.75, after about 0.4 s. The obstacle on the
// "default" layer lies across its way back, around z 1, and must not stop it. Coming home doesn't
// count as a hit on the hero.
TEST_F(Missiles, ComeBackToTheHero) {
    addWall({0, 1.5f, 4}, {10, 3, 0.5f});
    addWall({2, 1.5f, 1}, {10, 3, 0.2f}, "default");
    def.returning = true;
    Missile& missile = shoot({0, 0.8f, 1.5f}, {0, 0, 1}, nullptr, true);
    play(0.5f);
    EXPECT_TRUE(missile.active);
    EXPECT_EQ(missile.target, &hero);
    untilOver(missile, 2);
    EXPECT_FALSE(missile.active);
    EXPECT_LT(missile.pos.z, 0.8);
    EXPECT_TRUE(values.empty());
}

// Fired away from its target, the missile still heads straight for it: the monster is on the
// diagonal, so x and z stay equal. Once the target is inactive it hangs exactly where it is until
// its lifetime of 2 s has run out.
TEST_F(Missiles, HomeAndHangWhenTheirTargetIsGone) {
    AiCreature& monster = addMonster(3, 3);
    def.movementType = "HomingMovement";
    def.maxLifetime = 2;
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, -1});
    missile.target = &monster;
    play(0.3f);
    EXPECT_NEAR(missile.pos.x, missile.pos.z, 0.01);
    monster.active = false;
    const double place = missile.pos.x;
    play(1.7f);
    EXPECT_TRUE(missile.active);
    EXPECT_EQ(missile.pos.x, place);
    play(0.15f);
    EXPECT_FALSE(missile.active);
}

// A jump costs damage like a pierce does: 100 · 0.7 = 70 for the neighbour.
TEST_F(Missiles, JumpToTheNearestNeighbour) {
    addMonster(0, 3);
    AiCreature& next = addMonster(3, 3);
    const int32_t full = next.hp.value;
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1});
    missile.components.Add(Ricochet::Name, std::make_shared<Ricochet>(1));
    untilOver(missile);
    EXPECT_EQ(next.hp.value, full - 70);
}

// Two jumps make three hits: 100 on the first monster, 70 on the second and 49 on the first again.
TEST_F(Missiles, JumpToAndFroAsFastAsTheyCame) {
    const AiCreature &first = addMonster(0, 3), &second = addMonster(1, 3);
    Missile& missile = shoot({0, 0.8f, 0}, {0, 0, 1});
    missile.components.Add(Ricochet::Name, std::make_shared<Ricochet>(2));
    for (size_t hits = 1; hits <= 2; ++hits) {
        // At most 120 frames are played, so that a missile which misses fails the test instead of
        // hanging it.
        for (int i = 0; i < 120 && values.size() < hits; ++i) frame();
        const auto from = missile.pos;
        frame();
        // The frame after a jump has to cover as much way as any other.
        EXPECT_NEAR(missile.pos.Distance(from), def.speed * Runtime::Probe::FRAME, 1e-3) << hits;
    }
    untilOver(missile);
    EXPECT_EQ(first.hp.value, first.hp.maxValue - 100 - 49);
    EXPECT_EQ(second.hp.value, second.hp.maxValue - 70);
}

TEST_F(Missiles, CircleTheirOwnerAndWaveAcrossTheirWay) {
    def.movementType = "CircleMissileMovement";
    def.movementParams = Runtime::parseJson(R"({"radius": 2})");
    Missile& circling = shoot({0, 0.8f, 0}, {0, 0, 1});
    play(0.5f);
    // The circle is around the hero, who stands at the origin, so the distance from there is the
    // radius.
    EXPECT_NEAR(circling.pos.Length(), 2, 1e-4);

    def.movementType = "WaveMissileMovement";
    def.movementParams = Runtime::parseJson(R"({"frequency": 10, "amplitude": 1, "straightMovementTime": 0.2})");
    Missile& waving = shoot({0, 0.8f, 0}, {0, 0, 1});
    play(0.2f);
    // Exactly 0, as the wave begins after straightMovementTime.
    EXPECT_EQ(waving.pos.x, 0);
    double widest = 0;
    for (int i = 0; i < 60; ++i) {
        frame();
        widest = std::max(widest, std::abs(waving.pos.x));
    }
    EXPECT_GT(widest, 0.5);
    // Swinging sideways doesn't slow it down: 0.2 s and 60 frames make 1.2 s at speed 6, or 7.2
    // units.
    EXPECT_NEAR(waving.pos.z, 6 * 1.2, 0.3);
}

// The exception comes out of arm(), and by then the view has to have let go of its missile and its
// object.
TEST_F(Missiles, OfAnUnknownKindGoBackToTheirPool) {
    def.movementType = "Crawling";
    MissileBehaviour& view = make({}, {0, 0, 1});
    try {
        arm(view);
        FAIL();
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "Invalid missile movement type Crawling");
    }
    EXPECT_FALSE(view.object().active());
    EXPECT_EQ(view.missile, nullptr);
    // One more frame shows that nothing left behind breaks the update.
    frame();
}

// The second one is the pool's copy of the first.
TEST_F(Missiles, LookWhereTheyFlyBeforeTheirFirstFrame) {
    for (const Vector3 way : {Vector3{1, 0, 0}, Vector3{0, 0, -1}}) {
        MissileBehaviour& view = make({0, 0.8f, 0}, way);
        arm(view);
        EXPECT_NEAR(dot(view.object().forward(), way), 1, 1e-5f);
        play(0.1f);
        // Gives the object back, so that the next round gets it from the pool.
        view.DestroyMissile();
    }
}

// The height is that of missileTransform, not of the object itself, which stays at 0.8 even during
// an arc. A new lifetime alone doesn't make a missile rise; that takes ignoresWalls or
// unlimitedHeight.
TEST_F(Missiles, SinkToTheirHeightAndFlyLevelOrInAnArc) {
    const auto height = [](const MissileBehaviour& view) { return view.missileTransform->position().y; };
    MissileBehaviour &level = make({0, 1.8f, 0}, {0, 0, 1}), &timed = make({1, 1.8f, 0}, {0, 0, 1});
    arm(level);
    arm(timed);
    timed.UpdateMaxLifetime(5);
    play(0.15f);
    EXPECT_GT(height(level), 0.85f);
    EXPECT_FLOAT_EQ(height(timed), height(level));
    play(0.2f);
    EXPECT_FLOAT_EQ(height(level), 0.8f);
    EXPECT_FLOAT_EQ(height(timed), 0.8f);

    def.ignoresWalls = true;
    MissileBehaviour& lob = make({-3, 2, 0}, {0, 0, 1});
    arm(lob);
    lob.UpdateMaxLifetime(2);  // up, though it began to sink
    play(0.5f);
    // To come down from 2 to 0 in 2 s it has to start upwards at 9.8 - 1 = 8.8 units a second.
    // After 0.5 s that gives 2 + 4.4 - 1.225, about 5.2.
    EXPECT_NEAR(height(lob), 2 + (9.8f - 1) * 0.5f - 9.8f / 8, 0.2f);
    play(1.5f);
    EXPECT_NEAR(height(lob), 0, 0.2f);

    def.ignoresWalls = def.unlimitedHeight = true;
    def.maxLifetime = 1;
    def.speed = 3;
    MissileBehaviour& arc = make({3, 0.8f, 0}, {0, 0, 1});
    arm(arc);
    play(0.49f);
    // The same arc from 0.8 with a lifetime of 1 s: the upward speed is 4.9 - 0.8 = 4.1, so
    // halfway it is at 0.8 + 2.05 - 1.225, about 1.6.
    EXPECT_NEAR(height(arc), 0.8f / 2 + 9.8f / 8, 0.1f);
    play(0.5f);
    EXPECT_NEAR(height(arc), 0, 0.15f);
    EXPECT_FLOAT_EQ(arc.object().position().y, 0.8f);
}

// Of the one second played, half is spent waiting, and the other half at speed 6 makes 3 units.
TEST_F(Missiles, WaitBeforeTheyStart) {
    def.moveStartDelay = 0.5f;
    MissileBehaviour& view = make({0, 0.8f, 0}, {0, 0, 1});
    int started = 0;
    // Added between make() and arm(), so that no start can be missed.
    view.OnStartMove.add([&](MissileBehaviour&) { ++started; });
    Missile& missile = arm(view);
    play(0.45f);
    EXPECT_EQ(missile.pos.z, 0);
    play(0.55f);
    EXPECT_EQ(started, 1);
    EXPECT_NEAR(missile.pos.z, 3, 0.2);
}

}  // namespace
