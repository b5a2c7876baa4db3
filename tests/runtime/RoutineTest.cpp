/*
 * Runs coroutines on a host component and checks in which frame each kind of wait ends. The
 * routines and the stepper write words into the shared log, and frames() plays World frames and
 * returns what each one added. Starting a routine runs it up to its first real wait, so the tests
 * look at the log once before they play any frame.
 */
#include "runtime/Routine.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "runtime/Console.h"
#include "runtime/Error.h"
#include "runtime/Scene.h"
#include "runtime/Time.h"
#include "runtime/World.h"

namespace Runtime {
namespace {

using Log = std::vector<std::string>;
Log steps;

void note(std::string step) { steps.push_back(std::move(step)); }

struct Host : Component {
    Routine own() {
        note("own");
        co_await nextFrame();
        note("own again");
    }
};

// Goes on until left reaches 0. A count of 1 is over after one step, since the check comes after
// the subtraction.
struct Countdown : Stepper {
    explicit Countdown(int left) : left(left) {}
    bool step() override {
        note("step");
        return --left > 0;
    }
    int left;
};

class Routines : public testing::Test {
protected:
    void SetUp() override {
        World::clear();
        Time::restart();
        Console::keepEntries(true);
        Console::clearEntries();
        steps.clear();
        host = Scene::create("host").add<Host>();
    }
    void TearDown() override { World::clear(); }

    // What happens in each of the next frames.
    static std::vector<Log> frames(int count, float seconds = 0.25f) {
        std::vector<Log> all;
        for (int i = 0; i < count; ++i) {
            // Cleared before each frame, so that an entry holds only the words of its own frame
            // and an idle frame gives an empty log.
            steps.clear();
            World::frame(seconds);
            all.push_back(steps);
        }
        steps.clear();
        return all;
    }

    Ref<Host> host;
};

Routine waitAll(std::string name) {
    note(name + " begins");
    co_await nextFrame();
    note(name + " next frame");
    co_await seconds(0.5f);
    note(name + " half a second");
    co_await seconds(0);
    note(name + " no time");
    co_await frameEnd();
    note(name + " frame end");
}

TEST_F(Routines, EachWaitEndsInItsFrame) {
    const RoutineHandle handle = start(*host, waitAll("a"));
    EXPECT_EQ(steps, Log{"a begins"});
    // Frames last 0.25 s. The half second starts in frame 1 and is over in frame 3, leaving frame
    // 2 empty. A wait of no time still costs a frame, while the frame's end comes within that same
    // frame 4.
    EXPECT_EQ(frames(4), (std::vector<Log>{{"a next frame"}, {}, {"a half a second"}, {"a no time", "a frame end"}}));
    EXPECT_FALSE(handle.running());
}

Routine countDown(int from) {
    Countdown countdown(from);
    co_await stepped(countdown);
    note("over");
}

TEST_F(Routines, SteppersAreSteppedAtOnceThenOnceAFrame) {
    start(*host, countDown(1));
    EXPECT_EQ(steps, (Log{"step", "over"}));
    steps.clear();
    start(*host, countDown(3));
    EXPECT_EQ(steps, Log{"step"});
    // The first of three steps was taken in start(), so frames 1 and 2 bring the other two, and
    // the routine goes on in the very frame of the last step.
    EXPECT_EQ(frames(3), (std::vector<Log>{{"step"}, {"step", "over"}, {}}));
}

Routine waitForOther(RoutineHandle other) {
    co_await ended(other);
    note("other ended");
}

TEST_F(Routines, WaitersGoOnBehindTheOthersLastStep) {
    const RoutineHandle other = start(*host, host->own());
    const RoutineHandle waiter = start(*host, waitForOther(other));
    start(*host, waitForOther(other));
    EXPECT_EQ(frames(1), (std::vector<Log>{{"own again", "other ended", "other ended"}}));
    EXPECT_FALSE(waiter.running());
}

}  // namespace
}  // namespace Runtime
