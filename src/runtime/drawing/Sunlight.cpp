/*
 * Turns the lights of a scene into one main light and one fill, and works out where the main
 * light's shadows fall. ofScene sorts the lights, then aim fits a box along the main light around
 * the ground that the camera sees and makes both matrices from it. aim counts on toward having the
 * length 1, which ofScene sees to.
 */
#include "runtime/drawing/Sunlight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/Scene.h"

namespace Runtime {
namespace {

std::vector<Light*> burningLights() {
    std::vector<Light*> found;
    for (const SceneObject* root : Scene::roots())
        if (root->active())
            for (Light* light : root->allBelow<Light>())
                if (light->enabled()) found.push_back(light);
    return found;
}

// The part of the ground that a camera sees, as four points.
std::array<Vector3, 4> seenGround(const Camera& camera, float reach) {
    std::array<Vector3, 4> ground = camera.corners(camera.nearPlane);
    const std::array<Vector3, 4> further = camera.corners(camera.nearPlane + 1);
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 along = (further[i] - ground[i]).normalized();
        // A ray that goes down meets height 0 after its start's height divided by its fall: from
        // 10 up with along.y at -0.5, that is 20 units. Flat or rising rays take the whole reach.
        const float toGround = along.y < -0.05f ? -ground[i].y / along.y : reach;
        ground[i] += along * std::clamp(toGround, 0.0f, reach);
    }
    return ground;
}

}  // namespace

Sunlight Sunlight::ofScene() {
    Sunlight sun;
    const std::vector<Light*> lights = burningLights();
    const auto main = std::find_if(lights.begin(), lights.end(), [](const Light* light) { return light->shadow; });
    // Without a light that throws shadows the first one is the main light. The others all write to
    // the same fill, so the last of them stays.
    for (const Light* light : lights) {
        const bool first = main == lights.end() ? light == lights[0] : light == *main;
        const Color color{light->color.r * light->intensity, light->color.g * light->intensity,
                          light->color.b * light->intensity, 1};
        (first ? sun.toward : sun.fillToward) = -light->direction();
        (first ? sun.color : sun.fill) = color;
    }
    sun.toward = sun.toward.normalized();
    // A scene without lights keeps the default sun, shadows included.
    sun.shadows = Quality::current().shadows != Quality::Shadows::Off && (lights.empty() || main != lights.end());
    return sun;
}

// The smallest box along the light that holds what the camera sees and what may throw a shadow into it. It lies as the
// view does, to waste nothing, and moves by whole pixels of the shadow, so that edges don't crawl.
void Sunlight::aim(const Camera& camera, int size) {
    constexpr float TALLEST = 3, REACH = 60;
    const Vector3 along = -toward;
    Vector3 right = camera.object().rotation() * Vector3::RIGHT;
    // Taking away the part along the light leaves a side at right angles to it.
    right = (right - along * dot(right, along)).normalized();
    const Vector3 up = cross(along, right);
    Matrix4 turn;
    for (size_t axis = 0; axis < 3; ++axis) {
        const Vector3 side = axis == 0 ? right : axis == 1 ? up : along;
        turn.m[axis] = {side.x, side.y, side.z, 0};
    }
    const Matrix4 back = turn.inverse();

    Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Vector3 ground : seenGround(camera, REACH))
        for (const float height : {0.0f, TALLEST}) {
            const Vector3 lit = back.point(ground + Vector3::UP * height);
            for (int axis = 0; axis < 3; ++axis) {
                low[axis] = std::min(low[axis], lit[axis]);
                high[axis] = std::max(high[axis], lit[axis]);
            }
        }
    // Whole units keep the size of a shadow pixel steady while the view changes a little: a width
    // of 21 gives 10.5 + 0.5 = 11. The spare half covers the shift by whole.
    const float halfWidth = std::ceil((high.x - low.x) / 2 + 0.5f), halfHeight = std::ceil((high.y - low.y) / 2 + 0.5f);
    const auto whole = [&](float value, float half) {
        const float pixel = half * 2 / static_cast<float>(size);
        return std::floor(value / pixel) * pixel;
    };
    // The box starts TALLEST before the nearest point and ends as much behind the farthest, hence
    // twice TALLEST in the depth.
    const Vector3 corner{whole((low.x + high.x) / 2, halfWidth), whole((low.y + high.y) / 2, halfHeight),
                         low.z - TALLEST};
    view = Matrix4::orthographic(halfWidth, halfHeight, 0, high.z - low.z + 2 * TALLEST) *
           Matrix4::place(-corner, {}, Vector3::ONE) * back;
    shadow = Matrix4::place({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * view;
}

}  // namespace Runtime
