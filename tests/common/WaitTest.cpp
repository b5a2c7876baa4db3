/*
 * Checks callbacks that wait for frames, game time or a condition, and routines that can be paused
 * and stopped. The fixture counts callbacks and drives the world by hand, so a wait is measured in
 * frames.
 */
#include "common/Wait.h"

#include <gtest/gtest.h>

#include "common/RoutineManager.h"
#include "runtime/base/Time.h"
#include "runtime/scene/World.h"

namespace {

using Korvath::Utils::RoutineManager;
using Korvath::Utils::RoutineTask;
using Korvath::Utils::RoutineTaskState;
using Korvath::Utils::Wait;
using Runtime::World;

class Waits : public testing::Test {
protected:
    void SetUp() override { World::clear(); }
    // A test may have stopped the time, and leftover waits hold a callback that points into this
    // fixture; neither may reach the next test.
    void TearDown() override {
        Runtime::Time::setScale(1);
        World::clear();
    }

    // Gives 0 if the callback has already run, and the limit if it never did. A frame lasts 0.25
    // s, so a second takes 4.
    static int framesUntil(const int& calls, int limit = 20) {
        int frames = 0;
        while (calls == 0 && frames < limit) World::frame(0.25f), ++frames;
        return frames;
    }

    int calls = 0;
    std::function<void()> count = [this] { ++calls; };
};

TEST_F(Waits, CountFrames) {
    // Zero or a negative number calls back at once, within the call itself.
    for (const auto& [frames, later] : {std::pair{-3, 0}, {0, 0}, {1, 1}, {3, 3}}) {
        calls = 0;
        Wait::ForFrames(frames, count);
        EXPECT_EQ(framesUntil(calls), later) << frames;
    }
}

TEST_F(Waits, CountGameTime) {
    Runtime::Time::setScale(0);
    Wait::ForSeconds(1, count);
    EXPECT_EQ(framesUntil(calls), 20);
    Runtime::Time::setScale(1);
    EXPECT_EQ(framesUntil(calls), 4);
}

TEST_F(Waits, TestTheirConditionOnceAFrame) {
    int tests = 0;
    Wait::While([&] { return ++tests < 4; }, count);
    // The first test happens in the call itself and three more in the frames after it, which makes
    // 4 tests in 3 frames.
    EXPECT_EQ(framesUntil(calls), 3);
    EXPECT_EQ(tests, 4);
    calls = 0;
    Wait::While([] { return false; }, count);
    EXPECT_EQ(calls, 1);
}

TEST_F(Waits, ForgetActionsOfDestroyedScreens) {
    struct Screen : Runtime::Component {};
    Runtime::SceneObject& object = Runtime::Scene::create("screen");
    auto& screen = object.add<Screen>();
    bool open = true;
    Wait::ForSeconds(0.5f, {&screen, count});
    Wait::While([&] { return open; }, {&screen, count});
    object.destroy();
    // Both waits would now be due, by time and by condition, but their owner is gone.
    open = false;
    EXPECT_EQ(framesUntil(calls), 20);
}

TEST_F(Waits, ShareOneHostThatIsMadeAnew) {
    Wait::ForNextFrame(count);
    Wait::ForNextFrame(count);
    const auto roots = Runtime::Scene::roots();
    EXPECT_EQ(std::ranges::count(roots, "Wait", &Runtime::SceneObject::name), 1);
    // The two pending waits vanish with their host; the third makes a new one, so the count is 1
    // and not 3.
    Runtime::Scene::find("Wait")->destroy();
    Wait::ForNextFrame(count);
    World::frame(0.1f);
    EXPECT_EQ(calls, 1);
}

// Counts before it waits, so the first step falls in the start itself. The counter must outlive
// the routine.
Runtime::Routine countEachFrame(int* steps, int frames) {
    for (int i = 0; i < frames; ++i) {
        ++*steps;
        co_await Runtime::nextFrame();
    }
}

TEST_F(Waits, RoutinesTellWhenTheyAreOver) {
    int steps = 0;
    RoutineManager::Start(countEachFrame(&steps, 2), count);
    EXPECT_EQ(framesUntil(calls), 2);
    EXPECT_EQ(steps, 2);

    // Stopping by that handle leaves the routine itself alone.
    calls = steps = 0;
    RoutineManager::Stop(RoutineManager::Start(countEachFrame(&steps, 2), count));
    EXPECT_EQ(framesUntil(calls), 20);
    EXPECT_EQ(steps, 2);
}

TEST_F(Waits, TasksPauseAndBeginAnew) {
    int steps = 0;
    int made = 0;
    RoutineTask task([&] { return ++made, countEachFrame(&steps, 100); });
    task.Start();
    // A second start of a running task changes nothing: one step from the first start and one from
    // the frame make 2.
    task.Start();
    World::frame(0.1f);
    EXPECT_EQ(steps, 2);
    task.Pause();
    World::frame(0.1f);
    EXPECT_EQ(steps, 2);
    task.Start();
    World::frame(0.1f);
    EXPECT_EQ(made, 1);
    EXPECT_EQ(steps, 4);
    task.Stop();
    EXPECT_EQ(task.State(), RoutineTaskState::Stopped);
    // Stopping has already made a fresh routine for the next start, whereas resuming after the
    // pause kept the old one.
    EXPECT_EQ(made, 2);
}

}  // namespace
