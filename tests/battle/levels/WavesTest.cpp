/*
 * Drives wave spawners through simulated time and checks when waves are called, when their
 * monsters appear and when the game counts as won. Most tests describe waves as JSON stage data
 * and hand them to call, which gives the game master a spawner; others use a WavePlanner built
 * from scene objects, the queue of random waves, or the spreading of drops. Being called and being
 * seen are two moments: agents of a JSON wave are active at once, while their objects show about
 * two seconds later. So activeCreaturesCount and shown can differ, and the tests rely on that.
 */
#include "../Stage.h"
#include "battle/levels/WaveSpawners.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "scene/makers/CreatureData.h"
#include "services/GameRegister.h"

using namespace Korvath::Model::Levels;
using Korvath::Game::Config::ConfigRepository;
using Korvath::Game::Config::Chapter::CreatureInfo;
using Korvath::Game::Config::Chapter::Json::JsonChapterStageLevel;
using Korvath::Game::Config::Chapter::Json::JsonChapterStageLevelWave;
using Runtime::SceneObject;

class WavesTest : public Stage {
protected:
    // The constructor registers the ramling's definition. No test registers one for NOBODY, so a
    // placement with that id can't be made.
    static constexpr int32_t RAMLING = 101, NOBODY = 999;

    WavesTest() : container(Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()) {
        Korvath::GameRegister::Get<ConfigRepository>()->AddCreatureDef(std::make_shared<CreatureDef>(ramling()));
        container.gridOrigin = container.object();
    }

    // Places monsters side by side by how many the wave holds already: the first at -2, then -1,
    // then 0, all in row -3.
    static JsonChapterStageLevelWave wave(const std::string& name, const std::vector<int32_t>& monsters) {
        JsonChapterStageLevelWave wave{.name = name};
        for (const int32_t id : monsters) {
            CreatureInfo placement;
            placement.monsterId = id;
            placement.position = {static_cast<float>(wave.creatures.size()) - 2, -3};
            wave.creatures.push_back(placement);
        }
        return wave;
    }

    // The master owns the spawner, so a reference from an earlier call isn't to be used after the
    // next one. The total may exceed the waves given: one wave with a total of 3 comes three
    // times.
    WaveSpawner& call(std::vector<JsonChapterStageLevelWave> waves, int32_t total, int32_t cooldown) {
        stage.name = "Meadow";
        stage.waves = std::move(waves);
        stage.TotalWaves = total;
        stage.WaveCooldownSec = cooldown;
        master.SetWaveSpawner(std::make_unique<JsonWaveSpawner>(container, maker, nullptr, stage));
        return *master.GetWaveSpawner();
    }

    // Counts active scene objects, not agents, and so leaves out monsters still on their way.
    int shown() const {
        int count = 0;
        for (const SceneObject* monster : creatures.children()) count += monster->active() ? 1 : 0;
        return count;
    }
    void killAll() {
        for (AiCreature* monster : game.GetCreatures())
            if (monster->active) hit(*monster, 100000);
    }

    Korvath::Scene::SceneObjectContainer& container;
    JsonChapterStageLevel stage;
};

TEST_F(WavesTest, MonstersStepOutOfPortalsTwoSecondsAfterTheirCall) {
    const WaveSpawner& waves = call({wave("a", {RAMLING, RAMLING})}, 1, 15);
    // After 0.2 s the wave is called but unseen, at 1.8 s still unseen, at 2.2 s both stand there.
    // AllWavesSpawned waits for that last moment, not for the call.
    play(0.2f);
    EXPECT_EQ(waves.CurWave(), 1);
    EXPECT_EQ(game.activeCreaturesCount(), 2);
    EXPECT_EQ(shown(), 0);
    EXPECT_FALSE(waves.AllWavesSpawned());
    play(1.6f);
    EXPECT_EQ(shown(), 0);
    play(0.4f);
    EXPECT_EQ(shown(), 2);
    EXPECT_TRUE(waves.AllWavesSpawned());
    EXPECT_FALSE(master.IsGameWon());
    killAll();
    play(0.2f);
    EXPECT_TRUE(master.IsGameWon());
}

