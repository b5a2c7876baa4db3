/*
 * Registers Light as a component, names its stored fields for description and takes its direction
 * from its object, so turning the object turns the light.
 */
#include "runtime/Light.h"

#include "runtime/Factory.h"
#include "runtime/Fields.h"
#include "runtime/SceneObject.h"

namespace Runtime {
namespace {

const Registered<Component(), Light> registered;

}  // namespace

Vector3 Light::direction() const { return object().forward(); }

void Light::describe(Fields& fields) {
    fields.value("color", color);
    fields.value("intensity", intensity);
    fields.value("shadow", shadow);
}

}  // namespace Runtime
