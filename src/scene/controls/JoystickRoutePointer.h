#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"
#include "runtime/widgets/Joystick.h"

namespace Korvath::Controls {

// The arrow on the stick that shows where it is pushed.
class JoystickRoutePointer : public Runtime::Component {
public:
    static constexpr float ALPHA_TWEEN_DURATION = 0.2f;

    void OnStickUpdate(float x, float y, Runtime::TouchPhase phase);
    void TogglePointer(bool enable, Runtime::TouchPhase phase);

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

    Runtime::Ref<Runtime::Image> pointer;

private:
    Runtime::TouchPhase lastPhase = Runtime::TouchPhase::None;
};

}  // namespace Korvath::Controls
