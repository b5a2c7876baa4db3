/*
 * Turns the reports of the screen's joystick into directions for the input handler. onStarted
 * subscribes to the stick; a touch or a move goes through UpdateMovement, which turns the
 * deflection by the calibration and sends it on, and the end of the touch stops the hero. The
 * handler is used unchecked, so Init has to come before the first report.
 */
#include "scene/controls/GuiControls.h"

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Routine.h"
#include "runtime/widgets/Joystick.h"
#include "scene/controls/NavMeshInputHandler.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Client::Controls {

void GuiControls::onStarted() {
    stick = ::Korvath::GameRegister::Get<::Korvath::GUI::AppMenu>()->joystick;
    if (!stick) return Runtime::Console::warning("GuiControls: the joystick doesn't exist in the scene!");
    stick->onDown.add({this, &GuiControls::DownHandler});
    stick->onUpdate.add({this, &GuiControls::OnStickUpdate});
    stickCalibration = {};
}

void GuiControls::OnStickUpdate(float x, float y, Runtime::TouchPhase phase) {
    if (phase == Runtime::TouchPhase::None) return;
    if (phase != Runtime::TouchPhase::Ended) return UpdateMovement(x, y);
    stickDirection = {};
    handler->OnStop();
}

void GuiControls::UpdateMovement(float x, float y) {
    const Runtime::Vector3 deflection = stickCalibration * Runtime::Vector3{x, 0, y};
    const float factor = alwaysNormalizeDirection ? 1 : speedFactor(deflection);
    stickDirection = deflection.normalized() * factor;
    handler->OnMove(stickDirection);
}

void GuiControls::SendStickEvents() {
    constexpr float CHANGE = 0.001f;
    Runtime::repeatEvery(*this, StickEventDelay, [this] {
        // Compares squared lengths, so a change of up to about 0.03 isn't sent again.
        if ((stickDirection - lastRecordedStickDirection).lengthSquared() <= CHANGE) return;
        lastRecordedStickDirection = stickDirection;
        handler->OnMove(stickDirection);
    });
}

// Rises evenly from MinStickRate to 1 between the two magnitudes. A deflection of 0.2 lies a third
// of the way from 0.15 to 0.3, which gives 0.5 + 0.5 / 3, about 0.67.
float GuiControls::speedFactor(Runtime::Vector3 deflection) const {
    const float square = deflection.lengthSquared();
    if (square < MinRateMagnitude * MinRateMagnitude) return MinStickRate;
    if (square > MaxRateMagnitude * MaxRateMagnitude) return 1;
    const float way = (deflection.length() - MinRateMagnitude) / (MaxRateMagnitude - MinRateMagnitude);
    return MinStickRate + way * (1 - MinStickRate);
}

}  // namespace Client::Controls

template struct Runtime::Registered<Client::Controls::GuiControls>;
