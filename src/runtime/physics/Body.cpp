/*
 * Names a body's settings for Fields and signs it up with the physics world while it is enabled.
 */
#include "runtime/physics/Body.h"

#include "runtime/base/Factory.h"
#include "runtime/physics/PhysicsWorld.h"
#include "runtime/scene/Fields.h"

namespace Runtime {
void Body::describe(Fields& fields) {
    fields.value("velocity", velocity);
    fields.value("gravity", gravity);
    fields.value("kinematic", kinematic);
}

void Body::onEnabled() {
    // With gravity it must find its support anew, and resting() is false until then.
    landed = false;
    PhysicsWorld::instance().add(*this);
}
void Body::onDisabled() { PhysicsWorld::instance().remove(*this); }

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Body>;
