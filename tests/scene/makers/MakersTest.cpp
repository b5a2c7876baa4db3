/*
 * Checks how definitions become live monsters, pets and missiles in the scene. The maker finds a
 * template by name, takes an object from a pool or creates one, and connects it with its agent and
 * view. ReturnPoolObjects puts everything back, and the next creature may then get the same
 * object, so several tests use a pool of one and look for traces of the former owner. Others ask
 * for templates or machines that don't exist and check what is left behind.
 */
#include "../../battle/Stage.h"
#include "battle/Missile.h"
#include "battle/skills/SkillDef.h"
#include "runtime/base/Error.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "scene/Navigation.h"
#include "scene/ai/BotFsmController.h"
#include "scene/makers/CreatureData.h"
#include "scene/missiles/MissileBehaviour.h"

using Korvath::Model::Skills::MissileDef;
using Runtime::SceneObject;
using Runtime::Vector3;

class MakersTest : public Stage {};

TEST_F(MakersTest, AMonsterComesFromItsTemplateReadyToFight) {
    const CreatureDef def = ramling();
    SceneObject& object = maker.CreateMonster(def, 2, 3);
    AiCreature& monster = agentOf(object);
    EXPECT_EQ(object.name(), monster.GetName());
    EXPECT_EQ(object.parent(), &level);
    // The two coordinates of CreateMonster are x and z, and a walker stands at height 0.
    EXPECT_EQ(object.position(), (Vector3{2, 0, 3}));
    EXPECT_EQ(monster.radius, object.get<Runtime::CapsuleCollider>()->radius);
    EXPECT_TRUE(object.get<Runtime::Walker>()->enabled());
    EXPECT_EQ(game.activeCreaturesCount(), 1);
    EXPECT_EQ(worldScene.GetBehaviour<AiView>(monster), object.get<AiView>());
    EXPECT_TRUE(monster.fsm);
}

TEST_F(MakersTest, FlyersNeedNoWalker) {
    CreatureDef def = ramling();
    def.templateName = "Bumble";
    def.flying = true;
    AiCreature& bee = agentOf(maker.CreateMonster(def, 0, 3));
    EXPECT_TRUE(dynamic_cast<Korvath::Game::Movement::SimpleNavigation*>(bee.navigation.get()));
    play(0.1f);
    EXPECT_NEAR(bee.behaviour->object().child("Model")->position().y, 1, 0.01);
}

// A door may open before a wave's flyers have come through their portals, or before the dead have sunk.
TEST_F(MakersTest, AFlyerIsAtItsHeightBeforeItsFirstFrame) {
    // With a single object in the pool, the rounds below share one bee.
    creaturePool.CreatePool("Prefabs/Creatures/Chapter1/Bumble", 1);
    CreatureDef def = ramling();
    def.templateName = "Bumble";
    def.flying = true;
    // The first bee goes back after a single frame, the second is killed after half a second and
    // goes back while it is dying. Neither may spoil the height of the one that follows.
    for (const float life : {0.0f, 0.5f, 0.0f}) {
        SceneObject& bee = maker.CreateMonster(def, 0, 3);
        EXPECT_FLOAT_EQ(bee.child("Model")->position().y, 1);
        play(life);
        if (life > 0) hit(agentOf(bee), 5000);
        frame();
        maker.ReturnPoolObjects();
    }
}

TEST_F(MakersTest, TheCapsuleGoesAlongWithABodyThatLiesAhead) {
    CreatureDef def = ramling();
    def.templateName = "Drummer";
    def.chapter = 3;
    const SceneObject& drummer = maker.CreateMonster(def, 0, 3);
    play(0.1f);
    EXPECT_NEAR(drummer.get<Runtime::CapsuleCollider>()->center.z, -0.2f, 0.02f) << "it looks at the hero";
}

TEST_F(MakersTest, APooledMonsterBeginsAfresh) {
    creaturePool.CreatePool("Prefabs/Creatures/Chapter1/Ramling", 1);
    const CreatureDef def = ramling();
    SceneObject& first = maker.CreateMonster(def, 2, 3);
    // Damage makes the two lives distinguishable: the second monster must have its full 1650
    // again.
    hit(agentOf(first), 500);
    maker.ReturnPoolObjects();
    EXPECT_FALSE(first.active());
    EXPECT_FALSE(first.get<AiView>()->aiCreature);

    SceneObject& second = maker.CreateMonster(def, -2, 3);
    EXPECT_EQ(&second, &first);
    EXPECT_EQ(agentOf(second).hp.value, 1650);
    // A new navigation must replace the former one, for a leftover would go on steering the same
    // body.
    EXPECT_EQ(second.allBelow<Korvath::Game::Movement::Navigation>().size(), 1u);
}

TEST_F(MakersTest, APooledMonsterLooksAtTheHeroNotWhereTheLastOneWent) {
    creaturePool.CreatePool("Prefabs/Creatures/Chapter1/Ramling", 1);
    CreatureDef def = ramling();
    def.maxSpeed = 2;
    // Without a machine, SetDirection alone decides where the first monster goes.
    def.aiType.clear();
    agentOf(maker.CreateMonster(def, 2, 3)).navigation->SetDirection({1, 0, 0});
    play(0.5f);
    maker.ReturnPoolObjects();
    SceneObject& next = maker.CreateMonster(def, 0, 3);
    play(0.5f);
    // The next one stands at z = 3 and has to face the hero along negative z, not along x like its
    // predecessor.
    EXPECT_NEAR(next.child("Model")->forward().z, -1, 0.01f);
}

