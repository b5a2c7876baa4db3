#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours {

// Moves a capsule along with a body that turns, while the capsule's own object doesn't.
class ColliderAdjuster : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onFrame() override;

    Runtime::Vector3 adjustment;  // of the capsule's centre, where the body looks
    Runtime::Ref<Runtime::SceneObject> rotationSource;

private:
    Runtime::Ref<Runtime::CapsuleCollider> collider;
    Runtime::Vector3 initialCenter;
};

}  // namespace Korvath::Game::Behaviours
