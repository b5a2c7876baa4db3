/*
 * Checks how frames of uneven length turn into stage steps, and when victory or defeat is told.
 * The fixture records what the status event tells, while steps() plays frames and returns how far
 * the stage's frame counter moved. The cases fell or revive creatures between such runs and
 * compare the count or the record. The last case covers the smoothing of positions between two
 * steps.
 */
#include "Battle.h"
#include "battle/levels/WaveSpawner.h"
#include "runtime/base/Time.h"
#include "scene/PositionTracker.h"

namespace {

using Korvath::Game::GameStatus;

struct StageSteps : Battle {
    StageSteps() {
        master.StatusChanged.add([this](GameStatus status) { told.push_back(status); });
    }
    int steps(int frames, float delta) {
        const int32_t before = game.currentFrame;
        for (int i = 0; i < frames; ++i) frame(delta);
        return game.currentFrame - before;
    }
    std::vector<GameStatus> told;
};

TEST_F(StageSteps, ComeFifteenTimesASecondWithoutCatchingUp) {
    addMonster(1, 1);
    EXPECT_EQ(steps(60, 1 / 60.0f), 15);
    EXPECT_EQ(steps(30, 1 / 30.0f), 15);
    // A step falls due after 1/15 s, about 0.067. Frames of 0.05 s pass that at every second one
    // and the surplus is dropped, so one second gives 10 steps.
    EXPECT_EQ(steps(20, 1 / 20.0f), 10);
    EXPECT_EQ(steps(1, 1), 1);
    EXPECT_EQ(steps(1, 0.05f), 0);
}

TEST_F(StageSteps, GoOnWhenTheWallClockIsSetBack) {
    addMonster(1, 1);
    steps(10, 0.1f);
    probe->setWallClock(1000);
    EXPECT_EQ(steps(10, 0.1f), 10);
}

TEST_F(StageSteps, TellOfVictoryAndThenOfDefeat) {
    AiCreature& monster = addMonster(1, 1);
    steps(2, 0.1f);
    EXPECT_TRUE(told.empty());
    monster.active = false;
    // Three steps without a living monster must tell Win once, and stepping must go on afterwards
    // or the hero's fall would go unnoticed.
    steps(3, 0.1f);
    hero.active = false;
    steps(3, 0.1f);
    EXPECT_EQ(told, (std::vector{GameStatus::Win, GameStatus::Lose}));
    EXPECT_EQ(steps(3, 0.1f), 0);
    hero.active = true;
    master.ChangeStatus(GameStatus::Active);
    EXPECT_EQ(steps(3, 0.1f), 3);
}

TEST_F(StageSteps, LoseWhenAllFallTogether) {
    // Both endings are due in the same step, and defeat has to take precedence.
    addMonster(1, 1).active = false;
    hero.active = false;
    steps(1, 0.1f);
    EXPECT_EQ(master.status(), GameStatus::Lose);
}

TEST_F(StageSteps, WaitForAllWaves) {
    struct Waves : Korvath::Model::Levels::WaveSpawner {
        int32_t CurWave() const override { return updates; }
        int32_t WavesCount() const override { return 3; }
        bool IsWaveTimeLimited() const override { return false; }
        float SecondsToNextWave() const override { return 0; }
        void Update() override { ++updates; }
        bool AllWavesSpawned() const override { return updates == 3; }
        bool DistributeDrop(const Drops&) override { return false; }
        int updates = 0;
    };
    master.SetWaveSpawner(std::make_unique<Waves>());
    steps(2, 0.1f);
    EXPECT_FALSE(master.IsGameWon());
    // The third Update brings updates to 3, and Win is due in that same frame, so the waves must
    // be updated before victory is judged.
    steps(1, 0.1f);
    EXPECT_EQ(told, std::vector{GameStatus::Win});
}

TEST_F(StageSteps, ApplyWhatThePlayerDidSinceTheLast) {
    addMonster(1, 1);
    // PackToInts2 writes a 1 as 4190208, so this walks the hero along x.
    events.AddClientEvent(Drund::ClientEvent::Walk, 1, {4190208, 0});
    steps(1, 0.1f);
    EXPECT_EQ(hero.direction.x, hero.speed);
    EXPECT_TRUE(game.actions.empty());
}

TEST_F(StageSteps, AreSmoothedBetween) {
    Client::Engine::GameInterpolator between(15);
    EXPECT_EQ(between.GetInterpolationFactor(), 1);
    between.FinishStep();
    frame(1 / 30.0f);
    // 1/30 s is half of a 1/15 s step.
    between.Step();
    EXPECT_NEAR(between.GetInterpolationFactor(), 0.5f, 0.001f);

    hero.Place(2, 0);
    Client::Engine::PositionTracker tracker(&hero);
    tracker.UpdatePosition();
    EXPECT_EQ(tracker.GetCurrentPosition().x, 2);
    hero.Place(4, 0);
    tracker.UpdatePosition();
    tracker.InterpolateCurrentPosition(0.5f);
    EXPECT_EQ(tracker.GetCurrentPosition().x, 3);
}

}  // namespace
