/*
 * Reduces boxes, spheres and capsules to upright prisms in world space, worked out from the
 * object's transform at each call of solid(). Colliders join the physics world when enabled and
 * leave it when disabled.
 */
#include "runtime/physics/Collider.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/physics/PhysicsWorld.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {
namespace {

Vector3 absolute(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

}  // namespace

Bounds Prism::bounds() const {
    // The reach of a turned rectangle is the sum of what both half sides cover on an axis. Halves
    // of 2 and 1 turned by 90 degrees, with side {0, 1}, give x = 1 and z = 2.
    const float x = half.x * std::abs(side.x) + half.y * std::abs(side.y) + radius;
    const float z = half.x * std::abs(side.y) + half.y * std::abs(side.x) + radius;
    return Bounds::between({center.x - x, low - radius, center.z - z}, {center.x + x, high + radius, center.z + z});
}

Prism Prism::moved(Vector3 by) const {
    Prism result = *this;
    result.center += by;
    result.low += by.y;
    result.high += by.y;
    return result;
}

Collider::Collider() {
    static uint32_t made = 0;
    // Starts at 1, because a body's support uses 0 for the floor.
    number = ++made;
}

void Collider::describe(Fields& fields) {
    fields.value("trigger", trigger);
    fields.value("center", center);
    fields.value("walking", walking);
}

void Collider::onEnabled() { PhysicsWorld::instance().add(*this); }
void Collider::onDisabled() { PhysicsWorld::instance().remove(*this); }

void BoxCollider::describe(Fields& fields) {
    Collider::describe(fields);
    fields.value("size", size);
}

Prism BoxCollider::solid() const { return boxSolid(object(), center, size); }

Prism boxSolid(const SceneObject& object, Vector3 center, Vector3 size) {
    const Matrix4& world = object.toWorld();
    // Mirroring by a negative scale must not give negative halves.
    const Vector3 scaled = absolute(size * object.worldScale()) * 0.5f;
    Prism solid;
    solid.center = world.point(center);
    solid.half = {scaled.x, scaled.z};
    const Vector2 right{world.m[0][0], world.m[0][2]};
    const float length = right.length();
    // An x axis that points straight up has no direction on the ground; then the default side
    // stays.
    if (length > 0) solid.side = right / length;
    solid.low = solid.center.y - scaled.y;
    solid.high = solid.center.y + scaled.y;
    return solid;
}

void SphereCollider::describe(Fields& fields) {
    Collider::describe(fields);
    fields.value("radius", radius);
}

Prism SphereCollider::solid() const {
    const Vector3 scale = absolute(object().worldScale());
    Prism solid;
    solid.center = object().toWorld().point(center);
    solid.low = solid.high = solid.center.y;
    // The largest scale counts, since a prism has a single radius and cannot become an ellipsoid.
    solid.radius = radius * std::max({scale.x, scale.y, scale.z});
    return solid;
}

void CapsuleCollider::describe(Fields& fields) {
    Collider::describe(fields);
    fields.value("radius", radius);
    fields.value("height", height);
}

Prism CapsuleCollider::solid() const {
    const Vector3 scale = absolute(object().worldScale());
    Prism solid;
    solid.center = object().toWorld().point(center);
    solid.radius = radius * std::max(scale.x, scale.z);
    // The round ends are part of the height: radius 0.5 and height 2 leave a line of 0.5 up and
    // down from the center. A height below twice the radius leaves a sphere.
    const float line = std::max(height * scale.y / 2 - solid.radius, 0.0f);
    solid.low = solid.center.y - line;
    solid.high = solid.center.y + line;
    return solid;
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::BoxCollider>;
template struct Runtime::Registered<Runtime::SphereCollider>;
template struct Runtime::Registered<Runtime::CapsuleCollider>;
