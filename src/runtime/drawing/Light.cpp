/*
 * Reads a light's direction afresh from its object at each call, and hands its colour, intensity
 * and shadow switch to Fields by name.
 */
#include "runtime/drawing/Light.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {
Vector3 Light::direction() const { return object().forward(); }

void Light::describe(Fields& fields) {
    fields.value("color", color);
    fields.value("intensity", intensity);
    fields.value("shadow", shadow);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Light>;
