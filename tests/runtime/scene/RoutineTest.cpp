/*
 * Checks when coroutine routines run, wait, end and free their memory. Routines are started on a
 * host component, and start() runs them up to their first wait before it returns. After that,
 * World::frame() carries them on. They write to one shared log, which frames() cuts into one list
 * for each frame, so a test sees in which frame a step came and in what order. Left objects inside
 * routines show when the routine's memory is released, be it by finishing, stopping or losing the
 * host.
 */
#include "runtime/scene/Routine.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

using Log = std::vector<std::string>;
using Frames = std::vector<Log>;
Log steps;

void note(std::string step) { steps.push_back(std::move(step)); }

// Lies in a routine and tells when the routine's memory goes.
struct Left {
    explicit Left(std::string name) : name(std::move(name)) {}
    ~Left() { note(name + " left"); }
    std::string name;
};

struct Host : Component {
    // As a member, this routine depends on its own component as well as on the host it is started
    // on, and the two may differ.
    Routine own() {
        note("own");
        co_await nextFrame();
        note("own again");
    }
};

struct Countdown : Stepper {
    explicit Countdown(int left) : left(left) {}
    // True means that another step is wanted. From 3 it takes three calls, giving true, true and
    // false; from 0 the first call throws.
    bool step() override {
        note("step");
        if (left == 0) throw InvalidOperationError("too far");
        return --left > 0;
    }
    int left;
};

class Routines : public testing::Test {
protected:
    void SetUp() override {
        World::clear();
        Time::restart();
        steps.clear();
        host = Scene::create("host").add<Host>();
    }
    void TearDown() override { World::clear(); }

    // What happens in each of the next frames.
    static Frames frames(int count, float seconds = 0.25f) {
        Frames all;
        for (int i = 0; i < count; ++i) {
            // Steps logged before the first frame are dropped here, so what start() does at once
            // has to be checked before calling frames().
            steps.clear();
            World::frame(seconds);
            all.push_back(steps);
        }
        steps.clear();
        return all;
    }
    static size_t errors() { return Console::entries().size(); }

    Ref<Host> host;
};

Routine everyWait() {
    note("begin");
    co_await nextFrame();
    note("next frame");
    co_await seconds(0.5f);
    note("half a second");
    // Even a wait of no time gives up the current frame and goes on in the next.
    co_await seconds(0);
    note("no time");
    co_await frameEnd();
    note("frame end");
    co_await frameEnd();
    note("next frame end");
}

TEST_F(Routines, EachWaitEndsInItsFrame) {
    const RoutineHandle handle = start(*host, everyWait());
    EXPECT_EQ(steps, Log{"begin"});
    // With 0.25 seconds a frame, the half second begun in the first frame ends in the third. The
    // end of the fourth frame is still ahead when "no time" is reached, so it comes in that same
    // frame, while the second frameEnd() has to wait for the fifth.
    EXPECT_EQ(frames(4), (Frames{{"next frame"}, {}, {"half a second"}, {"no time", "frame end"}}));
    EXPECT_TRUE(handle.running());
    EXPECT_EQ(frames(2), (Frames{{"next frame end"}, {}}));
    EXPECT_FALSE(handle.running());
}

Routine tick(std::string name, float wait) {
    // Takes the name by value, so the text lies in the routine and outlasts the expression that
    // started it.
    const Left left(name);
    for (int i = 1; i <= 3; ++i) {
        co_await seconds(wait);
        note(name + std::to_string(i));
    }
}

TEST_F(Routines, SecondsStandStillWhilePaused) {
    start(*host, tick("a", 0.25f));
    frames(1);
    Time::setScale(0);
    // Frames still run at scale 0 but no time passes, so the second wait of 0.25 goes on
    // afterwards as if nothing had happened.
    EXPECT_EQ(frames(2), (Frames{{}, {}}));
    Time::setScale(1);
    EXPECT_EQ(frames(1), Frames{{"a2"}});
}

Routine countDown(int from) {
    // The countdown lives in the routine, so it lasts as long as the wait on it. An error thrown
    // by step() comes out of the co_await, where the routine can catch it.
    Countdown countdown(from);
    try {
        co_await stepped(countdown);
        note("over");
    } catch (const InvalidOperationError&) {
        note("caught");
    }
}

