/*
 * Checks the projected shadow by the global shading values it publishes and by pixels read back
 * from rendered frames. The fixture sets up a probe, a camera that carries the shadow component
 * and a sun, but leaves the shadow without its sun. A test therefore connects SunLight itself or
 * through putBallAboveFloor, then runs or photographs the scene so that texture, matrix and colour
 * appear.
 */
#include "scene/visuals/ProjectedShadow.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "../runtime/system/OwnWindow.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/CanvasPainter.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/ScenePainter.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"

using namespace Runtime;

namespace {

class ProjectedShadows : public testing::Test {
protected:
    ProjectedShadows() {
        SceneObject& eye = Scene::create("Camera");
        eye.setAngles({50, 0, 0});
        // Stepping back 24 units along its own line of sight keeps the world's origin in the
        // centre of the view, which is pixel (90, 160) of a 180 by 320 window.
        eye.setPosition(eye.forward() * -24);
        eye.add<Camera>();
        shadow = &eye.add<ProjectedShadow>();
        sun = &Scene::create("Sun").add<Light>();
        sun->object().setAngles({50, 30, 0});
        sun->intensity = 0.5f;
    }

    static Options options() {
        Options options;
        options.scene = "";
        options.width = 180;
        options.height = 320;
        return options;
    }
    // A lit floor, and what may throw a shadow on it.
    SceneObject& putBallAboveFloor() {
        windowOpened = true;
        shadow->SunLight = sun;
        shadow->CastShadowLayers = ~0u;
        SceneObject &floor = Scene::create("Floor"), &ball = Scene::create("Ball");
        floor.setLocalScale({40, 1, 40});
        auto& ground = floor.add<MeshRenderer>();
        ground.setMesh("plane");
        ground.setMaterials({"Tiles"});
        ball.add<MeshRenderer>().setMesh("ball");
        return ball;
    }
    template <class T>
    static const T* published(const char* name) {
        return std::get_if<T>(&Shading::value(Shading::property(name)));
    }
    // Null stands both for a texture that was never published and for one whose owner has let it
    // go, since the published pointer is weak and doesn't keep the sheet alive.
    static std::shared_ptr<Shading::Sheet> texture() {
        const auto* sheet = published<std::weak_ptr<Shading::Sheet>>("_ProjectedShadowTexture");
        return sheet ? sheet->lock() : nullptr;
    }

    // Members are built before the constructor's body runs, so the probe exists by the time the
    // camera and the sun are created.
    Probe probe{options()};
    ProjectedShadow* shadow;
    Light* sun;
};

TEST_F(ProjectedShadows, NothingIsPublishedUntilThereIsASun) {
    probe.run(0.1f);
    EXPECT_EQ(texture(), nullptr);
    EXPECT_TRUE(sun->enabled());
    shadow->SunLight = sun;
    probe.run(0.1f);
    ASSERT_NE(texture(), nullptr);
    EXPECT_FALSE(sun->enabled());
    EXPECT_EQ(published<Color>("_ProjectedShadowSunColor")->b, sun->color.b * 0.5f);
}

TEST_F(ProjectedShadows, TheTextureFollowsItsSizeAndGoesWithTheComponent) {
    shadow->SunLight = sun;
    probe.run(0.1f);
    EXPECT_EQ(texture()->width, 512);
    shadow->TextureSize = ProjectedShadow::Dimension::x256;
    probe.step();
    EXPECT_EQ(texture()->width, 256);
    // No step comes between switching off and the check, so the sheet has to be released at once,
    // whereas a new size gets a frame to take effect.
    shadow->setEnabled(false);
    EXPECT_EQ(texture(), nullptr);
    shadow->setEnabled(true);
    probe.step();
    EXPECT_EQ(texture()->width, 256);
}

// What the view shows at the covered distance lies on the picture, and nearer to the sun means nearer to 0.
TEST_F(ProjectedShadows, TheMatrixLeadsFromTheWorldToTheTexture) {
    shadow->SunLight = sun;
    probe.run(0.1f);
    const Matrix4& matrix = *published<Matrix4>("_ProjectedShadowMatrix");
    const Vector3 middle = matrix.point({0, 0, 0});
    for (const int axis : {0, 1, 2}) EXPECT_NEAR(middle[axis], 0.5f, 0.2f);
    EXPECT_LT(matrix.point(sun->direction() * -2).z, middle.z);
}

TEST_F(ProjectedShadows, OnlyWhatIsAboveTheGroundThrowsOne) {
    SceneObject& ball = putBallAboveFloor();
    const auto middle = [&](float above) {
        // Dividing by y puts the ball at exactly the wanted height on the sun's ray through the
        // origin, so its shadow falls towards the centre pixel whatever the height.
        ball.setPosition(sun->direction() * (above / sun->direction().y));
        return Window::photograph().at({90, 160}).g;
    };
    const float lit = middle(100);
    EXPECT_LT(middle(2), lit * 0.9f);
    EXPECT_EQ(middle(-2), lit);
}

TEST_F(ProjectedShadows, FollowTheQualityAtOnce) {
    putBallAboveFloor().setPosition({0, 2, 0});
    Window::photograph();  // from here on there is a card
    CanvasPainter letters;
    const auto seen = [](ScenePainter& painter, int ease) {
        painter.setEase(ease);
        painter.look();
        painter.draw(180, 320);
        std::vector<uint8_t> pixels(180 * 320 * 4);
        glReadPixels(0, 0, 180, 320, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    for (const auto& [before, now] : {std::pair(1, 2), std::pair(2, 1)}) {
        // A painter that switched is compared byte for byte with one that began at the new
        // quality, so nothing may linger from the old one.
        ScenePainter changed(letters), fresh(letters);
        seen(changed, before);
        EXPECT_TRUE(seen(changed, now) == seen(fresh, now)) << "from " << before << " to " << now;
    }
}

}  // namespace
