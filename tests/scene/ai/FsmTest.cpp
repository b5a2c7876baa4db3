/*
 * Pins down how the state machine updates: which transitions are asked, which of them wins and
 * when a state is entered. Small doubles stand in for real behaviour, with decisions that give a
 * fixed answer and count their calls, an action that changes the state itself, and a controller
 * that can forbid switching. A test wires up its states, sets currentState directly and calls
 * Update once for each frame.
 */
#include "scene/ai/Fsm.h"

#include <gtest/gtest.h>


using namespace com::quorvane::engine3d::fsm;

namespace {

class Mind : public FsmController {
public:
    using FsmController::MakeState;
    bool CanSwitchState() override { return free; }
    bool free = true;
};

struct Says : Decision {
    explicit Says(bool answer) : answer(answer) {}
    // Runs when the state that holds the decision is entered, so the counter tells how often that
    // happened.
    void Init() override { ++entered; }
    bool Decide(FsmController&) override {
        ++asked;
        return answer;
    }
    bool answer;
    int entered = 0, asked = 0;
};

struct GoesTo : Action {
    explicit GoesTo(State* next) : next(next) {}
    void Act(FsmController& controller) override { controller.TransitToState(next); }
    State* next;
};

std::shared_ptr<Says> says(bool answer) { return std::make_shared<Says>(answer); }

}  // namespace

TEST(FsmTest, EveryTransitionIsAskedAndTheLastThatFiresWins) {
    Mind mind;
    State &start = mind.MakeState(), &first = mind.MakeState(), &second = mind.MakeState();
    const auto ofFirst = says(false), ofSecond = says(false), last = says(false);
    first.SetTransitions({{ofFirst}});
    second.SetTransitions({{ofSecond}});
    // A transition names a state for yes and, optionally, one for no. The first answers yes and
    // goes to first, the second answers no and goes on to second, and the last answers no without
    // a state for it, so second remains.
    start.SetTransitions({{says(true), &first}, {says(false), nullptr, &second}, {last, &first}});
    mind.currentState = &start;

    mind.Update();
    EXPECT_EQ(mind.currentState, &second);
    EXPECT_EQ(ofFirst->entered, 1);  // on the way
    EXPECT_EQ(ofSecond->entered, 1);
    EXPECT_EQ(last->asked, 1);
    EXPECT_EQ(ofSecond->asked, 0) << "a new state first runs in the next frame";

    mind.TransitToState(&second);
    EXPECT_EQ(ofSecond->entered, 2) << "going to the same state enters it anew";
}

TEST(FsmTest, TransitionsOfAStateThatAnActionLeftStillCount) {
    Mind mind;
    State &start = mind.MakeState(), &byAction = mind.MakeState(), &byTransition = mind.MakeState();
    start.SetActions({std::make_shared<GoesTo>(&byAction)});
    // The action has already moved the machine to byAction when this is asked, yet the transition
    // of the state that began the frame has the last word.
    start.SetTransitions({{says(true), &byTransition}});
    mind.currentState = &start;
    mind.Update();
    EXPECT_EQ(mind.currentState, &byTransition);
}

TEST(FsmTest, NoTransitionIsAskedWhileTheMindIsNotFree) {
    Mind mind;
    State& only = mind.MakeState();
    const auto own = says(true), anywhere = says(true);
    only.SetTransitions({{own, &only}});
    mind.anyState.SetTransitions({{anywhere, &only}});
    mind.currentState = &only;
    mind.free = false;
    mind.Update();
    // The sum covers the state's own transition and the one of anyState: none is asked while
    // switching is forbidden, and both are asked once it is allowed.
    EXPECT_EQ(own->asked + anywhere->asked, 0);
    mind.free = true;
    mind.Update();
    EXPECT_EQ(own->asked + anywhere->asked, 2);
}

TEST(FsmTest, NowhereAndTheAnyStateAreRefused) {
    Mind mind;
    State& only = mind.MakeState();
    mind.currentState = &only;
    mind.TransitToState(nullptr);
    mind.TransitToState(&mind.anyState);
    EXPECT_EQ(mind.currentState, &only);
}