Routine countTogether(std::shared_ptr<Countdown> countdown) {
    co_await stepped(countdown);
    note("over");
}

TEST_F(Routines, SteppersRunAtOnceThenOnceAFrame) {
    start(*host, countDown(1));
    start(*host, countDown(0));
    // The first step runs inside start(). When it is also the last, the routine goes on without
    // waiting for a frame.
    EXPECT_EQ(steps, (Log{"step", "over", "step", "caught"}));
    steps.clear();
    start(*host, countTogether(std::make_shared<Countdown>(3)));
    EXPECT_EQ(steps, Log{"step"});
    EXPECT_EQ(frames(3), (Frames{{"step"}, {"step", "over"}, {}}));
}

Routine waitFor(RoutineHandle other, std::string name) {
    const Left left(name);
    co_await ended(other);
    note(name + " goes on");
}

Routine fail() {
    co_await nextFrame();
    throw InvalidOperationError("broken");
}

TEST_F(Routines, WaitersGoOnBehindTheOthersLastStep) {
    const RoutineHandle other = start(*host, host->own());
    start(*host, waitFor(other, "a"));
    const RoutineHandle dropped = start(*host, waitFor(other, "b"));
    // Stopping a waiter leaves the one it waits for alone. "b left" is logged here and dropped by
    // frames().
    stop(dropped);
    EXPECT_TRUE(other.running());
    EXPECT_EQ(frames(1), (Frames{{"own again", "a goes on", "a left"}}));
    // The other has already ended, so this wait is over at once and the routine finishes inside
    // start().
    start(*host, waitFor(other, "late"));
    EXPECT_EQ(steps, (Log{"late goes on", "late left"}));
}

TEST_F(Routines, WaitersOfAStoppedOrFailedOneAreDropped) {
    const RoutineHandle stopped = start(*host, tick("t", 1));
    const RoutineHandle first = start(*host, waitFor(stopped, "first"));
    start(*host, waitFor(first, "second"));
    stop(stopped);
    // The whole chain goes, the last waiter first and the stopped one at the end, and nobody goes
    // on.
    EXPECT_EQ(steps, (Log{"second left", "first left", "t left"}));
    steps.clear();
    start(*host, waitFor(start(*host, fail()), "third"));
    EXPECT_EQ(frames(1), Frames{{"third left"}});
    // Stopping is no error; the single entry comes from the routine that threw.
    EXPECT_EQ(errors(), 1u);
}

TEST_F(Routines, AStoppedOneCanBeStartedAgain) {
    const Routine routine = tick("a", 0.5f);
    const RoutineHandle first = start(*host, routine);
    stop(routine);
    EXPECT_EQ(frames(3), (Frames{{}, {}, {}}));
    const RoutineHandle second = start(*host, routine);
    // A stopped routine keeps its place and goes on from there. Its wait was due at 0.5 seconds
    // and 0.75 have passed, so the step comes inside start().
    EXPECT_EQ(steps, Log{"a1"});
    EXPECT_FALSE(first.running());
    // The handle belongs to the first run, so it must not stop the second.
    stop(first);
    EXPECT_TRUE(second.running());
    EXPECT_EQ(frames(4), (Frames{{}, {"a2"}, {}, {"a3", "a left"}}));
    EXPECT_EQ(errors(), 0u);
    // A routine that has run to its end can't be started again, and an empty one not at all. Each
    // attempt reports one error.
    start(*host, routine);
    start(*host, Routine());
    EXPECT_EQ(errors(), 2u);
}

