/*
 * While the primary button is held, casts a ray from the camera through the pointer and sends the
 * hero to where it meets the ground. Letting go stops him. The handler is fetched anew in each
 * frame if there is a local game.
 */
#include "scene/controls/PointerControls.h"

#include "game/run/LocalGameRunner.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Fields.h"
#include "runtime/system/Input.h"
#include "scene/controls/NavMeshInputHandler.h"

namespace Client::Controls {

void PointerControls::describe(Runtime::Fields& fields) {
    fields.ref("ground", ground);
    fields.ref("localGame", localGame);
}

void PointerControls::onFrame() {
    // Noted before the refresh, so a handler that has just appeared gets its first input one frame
    // later.
    const bool known = handler;
    if (localGame) handler = localGame->GetInputHandler();  // each stage has its own
    if (known && handler) CheckPointer();
}

void PointerControls::CheckPointer() {
    constexpr float FARTHEST = 400;
    const Runtime::Camera* camera = Runtime::Camera::main();
    const bool onUi = Runtime::Input::pointerOverUi(0) || Runtime::Input::pointerOverUi(-1);
    if (Runtime::Input::primaryHeld() && !onUi && camera && ground) {
        const Runtime::Ray ray = camera->ray(Runtime::Input::pointerPosition());
        if (const auto hit = Runtime::Physics::ray(ray.origin, ray.direction, FARTHEST, *ground))
            OnPointerDown(hit->point);
    }
    // Outside the test above, so letting go over the UI or off the ground also stops him.
    if (Runtime::Input::primaryReleased()) OnPointerUp();
}

void PointerControls::OnPointerDown(Runtime::Vector3 point) { handler->OnMove(point.x, point.z); }

void PointerControls::OnPointerUp() { handler->OnStop(); }

}  // namespace Client::Controls

template struct Runtime::Registered<Client::Controls::PointerControls>;
