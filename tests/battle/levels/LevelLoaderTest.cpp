/*
 * Plays the first chapter in a booted game and checks what a stage holds once it is loaded: its
 * monsters, waves, drops and the hero's place. The fixture loads the scene from the tutorial and
 * waits for the hero, so each test starts on a standing stage. From there tests kill what is
 * alive, walk on to the next stage, or call a LevelLoader of their own on the scene that is
 * already there. Expectations are mostly compared with the scene's own tree of objects, so they
 * follow the assets.
 */
#include "../../common/PlayTest.h"
#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/levels/LevelLoader.h"
#include "battle/levels/WaveSpawners.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneLoader.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Scene.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

using namespace Korvath;

// Stages of the first chapter, as the game itself fills them.
class LevelLoaderTest : public PlayTest {
protected:
    // The order matters: the game runs for a second before the scene loader is fetched, and
    // nothing may touch playerHero until runUntil has seen it set.
    LevelLoaderTest() : PlayTest("boot", KORVATH_ASSETS) {
        probe->run(1);
        GameRegister::Get<Scene::SceneLoader>()->LoadScene(std::string_view("Chapter1"), {},
                                                           {.startFromTutorial = true});
        probe->runUntil([&] { return context.playerHero; });
        probe->run(0.2f);  // before he has killed anybody
    }

    // Creatures without a view are passed over, since the blow goes through the behaviour. The
    // half second afterwards lets the game notice the deaths and call the next wave.
    void killAll() {
        for (auto* monster : context.currentGame->GetCreatures())
            if (monster->active && monster->behaviour) monster->behaviour->Headstrike();
        probe->run(0.5f);
    }
    // Until the next stage stands.
    void win() {
        // One round isn't enough where waves follow, so it kills up to 20 times, then puts the
        // hero into the exit.
        for (int i = 0; i < 20 && !context.gameMaster->IsGameWon(); ++i) killAll();
        probe->run(1.5f);
        context.playerObject->setPosition(context.levelRunner->ExitCollider()->bounds().center);
        const Drund::Agents::Hero* before = context.playerHero;
        // A new stage brings a new hero object, so a changed address tells that it stands. The old
        // pointer is only compared, never followed.
        probe->runUntil([&] { return context.playerHero != before; });
        probe->run(0.1f);
    }

    Model::Levels::LevelLoader loader() const {
        return {*Runtime::Scene::one<Scene::SceneObjectContainer>(), *context.gameMaster, nullptr};
    }

    // Bound after PlayTest's constructor and before this fixture's body, so the context must be
    // registered by then.
    Game::GameContext& context = *GameRegister::Get<Game::GameContext>();
};

TEST_F(LevelLoaderTest, ATutorialHasItsOwnMonstersAndWaves) {
    const auto& waves = *context.gameMaster->GetWaveSpawner();
    const auto& level = *GameRegister::Get<Scene::SceneObjects>()->levelRoot;
    const auto expectAllOf = [&](const Runtime::SceneObject& group) {
        EXPECT_EQ(context.currentGame->activeCreaturesCount(), static_cast<int>(group.children().size()));
    };
    EXPECT_NEAR(context.playerHero->pos.z, -12 + 0.8, 1e-5);
    EXPECT_EQ(waves.CurWave(), 0);
    expectAllOf(*level.child("Creatures"));
    int32_t called = 0;
    // Killing the last group calls the next wave within killAll's half second, which raises
    // CurWave. Its monsters are counted only two seconds later, when they have all come.
    for (const auto* wave : level.child("Waves")->children()) {
        EXPECT_FALSE(waves.AllWavesSpawned());
        killAll();
        EXPECT_EQ(waves.CurWave(), ++called);
        probe->run(2);
        expectAllOf(*wave);
    }
    EXPECT_TRUE(waves.AllWavesSpawned());
}

TEST_F(LevelLoaderTest, MonstersCarryWhatLiesReadyForTheirStage) {
    auto& run = *GameRegister::Get<Model::UserProfile>()->GetSceneData();
    // Laid out before win, so that the stage loaded by it finds the scrolls waiting.
    for (int i = 0; i < 5; ++i) run.dropLayout.PreDistributeItem(Common::CurrencyType::ARMOR_SCROLL, 1);
    win();
    // A drop may hang on a monster or still wait with the level runner, so both are summed. At
    // least 5 is asked for, which leaves room for other drops.
    size_t carried = context.levelRunner->pendingLevelDrop.size();
    for (const auto* monster : context.currentGame->GetCreatures())
        carried += dynamic_cast<Client::Engine::Behaviours::AiCreatureBehaviour&>(*monster->behaviour).drops.size();
    EXPECT_GE(carried, 5u);
}

TEST_F(LevelLoaderTest, AStageThatWasClearedBeforeIsEmpty) {
    // Something extra on the stage, to show that loading with true clears away more than the
    // stage's own monsters.
    const auto& angel = context.maker->CreateNeutralNoPool("Prefabs/Creatures/Npc/Angel", {0, 0, -1});
    ASSERT_TRUE(angel.active());
    loader().LoadFromCurrentScene(true);
    EXPECT_FALSE(angel.active());
    EXPECT_NEAR(context.playerObject->position().z, -0.8, 1e-5);
    for (const auto* monster : GameRegister::Get<Scene::SceneObjects>()->levelRoot->child("Creatures")->children())
        EXPECT_FALSE(monster->active());
}

TEST_F(LevelLoaderTest, WavesCanComeWithoutALevel) {
    const auto* ramling = GameRegister::Get<Game::Config::ConfigRepository>()->GetCreatureDef("Ramling");
    // The waves below hold pointers, so this copy has to outlive their spawning.
    Model::Agents::CreatureDef faulty = *ramling;  // left out: the others come
    faulty.templateName = "NoSuchTemplate";
    loader().AddWaveSpawner({.positions = {{0, 0, -3}, {-2, 0, -3}, {2, 0, -3}},
                             .waves = {{&faulty, ramling, ramling}, {&faulty, ramling, ramling}},
                             .waveCooldownSec = 0});
    const auto& waves = *context.gameMaster->GetWaveSpawner();
    for (int32_t wave = 0; wave < 2; ++wave) {
        // The list of creatures keeps its dead, so it only grows: three placements less the faulty
        // one make 2 more in each wave.
        const size_t before = context.currentGame->GetCreatures().size();
        EXPECT_EQ(waves.CurWave(), wave);
        killAll();
        EXPECT_EQ(context.currentGame->GetCreatures().size(), before + 2);
    }
    EXPECT_TRUE(waves.AllWavesSpawned());
}
