#pragma once

#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Game::Scene {

// A component that the object's template must carry.
template <class T>
T& partOf(const Runtime::SceneObject& object) {
    if (T* part = object.get<T>()) return *part;
    throw Runtime::NullReferenceError("The template of " + object.name() + " needs a " + Runtime::typeName<T>() + ".");
}

}  // namespace Korvath::Game::Scene
