/*
 * Binds a state machine to its creature and puts a random wait before its first state; Init must
 * come before Update, which reads the agent.
 */
#include "scene/ai/BotFsmController.h"

#include "battle/AiCreature.h"
#include "runtime/base/Error.h"
#include "runtime/base/Random.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"
#include "scene/ai/Actions.h"

namespace com::quorvane::ai::state {

void BotFsmController::Init(Runtime::SceneObject& creatureObject) {
    bhvr = creatureObject.get<::Client::Engine::Behaviours::AiCreatureBehaviour>();
    agent = dynamic_cast<Drund::Agents::AiCreature*>(bhvr->agent);
    if (!agent) throw Runtime::InvalidCastError("The agent of " + creatureObject.name() + " is no AiCreature.");
    nav = agent->navigation;
    // Comes last because the builders may read agent.
    InitFsm();
}

void BotFsmController::Update() {
    // Once false, this stays false here.
    active = active && agent->active;
    FsmController::Update();
}

void BotFsmController::ForceInitialWait() {
    // The null test covers a type that set no initial state.
    if (currentState == initialWait && initialWait) TransitToState(firstStateAfterWait);
}

void BotFsmController::SetInitialState(State& first) {
    const float wait = Runtime::Random::range(0.2f, 0.8f);
    initialWait = &MakeState();
    initialWait->SetActions({std::make_shared<::Korvath::Game::Ai::Actions::WaitAction>(wait, first)});
    firstStateAfterWait = &first;
    // Set directly, without OnEnter; the wait has no decisions to prepare.
    currentState = initialWait;
}

}  // namespace com::quorvane::ai::state
