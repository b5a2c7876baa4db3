/*
 * Moves its object each late frame to the weighted mean of its targets, side and depth apart:
 * targets at x 0 and 10 with influence 1 and 3 give 30 / 4 = 7.5.
 */
#include "runtime/drawing/CameraRig.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

void CameraRig::addTarget(SceneObject& object, Vector2 influence, Vector2 offset) {
    targets.push_back({object, influence, offset});
}

void CameraRig::onLateFrame() {
    Vector2 sum, weight;
    for (const Target& target : targets) {
        if (!target.object) continue;
        const Vector3 place = target.object->position();
        sum.x += (place.x + target.offset.x) * target.influence.x;
        sum.y += (place.z + target.offset.y) * target.influence.y;
        weight = weight + target.influence;
    }
    Vector3 place = object().position();
    // Without weight on an axis the object keeps its place there.
    if (weight.x > 0) place.x = sum.x / weight.x;
    if (weight.y > 0) place.z = sum.y / weight.y;
    object().setPosition(place);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::CameraRig>;
