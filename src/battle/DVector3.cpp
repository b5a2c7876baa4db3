/*
 * Holds the vector functions that need roots, angles or text; both ways of normalizing change the
 * vector in place.
 */
#include "battle/DVector3.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Engine::Physics {

double DVector3::Length() const { return std::sqrt(SqrLength()); }

double DVector3::Distance(const DVector3& v) const { return std::sqrt(SqrDistance(v)); }

double DVector3::Angle2d(const DVector3& v) const {
    // Cross and dot product share the factor of both lengths, so neither vector has to be
    // normalized. The sign tells the side: from +z to +x is -90.
    return std::atan2(x * v.z - z * v.x, z * v.z + x * v.x) * 180 / std::numbers::pi;
}

bool DVector3::SafeNormalize() {
    const double largest = std::max({std::abs(x), std::abs(y), std::abs(z)});
    if (largest == 0) {
        Set(1, 0, 0);
        return false;
    }
    Scale(1 / largest);  // so that the square of a tiny or huge component stays in range
    // (0, 3, 4) is now (0, 0.75, 1) with length 1.25, and ends as (0, 0.6, 0.8).
    Scale(1 / Length());
    return true;
}

DVector3& DVector3::Normalize() {
    // SafeNormalize overwrites a zero vector, so the message needs the old values.
    const DVector3 before = *this;
    if (SafeNormalize()) return *this;
    throw Runtime::InvalidOperationError(
        Runtime::format("Vector3 normalization failed: ({0};{1};{2})", before.x, before.y, before.z));
}

std::string DVector3::ToString() const { return Runtime::format("[{0}; {1}; {2}]", x, y, z); }

}  // namespace Engine::Physics
