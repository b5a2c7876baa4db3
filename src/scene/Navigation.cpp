/*
 * Moves the scene objects of agents towards a target point or along a direction, either on a
 * navigation mesh or straight through a bounded area. The setters record the wish, and onFrame
 * serves it unless paused, with a target point going before a direction. On the mesh the walker
 * travels by itself and the frame only copies its velocity; the straight mover computes every
 * step. Both leave their heading in direction and their speed in currentSpeedValue for the
 * getters.
 */
#include "scene/Navigation.h"

#include "battle/Agent.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AgentBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Movement {

void AbstractNavigation::InitOnStart() { bhvr = object().get<::Client::Engine::AgentBehaviour>(); }

void AbstractNavigation::onFrame() {
    // A pause keeps the target and direction, so the movement goes on from them afterwards.
    if (paused || !bhvr || !bhvr->agent) return;
    if (targetPoint)
        MoveToTarget();
    else if (direction)
        MoveAtDirection();
    else
        currentSpeedValue = 0;
}

void AbstractNavigation::SetDirection(Vector3 d) {
    // Must come before the assignment, because ClearTarget empties direction as well. The call is
    // virtual, so on the mesh it also stops the walker.
    ClearTarget();
    direction = d;
}

void AbstractNavigation::SetTargetPoint(Vector3 p) {
    // Height counts here, unlike in IsNearTarget. With the default 0.16, a point 0.3 away gives
    // 0.09 and is ignored. A refused point leaves the earlier target in place.
    const bool tooNear = (p - object().position()).lengthSquared() <= sqrStopDistance;
    if (tooNear || !CanReachPoint(p)) return;  // the way is searched last: it's dear
    targetPoint = p;
    OnTargetPointSet();
}

void AbstractNavigation::ClearTarget() {
    direction.reset();
    targetPoint.reset();
}

bool AbstractNavigation::IsNearTarget() const {
    // Having no target counts as having arrived.
    if (!targetPoint) return true;
    const Vector3 way = *targetPoint - object().position();
    // Only x and z are compared, so a target at another height can still be reached.
    return way.x * way.x + way.z * way.z < sqrStopDistance;
}

void NavMeshNavigation::InitOnStart() {
    AbstractNavigation::InitOnStart();
    agent = object().get<Runtime::Walker>();
}

void NavMeshNavigation::InstantMove(Vector3 offset) {
    if (agent && agent->enabled()) agent->move(offset);
}

void NavMeshNavigation::MoveAtDirection() {
    const float speed = bhvr->agent->speed;
    agent->move(*direction * speed * Runtime::Time::delta());
    // A direction of length 0.5 at speed 3 moves and reports 1.5.
    currentSpeedValue = speed * direction->length();
}

void NavMeshNavigation::MoveToTarget() {
    if (!agent->enabled()) return;
    if (IsNearTarget()) return ClearTarget();
    // This is the full velocity, not a unit vector, so its length is the real speed, which may
    // differ from the agent's.
    direction = agent->velocity();
    agent->speed = bhvr->agent->speed;
    currentSpeedValue = direction->length();
}

void NavMeshNavigation::ClearTarget() {
    AbstractNavigation::ClearTarget();
    // The recorded target is already gone at this point; only the walker's own path needs a walker
    // on the mesh.
    if (!agent || !agent->onMesh()) return;
    agent->stop();
    agent->resetPath();
}

void NavMeshNavigation::OnTargetPointSet() {
    agent->resetPath();
    agent->setDestination(*targetPoint);
    // Lifts the stop that ClearTarget puts on the walker, or it would stand still with its new
    // path.
    agent->release();
}

// A path that leads only part of the way counts as out of reach.
bool NavMeshNavigation::CanReachPoint(Vector3 point) const { return agent && agent->pathTo(point).complete; }

Runtime::Navigation::Cast NavMeshNavigation::GetRaycastHit(Vector3 targetPosition) const {
    return Runtime::Navigation::cast(object().position(), targetPosition);
}

void NavMeshNavigation::SetPaused(bool value) {
    constexpr float STANDING = 0.01f;
    AbstractNavigation::SetPaused(value);
    // The path survives the pause, since only the speed drops. MoveToTarget would write the full
    // speed back, but onFrame skips it while paused.
    if (agent && agent->onMesh()) agent->speed = value ? STANDING : bhvr->agent->speed;
}

void SimpleNavigation::InitOnStart() {
    AbstractNavigation::InitOnStart();
    agent = bhvr->agent;
}

void SimpleNavigation::InstantMove(Vector3 offset) {
    const Vector3 place = object().position();
    const Vector3 next{place.x + offset.x, 0, place.z + offset.z};
    // A move that would end outside the area is dropped whole, not cut off at the edge.
    if (!CanReachPoint(next)) return;
    object().setPosition(next);
    if (agent) agent->Place(next.x, next.z);  // there is none before the first frame
}

void SimpleNavigation::MoveToTarget() {
    constexpr float PAUSED = 0.00001f;
    if (IsNearTarget()) return ClearTarget();
    // While time stands still the last direction and speed stay as they are.
    if (Runtime::Time::delta() < PAUSED) return;
    const Vector3 place = object().position();
    const Vector3 way = (*targetPoint - place).normalized();
    const float step = agent->speed * Runtime::Time::delta();
    const Vector3 next{place.x + step * way.x, 0, place.z + step * way.z};
    // At speed 5 a frame of 0.02 seconds gives a step of 0.1. A step out of the area is left out,
    // yet heading and speed are still reported.
    if (CanReachPoint(next)) object().setPosition(next);
    direction = way;
    currentSpeedValue = agent->speed;
}

bool SimpleNavigation::CanReachPoint(Vector3 point) const {
    const Runtime::Bounds area = GameRegister::Get<Korvath::Scene::SceneObjects>()->walkArea->bounds();
    // The point takes the height of the area's centre, so only x and z decide.
    return area.contains(point.withY(area.center.y));
}

}  // namespace Korvath::Game::Movement
