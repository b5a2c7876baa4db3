#pragma once

#include <memory>
#include <utility>
#include <vector>

// A small state machine: states act on every update and then look whether to go on to another state.
namespace com::quorvane::engine3d::fsm {

class FsmController;
class State;

class Action {
public:
    virtual ~Action() = default;
    virtual void Act(FsmController& controller) = 0;
};

class Decision {
public:
    virtual ~Decision() = default;
    virtual void Init() {}  // its state is entered
    virtual bool Decide(FsmController& controller) = 0;
};

struct Transition {
    std::shared_ptr<Decision> decision;
    State* trueState = nullptr;  // none: stay
    State* falseState = nullptr;
};

class State {
public:
    virtual ~State() = default;
    virtual void OnEnter(FsmController& controller);
    virtual void OnExit(FsmController&) {}

    void SetActions(std::vector<std::shared_ptr<Action>> value) { actions = std::move(value); }
    void SetTransitions(std::vector<Transition> value) { transitions = std::move(value); }
    void UpdateState(FsmController& controller, bool canSwitch);
    void Act(FsmController& controller);
    void CheckTransitions(FsmController& controller);  // all of them; the last that fires wins
    void TransitToState(FsmController& controller, State* state);

    std::vector<std::shared_ptr<Action>> actions;
    std::vector<Transition> transitions;
};

class FsmController {
public:
    virtual ~FsmController() = default;

    virtual void Update();
    virtual bool CanSwitchState() { return true; }
    void TransitToState(State* next);

    State anyState;  // runs beside the current one, whichever that is
    State* currentState = nullptr;
    bool active = true;

protected:
    State& MakeState();  // lives as long as the controller

private:
    std::vector<std::unique_ptr<State>> states;
};

}  // namespace com::quorvane::engine3d::fsm