TEST_F(Routines, EndWithTheirHostOrWhenItsObjectIsInactive) {
    struct Row {
        const char* what;
        void (*act)(Host& host, Host& other);
        bool goesOn;
    };
    const Row rows[] = {
        {"disabled", [](Host& host, Host&) { host.setEnabled(false); }, true},
        {"inactive for a moment",
         [](Host& host, Host&) { host.object().setActive(false), host.object().setActive(true); }, false},
        {"parent inactive", [](Host& host, Host&) { host.object().parent()->setActive(false); }, false},
        {"component destroyed", [](Host& host, Host&) { host.object().destroy(host); }, false},
        {"object destroyed", [](Host& host, Host&) { host.object().destroy(); }, false},
        {"stopAll", [](Host& host, Host&) { stopAll(host); }, false},
        {"the member's component inactive", [](Host&, Host& other) { other.object().setActive(false); }, true},
        {"the member's component destroyed", [](Host&, Host& other) { other.object().destroy(); }, false},
    };
    for (const Row& row : rows) {
        SceneObject& parent = Scene::create("parent");
        Host& here = Scene::create("here").add<Host>();
        here.object().setParent(&parent);
        Host& other = Scene::create("other").add<Host>();
        // Host and owner differ here, so each row shows which of the two a routine depends on.
        const RoutineHandle handle = start(here, other.own());
        row.act(here, other);
        EXPECT_EQ(handle.running(), row.goesOn) << row.what;
        EXPECT_EQ(frames(1), (Frames{row.goesOn ? Log{"own again"} : Log{}})) << row.what;
        parent.destroy();
    }
    host->object().setActive(false);
    // On an inactive object start() reports an error and gives back an empty handle. Not even
    // "own" is logged, since creating a routine runs none of its code.
    EXPECT_FALSE(start(*host, host->own()));
    EXPECT_EQ(steps, Log{});
    EXPECT_EQ(errors(), 1u);
}

Routine endsItsHost(Ref<Host> host, bool destroys) {
    const Left left("it");
    co_await nextFrame();
    if (destroys)
        host->object().destroy();
    else
        stopAll(*host);
    // The running step is never cut short: the routine goes on to its next co_await and is
    // released there. That is why it may still log after its host is gone.
    note("still here");
    co_await nextFrame();
    note("never");
}

TEST_F(Routines, MayEndThemselvesInTheirOwnStep) {
    // The round that destroys the host must come last, as the other one needs it alive.
    for (const bool destroys : {false, true}) {
        start(*host, endsItsHost(host, destroys));
        EXPECT_EQ(frames(2), (Frames{{"still here", "it left"}, {}}));
    }
}

Routine nests(Ref<Host> host, int depth) {
    note("down " + std::to_string(depth));
    if (depth > 0) start(*host, nests(host, depth - 1));
    co_await nextFrame();
    note("up " + std::to_string(depth));
}

TEST_F(Routines, FirstStepsRunInsideTheCallAlsoFromOtherSteps) {
    start(*host, nests(host, 2));
    EXPECT_EQ(steps, (Log{"down 2", "down 1", "down 0"}));
    // The innermost routine reached its wait first, yet they go on in the order they were started.
    EXPECT_EQ(frames(1), (Frames{{"up 2", "up 1", "up 0"}}));
}

TEST_F(Routines, LambdasTakeWhatTheyNeedAsArguments) {
    // A coroutine doesn't copy the captures of its lambda, and this lambda is gone after the
    // statement. Arguments taken by value are copied into the routine.
    start(*host, [](std::string name) -> Routine {
        co_await nextFrame();
        note(name);
    }("lambda"));
    EXPECT_EQ(frames(1), Frames{{"lambda"}});
}

TEST_F(Routines, RepeatingCallsGoOnWhileTheObjectIsInactive) {
    repeatEvery(*host, 0.5f, [] {
        note("call");
        throw InvalidOperationError("broken");
    });
    host->object().setActive(false);
    // Unlike routines, repeating calls neither end with inactivity nor with an error thrown by the
    // function.
    EXPECT_EQ(frames(4), (Frames{{}, {"call"}, {}, {"call"}}));
    // A frame of one second covers two intervals of 0.5, and both calls are made up for in it.
    EXPECT_EQ(frames(1, 1), (Frames{{"call", "call"}}));
    host->object().destroy();
    EXPECT_EQ(frames(1, 1), Frames{{}});
}

template <class... A>
constexpr bool allowed = Routine::Promise::takesValues<A...>();
// Reference parameters stay references in a coroutine and could outlive what they refer to, so
// they are refused. A component may come first by reference, which is how a member routine gets
// its own object, but that doesn't excuse a reference after it.
static_assert(allowed<int, std::string> && allowed<Host&, int> && allowed<const Host&>);
static_assert(!allowed<int&> && !allowed<Host&, const std::string&> && !allowed<std::string&&>);

}  // namespace
}  // namespace Runtime
