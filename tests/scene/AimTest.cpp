/*
 * Puts monsters around the hero, lets the scanner choose one and checks whom it aims at, together
 * with the circle and the arrow that mark a target. The scanner works while the battle plays, so
 * each change of a position or state is followed by a short play before the choice is read.
 * Monsters are moved through their views' objects.
 */
#include "../battle/Battle.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Resources.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/controls/TargetMarker.h"

namespace {

using Korvath::Controls::Scan::EnemyScanner;

// The nearest monster in sight is aimed at; one out of sight costs 15 units more.
struct Aim : Battle {
    Aim() : Battle(KORVATH_ASSETS) { heroView.InitOnStart(); }

    // Flyers stay where they are put, also beyond the floor.
    AiCreature& add(double x, double z) {
        CreatureDef def = monsterDef();
        def.flying = true;
        return addMonster(x, z, def);
    }

    // Null while the scanner has selected nobody.
    const AiCreature* aimedAt() const {
        const auto* record = scanner.GetSelected();
        return record ? record->target->get<AiView>()->aiCreature : nullptr;
    }

    // Added by its initialiser, so the scanner is on the hero before the constructor's body starts
    // his view.
    EnemyScanner& scanner = heroObject.add<EnemyScanner>();
};

TEST_F(Aim, GoesToTheNearestInSight) {
    const auto& far = add(0, 15);
    const auto& hidden = add(5, 0);
    addWall({2.5f, 0, 0}, {1, 4, 1});
    play(0.1f);
    EXPECT_EQ(aimedAt(), &far) << "225 against 25 + 225";
    // Costs are squared distances: 16 gives 256, which is now more than the 250 of the one behind
    // the wall.
    viewOf(far).object().setPosition({0, 0, 16});
    play(0.1f);
    EXPECT_EQ(aimedAt(), &hidden);
}

TEST_F(Aim, GoesToWhomTheHeroStandsIn) {
    add(0, 2);
    const auto& around = add(0.5, 0);
    // Only the collider is shifted; the monster itself still stands half a unit away.
    viewOf(around).collider->center.x = -0.3f;  // it leans over him
    play(0.1f);
    EXPECT_EQ(aimedAt(), &around);
}

TEST_F(Aim, OfTwoAtOneDistanceTakesTheElder) {
    const auto& elder = add(3, 0);
    add(-3, 0);
    play(0.1f);
    // Both have a cost of 9, so the order in which they were added decides.
    EXPECT_EQ(aimedAt(), &elder);
}

TEST_F(Aim, StaysWhileItIsLockedUntilTheTargetDies) {
    auto& first = add(0, 4);
    const auto& other = add(0, -5);
    play(0.1f);
    heroView.enemyScanner = nullptr;  // it locks the scanner by itself
    scanner.SetTargetLocked(true);
    // Now 4 against 16, yet the lock keeps the farther one.
    viewOf(other).object().setPosition({0, 0, -2});
    play(0.1f);
    EXPECT_EQ(aimedAt(), &first);
    first.active = false;
    play(0.1f);
    // While locked, the scanner doesn't move on to the other one: the dead target leaves it with
    // none until it is unlocked.
    EXPECT_EQ(aimedAt(), nullptr);
    scanner.SetTargetLocked(false);
    play(0.1f);
    EXPECT_EQ(aimedAt(), &other);
}

TEST_F(Aim, NeverTakesWhoIsHiddenOrTooFarButKeepsWhoGoesAway) {
    auto& hidden = add(0, 2);
    hidden.hidden = true;
    add(0, 30);
    const auto& taken = add(0, -5);
    play(0.1f);
    EXPECT_EQ(aimedAt(), &taken);
    // Beyond even the one at 30 that was never taken: the range counts for choosing a target, not
    // for keeping it.
    viewOf(taken).object().setPosition({0, 0, -40});
    play(0.1f);
    EXPECT_EQ(aimedAt(), &taken);
}

TEST_F(Aim, PutsACircleUnderTheTargetThatGoesWithTheScanner) {
    auto& monster = add(0, 4);
    SceneObject& body = viewOf(monster).object();
    play(0.1f);
    const SceneObject* circle = body.child("SelectionCircle");
    ASSERT_TRUE(circle);
    // The width is twice the radius plus 0.1, so a radius of 0.5 gives 1.2.
    const Runtime::Vector3 wide{2 * (monster.radius + 0.1f), 2 * (monster.radius + 0.1f), 1};
    EXPECT_NEAR(distance(circle->localScale(), wide), 0, 1e-5f);
    EXPECT_EQ(circle->localPosition(), (Runtime::Vector3{0, 0.05f, 0}));
    hit(monster, monster.hp.value);
    play(0.1f);
    EXPECT_FALSE(body.child("SelectionCircle"));
    add(1, 1);
    play(0.1f);
    // A new target has a circle by now, and it must go with its scanner.
    heroObject.destroy(scanner);
    play(0.1f);
    EXPECT_FALSE(Runtime::Scene::find("SelectionCircle"));
    EXPECT_EQ(lines("SelectionCircle"), 0);
}

TEST_F(Aim, ShowsNoCircleUnderAGhost) {
    AiCreature& ghost = add(0, 4);
    const SceneObject& body = viewOf(ghost).object();
    play(0.1f);
    for (const bool faded : {true, false}) {
        ghost.hidden = faded;
        play(0.1f);
        // The circle stays a child of the body and is merely switched off, so it comes back with
        // the monster.
        EXPECT_EQ(body.child("SelectionCircle")->active(), !faded);
    }
}

TEST_F(Aim, AboveTheBarOfWhomTheLeapWillHitStandsAnArrow) {
    SceneObject& body = viewOf(add(0, 4)).object();
    const SceneObject& bar = copy(*Runtime::Resources::objectTemplate("Prefabs/BattleUi/HealthBar"), {.parent = &body});
    Korvath::Controls::Scan::TargetMarker marker;
    marker.ShowMarker(body);
    // The marker is the youngest child of the body, added after the bar.
    const auto* arrow = body.children().back()->below<Runtime::MeshRenderer>();
    ASSERT_TRUE(arrow);
    // Turned into the bar's own axes, so y means above the bar as it is tilted, not above the
    // ground.
    const Runtime::Vector3 way = bar.rotation().inverse() * (arrow->object().position() - bar.position());
    EXPECT_GT(way.y, 0.3f) << "as the camera sees it";
    EXPECT_NEAR(way.x, 0, 0.01f);
}

}  // namespace
