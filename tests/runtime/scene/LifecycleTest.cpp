/*
 * Checks which lifecycle calls components get, in which order, and what happens when these calls
 * themselves change the scene. Witness components append their calls to one shared log and can run
 * an action in a chosen call. Tests cause changes directly or through frame(), then compare the
 * log that take() hands over and empties. The log lies outside the components, so it still tells
 * of those already destroyed.
 */
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

using Log = std::vector<std::string>;
Log calls;

// Notes every call under the name of its object, then does what the test asks of it.
struct Witness : Component {
    void note(const std::string& call) {
        // The entry is made before the action runs, so calls the action causes stand behind it in
        // the log. Of several actions for one call, only the first in the list runs, and it runs
        // again each time that call comes.
        calls.push_back(object().name() + "." + call);
        if (const auto found = std::find_if(then.begin(), then.end(), [&](auto& row) { return row.first == call; });
            found != then.end())
            found->second();
    }
    void onCreated() override { note("created"); }
    void onEnabled() override { note("enabled"); }
    void onStarted() override { note("started"); }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDisabled() override { note("disabled"); }
    void onDestroyed() override { note("destroyed"); }

    std::vector<std::pair<std::string, std::function<void()>>> then;
};

class Lifecycles : public testing::Test {
protected:
    void SetUp() override {
        World::clear();
        calls.clear();
    }
    void TearDown() override { World::clear(); }

    static Log take() { return std::exchange(calls, {}); }
    static Log frame() {
        // Drops what was logged before, so the result holds this frame's calls alone.
        take();
        World::frame(0.1f);
        return take();
    }
    static SceneObject& make(const std::string& name, SceneObject* parent = nullptr) {
        SceneObject& object = Scene::create(name);
        // The parent is set before the witness is added. On an active object, adding it calls
        // onCreated and onEnabled at once, so they are in the log when make() returns.
        object.setParent(parent);
        object.add<Witness>();
        return object;
    }
};

TEST_F(Lifecycles, CallsComeInTheirOrder) {
    SceneObject& box = make("box");
    EXPECT_EQ(take(), (Log{"box.created", "box.enabled"}));
    EXPECT_EQ(frame(), (Log{"box.started", "box.frame", "box.late"}));
    box.setActive(false);
    EXPECT_EQ(take(), Log{"box.disabled"});
    EXPECT_EQ(frame(), Log{});
    // Coming back brings "enabled" again but neither "created" nor "started", which a component
    // gets once.
    box.setActive(true);
    EXPECT_EQ(take(), Log{"box.enabled"});
    EXPECT_EQ(frame(), (Log{"box.frame", "box.late"}));
    box.destroy();
    // Destroying twice is allowed and adds no calls.
    box.destroy();
    EXPECT_EQ(take(), (Log{"box.disabled", "box.destroyed"}));
    EXPECT_EQ(frame(), Log{});
}

TEST_F(Lifecycles, EveryoneIsCreatedBeforeAnyoneIsEnabled) {
    SceneObject& root = Scene::createAsleep("root");
    root.add<Witness>();
    SceneObject& child = Scene::createAsleep("child", &root);
    // The four cover the cases: a plain root, a switched-off component, an inactive object and an
    // unrelated root. Nothing is called while they are asleep.
    child.add<Witness>().setEnabled(false);
    SceneObject& hidden = Scene::createAsleep("hidden", &root);
    hidden.add<Witness>();
    hidden.setActive(false);
    SceneObject& other = Scene::createAsleep("other");
    other.add<Witness>();
    EXPECT_EQ(take(), Log{});
    Scene::wake({&root, &child, &hidden, &other});
    // The switched-off component is created though not enabled, while the one on the inactive
    // object gets neither call. Waking them one by one would put root.enabled before
    // child.created.
    EXPECT_EQ(take(), (Log{"root.created", "child.created", "other.created", "root.enabled", "other.enabled"}));

    // The calls held back come with the first activation, "created" first.
    hidden.setActive(true);
    child.get<Witness>()->setEnabled(true);
    EXPECT_EQ(take(), (Log{"hidden.created", "hidden.enabled", "child.enabled"}));
    root.setActive(false);
    EXPECT_EQ(take(), (Log{"root.disabled", "child.disabled", "hidden.disabled"}));
}

TEST_F(Lifecycles, WhatNeverWasActiveIsNeitherCreatedNorDestroyed) {
    SceneObject& box = Scene::create("box");
    box.setActive(false);
    Witness& early = box.add<Witness>();
    box.add<Witness>();
    // ensureCreated() brings the call forward on an inactive object, and only once. The second
    // witness never gets it, so the end brings a single "destroyed", and no "disabled" since
    // neither was ever enabled.
    ensureCreated(early);
    ensureCreated(early);
    EXPECT_EQ(take(), Log{"box.created"});
    box.destroy();
    EXPECT_EQ(take(), Log{"box.destroyed"});
}

