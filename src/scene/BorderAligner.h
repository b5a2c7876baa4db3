#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Korvath::GUI::Scene {

// Moves an arena's lower border up to where its walk area ends.
class BorderAligner {
public:
    explicit BorderAligner(const Korvath::Scene::SceneObjectContainer& container);

    void Align(const Runtime::BoxCollider& walkSurface);

private:
    Runtime::Ref<Runtime::SceneObject> bottomCollider;
    Runtime::Ref<Runtime::SceneObject> bottomBackground;
    float fullGroundLength = 0;
    float initialColliderZ = 0;
    float initialBackgroundZ = 0;
    bool enabled = true;
};

}  // namespace Korvath::GUI::Scene
