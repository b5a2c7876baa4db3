#include "StageTest.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Scene.h"
#include "scene/BorderAligner.h"
#include "scene/Gateway.h"
#include "scene/controls/CameraFit.h"

namespace {

using Korvath::GUI::Scene::BorderAligner;
using Korvath::GUI::Scene::CameraFit;
using Korvath::GUI::Scene::Gateway;
using Korvath::Scene::SceneObjectContainer;
using Runtime::SceneObject;

struct Arena : StageTest {
    SceneObjectContainer& parts = *probe->object("Battle")->get<SceneObjectContainer>();
};

TEST_F(Arena, TheDoorBarsTheWayUntilItOpens) {
    Gateway& door = *parts.gateway;
    int entered = 0;
    const auto listening = door.Entered.connect([&] { ++entered; });
    const auto barred = [&] { return door.object().below<Runtime::Obstacle>(true)->enabled(); };
    EXPECT_TRUE(barred() && shown("Battle/Stage/Door/Closed") && !shown("Battle/Stage/Door/Glow"));

    door.onTouch(Runtime::Scene::create("Stranger"));
    EXPECT_EQ(entered, 0);
    door.onTouch(*context.playerObject);
    EXPECT_EQ(entered, 1) << "a closed door tells, too";

    door.Open();
    EXPECT_FALSE(barred() || shown("Battle/Stage/Door/Closed"));
    EXPECT_TRUE(shown("Battle/Stage/Door/Glow"));
}

TEST_F(Arena, TheLowerBorderFollowsTheWalkArea) {
    const float border = parts.bottomCollider->position().z, land = parts.bottomBackground->position().z;
    const float full = parts.fullGround->bounds().size.z;
    BorderAligner aligner(parts);
    for (const float depth : {full, full - 4}) {
        auto& walk = Runtime::Scene::create("Walk").add<Runtime::BoxCollider>();
        walk.size = {9, 1, depth};
        aligner.Align(walk);
        EXPECT_FLOAT_EQ(parts.bottomCollider->position().z, border + full - depth);
        EXPECT_FLOAT_EQ(parts.bottomBackground->position().z, land + full - depth);
    }
    parts.bottomBackground = nullptr;
    BorderAligner lame(parts);
    lame.Align(*context.levelRunner->WalkSurface());
    EXPECT_EQ(lines("BorderAligner is disabled: bottomBackground is missing"), 1);
    EXPECT_FLOAT_EQ(parts.bottomCollider->position().z, border + 4);
}

struct CameraFits : PlayTest {};

// Half the height of the view, for the design width of 1080.
TEST_F(CameraFits, ShowTheWholeWidthAndNeverTooLittleDepth) {
    struct Case {
        Runtime::Box2 view;  // of a screen of 1080 x 1920
        float size;
    };
    for (const auto& [view, size] :
         {Case{{0, 0, 1, 1}, 9.6f}, Case{{0, 0, 0.8f, 1}, 12}, Case{{0, 0, 1, 0.3f}, 7.2f}}) {
        auto& camera = Runtime::Scene::create("Camera");
        auto& lens = camera.add<Runtime::Camera>();
        lens.view = view;
        camera.add<CameraFit>();
        probe->step();
        EXPECT_NEAR(lens.orthographicSize, size, 1e-4f);
    }
}

}  // namespace
