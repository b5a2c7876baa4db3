/*
 * Fades an arrow in while the joystick is pushed, turns it toward the push and fades it out at the
 * end. lastPhase also tells whether the arrow is shown: None means hidden, so each fade starts
 * only once.
 */
#include "scene/controls/JoystickRoutePointer.h"

#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::Controls {

using Runtime::TouchPhase;

void JoystickRoutePointer::describe(Runtime::Fields& fields) { fields.ref("pointer", pointer); }

void JoystickRoutePointer::onStarted() {
    const auto& joystick = GameRegister::Get<GUI::AppMenu>()->joystick;
    if (joystick) joystick->onUpdate.add({this, &JoystickRoutePointer::OnStickUpdate});
}

void JoystickRoutePointer::OnStickUpdate(float x, float y, TouchPhase phase) {
    constexpr float CENTRE = 0.00001f;
    constexpr float PICTURE_ANGLE = 45;  // how the arrow lies in its picture
    if (phase == TouchPhase::Ended || phase == TouchPhase::None) {
        if (lastPhase != TouchPhase::None) TogglePointer(false, TouchPhase::None);
        return;
    }
    // At dead centre there is no direction to show, so the arrow waits for a real push.
    const bool pushed = std::abs(x) > CENTRE || std::abs(y) > CENTRE;
    if (lastPhase == TouchPhase::None && pushed) TogglePointer(true, phase);
    if (phase == TouchPhase::Began) return;
    // A turn about z leaves forward where it was, so the angle is measured from the same line
    // every time.
    object().setAngles({0, 0, Runtime::signedAngle({x, 0, y}, object().forward()) + PICTURE_ANGLE});
}

void JoystickRoutePointer::TogglePointer(bool enable, TouchPhase phase) {
    // Set even without a picture, so that the state still follows the touch.
    lastPhase = phase;
    if (!pointer) return;
    // A window that opens under his finger holds the game's time still.
    Runtime::colorTo(*pointer, pointer->color().withAlpha(enable ? 1 : 0), ALPHA_TWEEN_DURATION).unscaled().play();
}

}  // namespace Korvath::Controls

template struct Runtime::Registered<Korvath::Controls::JoystickRoutePointer>;
