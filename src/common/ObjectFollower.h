#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::Common {

// Stays where its target is, after everything has moved.
class ObjectFollower : public Runtime::Component {
public:
    void SetTarget(Runtime::Ref<Runtime::SceneObject> newTarget) { target = newTarget; }

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    bool disableIfNoTarget = false;
    Runtime::Ref<Runtime::SceneObject> target;
};

}  // namespace Korvath::Common
