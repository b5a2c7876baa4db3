/*
 * Checks how models move, turn and sink, and which weapon, trail and material are shown. Most
 * tests build a small battle, change a creature's state, play some time and read the model or the
 * animator's parameters. One plays in a real room with held keys, because it needs the hero as the
 * game itself sets her up. Times are chosen around those of the animations, so a changed duration
 * can break a test whose logic still holds.
 */
#include "../battle/Battle.h"
#include "battle/skills/PeriodicSkill.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Resources.h"
#include "scene/Navigation.h"
#include "scene/animation/AiCreatureAnimationController.h"
#include "scene/animation/HeroAnimationController.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/animation/MissileTrailKeeper.h"
#include "scene/animation/WeaponMaterialKeeper.h"
#include "scene/makers/SceneObjectMaker.h"

namespace {

using Client::Animation::AiCreatureAnimationController;
using Client::Animation::HeroAnimationController;
using Runtime::Animator;

struct Animation : Battle {
    Animation() : Battle(KORVATH_ASSETS) {}

    // A monster of the base template, as the maker places it.
    AiCreature& place(double x, double z, bool flying) {
        CreatureDef def = monsterDef();
        def.flying = flying;
        def.maxSpeed = 2;
        SceneObject& body = copy(*Runtime::Resources::objectTemplate("Prefabs/Creatures/Monster"));
        auto& monster = addMonster(body, def);
        body.setPosition({static_cast<float>(x), 0, static_cast<float>(z)});
        auto& controller = controllerOf(monster);
        // The controller is set up after the creature is known and the body stands in its place.
        controller.Init(body);
        controller.Revive();
        return monster;
    }
    static AiCreatureAnimationController& controllerOf(const AiCreature& monster) {
        return *viewOf(monster).object().get<AiCreatureAnimationController>();
    }
    static SceneObject& modelOf(const AiCreature& monster) { return *viewOf(monster).object().child("Model"); }
};

TEST_F(Animation, AFlyerHoversUntilItDies) {
    auto& flyer = place(2, 3, true);
    SceneObject& model = modelOf(flyer);
    play(0.1f);
    EXPECT_FLOAT_EQ(model.position().y, 1);
    // Turns false once the object is destroyed. The model is a plain reference and must not be
    // read after that.
    Runtime::Ref<SceneObject> body = viewOf(flyer).object();
    hit(flyer, flyer.hp.value);
    play(0.1f);
    EXPECT_FLOAT_EQ(model.position().y, 0);
    play(3);
    EXPECT_TRUE(body);
    // 3.1 s after the death the body is still there but has sunk. The next 0.6 s lead past the 3.5
    // s.
    EXPECT_LT(model.position().y, -0.5f);
    play(0.6f);
    EXPECT_FALSE(body) << "gone 3.5 s after its death";
}

// A door may open before it has sunk: then its object is another monster's already.
TEST_F(Animation, WhatFollowsADeathEndsWithTheReset) {
    auto& monster = place(2, 3, false);
    Runtime::Ref<SceneObject> body = viewOf(monster).object();
    SceneObject& model = modelOf(monster);
    auto& controller = controllerOf(monster);
    hit(monster, monster.hp.value);
    play(1.2f);
    // Comes 1.2 s after the death, before the body would be removed. The 4 s that follow reach
    // well beyond that moment, so a removal or a sinking still under way would show.
    controller.OnReset();
    play(4);
    EXPECT_TRUE(body);
    EXPECT_EQ(model.localPosition().y, 0);
}

TEST_F(Animation, AFrozenMonsterStandsStillAndDoesNotTurn) {
    auto& monster = place(2, 3, false);
    auto& animator = *modelOf(monster).get<Animator>();
    play(0.1f);
    monster.frozen = true;
    // The direction is set while the monster is frozen and takes effect later: after the thaw it
    // turns to x without being steered again.
    monster.navigation->SetDirection({1, 0, 0});
    const auto before = modelOf(monster).rotation();
    play(0.2f);
    EXPECT_EQ(animator.speed, 0);
    EXPECT_EQ(modelOf(monster).rotation(), before);
    monster.frozen = false;
    play(2);
    EXPECT_EQ(animator.speed, 1);
    EXPECT_NEAR(modelOf(monster).forward().x, 1, 0.01f);
}

struct HeroAnimation : Battle {
    HeroAnimation() {
        // The animator has to be on the first child before the controller is set up, and
        // parameter() reads it from there.
        heroObject.children().front()->add<Animator>();
        controller.Init(heroObject, heroView);
        heroView.InitOnStart();
        frame();
    }
    float parameter(const char* name) const { return heroObject.children().front()->get<Animator>()->value(name); }

