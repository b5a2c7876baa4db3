/*
 * Slides an object to and fro with a chain of tweens. onStarted calls Init for the ends and
 * MoveAfter for the first leg; each finished leg calls Revert, which swaps the direction and
 * starts the next. Subclasses extend these steps to change how the object looks on its way back.
 */
#include "scene/hazards/RollingSaw.h"

#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Behaviours::Obstacles {

void RollingSaw::describe(Runtime::Fields& fields) {
    fields.ref("sawObject", sawObject);
    fields.value("targetMovement", targetMovement);
    fields.value("speed", speed);
    fields.value("initialDelay", initialDelay);
    fields.value("revertDelay", revertDelay);
    fields.value("initialRevert", initialRevert);
}

void RollingSaw::onStarted() {
    if (!sawObject) return;
    Init();
    MoveAfter(initialDelay);
}

void RollingSaw::Init() {
    // Every leg has the same length, so one time serves all: 8 units at speed 4 take 2 seconds.
    moveTime = targetMovement.length() / speed;
    reverted = initialRevert;
    const Runtime::Vector3 start = sawObject->position(), end = start + targetMovement;
    targetPos = reverted ? start : end;
    if (reverted) sawObject->setPosition(end);
}

// The callback holds a Ref, so a saw that is gone by then is not called.
void RollingSaw::MoveAfter(float delay) {
    Runtime::moveWorld(*sawObject, targetPos, moveTime)
        .delay(delay)
        .ease(Runtime::Ease::Linear)
        .onComplete([saw = Runtime::Ref<RollingSaw>(this)] {
            if (saw) saw->Revert();
        })
        .play();
}

void RollingSaw::Revert() {
    // Here reverted still tells of the leg just finished, so true means it has come home and goes
    // out again.
    targetPos = sawObject->position() + (reverted ? targetMovement : -targetMovement);
    reverted = !reverted;
    MoveAfter(revertDelay);
}

void HorizontalSaw::Revert() {
    // Goes first because it flips reverted, which then stands for the leg ahead.
    RollingSaw::Revert();
    sawObject->setLocalScale(reverted ? revertedScale : normalScale);
}

void VerticalSaw::Init() {
    RollingSaw::Init();
    normalRotation = sawObject->rotation();
    revertedRotation = Runtime::Rotation::euler(0, 180, 0) * normalRotation;
}

void VerticalSaw::Revert() {
    RollingSaw::Revert();
    sawObject->setRotation(reverted ? revertedRotation : normalRotation);
}

}  // namespace Korvath::Game::Behaviours::Obstacles

template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::RollingSaw>;
template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::HorizontalSaw>;
template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::VerticalSaw>;