TEST_F(WavesTest, TheNextWaveComesWhenTheLastIsDeadOrItsTimeIsUp) {
    // A cooldown of 0 means no time limit: ten seconds bring nothing while the ramling lives.
    const WaveSpawner& patient = call({wave("a", {RAMLING})}, 3, 0);
    EXPECT_FALSE(patient.IsWaveTimeLimited());
    play(10);
    EXPECT_EQ(patient.CurWave(), 1);
    killAll();
    play(0.3f);
    EXPECT_EQ(patient.CurWave(), 2);
    killAll();
    play(0.3f);
    EXPECT_EQ(patient.CurWave(), 2) << "its monsters are still on their way";

    const WaveSpawner& hurried = call({wave("a", {RAMLING})}, 3, 3);
    // With 3 seconds between waves the second comes between 2.8 and 3.2 s, though nobody has died.
    // By 9.2 s the third has come as well, and with no wave left the countdown stands below zero.
    play(2.8f);
    EXPECT_EQ(hurried.CurWave(), 1);
    play(0.4f);
    EXPECT_EQ(hurried.CurWave(), 2);
    play(6);
    EXPECT_EQ(hurried.CurWave(), 3);
    EXPECT_LT(hurried.SecondsToNextWave(), 0);
}

TEST_F(WavesTest, TheNextWaveWaitsForAHeroWhoLiesOnTheGround) {
    const WaveSpawner& waves = call({wave("a", {RAMLING})}, 3, 6);
    // Of 6 seconds 4 are gone. The ten spent in Lose must not count, so after another 1.5 the
    // clock is at 5.5 and the wave still out; one second more brings it.
    play(4);
    const float left = waves.SecondsToNextWave();
    master.ChangeStatus(Korvath::Game::GameStatus::Lose);
    play(10);
    EXPECT_NEAR(waves.SecondsToNextWave(), left, 0.01f);
    master.ChangeStatus(Korvath::Game::GameStatus::Active);
    play(1.5f);
    EXPECT_EQ(waves.CurWave(), 1);
    play(1);
    EXPECT_EQ(waves.CurWave(), 2);
}

TEST_F(WavesTest, APlacementThatCannotBeMadeIsLeftOut) {
    // NOBODY stands in the middle to show that the placement after a failed one still comes.
    const WaveSpawner& waves = call({wave("a", {RAMLING, NOBODY, RAMLING})}, 1, 15);
    play(2.4f);
    EXPECT_EQ(shown(), 2);
    EXPECT_TRUE(waves.AllWavesSpawned());
}

TEST_F(WavesTest, PortalsCloseWithTheirStage) {
    call({wave("a", {RAMLING})}, 1, 15);
    play(0.2f);
    // Done while the ramling is still in its portal. Three seconds are well past its time, so one
    // that forgot to stop would show.
    maker.ReturnPoolObjects();
    master.ChangeStatus(Korvath::Game::GameStatus::Inactive);
    play(3);
    EXPECT_EQ(shown(), 0);
}

TEST_F(WavesTest, WithoutAPortalMonstersTakeAsLong) {
    // Takes away the place portals are kept in; the delay must stay at about two seconds without
    // them.
    Korvath::GameRegister::Get<Korvath::Scene::SceneObjects>()->vfxPoolContainer = nullptr;
    call({wave("a", {RAMLING})}, 1, 15);
    play(1.8f);
    EXPECT_EQ(shown(), 0);
    play(0.5f);
    EXPECT_EQ(shown(), 1);
}

