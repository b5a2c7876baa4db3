#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class CapsuleCollider;
}

namespace Korvath::Game::Behaviours {

// Moves a capsule along with a body that turns, while the capsule's own object doesn't.
class ColliderAdjuster : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onFrame() override;

private:
    Runtime::Vector3 adjustment;
    Runtime::Ref<Runtime::SceneObject> rotationSource;
    Runtime::Ref<Runtime::CapsuleCollider> collider;
    Runtime::Vector3 initialCenter;
};

}  // namespace Korvath::Game::Behaviours