TEST_F(MakersTest, WithoutAMindACreatureStandsThereAndCanBeKilled) {
    CreatureDef def = ramling();
    def.aiType = "Korvath.Game.Ai.FsmPhilosopher";
    AiCreature& monster = agentOf(maker.CreateMonster(def, 2, 3));
    // The failure is logged once and swallowed, so the monster exists without a machine and the
    // game goes on.
    EXPECT_EQ(lines("Exception while creating FSM for Ramling(101): "), 1);
    play(0.5f);
    hit(monster, 5000);
    play(0.1f);
    EXPECT_FALSE(monster.active);
}

TEST_F(MakersTest, ACreatureThatCannotBeMadeLeavesNothingBehind) {
    CreatureDef def = ramling();
    def.templateName = "Unicorn";
    try {
        maker.CreateMonster(def, 0, 0);
        FAIL();
    } catch (const Runtime::NullReferenceError& error) {
        EXPECT_EQ(error.message(), "Prefab Prefabs/Creatures/Chapter1/Unicorn is missing for def 101!");
    }
    SceneObject& statue = Runtime::Scene::create("Statue");
    // An object that can't be turned into a monster is destroyed rather than left in the scene,
    // and it isn't counted as a creature.
    EXPECT_ANY_THROW(maker.InitMonsterSceneObject(statue));
    EXPECT_TRUE(statue.missing());
    EXPECT_EQ(game.activeCreaturesCount(), 0);

    creatures.destroy();
    EXPECT_THROW(maker.CreateMonsterAndAddToCreatures(ramling(), 0, 0, true), Runtime::NotSupportedError);
}

TEST_F(MakersTest, APetIsInNoList) {
    CreatureDef def = ramling();
    def.templateName = "Dragon";
    // Set before CreatePet, because the maker reads it to decide whether the shield is shown.
    hero.petParams = std::make_shared<Korvath::Model::Agents::PetParams>();
    hero.petParams->canBlockProjectiles = true;
    SceneObject& pet = maker.CreatePet(def, 1, 1);
    // A pet isn't counted among the active creatures, yet the world scene still finds its view.
    EXPECT_EQ(game.activeCreaturesCount(), 0);
    EXPECT_TRUE(pet.child("Shield")->active());
    EXPECT_TRUE(worldScene.GetBehaviour<AiView>(agentOf(pet)));
}

TEST_F(MakersTest, MissilesStartAtTheBarrelAtTheHeightOfTheirKind) {
    const CreatureDef walker = ramling();
    CreatureDef flyer = ramling();
    flyer.flying = true;
    AiCreature& walking = agentOf(maker.CreateMonster(walker, 2, 3));
    AiCreature& flying = agentOf(maker.CreateMonster(flyer, -2, 3));
    const Vector3 barrel = walking.behaviour->barrelPoint->position();

    MissileDef seed;
    seed.templateName = "Seed";
    MissileDef high = seed;
    high.ignoresWalls = high.unlimitedHeight = true;
    // A walker and the hero shoot at 0.8, a flyer one unit higher at 1.8. With unlimited height
    // the missile keeps the height of the barrel itself.
    const struct {
        const char* what;
        const MissileDef& def;
        Creature& owner;
        float height;
    } rows[]{{"of a walker", seed, walking, 0.8f},
             {"of a flyer", seed, flying, 1.8f},
             {"of the hero", seed, hero, 0.8f},
             {"over everything", high, walking, barrel.y}};
    for (const auto& row : rows) {
        const auto* missile = maker.CreateMissile(row.def, row.owner, row.owner, 10, false, nullptr);
        ASSERT_TRUE(missile) << row.what;
        EXPECT_FLOAT_EQ(missile->object().position().y, row.height) << row.what;
    }
    const Vector3 elsewhere{-1, 2, 4};
    // A given place is used as it stands, including its height, in contrast to a start from a
    // creature.
    EXPECT_EQ(maker.CreateMissile(seed, walking, elsewhere, 10, false, nullptr)->object().position(), elsewhere);
    // Five missiles were made from this template, but the pool is created at the first one and
    // then reused.
    EXPECT_EQ(lines("Runtime creation of pool for Seed"), 1);
}

TEST_F(MakersTest, NothingHangsInTheAirWhenAStageEnds) {
    MissileDef def;
    def.templateName = "Seed";
    SceneObject& seed = maker.CreateMissile(def, hero, hero, 10, true, nullptr)->object();
    EXPECT_TRUE(seed.active());
    maker.ReturnPoolObjects();
    EXPECT_FALSE(seed.active());
}

TEST_F(MakersTest, AMissileWithoutTemplateIsLost) {
    MissileDef def;
    def.templateName = "Rainbow";
    // A missing template yields null here, while for a monster it throws, so callers have to check
    // the result.
    EXPECT_FALSE(maker.CreateMissile(def, hero, hero, 10, true, nullptr));
    EXPECT_FALSE(maker.CreateZone("Rainbow", {}));
}
