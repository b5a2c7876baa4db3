/*
 * Works out how far two upright solids overlap, in which direction and at what point, and where a
 * ray first enters one. Each solid counts as a core, a rectangle or a single point on the ground
 * drawn out from low to high, with a radius around it. contact takes the gaps between the cores on
 * the ground and in height and sets them against the sum of both radii. enter tests the slabs of a
 * box or the wall and ends of a round solid, then asks contact whether the start is already
 * inside. A Vector2 here holds the world's x and z.
 */
#include "runtime/physics/SolidContact.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Runtime {
namespace {

constexpr float ON_SURFACE = 1e-3f;

// Distance along one direction; below zero the two overlap by that much.
struct Gap {
    float size;
    // Points from the second solid toward the first.
    Vector2 direction;
};

float along(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
Vector2 across(Vector2 side) { return {-side.y, side.x}; }
Vector2 ground(Vector3 v) { return {v.x, v.z}; }
bool flat(const Prism& solid) { return solid.half.x > 0 || solid.half.y > 0; }

// Measures along the rectangle's own axes, with the signs set aside. For half {2, 1}, a point at
// local (3, 0.5) gives outside {1, -0.5}, so size 1 along x; one at (1.5, 0) gives {-0.5, -1}, so
// -0.5 along x, the nearest side.
Gap pointToRectangle(Vector2 point, const Prism& box) {
    const Vector2 x = box.side, z = across(box.side);
    const Vector2 offset = point - ground(box.center);
    const Vector2 local{along(offset, x), along(offset, z)};
    const Vector2 outside{std::abs(local.x) - box.half.x, std::abs(local.y) - box.half.y};
    const Vector2 sign{local.x < 0 ? -1.0f : 1.0f, local.y < 0 ? -1.0f : 1.0f};
    if (outside.x <= 0 && outside.y <= 0)
        return outside.x > outside.y ? Gap{outside.x, x * sign.x} : Gap{outside.y, z * sign.y};
    const Vector2 apart{std::max(outside.x, 0.0f) * sign.x, std::max(outside.y, 0.0f) * sign.y};
    const float size = apart.length();
    // Outside the rectangle at least one part of apart is above zero, so size can divide.
    return {size, (x * apart.x + z * apart.y) / size};
}

// Two rectangles are apart as soon as one of their side directions shows a gap between their
// shadows, so the widest gap decides. If every gap is below zero, the widest is the shallowest way
// out.
Gap rectangleToRectangle(const Prism& a, const Prism& b) {
    const Vector2 offset = ground(a.center) - ground(b.center);
    Gap widest{-INFINITY, {1, 0}};
    for (const Vector2 axis : {a.side, across(a.side), b.side, across(b.side)}) {
        // Half the length of the shadow on the axis: half {2, 1} turned by 45 degrees gives about
        // 2.12.
        const auto reach = [axis](const Prism& s) {
            return s.half.x * std::abs(along(s.side, axis)) + s.half.y * std::abs(along(across(s.side), axis));
        };
        const float distance = along(offset, axis);
        const float gap = std::abs(distance) - reach(a) - reach(b);
        if (gap > widest.size) widest = {gap, distance < 0 ? -axis : axis};
    }
    return widest;
}

Gap groundGap(const Prism& a, const Prism& b) {
    if (flat(a) && flat(b)) return rectangleToRectangle(a, b);
    if (flat(b)) return pointToRectangle(ground(a.center), b);
    if (flat(a)) {
        const Gap gap = pointToRectangle(ground(b.center), a);
        // This was measured from a toward b, so it is turned round.
        return {gap.size, -gap.direction};
    }
    const Vector2 offset = ground(a.center) - ground(b.center);
    const float size = offset.length();
    // Equal centres give no direction, and dividing by zero would spoil the normal, so x stands
    // in.
    return {size, size > 0 ? offset / size : Vector2{1, 0}};
}

Vector3 pointOn(const Prism& solid, const Prism& other, Vector3 normal, float depth) {
    // From the middle of the smaller solid to the surface that it touches.
    const float height = std::clamp((solid.low + solid.high) / 2, other.low - other.radius, other.high + other.radius);
    Vector3 point = solid.center.withY(height);
    const float reach = flat(solid) ? std::min(solid.half.x, solid.half.y) : solid.radius;
    // reach leads to the solid's own surface, and depth less of it to the other's. A ball of
    // radius 0.5 that is 0.1 deep in a wall at its left gets a point 0.4 left of its centre.
    point -= normal * (reach - depth);
    if (normal.y > 0.5f) point.y = other.high + other.radius;
    if (normal.y < -0.5f) point.y = other.low - other.radius;
    return point;
}

std::optional<SolidHit> enterSlabs(const Prism& box, Vector3 from, Vector3 direction, float length) {
    const Vector2 x = box.side, z = across(box.side);
    const Vector2 offset = ground(from) - ground(box.center), heading = ground(direction);
    const std::array<float, 3> start{along(offset, x), from.y - (box.low + box.high) / 2, along(offset, z)};
    const std::array<float, 3> step{along(heading, x), direction.y, along(heading, z)};
    const std::array<float, 3> half{box.half.x, (box.high - box.low) / 2, box.half.y};
    const std::array<Vector3, 3> axes{Vector3{x.x, 0, x.y}, Vector3::UP, Vector3{z.x, 0, z.y}};

    float in = -INFINITY, out = INFINITY;
    Vector3 normal;
    for (size_t i = 0; i < 3; ++i) {
        // A ray parallel to two faces never crosses them: it runs between them all the way or
        // misses the box.
        if (std::abs(step[i]) < 1e-9f) {
            if (std::abs(start[i]) > half[i]) return std::nullopt;
            continue;
        }
        const float sign = step[i] > 0 ? 1.0f : -1.0f;
        const float near = (-sign * half[i] - start[i]) / step[i], far = (sign * half[i] - start[i]) / step[i];
        // The ray is inside the box once it has passed the last of the near faces, so that face
        // gives the normal.
        if (near > in) {
            in = near;
            normal = axes[i] * -sign;
        }
        out = std::min(out, far);
    }
    if (in > out || in < ON_SURFACE || in > length) return std::nullopt;
    return SolidHit{in, normal};
}

// The near crossing of a ray with a circle or ball, from the coefficients of its quadratic equation.
std::optional<float> nearRoot(float a, float halfB, float c) {
    const float inside = halfB * halfB - a * c;
    // For the wall, a is zero when the ray runs straight up or down; a negative root means that it
    // passes by.
    if (a < 1e-12f || inside < 0) return std::nullopt;
    return (-halfB - std::sqrt(inside)) / a;
}

std::optional<SolidHit> enterRound(const Prism& solid, Vector3 from, Vector3 direction, float length) {
    const auto accept = [&](std::optional<float> at) { return at && *at >= ON_SURFACE && *at <= length; };
    const Vector3 offset = from - solid.center;
    const float square = solid.radius * solid.radius;

    const auto wall =
        nearRoot(direction.x * direction.x + direction.z * direction.z, offset.x * direction.x + offset.z * direction.z,
                 offset.x * offset.x + offset.z * offset.z - square);
    if (accept(wall)) {
        const Vector3 point = from + direction * *wall;
        // The balls at both ends lie within the endless wall, so a crossing between low and high
        // comes before any of theirs.
        if (point.y >= solid.low && point.y <= solid.high)
            return SolidHit{*wall, Vector3{point.x - solid.center.x, 0, point.z - solid.center.z} / solid.radius};
    }
    std::optional<SolidHit> nearest;
    for (const float height : {solid.low, solid.high}) {
        const Vector3 middle = solid.center.withY(height);
        const auto at = nearRoot(1, dot(from - middle, direction), (from - middle).lengthSquared() - square);
        if (!accept(at) || (nearest && nearest->distance <= *at)) continue;
        const Vector3 normal = (from + direction * *at - middle) / solid.radius;
        // Only the outward half of each end ball is surface; the other half lies inside the solid.
        // With low equal to high there is one ball, and all of it counts.
        const bool outer = height == solid.low ? normal.y <= 0 : normal.y >= 0;
        if (outer || solid.low == solid.high) nearest = SolidHit{*at, normal};
    }
    return nearest;
}

bool holds(const Prism& solid, Vector3 point) {
    // A point is a solid without extent. As contact needs a depth above zero, a point just on the
    // surface is not held.
    const Prism dot{.center = point, .half = {}, .side = {1, 0}, .low = point.y, .high = point.y, .radius = 0};
    return contact(dot, solid).has_value();
}

}  // namespace

std::optional<SolidContact> contact(const Prism& solid, const Prism& other) {
    const Gap gap = groundGap(solid, other);
    const float above = solid.low - other.high, below = other.low - solid.high;
    const float vertical = std::max(above, below);
    const Vector3 up{0, above > below ? 1.0f : -1.0f, 0};
    const Vector3 aside{gap.direction.x, 0, gap.direction.y};
    const float reach = solid.radius + other.radius;

    SolidContact found;
    if (gap.size > 0 && vertical > 0) {
        // The cores are apart both ways, so the nearest parts are edges. Gaps of 0.3 and 0.4 make
        // a distance of 0.5; with a reach of 0.6 the depth is 0.1.
        const float distance = std::sqrt(gap.size * gap.size + vertical * vertical);
        found.depth = reach - distance;
        found.normal = (aside * gap.size + up * vertical) / distance;
    } else if (vertical > 0 || (gap.size <= 0 && vertical > gap.size)) {
        // Either only the heights are apart, or the cores overlap both ways and the way up or down
        // is the shorter one out.
        found.depth = reach - vertical;
        found.normal = up;
    } else {
        found.depth = reach - gap.size;
        found.normal = aside;
    }
    if (found.depth <= 0) return std::nullopt;
    found.point = pointOn(solid, other, found.normal, found.depth);
    return found;
}

std::optional<SolidHit> enter(const Prism& solid, Vector3 from, Vector3 direction, float length) {
    const auto hit =
        flat(solid) ? enterSlabs(solid, from, direction, length) : enterRound(solid, from, direction, length);
    if (!hit || holds(solid, from)) return std::nullopt;
    return hit;
}

}  // namespace Runtime
