/*
 * Takes a camera's matrices, axes and scale once, then answers from them how large things appear,
 * where the eye lies and whether a ball may be seen.
 */
#include "runtime/drawing/View.h"

#include <algorithm>
#include <cmath>

#include "runtime/drawing/Camera.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

// The members are set in the order of their declaration: whole needs seen, and scale needs size
// and orthographic.
View::View(const Camera& camera, Vector2 pixels)
    : seen(camera.viewMatrix()),
      whole(camera.projectionMatrix() * seen),
      eye(camera.object().position()),
      right(camera.object().rotation() * Vector3::RIGHT),
      up(camera.object().rotation() * Vector3::UP),
      forward(camera.object().rotation() * Vector3::FORWARD),
      size(pixels),
      orthographic(camera.orthographic),
      layers(camera.layers),
      scale(size.y / 2 / (orthographic ? camera.orthographicSize : std::tan(camera.fieldOfView / 2 * RADIANS))) {}

float View::pixelsPerUnit(Vector3 at) const {
    // The depth stays at 0.1 or more, so that points at or behind the eye don't divide by zero or
    // turn negative.
    return orthographic ? scale : scale / std::max(0.1f, dot(at - eye, forward));
}

Vector3 View::toEye(Vector3 from) const { return orthographic ? -forward : (eye - from).normalized(); }

bool View::shows(Vector3 middle, float radius) const {
    // So near the eye's plane, or behind it, the projection tells nothing useful; the distance
    // decides instead.
    if (!orthographic && dot(middle - eye, forward) < radius) return distance(middle, eye) < radius * 2;
    const Vector3 at = whole.point(middle);
    const float pixels = radius * pixelsPerUnit(middle);
    // The picture is 2 wide here, so pixels become a margin by 2 / size.
    return std::abs(at.x) < 1 + pixels * 2 / size.x && std::abs(at.y) < 1 + pixels * 2 / size.y;
}

}  // namespace Runtime
