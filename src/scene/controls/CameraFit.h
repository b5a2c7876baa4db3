#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Scene {

// Sizes its camera's view so that the design width fits the screen. What a wide window lacks in height is missing
// below: at the top the bars need their room.
class CameraFit : public Runtime::Component {
public:
    void ChangedCameraSize();

    void onEnabled() override;
    void onDisabled() override { resized.end(); }
    void onStarted() override { ChangedCameraSize(); }

private:
    void LiftView(float distance);

    Runtime::Subscription resized;
    float lifted = 0;  // along the view's height
    Runtime::Ref<Runtime::Camera> camera;
};

}  // namespace Korvath::GUI::Scene
