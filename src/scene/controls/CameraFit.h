#pragma once

#include "runtime/scene/Component.h"

namespace Runtime {
class Camera;
}

namespace Korvath::GUI::Scene {

// Sizes its camera's view so that the design width fits the screen.
class CameraFit : public Runtime::Component {
public:
    void ChangedCameraSize();

    void onEnabled() override;
    void onStarted() override { ChangedCameraSize(); }

private:
    Runtime::Ref<Runtime::Camera> camera;
};

}  // namespace Korvath::GUI::Scene