    HeroAnimationController& controller = heroObject.add<HeroAnimationController>();
};

TEST_F(HeroAnimation, AlternatesItsStrikesHoweverManyWereStopped) {
    for (const float type : {1, 2, 1, 2}) {
        controller.HandleAttackSeq();
        EXPECT_EQ(parameter("AttackType"), type);
        // The strike after a stopped second one is the first again.
        if (type == 2) controller.StopAttack();
    }
}

TEST_F(HeroAnimation, AimsWhenHeStandsAndRunsWhenHeIsSteered) {
    hero.target = &addMonster(3, 0);
    play(1);
    controller.HandleAttackSeq();
    play(0.01f);
    EXPECT_EQ(parameter("StopAttack"), 1) << "no weapon is at work";
    SceneObject& model = *heroObject.children().front();
    // Steered away from the target, which stands at x = 3. One frame ends the strike and sets the
    // speed, and the turn to -z takes longer.
    hero.navigation->SetDirection({0, 0, -1});
    frame();
    EXPECT_EQ(parameter("Attack"), 0);
    EXPECT_EQ(parameter("Speed"), hero.speed);
    play(1);
    EXPECT_NEAR(model.forward().z, -1, 0.01f);
}

// Walking to the right of where he looks.
TEST_F(HeroAnimation, CanWalkOneWayAndLookAnother) {
    // Switched off so that its own update doesn't write over the values given by hand below.
    controller.setEnabled(false);
    for (int i = 0; i < 60; ++i) {
        controller.UpdateAiming({1, 0, 0}, {0, 0, -3}, 5);
        frame();
    }
    EXPECT_NEAR(parameter("MoveForth"), 0, 1e-4f);
    // He looks along x and walks along -z, so nothing is left for forth and all goes to the side,
    // where right is negative.
    EXPECT_NEAR(parameter("MoveStrafe"), -4, 0.01f);
    controller.StopAiming();
    EXPECT_EQ(parameter("StopAiming"), 1);
}

// In a room where nobody fights but whom a test adds.
struct Runa : PlayTest {
    Runa() : PlayTest("Chapter1/Rest1", KORVATH_ASSETS) {
        constexpr int RUNA = 2;
        // The profile has to own her before she can be chosen.
        EXPECT_TRUE(until([] { return profile().HasHero(RUNA); }));
        profile().SetExperience(1);  // for a newcomer the game would choose
        profile().SetCurrentHero(RUNA);
        // The hero and the button exist only some time after the choice, and the tests use both
        // context pointers at once.
        EXPECT_TRUE(until([&] { return context.playerHero && probe->visible("Screens/Fight/Hud/Pause"); }));
    }
    void walk(const char* key, float seconds) {
        probe->holdKey(key);
        probe->run(seconds);
        // The key is released before the last 0.1 s, so she is at rest when this returns.
        probe->releaseKey(key);
        probe->run(0.1f);
    }

