#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/motion/Pose.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// What an animator plays for its parameters: a file of the animators folder.
struct AnimatorPlan {
    // A trigger starts a clip over everything else, or ends the one that it started. "{AttackType}" in a clip's name
    // stands for that parameter; where there is no such clip, the name without it is played.
    struct Action {
        std::string trigger;
        std::string clip;
        std::string afterwards;  // played when the trigger is reset while the clip holds its end: who fell gets up
        bool stops = false;
        std::string timing;  // a parameter: after that many seconds the clip has come …
        float moment = 0;    // … to this one of its own
        void describe(Fields& fields);
    };
    // Holds while a parameter lies above a value: a switch above 0, a speed above a threshold.
    struct State {
        std::string parameter;
        float above = 0;
        std::string clip;
        float pace = 0;  // the value at which the clip runs at its own speed; 0 = always
        void describe(Fields& fields);
    };

    std::vector<Action> actions;
    std::vector<State> states;  // the first that holds
    std::string rest;           // when none does
    float fade = 0.12f;
    bool scattered = false;  // each figure is at another place of its loops, so that a crowd doesn't move as one

    void describe(Fields& fields);
};

// Moves a figure by named parameters. Names that the plan doesn't know are kept and do nothing.
class Animator : public Component {
public:
    // A name's number is the same for all animators.
    static int parameter(std::string_view name);

    float speed = 1;
    bool hasController() const { return !controller.empty(); }

    void setFloat(int parameter, float value);
    void setFloat(int parameter, float value, float damping, float delta);
    void setWhole(int parameter, int value);
    void setBool(int parameter, bool value);
    void setTrigger(int parameter);
    void resetTrigger(int parameter);
    void setFloat(std::string_view name, float value) { setFloat(parameter(name), value); }
    void setWhole(std::string_view name, int value) { setWhole(parameter(name), value); }
    void setBool(std::string_view name, bool value) { setBool(parameter(name), value); }
    void setTrigger(std::string_view name) { setTrigger(parameter(name)); }
    void resetTrigger(std::string_view name) { resetTrigger(parameter(name)); }
    float value(std::string_view name) const;

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void playAnimators();

    void set(int parameter, float value, std::string_view how);
    const AnimatorPlan& plan();
    const Clip& clipNamed(const std::string& pattern) const;
    void startActions();
    void release(int parameter);
    void chooseState();
    void advance(float delta);

    std::string controller;
    const AnimatorPlan* known = nullptr;
    std::vector<float> values;
    std::vector<int> triggers;  // set and not answered yet, in order
    std::unique_ptr<Pose> pose;
    ClipRun action, state;
    const AnimatorPlan::Action* doing = nullptr;  // what started the action
    float start = 0;                              // of loops, as a share of them
    bool appears = true;                          // it hasn't moved since it was enabled
};

}  // namespace Runtime
