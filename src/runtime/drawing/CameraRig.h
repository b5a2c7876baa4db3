#pragma once

#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// Carries its object over the ground, in the middle of what it follows. Height and turn stay.
class CameraRig : public Component {
public:
    // How much it counts to the side and into the depth, and how far from it the middle lies.
    void addTarget(SceneObject& object, Vector2 influence, Vector2 offset);

    void onLateFrame() override;

private:
    struct Target {
        Ref<SceneObject> object;
        Vector2 influence, offset;
    };
    std::vector<Target> targets;
};

}  // namespace Runtime
