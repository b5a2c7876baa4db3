/*
 * Runs the current state and then anyState on each update, actions before transitions.
 */
#include "scene/ai/Fsm.h"

#include "runtime/base/Console.h"

namespace com::quorvane::engine3d::fsm {

void State::OnEnter(FsmController&) {
    for (const Transition& transition : transitions) transition.decision->Init();
}

void State::UpdateState(FsmController& controller, bool canSwitch) {
    // An action may already have changed the state; the remaining actions and transitions of this
    // one still run.
    Act(controller);
    if (canSwitch) CheckTransitions(controller);
}

void State::Act(FsmController& controller) {
    for (const auto& action : actions) action->Act(controller);
}

void State::CheckTransitions(FsmController& controller) {
    for (const Transition& transition : transitions) {
        const bool holds = transition.decision->Decide(controller);
        TransitToState(controller, holds ? transition.trueState : transition.falseState);
    }
}

void State::TransitToState(FsmController& controller, State* state) {
    if (state) controller.TransitToState(state);
}

void FsmController::Update() {
    if (!active) return;
    if (currentState) currentState->UpdateState(*this, CanSwitchState());
    // anyState is never entered, so its decisions get no Init; a DelayDecision here would not
    // wait.
    anyState.UpdateState(*this, CanSwitchState());
}

void FsmController::TransitToState(State* next) {
    if (!next) return Runtime::Console::error("Can't transit to null state!");
    if (next == &anyState) return Runtime::Console::error("Can't transit to 'anyState'!");
    // Going to the current state leaves and enters it again, which restarts its decisions.
    if (currentState) currentState->OnExit(*this);
    next->OnEnter(*this);
    currentState = next;
}

// States are held by pointer, so references stay good as the list grows.
State& FsmController::MakeState() { return *states.emplace_back(std::make_unique<State>()); }

}  // namespace com::quorvane::engine3d::fsm
