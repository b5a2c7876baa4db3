/*
 * Gives the hero or a monster an order through its navigation, lets frames pass with play(), and
 * compares where the body in the scene ends up. Expected places are the start plus speed times
 * seconds, with both hero and walkers set to a speed of 2, so the tolerances leave room for whole
 * frames. The last case moves a monster by leaps instead, which switch its walker off while they
 * last.
 */
#include "scene/Navigation.h"

#include "Battle.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "scene/MovementUtils.h"

namespace {

using Korvath::Game::Utils::MovementUtils;
using Runtime::Ease;
using Runtime::Vector3;

struct Ways : Battle {
    Ways() {
        play(0.05f);
        hero.speed = 2;
    }
    static CreatureDef walker(bool flying = false) {
        CreatureDef def = monsterDef();
        def.maxSpeed = 2;
        def.flying = flying;
        return def;
    }
    static SceneObject& body(const Creature& creature) { return creature.behaviour->object(); }
};

// The direction's length scales the speed: 0.5 of 2 gives 1 unit a second, so x is 1 after a
// second.
TEST_F(Ways, SteerAtTheSpeedOfTheDirectionsLength) {
    hero.navigation->SetDirection({0.5f, 0, 0});
    play(1);
    EXPECT_NEAR(heroObject.position().x, 1, 0.05f);
    EXPECT_EQ(hero.navigation->GetCurrentSpeedValue(), 1);
    EXPECT_NEAR(hero.pos.x, heroObject.position().x, 0.05);  // a frame behind
    EXPECT_TRUE(heroView.IsMoving());
    hero.navigation->StopDirectedMovement();
    play(0.1f);
    EXPECT_EQ(hero.navigation->GetCurrentSpeedValue(), 0);
    EXPECT_FALSE(heroView.IsMoving());
}

TEST_F(Ways, LeadToAPointUnlessItIsNearOrOut) {
    AiCreature& monster = addMonster(2, 2, walker());
    play(0.05f);
    auto& way = *monster.navigation;
    // The first point is 0.3 from the monster, which counts as there already, and the second lies
    // outside the walk area. Neither gives it a way to go.
    for (const Vector3 ignored : {Vector3{2.3f, 0, 2}, {20, 0, 0}}) {
        way.SetTargetPoint(ignored);
        EXPECT_TRUE(way.IsNearTarget());
    }
    way.SetTargetPoint({2, 0, -3});
    EXPECT_FALSE(way.IsNearTarget());
    play(1);
    EXPECT_NEAR(body(monster).position().z, 0, 0.1f);
    EXPECT_NEAR(way.GetCurrentSpeedValue(), 2, 0.05f);
    // The way is 5 units, 2.5 seconds at speed 2, so 4 seconds are ample. The walker stops about
    // 0.4 before the point and drops its direction.
    play(3);
    EXPECT_NEAR(body(monster).position().z, -2.6f, 0.1f);
    EXPECT_FALSE(way.GetDirection());
}

// Stun and freeze hold independently, so lifting one isn't enough. The target set beforehand
// survives both, and the walk then covers 2 units in a second.
TEST_F(Ways, WaitWhileTheirWalkerIsHeld) {
    AiCreature& monster = addMonster(2, 2, walker());
    play(0.05f);
    monster.navigation->SetTargetPoint({2, 0, -3});
    monster.behaviour->Stun();
    monster.behaviour->Freeze();
    play(0.5f);
    EXPECT_NEAR(body(monster).position().z, 2, 0.05f);
    monster.behaviour->RemoveStun();
    play(0.5f);
    EXPECT_NEAR(body(monster).position().z, 2, 0.05f);
    monster.behaviour->BreakFreeze(DamageType::Melee);
    play(1);
    EXPECT_NEAR(body(monster).position().z, 0, 0.15f);
}

TEST_F(Ways, OfFlyersStayInTheWalkArea) {
    AiCreature& bird = addMonster(3.5, 0, walker(true));
    auto& way = *bird.navigation;
    way.InstantMove({0.5f, 0, 0});  // pushed before its first frame
    play(0.05f);
    way.SetTargetPoint({6, 0, 0});
    EXPECT_TRUE(way.IsNearTarget());
    // This would end at x 6, outside the area, and is refused whole rather than cut short. The
    // next push shows that there was still room up to 4.5, and that its height is dropped.
    way.InstantMove({2, 0, 0});
    EXPECT_EQ(body(bird).position().x, 4);
    way.InstantMove({0.5f, 3, 0});
    EXPECT_EQ(body(bird).position(), (Vector3{4.5f, 0, 0}));
    way.SetTargetPoint({4.5f, 0, 4});
    play(1);
    EXPECT_NEAR(body(bird).position().z, 2, 0.05f);
    EXPECT_EQ(way.GetCurrentSpeedValue(), 2);
}

TEST_F(Ways, GoThroughTheAirInALeap) {
    AiCreature& monster = addMonster(2, 2, walker());
    auto& legs = *body(monster).get<Runtime::Walker>();
    int landings = 0;
    // Half of the 0.5 seconds brings the monster to the top of the leap, at height 1.
    MovementUtils::Jump(legs, {2, 0, -2}, 1, 0.5f, Ease::Linear, 0, [&] { ++landings; });
    EXPECT_FALSE(legs.enabled());
    play(0.25f);
    EXPECT_NEAR(body(monster).position().y, 1, 0.1f);
    play(0.4f);
    EXPECT_EQ(landings, 1);
    EXPECT_TRUE(legs.enabled());
    EXPECT_NEAR(body(monster).position().z, -2, 0.01f);

    // The number after the easing limits the length: from z -2 toward 4 it gets 1.5 units, to
    // -0.5. The 0 in the first leap set no limit, and all 4 units were covered.
    MovementUtils::Jump(legs, {2, 0, 4}, 1, 0.1f, Ease::Linear, 1.5f, {});
    play(0.3f);
    EXPECT_NEAR(body(monster).position().z, -0.5f, 0.05f);
    MovementUtils::Jump(legs, {-2, 0, -0.5f}, 1, 0.1f, Ease::Linear, 1, {});
    play(0.3f);
    EXPECT_NEAR(body(monster).position().x, 1, 0.05f);
}

}  // namespace
