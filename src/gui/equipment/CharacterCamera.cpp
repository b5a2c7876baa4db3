/*
 * Turns a displayed figure with sideways drags and swings it back to the front on release. The
 * pointer callbacks forward to DragBegun, OnDrag and DrugEnd, which share pivot and isRotating,
 * while a potential drag goes to the parent object. Each frame compares the pivot's rotation with
 * the one before to set the camera's calm flag.
 */
#include "gui/equipment/CharacterCamera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Canvas.h"

namespace Korvath::GUI::Equipment {

using Runtime::Rotation;

void CharacterCamera::describe(Runtime::Fields& fields) {
    fields.ref("displayAnchor", displayAnchor);
    fields.optional("companions", companions);
    fields.ref("camera", camera);
    fields.value("rotationSensitivity", rotationSensitivity);
}

void CharacterCamera::onStarted() {
    // Needs at least one child under displayAnchor, since front() has nothing to give on an empty
    // list.
    pivot = displayAnchor->children().front();
    Runtime::Screen::resized().add({this, &CharacterCamera::FitScreen});
}

void CharacterCamera::onEnabled() { FitScreen(); }

// A calm picture is drawn less often: a figure that turns would jerk, and so would wings.
void CharacterCamera::onFrame() {
    const Rotation now = pivot->localRotation();
    // The exchange stores this frame's rotation and returns the last one.
    const bool turns = now != std::exchange(lastRotation, now);
    camera->calm = !turns && !IsCompanionThere();
}

bool CharacterCamera::IsCompanionThere() const {
    return companions && std::ranges::any_of(companions->children(), &Runtime::SceneObject::activeSelf);
}

void CharacterCamera::FitScreen() { uiScaleRatio = 1 / Runtime::Canvas::screenScale(); }

void CharacterCamera::onPotentialDrag(Runtime::Pointer& pointer) { sendPotentialDrag(*object().parent(), pointer); }

bool CharacterCamera::follows(Runtime::Vector2 way) const { return std::abs(way.x) >= std::abs(way.y); }

void CharacterCamera::onDragBegin(Runtime::Pointer&) { DragBegun(); }

void CharacterCamera::onDrag(Runtime::Pointer& pointer) { OnDrag(pointer); }

void CharacterCamera::onDragEnd(Runtime::Pointer&) { DrugEnd(); }

void CharacterCamera::DragBegun() {
    // The swing back from an earlier release may still be running and would pull against the
    // finger.
    Runtime::killTweens(*pivot);
    isRotating = true;
}

void CharacterCamera::OnDrag(const Runtime::Pointer& pointer) {
    if (!isRotating || pointer.delta.x == 0) return;
    // At a screen scale of 2 the ratio is 0.5, so 40 pixels at a sensitivity of 0.5 make 10
    // degrees.
    const float degrees = uiScaleRatio * pointer.delta.x * rotationSensitivity;
    pivot->setLocalRotation(pivot->localRotation() * Rotation::euler({0, -degrees, 0}));
}

void CharacterCamera::DrugEnd() {
    isRotating = false;
    const auto turned = pivot->localAngles();
    // Picks the shorter way: from 270 degrees it turns by 360 - 270 = 90, from 90 by 0 - 90 = -90.
    const float front = turned.y > 180 ? 360.0f : 0.0f;
    Runtime::turnBy(*pivot, turned.withY(front - turned.y), 1).play();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::CharacterCamera>;