    Korvath::Game::GameContext& context = the<Korvath::Game::GameContext>();
};

TEST_F(Runa, RestsWithHerEyesOnHerTargetWhereverSheLeapedLast) {
    const auto& rooted = *the<Korvath::Game::Config::ConfigRepository>().GetCreatureDef("Snapdragon");
    auto& foe = context.maker->CreateMonsterAndAddToCreatures(rooted, 0, -2, true);
    auto& life = foe.get<Client::Engine::CreatureBehaviour>()->creature->hp;
    // So much life that neither dies before the test wants it.
    for (auto* hp : {&life, &context.playerHero->hp}) hp->Reset(1'000'000);
    const auto& her = *context.playerObject;
    const auto& model = *her.children().front();
    // 1 when she looks straight at the foe. The 0.99 asked for below allows about 8 degrees.
    const auto eyes = [&] { return dot(model.forward(), (foe.position() - her.position()).normalized()); };

    context.playerObject->setPosition({-3, 0, -4});
    walk("D", 1);
    // Without this the rest of the test would show nothing about where she looks after a leap.
    ASSERT_TRUE(context.playerHero->HeroBehaviour()->IsPassiveSkillActive()) << "she has run past him for long enough";
    probe->run(1);
    walk("A", 0.7f);
    probe->run(0.4f);
    EXPECT_GT(eyes(), 0.99f);
    const auto last = model.forward();
    life.ChangeTo(0, false);
    probe->run(1);
    // Compared with her own last direction, as there is no foe left to measure against.
    EXPECT_GT(dot(model.forward(), last), 0.99f) << "nobody else is there";
}

TEST_F(Battle, AWeaponIsFoundByItsFamily) {
    auto& keeper = heroObject.add<Client::Animation::HeroWeaponKeeper>();
    SceneObject &sword = Runtime::Scene::create("BroadSword"), &odd = Runtime::Scene::create("HUGE_AXE");
    // The list may have gaps: the search has to pass over an empty place.
    keeper.weapons = {nullptr, odd, sword};
    // Capitals with underscores find the model in camel case, BroadSword.
    keeper.Select("BROAD_SWORD");
    EXPECT_EQ(keeper.selectedWeapon, &sword);
    EXPECT_FALSE(odd.active());
    keeper.HideWeapon();
    EXPECT_FALSE(sword.active());
    keeper.ShowWeapon();
    EXPECT_TRUE(sword.active());
    keeper.Select("Huge_Axe");
    EXPECT_FALSE(keeper.selectedWeapon) << "a model's own name is taken as it stands";
    // A name that fits no model still puts away the weapon shown before.
    EXPECT_FALSE(sword.active());
    keeper.Select(7);
    // An index beyond the three places counts as no selection.
    EXPECT_EQ(keeper.selected, -1);
}

TEST_F(Battle, AMissingTrailIsTheFirstOneAndAMissingMaterialChangesNothing) {
    SceneObject &plain = Runtime::Scene::create("Plain"), &fire = Runtime::Scene::create("AttackFire");
    auto& trails = heroObject.add<Korvath::Animation::MissileTrailKeeper>();
    trails.trails = {plain, fire};
    trails.SelectTrail("AttackFire");
    EXPECT_EQ(trails.activeTrail, &fire);
    EXPECT_FALSE(plain.active());
    // The case of the letters counts: one small f, and the first trail is taken with a line in the
    // log.
    trails.SelectTrail("Attackfire");
    EXPECT_EQ(trails.activeTrail, &plain);
    EXPECT_EQ(lines("Trail Attackfire doesn't exist on object Hero!"), 1);

    auto& renderer = heroObject.add<Runtime::MeshRenderer>();
    auto& materials = heroObject.add<Korvath::Animation::WeaponMaterialKeeper>();
    materials.materials = {"Steel", "AttackFireMaterial"};
    materials.weapon = renderer;
    frame();
    // The first material is put on without having been asked for.
    EXPECT_EQ(renderer.materials().front(), "Steel");
    materials.SetMaterial("AttackFire");
    // The list holds the name with "Material" at its end. AttackFire is found that way, and
    // AttackIce is not, which leaves the fire on.
    materials.SetMaterial("AttackIce");
    EXPECT_EQ(renderer.materials().front(), "AttackFireMaterial");
}

}  // namespace
