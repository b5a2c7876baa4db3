/*
 * Finds where a line meets a sphere by putting the line's points, linePoint0 + t * d, into the
 * sphere's equation and solving the quadratic in t.
 */
#include "common/GeomUtils.h"

#include <cmath>

namespace Quorvane::Common::Math::GeomUtils {

using Runtime::Vector3;

std::vector<Vector3> LineSphereIntersections(Vector3 linePoint0, Vector3 linePoint1, Vector3 circleCenter,
                                             float circleRadius) {
    const Vector3 d = linePoint1 - linePoint0;
    const float a = dot(d, d);
    const float b = 2 * (dot(d, linePoint0) - dot(d, circleCenter));
    const float c = dot(linePoint0, linePoint0) - 2 * dot(linePoint0, circleCenter) + dot(circleCenter, circleCenter) -
                    circleRadius * circleRadius;
    const float discriminant = b * b - 4 * a * c;
    // Equal points give no direction and would lead to a division by zero; a negative discriminant
    // means the line misses.
    if (a == 0 || discriminant < 0) return {};

    const auto at = [&](float t) { return (1 - t) * linePoint0 + t * linePoint1; };
    const double root = std::sqrt(static_cast<double>(discriminant));
    const auto t1 = static_cast<float>((-b - root) / (2 * a));
    if (discriminant == 0) return {at(t1)};
    const auto t2 = static_cast<float>((-b + root) / (2 * a));
    // t is 0 and 1 at the given points, so 0.5 is the middle. From x = 0 to 2, with a sphere of
    // radius 1 at x = 3, t is 1 and 2, and x = 2 comes first. On a tie t2 leads.
    const bool firstIsNearer = std::abs(t1 - 0.5) < std::abs(t2 - 0.5);
    return firstIsNearer ? std::vector{at(t1), at(t2)} : std::vector{at(t2), at(t1)};
}

}  // namespace Quorvane::Common::Math::GeomUtils