TEST_F(WavesTest, AllWavesComeOnceBeforeAnyComesTwice) {
    // Six waves from a pool of four can't do without repeats, which the queue reports once, when
    // it is built.
    WavesQueue<int> queue("Meadow", {1, 2, 3, 4}, 6);
    EXPECT_EQ(lines("Meadow: random wave pool has less waves than required (4/6), some waves will be repeated!"), 1);
    for (int round = 0; round < 3; ++round) {
        int all = 0;
        // Sets one bit for each wave drawn. Waves 1 to 4 give 0b11110; a wave drawn twice within
        // four would leave another's bit empty.
        for (int i = 0; i < 4; ++i) all |= 1 << queue.GetWave();
        EXPECT_EQ(all, 0b11110);
    }
    // An empty pool is only reported at first. The error comes when a wave is asked for.
    WavesQueue<int> empty("Desert", {}, 2);
    EXPECT_EQ(lines("Desert: random wave pool is empty, but there are 2 random waves!"), 1);
    EXPECT_THROW(empty.GetWave(), Runtime::ArgumentError);
}

TEST_F(WavesTest, AFixedWaveOfALevelKeepsItsPlace) {
    SceneObject& root = Runtime::Scene::create("Waves");
    root.setParent(&level);
    auto& planner = root.add<WavePlanner>();
    planner.totalWaves = 3;
    planner.waveCooldownSec = 0;
    for (const char* name : {"Fixed", "Random"}) {
        SceneObject& group = Runtime::Scene::create(name);
        group.setParent(&root);
        const auto* source = Runtime::Resources::objectTemplate("Prefabs/Creatures/Chapter1/Ramling");
        // Each group gets a sleeping ramling whose CreatureData carries the id, as the spawner
        // needs it to make an agent.
        SceneObject& monster = Runtime::copy(*source, {.parent = &group, .position = Runtime::Vector3{0, 0, 4}});
        monster.add<Korvath::Game::Behaviours::CreatureData>().id = RAMLING;
        monster.setActive(false);
    }
    // Has to be set before Init, which lays out the waves. Places count from 1, so Fixed is the
    // second and the first is left to Random.
    planner.fixedWaves = {{2, root.child("Fixed")}};
    planner.Init();
    EXPECT_EQ(planner.GetWave(1).name(), "Random");
    EXPECT_EQ(planner.GetWave(2).name(), "Fixed");

    master.SetWaveSpawner(std::make_unique<SceneWaveSpawner>(planner, maker, nullptr));
    play(0.2f);
    // Here the agent is made together with its object, unlike in a JSON wave, where it is active
    // after 0.2 s.
    EXPECT_EQ(game.activeCreaturesCount(), 0) << "agents come with their objects";
    play(2.2f);
    EXPECT_EQ(game.activeCreaturesCount(), 1);
    EXPECT_TRUE(root.child("Random")->children()[0]->active());
}

TEST_F(WavesTest, ADropIsSpreadEvenly) {
    const SpawnUtils::Drops items(3);
    // Three items on two monsters make 2 and 1. The sum also shows that the refused calls before
    // handed nothing out.
    SpawnUtils::Monsters nobody, two{&viewOf(addMonster(0, 3)), &viewOf(addMonster(2, 3))};
    EXPECT_FALSE(SpawnUtils::DistributeDrop(items, nobody));
    EXPECT_FALSE(SpawnUtils::DistributeDrop({}, two));
    EXPECT_TRUE(SpawnUtils::DistributeDrop(items, two));
    EXPECT_EQ(two[0]->drops.size(), 2u);
    EXPECT_EQ(two[1]->drops.size(), 1u);
}

TEST_F(WavesTest, OnlySpawnersWithWavesTakeADrop) {
    const SpawnUtils::Drops items(1);
    // The total decides, not the list: with 0 waves to come the drop is refused although a wave is
    // described.
    EXPECT_FALSE(call({wave("a", {RAMLING})}, 0, 15).DistributeDrop(items));
    EXPECT_TRUE(call({wave("a", {RAMLING})}, 1, 15).DistributeDrop(items));
}
