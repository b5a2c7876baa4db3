#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Client::Controls {

class NavMeshInputHandler;

// Steers the hero by the stick on the screen.
class GuiControls : public Runtime::Component {
public:
    static constexpr float StickEventDelay = 0.066f;  // seconds
    static constexpr float MinStickRate = 0.5f, MinRateMagnitude = 0.15f, MaxRateMagnitude = 0.3f;

    void Init(NavMeshInputHandler& value) { handler = &value; }
    void OnStickUpdate(float x, float y, Runtime::TouchPhase phase);
    void DownHandler(float x, float y) { UpdateMovement(x, y); }
    void UpdateMovement(float x, float y);
    void SendStickEvents();  // again and again, for a stick that doesn't tell its place in every frame

    void onStarted() override;

    NavMeshInputHandler* handler = nullptr;  // the stage's
    Runtime::Ref<Runtime::Joystick> stick;
    Runtime::Rotation stickCalibration;
    Runtime::Vector3 stickDirection;
    Runtime::Vector3 lastRecordedStickDirection;  // sent by SendStickEvents
    bool alwaysNormalizeDirection = true;         // else a stick that is hardly moved means a slow walk

private:
    float speedFactor(Runtime::Vector3 deflection) const;
};

}  // namespace Client::Controls
