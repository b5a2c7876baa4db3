/*
 * Reads the held keys in each frame, adds them up to one direction and passes it to the handler.
 * The frame in which that direction becomes zero sends a single stop.
 */
#include "scene/controls/KeyboardControls.h"

#include "runtime/base/Factory.h"
#include "runtime/system/Input.h"
#include "scene/controls/NavMeshInputHandler.h"

namespace Client::Controls {

namespace {

struct Way {
    const char* letter;
    const char* arrow;
    Runtime::Vector3 direction;
};
constexpr Way WAYS[] = {{"W", "Up", KeyboardControls::DirectionUp},
                        {"S", "Down", KeyboardControls::DirectionDown},
                        {"A", "Left", KeyboardControls::DirectionLeft},
                        {"D", "Right", KeyboardControls::DirectionRight}};

}  // namespace

void KeyboardControls::ProcessInput() {
    moveDirection = {};
    // A letter and its arrow count once, and opposite keys cancel out. W with D adds up to (1, 0,
    // 1), which is normalized below so that a diagonal is no faster.
    for (const Way& way : WAYS)
        if (Runtime::Input::keyHeld(way.letter) || Runtime::Input::keyHeld(way.arrow)) moveDirection += way.direction;
    if (moveDirection.isZero()) return;
    moveDirection = movementCalibration * moveDirection.normalized();
    handler->OnMove(moveDirection);
}

void KeyboardControls::onFrame() {
    if (!handler) return;
    ProcessInput();
    const bool moving = !moveDirection.isZero();
    if (movingWithKeyboard && !moving) handler->OnStop();
    movingWithKeyboard = moving;
}

}  // namespace Client::Controls

template struct Runtime::Registered<Client::Controls::KeyboardControls>;
