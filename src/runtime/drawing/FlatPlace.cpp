/*
 * Reckons with flat places, each an origin and two axes: below() hands one down from parent to
 * child, local() leads from a pixel back into it, and around() boxes a turned piece.
 */
#include "runtime/drawing/FlatPlace.h"

#include <algorithm>
#include <array>

#include "runtime/scene/SceneObject.h"

namespace Runtime {

FlatPlace FlatPlace::below(const SceneObject& child) const {
    const Vector3 at = child.localPosition(), scale = child.localScale();
    const Rotation rotation = child.localRotation();
    const Vector2 corner = point({at.x, at.y});
    if (rotation == Rotation{}) return {x * scale.x, y * scale.y, corner};
    const Vector3 right = rotation * Vector3{scale.x, 0, 0}, up = rotation * Vector3{0, scale.y, 0};
    // Depth is dropped: a child turned by 60 degrees about its upright axis becomes half as wide.
    return {x * right.x + y * right.y, x * up.x + y * up.y, corner};
}

std::optional<Vector2> FlatPlace::local(Vector2 pixel) const {
    // Zero when the axes fall onto one line, as at a scale of 0; then no single point belongs to
    // the pixel.
    const float area = x.x * y.y - x.y * y.x;
    if (area == 0) return std::nullopt;
    const Vector2 from = pixel - origin;
    return Vector2{(from.x * y.y - from.y * y.x) / area, (x.x * from.y - x.y * from.x) / area};
}

Box2 FlatPlace::around(Box2 box) const {
    const std::array corners{point({box.x, box.y}), point({box.x + box.width, box.y}),
                             point({box.x, box.y + box.height}), point({box.x + box.width, box.y + box.height})};
    Vector2 low = corners[0], high = corners[0];
    for (const Vector2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The object itself counts too.
bool FlatRoot::isAbove(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->parent())
        if (above->get<FlatRoot>()) return true;
    return false;
}

}  // namespace Runtime
