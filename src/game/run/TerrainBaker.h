#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::Scene {

// Draws all that stands still in a level as one.
class TerrainBaker : public Runtime::Component {
public:
    void Bake(const Runtime::SceneObject& root);
    void Batch();
};

}  // namespace Korvath::Scene
