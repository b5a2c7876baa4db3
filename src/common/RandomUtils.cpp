/*
 * Turns uniform draws into choices, signs, roundings and places. The functions keep no state of
 * their own and share the generator behind Runtime::Random, so a call more or less shifts the
 * draws that follow.
 */
#include "common/RandomUtils.h"

#include <cmath>

#include "common/EngineUtils.h"
#include "runtime/physics/Collider.h"

namespace Quorvane::Utils::RandomUtils {

namespace Random = Runtime::Random;

int GetRandomExcluding(int min, int max, std::span<const int> excluded) {
    const int count = static_cast<int>(excluded.size());
    // Draws from a range shortened by the excluded count, then steps over the gaps. For 0 to 4
    // without 1 and 3 it draws 0, 1 or 2, which become 0, 2 and 4. Unsorted gaps would break the
    // early exit.
    int drawn = Random::whole(min, max - count + 1);
    for (const int gap : excluded) {
        if (drawn < gap) break;
        ++drawn;
    }
    return drawn;
}

int GetRandomSign() { return Random::whole(0, 2) * 2 - 1; }

int GetValueFromFloatRange(float value) {
    // Floor keeps the odds right below zero: -2.3 gives -3 plus a fraction of 0.7, so -2 comes up
    // seven times out of ten.
    const double whole = std::floor(value);
    return static_cast<int>(whole) + (value - whole > Random::unit() ? 1 : 0);
}

Vector3 GetRandomVector3Between(Vector3 min, Vector3 max) { return min + (max - min) * Random::range(0, 1); }

Vector3 GetRandomPointBetweenTwoCircles(float minRadius, float maxRadius) {
    const Runtime::Vector2 inside = Random::inDisc();
    const Vector3 direction = Vector3{inside.x, inside.y, 0}.normalized();
    // Both ends share a direction, so the line between them runs along a radius. Distances are
    // spread evenly, which puts points closer together near the inner circle.
    return GetRandomVector3Between(direction * minRadius, direction * maxRadius);
}

Vector3 GetRandomPos(Vector3 basePos, float min, float max) {
    // Bounds the search, since min can be out of reach: with max 0.5 and min 0.4 the squared
    // distance is at most 0.25.
    constexpr int DRAWS = 64;
    min = std::min(std::max(min, 0.01f), max);
    Vector3 away;
    for (int i = 0; i < DRAWS; ++i) {
        away = Random::inBall();
        const Vector3 place{basePos.x + max * away.x, 0, basePos.z + max * away.z};
        if ((place - basePos).lengthSquared() >= min) return place;
    }
    // No place is that far away: the farthest one in the last direction.
    away = away.withY(0).normalized() * max;
    return {basePos.x + away.x, 0, basePos.z + away.z};
}

Vector3 GetRandomPosOnColliderSurface(const Runtime::BoxCollider& collider, float borderOffset) {
    const EngineUtils::Surface surface(collider);
    // A width of 10 with a border of 1 leaves 4 on either side of the centre.
    const float halfX = (surface.sizeX - 2 * borderOffset) / 2;
    const float halfZ = (surface.sizeZ - 2 * borderOffset) / 2;
    return {Random::range(surface.x - halfX, surface.x + halfX), 0,
            Random::range(surface.z - halfZ, surface.z + halfZ)};
}

}  // namespace Quorvane::Utils::RandomUtils
