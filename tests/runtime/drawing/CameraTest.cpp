/*
 * Sends points from the world to the screen and back, once with an orthographic and once with a
 * perspective camera. The Probe is a member, so it stands before a test body creates objects.
 */
#include "runtime/drawing/Camera.h"

#include <gtest/gtest.h>

#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"

namespace Runtime {
namespace {

void expectNear(Vector3 a, Vector3 b) {
    for (const int axis : {0, 1, 2}) EXPECT_NEAR(a[axis], b[axis], 1e-2f) << "axis " << axis;
}

class Cameras : public testing::TestWithParam<bool> {
protected:
    static Options options() {
        Options options;
        options.scene = "";
        return options;
    }
    Probe probe{options()};
};

// The screen is 1080 × 1920.
TEST_P(Cameras, LeadFromTheWorldToTheScreenAndBack) {
    SceneObject& object = Scene::create("Camera");
    object.setTag("MainCamera");
    object.setPosition({3, 10, -8});
    object.setAngles({50, 20, 0});
    auto& camera = object.add<Camera>();
    camera.orthographic = GetParam();
    ASSERT_EQ(Camera::main(), &camera);

    // Seven units straight ahead lie in the middle, 1080 / 2 and 1920 / 2, and z keeps the
    // distance.
    expectNear(camera.toScreen(object.position() + object.forward() * 7), {540, 960, 7});
    const Vector3 point{1, 0.5f, 2};
    const Vector3 seen = camera.toScreen(point);
    expectNear(camera.toWorld(seen), point);
    const Ray ray = camera.ray({seen.x, seen.y});
    // This is the ray's point nearest to the given one; the two agree only if the ray passes
    // through it.
    expectNear(ray.origin + ray.direction * dot(point - ray.origin, ray.direction), point);
    expectNear(camera.corners(5)[0], camera.toWorld({0, 0, 5}));
    expectNear(camera.corners(5)[2], camera.toWorld({1080, 1920, 5}));

    object.setActive(false);
    // An inactive object's camera no longer counts as the main one.
    EXPECT_EQ(Camera::main(), nullptr);
}
INSTANTIATE_TEST_SUITE_P(Projections, Cameras, testing::Values(true, false));

}  // namespace
}  // namespace Runtime
