#pragma once

#include <optional>

#include "runtime/physics/Collider.h"

namespace Runtime {

struct SolidContact {
    Vector3 normal;  // from the other solid toward this one
    Vector3 point;   // on the other solid's surface
    float depth = 0;
};

// How two solids overlap; touching surfaces alone don't.
std::optional<SolidContact> contact(const Prism& solid, const Prism& other);

struct SolidHit {
    float distance;
    Vector3 normal;
};
// Where a ray of unit direction enters a solid; nothing for one that holds the start or has it on its surface.
std::optional<SolidHit> enter(const Prism& solid, Vector3 from, Vector3 direction, float length);

}  // namespace Runtime
