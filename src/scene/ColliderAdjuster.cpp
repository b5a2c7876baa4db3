/*
 * Keeps a capsule's centre at its starting point plus an offset that turns with another object,
 * starting from the initial centre each frame so that the offset doesn't pile up.
 */
#include "scene/ColliderAdjuster.h"

#include "runtime/base/Factory.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Behaviours {

void ColliderAdjuster::describe(Runtime::Fields& fields) {
    fields.value("adjustment", adjustment);
    fields.optional("rotationSource", rotationSource);
}

void ColliderAdjuster::onStarted() {
    collider = object().get<Runtime::CapsuleCollider>();
    if (collider) initialCenter = collider->center;
}

void ColliderAdjuster::onFrame() {
    if (!collider || !rotationSource) return;
    // Only the turn about y is taken over; pitch or roll would tilt the offset.
    const auto heading = Runtime::Rotation::euler(0, rotationSource->angles().y, 0);
    collider->center = initialCenter + heading * adjustment;
}

}  // namespace Korvath::Game::Behaviours

template struct Runtime::Registered<Korvath::Game::Behaviours::ColliderAdjuster>;
