/*
 * Smooths an agent's stepped positions: UpdatePosition opens a stretch from the shown place to the
 * agent's latest one, and InterpolateCurrentPosition moves along it, from 0 at its start to 1 at
 * its end.
 */
#include "scene/PositionTracker.h"

#include "battle/Agent.h"
#include "runtime/base/Numbers.h"

namespace Client::Engine {

void PositionTracker::UpdatePosition() {
    if (!agent) return;
    if (curPosition.isZero()) ResetPosition();  // a fresh one doesn't sweep in from the origin
    nextPosition = Runtime::Vector3(agent->pos);
    // Starting from the shown place avoids a jump when the last stretch wasn't finished.
    prevPosition = curPosition;
}

void PositionTracker::ResetPosition() {
    if (agent) prevPosition = curPosition = nextPosition = Runtime::Vector3(agent->pos);
}

void PositionTracker::InterpolateCurrentPosition(float interpolation) {
    curPosition = mix(prevPosition, nextPosition, Runtime::clamp01(interpolation));
}

}  // namespace Client::Engine
