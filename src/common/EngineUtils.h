#pragma once

#include <span>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

// Geometry on box colliders.
namespace Quorvane::Utils::EngineUtils {

using Runtime::Vector3;

// A box seen from above: its middle on the ground and its extent in the world.
struct Surface {
    explicit Surface(const Runtime::BoxCollider& collider);
    float x, z;
    float sizeX, sizeZ;
};

// The points of a grid of 1 unit on a surface, `size` / 2 away from its edges, that no collider covers; from the far
// right corner row by row.
std::vector<Vector3> GetFreeTilesOnColliderSurface(const Runtime::BoxCollider& surface,
                                                   std::span<const Runtime::BoxCollider* const> colliders, float size);

// Seen from above; the edge counts as inside.
bool IsPointInColliderBounds(const Runtime::BoxCollider& surface, Vector3 p);

// Widens min and max to the boxes, but leaves min.y alone. The first box sets them.
void GetBoundsSize(Vector3& min, Vector3& max, std::span<const Runtime::Bounds> bounds);

}  // namespace Quorvane::Utils::EngineUtils
