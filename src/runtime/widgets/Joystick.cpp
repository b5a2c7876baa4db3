/*
 * Turns pointer events, or a touch played by code, into stick axes and a touch phase. The pointer
 * handlers note who holds the stick and set Began or Ended; onTick then reads the finger's place
 * anew, tells onUpdate and moves the phase on. Began and Ended are thus told for one update, and a
 * waiting finger takes over only after Ended was told.
 */
#include "runtime/widgets/Joystick.h"

#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"

namespace Runtime {
namespace {

constexpr float STILL = 1e-4f;  // of the whole way; less isn't a movement

}  // namespace

void Joystick::onCreated() {
    // Taken before a touch can move the base, since letGo puts a floating base back here.
    if (base) home = base->anchoredPosition();
}

void Joystick::onDisabled() {
    // This ends the ticks, so an Ended set below is told by the first tick after the widget is
    // enabled again.
    LiveWidget::onDisabled();
    otherFinger.reset();
    letGo();
    // Whoever moves by it has to hear that it was let go.
    if (touch != TouchPhase::None) touch = TouchPhase::Ended;
    showKnob();
}

Vector2 Joystick::axesAt(Vector2 pixel) const {
    const SceneObject& middle = base ? base->object() : object();
    // With a reach of 120, a finger 60 units right of the middle gives (0.5, 0), and one 240 units
    // right is cut back to (1, 0). A pixel that has no local place counts as the middle.
    const Vector2 way = placeOnScreen(middle).local(pixel).value_or(Vector2{}) / reach;
    return way.length() > 1 ? way / way.length() : way;
}

void Joystick::showKnob() {
    if (knob) knob->setAnchoredPosition(stick * reach);
}

void Joystick::begin(Vector2 axes) {
    stick = axes;
    touch = TouchPhase::Began;
    showKnob();
    onDown.raiseGuarded(stick.x, stick.y);
}

void Joystick::follow(Vector2 axes) {
    // Measured against the last axes, so it has to come before they are overwritten.
    touch = (axes - stick).length() > STILL ? TouchPhase::Moved : TouchPhase::Stationary;
    stick = axes;
}

void Joystick::letGo() {
    finger.reset();
    played.reset();
    stick = {};
    if (base && floats) base->setAnchoredPosition(home);
}

void Joystick::end() {
    letGo();
    touch = TouchPhase::Ended;
}

void Joystick::play(Vector2 axes, TouchPhase phase) {
    if (phase == TouchPhase::Ended || phase == TouchPhase::None) {
        // Without a played touch this does nothing, so it can't end the hold of a real finger.
        if (played) end();
    } else if (played) {
        played = axes;
    } else {
        played = axes;
        begin(axes);
    }
}

void Joystick::grasp(int finger, Vector2 pixel) {
    this->finger = finger;
    // The base moves first, so that the axes below are measured from its new place.
    if (base && floats) {
        const SceneObject* around = base->object().parent();
        if (const auto place = around ? placeOnScreen(*around).local(pixel) : std::nullopt)
            base->object().setLocalPosition({place->x, place->y, base->object().localPosition().z});
    }
    begin(axesAt(pixel));
}

void Joystick::onPointerDown(Pointer& pointer) {
    if (finger)
        otherFinger = pointer.id;
    else
        grasp(pointer.id, pointer.position);
}

void Joystick::onPointerUp(Pointer& pointer) {
    if (otherFinger == pointer.id) otherFinger.reset();
    if (finger == pointer.id) end();
}

void Joystick::onTick() {
    if (touch == TouchPhase::Moved || touch == TouchPhase::Stationary) {
        const auto pixel = finger ? Touch::position(*finger) : std::nullopt;
        // A played touch goes before a finger. If neither gives a place, axes and phase stay as
        // they are.
        if (played || pixel) follow(played ? *played : axesAt(*pixel));
    }
    showKnob();
    onUpdate.raiseGuarded(stick.x, stick.y, touch);
    // These two are told once.
    if (touch == TouchPhase::Began) touch = TouchPhase::Stationary;
    if (touch != TouchPhase::Ended) return;
    touch = TouchPhase::None;
    const auto pixel = otherFinger ? Touch::position(*otherFinger) : std::nullopt;
    // The waiting finger becomes the holder, so its slot is emptied; its Began is told in the next
    // frame.
    if (pixel) grasp(*std::exchange(otherFinger, {}), *pixel);
}

void Joystick::describe(Fields& fields) {
    fields.optional("base", base);
    fields.optional("knob", knob);
    fields.value("reach", reach);
    fields.value("floats", floats);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Joystick>;
