/*
 * Finds free places on a box, tests whether a point lies within its outline and joins boxes.
 * Surface reduces a collider to its middle and size on x and z, which both the tile search and the
 * point test build on. Heights count only where whole bounds are compared or joined.
 */
#include "common/EngineUtils.h"

#include <algorithm>

#include "runtime/physics/Collider.h"
#include "runtime/scene/SceneObject.h"

namespace Quorvane::Utils::EngineUtils {

Surface::Surface(const Runtime::BoxCollider& collider) {
    const Runtime::SceneObject& object = collider.object();
    // The centre is given before the object's scale: position 10, centre 1 and scale 2 give 12.
    const Vector3 middle = object.position() + collider.center * object.localScale();
    const Vector3 size = collider.bounds().size;
    x = middle.x;
    z = middle.z;
    sizeX = size.x;
    sizeZ = size.z;
}

std::vector<Vector3> GetFreeTilesOnColliderSurface(const Runtime::BoxCollider& surface,
                                                   std::span<const Runtime::BoxCollider* const> colliders, float size) {
    std::vector<Runtime::Bounds> taken;
    for (const Runtime::BoxCollider* collider : colliders) {
        // The surface would cover its own tiles, so it is left out by address.
        if (collider != &surface) taken.push_back(collider->bounds());
    }
    const Surface area(surface);
    // For a surface 5 wide and tiles of 1 this is 2, so x runs from +2 to -2 in five columns. A
    // tile larger than the surface makes it negative, and no point comes out.
    const float halfX = (area.sizeX - size) / 2;
    const float halfZ = (area.sizeZ - size) / 2;
    std::vector<Vector3> free;
    for (float z = area.z + halfZ; z >= area.z - halfZ; z -= 1) {
        for (float x = area.x + halfX; x >= area.x - halfX; x -= 1) {
            const Runtime::Bounds probe{{x, 0, z}, Vector3::ONE * (size / 2)};
            const auto covers = [&](const Runtime::Bounds& bounds) { return bounds.intersects(probe); };
            if (std::ranges::none_of(taken, covers)) free.push_back(probe.center);
        }
    }
    return free;
}

bool IsPointInColliderBounds(const Runtime::BoxCollider& surface, Vector3 p) {
    const Surface area(surface);
    return area.x - area.sizeX / 2 <= p.x && p.x <= area.x + area.sizeX / 2 &&  //
           area.z - area.sizeZ / 2 <= p.z && p.z <= area.z + area.sizeZ / 2;
}

void GetBoundsSize(Vector3& min, Vector3& max, std::span<const Runtime::Bounds> bounds) {
    if (bounds.empty()) return;
    Runtime::Bounds all = bounds.front();
    for (const Runtime::Bounds& box : bounds) all = all.including(box);
    // The old min.y is read before min is overwritten; max takes over its y as well.
    min = all.min().withY(min.y);
    max = all.max();
}

}  // namespace Quorvane::Utils::EngineUtils
