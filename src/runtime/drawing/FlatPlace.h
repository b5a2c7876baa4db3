#pragma once

#include <optional>

#include "runtime/base/Vectors.h"

namespace Runtime {

class SceneObject;

// How a UI object lies on the screen: where its own units go, in pixels.
struct FlatPlace {
    Vector2 x{1, 0}, y{0, 1};
    Vector2 origin;

    FlatPlace below(const SceneObject& child) const;

    Vector2 point(Vector2 local) const { return origin + x * local.x + y * local.y; }
    std::optional<Vector2> local(Vector2 pixel) const;  // none if it is flattened to nothing
    Box2 around(Box2 box) const;
    float scale() const { return y.length(); }
    bool upright() const { return x.y == 0 && y.x == 0 && x.x > 0 && y.y > 0; }
};

// A component below which everything is painted flat, in the units of widgets, and not seen in the world.
class FlatRoot {
public:
    virtual ~FlatRoot() = default;
    static bool isAbove(const SceneObject& object);
};

constexpr Box2 overlap(Box2 a, Box2 b) {
    const float left = a.x > b.x ? a.x : b.x, low = a.y > b.y ? a.y : b.y;
    const float right = a.x + a.width < b.x + b.width ? a.x + a.width : b.x + b.width;
    const float high = a.y + a.height < b.y + b.height ? a.y + a.height : b.y + b.height;
    return {left, low, right > left ? right - left : 0, high > low ? high - low : 0};
}

}  // namespace Runtime
