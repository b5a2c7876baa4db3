/*
 * Checks when the world calls the lifecycle methods of a component. Witness notes each call in the
 * global list calls, and take() returns and empties it, so each expectation sees only what came
 * since the last one. The world is global as well, so the fixture clears it around each test.
 */
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "runtime/Console.h"
#include "runtime/Error.h"
#include "runtime/Scene.h"
#include "runtime/World.h"

namespace Runtime {
namespace {

using Log = std::vector<std::string>;
Log calls;

// Notes every call under the name of its object.
struct Witness : Component {
    void note(const char* call) const { calls.push_back(object().name() + "." + call); }
    void onCreated() override { note("created"); }
    void onEnabled() override { note("enabled"); }
    void onStarted() override { note("started"); }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDisabled() override { note("disabled"); }
    void onDestroyed() override { note("destroyed"); }
};

class Lifecycles : public testing::Test {
protected:
    void SetUp() override {
        // The world goes first, because objects destroyed by it may still note calls.
        World::clear();
        calls.clear();
    }
    void TearDown() override { World::clear(); }

    static Log take() { return std::exchange(calls, {}); }
};

TEST_F(Lifecycles, CallsComeInTheirOrder) {
    SceneObject& box = Scene::create("box");
    box.add<Witness>();
    EXPECT_EQ(take(), (Log{"box.created", "box.enabled"}));
    // Starting waits for the first frame, while created and enabled come at once from add().
    World::frame(0.1f);
    EXPECT_EQ(take(), (Log{"box.started", "box.frame", "box.late"}));
    box.setActive(false);
    World::frame(0.1f);
    EXPECT_EQ(take(), (Log{"box.disabled"}));
    // Enabling again doesn't start the component a second time.
    box.setActive(true);
    World::frame(0.1f);
    EXPECT_EQ(take(), (Log{"box.enabled", "box.frame", "box.late"}));
    box.destroy();
    World::frame(0.1f);
    EXPECT_EQ(take(), (Log{"box.disabled", "box.destroyed"}));
}

}  // namespace
}  // namespace Runtime
