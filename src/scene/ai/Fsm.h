#pragma once

#include <memory>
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
    State* trueState = nullptr;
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
    void CheckTransitions(FsmController& controller);
    void TransitToState(FsmController& controller, State* state);

    std::vector<std::shared_ptr<Action>> actions;
    std::vector<Transition> transitions;
};

class FsmController {
public:
    FsmController();
    virtual ~FsmController() = default;

    virtual void Update();
    virtual bool CanSwitchState() { return true; }
    void TransitToState(State* next);

    State& anyState() { return any; }
    State* currentState = nullptr;
    bool active = true;

protected:
    State& MakeState();  // lives as long as the controller

private:
    State any;
    std::vector<std::unique_ptr<State>> made;
};

}  // namespace com::quorvane::engine3d::fsm