TEST_F(Lifecycles, StartCallsRunUntilNobodyWaitsForOne) {
    make("box").get<Witness>()->then = {{"started", [] { make("inner"); }}};
    make("late").get<Witness>()->then = {{"frame", [] { make("next"); }}};
    // "inner" is made during the start calls, so it still starts in that round and takes part in
    // the whole frame. "next" is made during the frame calls: it is created and enabled at once,
    // but gets no start, frame or late call in this frame.
    EXPECT_EQ(frame(), (Log{"box.started", "inner.created", "inner.enabled", "late.started", "inner.started",
                            "box.frame", "late.frame", "next.created", "next.enabled", "inner.frame", "box.late",
                            "late.late", "inner.late"}));
}

// Each start call adds a component that waits for its own, so the round of start calls would never
// end by itself.
struct Endless : Component {
    void onStarted() override { object().add<Endless>(); }
};

TEST_F(Lifecycles, EndlessStartCallsAreCutOff) {
    Scene::create("box").add<Endless>();
    World::frame(0.1f);
    // That World::frame() returns at all is half of the test; the other half is a single error,
    // not one for each component.
    ASSERT_EQ(Console::entries().size(), 1u);
    EXPECT_EQ(Console::entries()[0].kind, Console::Kind::Error);
}

TEST_F(Lifecycles, FrameCallsFollowWhatHappensInTheFrame) {
    SceneObject& first = make("first");
    SceneObject& second = make("second");
    SceneObject& third = make("third");
    SceneObject& parked = make("parked");
    // Gets the start calls out of the way and lets "parked" start before it is switched off, so
    // the next frame shows frame and late calls alone.
    frame();
    parked.setActive(false);
    first.get<Witness>()->then = {{"frame", [&] {
                                       second.setActive(false);
                                       third.destroy();
                                       parked.setActive(true);
                                   }}};
    // What is switched off or destroyed loses its turn in the same frame. "parked" is switched on
    // during the frame calls and joins from the late calls on, though by age its frame call was
    // still to come.
    EXPECT_EQ(frame(), (Log{"first.frame", "second.disabled", "third.disabled", "third.destroyed", "parked.enabled",
                            "first.late", "parked.late"}));
    // The action would otherwise run again on "third", which is gone.
    first.get<Witness>()->then.clear();
    second.setActive(true);
    EXPECT_EQ(frame(), (Log{"first.frame", "second.frame", "parked.frame", "first.late", "second.late",
                            "parked.late"}));  // by age, not by activation
}

struct Early : Component {
    void onFrame() override { calls.push_back("early"); }
};
struct Late : Component {
    void onLateFrame() override { calls.push_back("late"); }
};

TEST_F(Lifecycles, AClassMayHaveOneOfTheFrameCallsOrNone) {
    SceneObject& box = Scene::create("box");
    box.add<Component>();
    // Added before Early on purpose: the kind of call decides the order here, not the order of
    // adding.
    box.add<Late>();
    box.add<Early>();
    // Switching off and on repeatedly must leave each component listed once; a leftover entry
    // would show as a doubled or unexpected call.
    for (int round = 0; round < 3; ++round) {
        box.setActive(false);
        EXPECT_EQ(frame(), Log{});
        box.setActive(true);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(frame(), (Log{"early", "late"}));
    }
}

TEST_F(Lifecycles, AnythingMayBeDestroyedInAnyCall) {
    const Log names{"created", "enabled", "started", "frame", "late", "disabled", "destroyed"};
    for (const std::string& call : names)
        for (const bool alone : {false, true}) {
            SCOPED_TRACE(call + (alone ? ", the component alone" : ", the object"));
            SceneObject& parent = Scene::createAsleep("parent");
            SceneObject& box = Scene::createAsleep("box", &parent);
            const Ref<SceneObject> object = box;
            const Ref<Witness> witness = box.add<Witness>();
            const Ref<Witness> sibling = box.add<Witness>();
            const Ref<Witness> below = Scene::createAsleep("below", &box).add<Witness>();
            // The action is stored in the very witness it destroys, so the component's memory has
            // to last until the running call has returned.
            witness->then = {{call, [&] { alone ? box.destroy(*witness) : box.destroy(); }}};
            // The last entry is the object "below" itself, reached as the box's first child. The
            // list is complete before wake() begins, so a destruction in "created" can't disturb
            // it.
            Scene::wake({&parent, &box, below->object().parent()->children().front()});
            World::frame(0.1f);
            // Waking and one frame cause the first five calls. The last two need a push: the
            // parent going inactive brings "disabled", and a destruction brings "destroyed", in
            // which the action then destroys once more.
            if (call == "disabled") parent.setActive(false);
            if (call == "destroyed") alone ? box.destroy(*witness) : box.destroy();
            EXPECT_FALSE(witness);
            // Destroying the component alone must leave its object, its sibling and the child
            // below; destroying the object takes all of them.
            EXPECT_EQ(static_cast<bool>(object), alone);
            EXPECT_EQ(static_cast<bool>(sibling), alone);
            EXPECT_EQ(static_cast<bool>(below), alone);
            EXPECT_EQ(parent.children().size(), alone ? 1u : 0u);
            parent.destroy();
            World::frame(0.1f);
        }
}

