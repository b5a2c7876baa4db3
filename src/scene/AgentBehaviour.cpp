/*
 * Connects an agent with its scene object: each frame adds to the agent's lifetime, lets
 * UpdateState() of the derived class act and then, with UseScenePositions, copies the object's x
 * and z into the agent. SetAgent() has to come before Init(), since the position tracker is built
 * from the agent.
 */
#include "scene/AgentBehaviour.h"

#include "battle/Agent.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"

namespace Client::Engine {

void AgentBehaviour::onStarted() {
    if (!initManually && agent) Init();  // a level's own monsters wait for their agents
}

void AgentBehaviour::Init() {
    InitOnStart();
    TransferPositions();
}

void AgentBehaviour::InitOnStart() { posTracker = PositionTracker(agent); }

void AgentBehaviour::SetAgent(Drund::Agent& value) {
    agent = &value;
    agent->lifetime = 0;
}

bool AgentBehaviour::CanUpdate() const {
    constexpr float PAUSED = 0.00001f;
    // A frame time of practically nothing counts as a pause, without an exact comparison with 0.
    return enabled() && Runtime::Time::delta() > PAUSED;
}

void AgentBehaviour::onFrame() {
    if (!agent) return;
    agent->lifetime += Runtime::Time::delta();
    UpdateState();
    TransferPositions();
}

void AgentBehaviour::TransferPositions() {
    if (!agent) return;  // it may have gone back to its pool meanwhile
    if (!UseScenePositions) return object().setPosition(posTracker.GetCurrentPosition());
    const Runtime::Vector3 place = object().position();
    agent->Place(place.x, place.z);
}

}  // namespace Client::Engine
