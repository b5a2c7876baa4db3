/*
 * Keeps the list of enabled cameras and converts between world and screen for each. Cameras enter
 * and leave the list as they are enabled and disabled; main and all read it. A camera draws into a
 * picture or into a part of the screen, and pixels and corner hide that difference from the
 * conversions. toScreen goes through the matrices, while toWorld, ray and corners calculate back
 * without them.
 */
#include "runtime/drawing/Camera.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Screen.h"
#include "runtime/drawing/Shading.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

// The active, enabled ones. They are asked for each frame and for each health bar, so nobody searches the scene.
std::vector<Camera*>& looking() {
    static std::vector<Camera*> cameras;
    return cameras;
}

}  // namespace

void Camera::onEnabled() { looking().push_back(this); }

// The list holds bare pointers, so a camera has to leave it here. The others keep their order.
void Camera::onDisabled() { std::erase(looking(), this); }

Camera* Camera::main() {
    // Among several with the tag, the one enabled first wins. Without one the result is null.
    for (Camera* camera : looking())
        if (camera->object().tag() == "MainCamera") return camera;
    return nullptr;
}

const std::vector<Camera*>& Camera::all() {
    // Each call refills this list, so a returned reference shows the latest call's order.
    static std::vector<Camera*> cameras;  // keeps its memory from frame to frame
    const auto earlier = [](const Camera* a, const Camera* b) {
        // False sorts before true: cameras with a picture come first, then those for the screen,
        // each group by rising depth.
        return std::pair(a->picture.empty(), a->depth) < std::pair(b->picture.empty(), b->depth);
    };
    cameras.clear();
    for (Camera* camera : looking())
        cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, earlier), camera);
    return cameras;
}

void Camera::announce() const {
    for (Component* component : object().components())
        if (auto* listener = dynamic_cast<Shading::BeforeView*>(component); listener && component->enabled())
            guarded([&] { listener->onBeforeView(); });
}

Vector2 Camera::pixels() const {
    if (!picture.empty()) {
        const Picture& target = Picture::live(picture);
        return {static_cast<float>(target.width()), static_cast<float>(target.height())};
    }
    // The view holds fractions of the screen: a width of 0.5 on 800 pixels gives 400.
    return {static_cast<float>(Screen::width()) * view.width, static_cast<float>(Screen::height()) * view.height};
}

Matrix4 Camera::viewMatrix() const {
    // The inverse of the camera's place leads from the world to the camera. Scale ONE leaves the
    // object's own scale out.
    return Matrix4::place(object().position(), object().rotation(), Vector3::ONE).inverse();
}

Matrix4 Camera::projectionMatrix() const {
    const Vector2 size = pixels();
    const float aspect = size.x / size.y;
    // orthographicSize is half the visible height; the width follows from the aspect.
    return orthographic ? Matrix4::orthographic(orthographicSize * aspect, orthographicSize, nearPlane, farPlane)
                        : Matrix4::perspective(fieldOfView, aspect, nearPlane, farPlane);
}

Vector3 Camera::toScreen(Vector3 world) const {
    const Vector3 seen = viewMatrix().point(world);
    const Vector3 clip = projectionMatrix().point(seen);
    const Vector2 size = pixels(), low = corner();
    // Maps -1..1 onto the camera's pixels. z is the distance along the view direction, not the
    // projected depth, so toWorld can take the result back. It is negative behind the camera.
    return {low.x + (clip.x + 1) / 2 * size.x, low.y + (clip.y + 1) / 2 * size.y, seen.z};
}

Vector3 Camera::toWorld(Vector3 screen) const {
    const Vector2 size = pixels(), low = corner();
    // Half the visible height at that distance: 60 degrees at 10 units give 10 * tan(30°) = 5.77.
    // With perspective, a z of 0 yields the camera's own position.
    const float halfHeight = orthographic ? orthographicSize : screen.z * std::tan(fieldOfView / 2 * RADIANS);
    const float x = ((screen.x - low.x) / size.x * 2 - 1) * halfHeight * size.x / size.y;
    const float y = ((screen.y - low.y) / size.y * 2 - 1) * halfHeight;
    return object().position() + object().rotation() * Vector3{x, y, screen.z};
}

Ray Camera::ray(Vector2 pixel) const {
    const Vector3 from = toWorld({pixel.x, pixel.y, nearPlane});
    // Two points on the same pixel, one unit apart in depth, give the direction. This suits both
    // projections: orthographic rays run parallel, the others spread.
    return {from, (toWorld({pixel.x, pixel.y, nearPlane + 1}) - from).normalized()};
}

std::array<Vector3, 4> Camera::corners(float depth) const {
    const Vector2 size = pixels(), low = corner();
    // Clockwise as the camera sees them, from the lower left.
    return {toWorld({low.x, low.y, depth}), toWorld({low.x, low.y + size.y, depth}),
            toWorld({low.x + size.x, low.y + size.y, depth}), toWorld({low.x + size.x, low.y, depth})};
}

Vector2 Camera::corner() const {
    // A picture is filled whole, so the view's offset doesn't apply.
    if (!picture.empty()) return {};
    return {static_cast<float>(Screen::width()) * view.x, static_cast<float>(Screen::height()) * view.y};
}

void Camera::describe(Fields& fields) {
    fields.value("orthographic", orthographic);
    fields.value("orthographicSize", orthographicSize);
    fields.value("fieldOfView", fieldOfView);
    fields.value("nearPlane", nearPlane);
    fields.value("farPlane", farPlane);
    fields.value("depth", depth);
    fields.value("layers", layers);
    fields.value("clears", clears);
    fields.value("background", background);
    fields.value("view", view);
    fields.value("picture", picture);
    fields.value("calm", calm);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Camera>;