TEST_F(Lifecycles, NobodyEscapesHisDestruction) {
    SceneObject& box = make("box");
    SceneObject& child = make("child", &box);
    SceneObject& inner = make("inner", &child);
    SceneObject& friendly = make("friend");
    const Ref<SceneObject> moved(inner), joined(friendly);
    // Tries both ways of escape: "inner" leaves the tree during the disabled calls and "child"
    // during the destroyed ones. "friend" goes the other way and joins a parent already being
    // destroyed.
    box.get<Witness>()->then = {{"disabled", [&] { inner.setParent(nullptr); }}, {"destroyed", [&] {
                                                                                      child.setParent(nullptr);
                                                                                      friendly.setParent(&box);
                                                                                  }}};
    frame();
    box.destroy();
    // The tree is disabled from the top down before anything in it is destroyed. Leaving after
    // that began saves nobody, and the newcomer is disabled on joining and destroyed last.
    EXPECT_EQ(take(), (Log{"box.disabled", "child.disabled", "inner.disabled", "box.destroyed", "friend.disabled",
                           "child.destroyed", "inner.destroyed", "friend.destroyed"}));
    EXPECT_FALSE(moved || joined);

    SceneObject& other = make("other");
    auto& stubborn = *other.get<Witness>();
    // Switching itself on again in its last calls must not bring a component back, neither now nor
    // in the next frame.
    stubborn.then = {{"disabled", [&] { stubborn.setEnabled(true); }},
                     {"destroyed", [&] { stubborn.setEnabled(true); }}};
    frame();
    other.destroy(stubborn);
    EXPECT_EQ(take(), (Log{"other.disabled", "other.destroyed"}));
    EXPECT_EQ(frame(), Log{});
}

TEST_F(Lifecycles, AFailingCallEndsAloneAndIsReported) {
    make("box").get<Witness>()->then = {{"frame", [] { throw InvalidOperationError("broken"); }}};
    make("other");
    for (int i = 1; i <= 2; ++i) {
        const Log seen = frame();
        // The first frame also has the start calls, so only the last four entries are compared.
        // The failing component still gets its late call and fails again in the next frame, which
        // adds one entry each time.
        EXPECT_EQ(Log(seen.end() - 4, seen.end()), (Log{"box.frame", "other.frame", "box.late", "other.late"}));
        ASSERT_EQ(Console::entries().size(), static_cast<size_t>(i));
        EXPECT_EQ(Console::entries()[0].kind, Console::Kind::Exception);
        EXPECT_NE(Console::entries()[0].message.find("broken"), std::string::npos);
    }
}

TEST_F(Lifecycles, LoopsOverChildrenSurviveWhatTheyDo) {
    SceneObject& parent = Scene::create("parent");
    for (const char* name : {"a", "b", "c"}) make(name, &parent);
    take();
    // The loop must see just the three children it began with. If it also met the new ones, each
    // would be destroyed and replaced and the loop would never end.
    for (SceneObject* child : parent.children()) {
        child->destroy();
        make("new", &parent);
    }
    EXPECT_EQ(parent.children().size(), 3u);
    EXPECT_EQ(parent.child("a"), nullptr);
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "b.destroyed"), 1);
}

TEST_F(Lifecycles, SurvivorsStayWithAllThatCameFromThem) {
    const Ref<SceneObject> pool = Scene::create("pool");
    const Ref<SceneObject> copy = make("copy", pool.get());
    const Ref<SceneObject> screen = Scene::create("screen");
    const Ref<SceneObject> moved = make("moved", pool.get());
    copy->surviveLoads();  // takes its root with it
    // The mark stays with "copy" when it leaves the pool, and the pool keeps its own. "moved" was
    // in the pool as well, but now shares the fate of the screen it hangs under.
    copy->setParent(nullptr);
    moved->setParent(screen.get());
    Scene::destroyAll();
    EXPECT_TRUE(pool);
    EXPECT_TRUE(copy);
    EXPECT_FALSE(screen);
    EXPECT_FALSE(moved);

    Component& host = Scene::persistentHost();
    Scene::destroyAll();
    EXPECT_EQ(&Scene::persistentHost(), &host);
}

}  // namespace
}  // namespace Runtime
