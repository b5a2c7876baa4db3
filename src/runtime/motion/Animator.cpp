/*
 * Plays clips on figures as their named parameters ask. Setters only store values and queue
 * triggers; once a frame playAnimators lets each enabled animator start actions, choose its state,
 * move both clips on, show the pose and call the events. Names have numbers shared by all
 * animators, while the values belong to each one. Plans are read once per controller and shared.
 */
#include "runtime/motion/Animator.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

std::vector<Animator*> enabledAnimators;
// Animators keep pointers to a plan and to actions inside it, so a plan must stay in place while
// one uses it.
std::unordered_map<std::string, std::unique_ptr<const AnimatorPlan>> plans;
const OnClear forgetPlans([] { plans.clear(); });

std::vector<std::string>& parameterNames() {
    static std::vector<std::string> names;
    return names;
}

// The golden ratio keeps neighbours apart.
float nextStart() {
    // The starts run 0.618, 0.236, 0.854 and so on.
    static float last = 0;
    last = std::fmod(last + 0.618f, 1.0f);
    return last;
}

}  // namespace

void AnimatorPlan::Action::describe(Fields& fields) {
    fields.value("trigger", trigger);
    fields.value("clip", clip);
    fields.value("afterwards", afterwards);
    fields.value("stops", stops);
    fields.value("timing", timing);
    fields.value("moment", moment);
}

void AnimatorPlan::State::describe(Fields& fields) {
    fields.value("parameter", parameter);
    fields.value("above", above);
    fields.value("clip", clip);
    fields.value("pace", pace);
}

void AnimatorPlan::describe(Fields& fields) {
    fields.record("actions", actions);
    fields.record("states", states);
    fields.value("rest", rest);
    fields.value("fade", fade);
    fields.value("scattered", scattered);
}

// The number is the name's place in the list. Names are only ever appended, so a number stays
// valid once it is given out.
int Animator::parameter(std::string_view name) {
    auto& names = parameterNames();
    const auto known = std::find(names.begin(), names.end(), name);
    if (known != names.end()) return static_cast<int>(known - names.begin());
    names.emplace_back(name);
    return static_cast<int>(names.size()) - 1;
}

void Animator::set(int parameter, float value, std::string_view how) {
    const auto index = static_cast<size_t>(parameter);
    // The list grows when a higher number is set; what was never set reads as 0.
    if (values.size() <= index) values.resize(index + 1);
    values[index] = value;
    if (!Recording::asked("animator")) return;
    Recording::add("animator", Value::List{object().name(), std::string(how), parameterNames().at(index),
                                           static_cast<double>(value)});
}

void Animator::setFloat(int parameter, float value) { set(parameter, value, "float"); }

void Animator::setFloat(int parameter, float value, float damping, float delta) {
    // The share depends on the time alone, so two short frames get as far as one long one. With a
    // damping of 0.2 and a delta of 0.02, about 26 percent of the remaining way is done; a damping
    // of 0 jumps to the value.
    const auto index = static_cast<size_t>(parameter);
    const float now = index < values.size() ? values[index] : 0;
    // After the damping time some nineteen twentieths of the way are done.
    const float part = damping > 0 ? 1 - std::exp(-3 * delta / damping) : 1;
    set(parameter, mix(now, value, part), "float");
}

void Animator::setWhole(int parameter, int value) { set(parameter, static_cast<float>(value), "whole"); }
void Animator::setBool(int parameter, bool value) { set(parameter, value ? 1.0f : 0.0f, "bool"); }

void Animator::setTrigger(int parameter) {
    set(parameter, 1, "trigger");
    // Set twice before the next frame, a trigger still starts its action once. Its value stays 1
    // until it is reset.
    if (std::find(triggers.begin(), triggers.end(), parameter) == triggers.end()) triggers.push_back(parameter);
}

void Animator::resetTrigger(int parameter) {
    set(parameter, 0, "reset");
    // Takes back a trigger that hasn't been answered yet; release then deals with one that has.
    std::erase(triggers, parameter);
    release(parameter);
}

// Ends a clip with hold if this trigger started it, whether or not the clip has reached its end.
// The pose exists by then, since only advance leads to doing being set.
void Animator::release(int parameter) {
    if (!doing || !action.clip || !action.clip->hold) return;
    if (parameterNames()[static_cast<size_t>(parameter)] != doing->trigger) return;
    action = doing->afterwards.empty() ? ClipRun{} : ClipRun{&clipNamed(doing->afterwards)};
    // Forgotten, so that a second reset doesn't cut off the clip that plays afterwards.
    doing = nullptr;
    pose->fade(plan().fade);
}

float Animator::value(std::string_view name) const {
    const auto index = static_cast<size_t>(parameter(name));
    return index < values.size() ? values[index] : 0;
}

const AnimatorPlan& Animator::plan() {
    if (known) return *known;
    auto& plan = plans[controller];
    if (!plan) {
        auto read = Resources::asset<AnimatorPlan>("animators/" + controller);
        if (!read && !controller.empty())
            Console::error("There is no animator \"" + controller + "\": " + object().name() + " stands still.");
        // A missing plan is stored as an empty one, so the console tells of it once and not in
        // every frame.
        plan = std::make_unique<const AnimatorPlan>(read ? std::move(*read) : AnimatorPlan());
    }
    known = plan.get();
    return *known;
}

// With Kind at 2, "Hit{Kind}Low" looks for "Hit2Low" and falls back to "HitLow". A name without a
// proper pair of braces is looked up as it is.
const Clip& Animator::clipNamed(const std::string& pattern) const {
    const size_t open = pattern.find('{'), close = pattern.find('}');
    if (open == std::string::npos || close == std::string::npos || close < open) return Clip::find(pattern);
    const std::string_view parameter = std::string_view(pattern).substr(open + 1, close - open - 1);
    const std::string plain = pattern.substr(0, open) + pattern.substr(close + 1);
    const std::string exact = pattern.substr(0, open) + toText(toInt(value(parameter))) + pattern.substr(close + 1);
    const Clip* clip = Clip::findIfAny(exact);
    return clip ? *clip : Clip::find(plain);
}

void Animator::startActions() {
    const AnimatorPlan& what = plan();
    // Empties the queue first: each trigger is answered once, and one that the plan doesn't know
    // is dropped here.
    const std::vector<int> asked = std::exchange(triggers, {});
    for (const int trigger : asked) {
        const std::string& name = parameterNames()[static_cast<size_t>(trigger)];
        // Where several actions match, each replaces the one before, so the last one plays.
        for (const AnimatorPlan::Action& each : what.actions) {
            if (each.trigger != name) continue;
            action = each.stops ? ClipRun{} : ClipRun{&clipNamed(each.clip)};
            const float wanted = each.timing.empty() ? 0 : value(each.timing);
            // If the moment lies at 0.6 in the clip and should come after 0.3 seconds, the clip
            // runs at rate 2.
            if (wanted > 0) action.rate = each.moment / wanted;
            doing = &each;
            pose->fade(what.fade);
        }
    }
}

void Animator::chooseState() {
    const AnimatorPlan& what = plan();
    const auto holds = [this](const AnimatorPlan::State& each) { return value(each.parameter) > each.above; };
    const auto chosen = std::find_if(what.states.begin(), what.states.end(), holds);
    const std::string& name = chosen == what.states.end() ? what.rest : chosen->clip;
    const Clip* clip = name.empty() ? nullptr : &clipNamed(name);
    // The clip is compared, not the state, so two states with the same clip pass into each other
    // without a restart.
    if (clip != state.clip) {
        // Only loops start part of the way in: a start of 0.618 in a clip of 2 seconds gives
        // 1.236.
        state = {clip, clip && clip->loop ? start * clip->length : 0};
        pose->fade(what.fade);
    }
    // Set anew in each frame, as the parameter may change while the clip runs: a value of 3 at a
    // pace of 2 gives 1.5.
    state.rate = chosen != what.states.end() && chosen->pace > 0 ? value(chosen->parameter) / chosen->pace : 1;
}

void Animator::advance(float delta) {
    if (!hasController()) return;
    if (!pose) {
        pose = std::make_unique<Pose>(object());
        if (plan().scattered) start = nextStart();
    }
    startActions();
    chooseState();
    // Has to follow the two calls above, as it overrides the fades that they may have begun.
    if (std::exchange(appears, false)) pose->fade(0);  // nobody has seen another pose
    action.advance(delta * speed);
    state.advance(delta * speed);
    pose->show({&action, &state}, delta);

    callEvents(object(), state);
    callEvents(object(), action);
    // A clip with hold stays on its last pose until release or another action ends it.
    if (action.clip && action.over() && !action.clip->hold) {
        action = {};
        pose->fade(plan().fade);
    }
}

void playAnimators() {
    const float delta = Time::delta();
    static std::vector<Ref<Animator>> all;  // keeps its memory from frame to frame
    // Works on a copy, because an event may enable or disable animators and so change the list
    // during the loop. Each is checked again just before its turn for the same reason.
    all.assign(enabledAnimators.begin(), enabledAnimators.end());
    for (const Ref<Animator>& animator : all)
        if (animator && animator->activeAndEnabled()) animator->advance(delta);
}

namespace {
const OnPhase animators(Phase::Animators, playAnimators);
}  // namespace

void Animator::describe(Fields& fields) {
    fields.value("controller", controller);
    fields.value("speed", speed);
}

void Animator::onEnabled() {
    enabledAnimators.push_back(this);
    // Makes the next advance show its pose without a fade.
    appears = true;
}

// A figure from a pool begins at rest again.
void Animator::onDisabled() {
    std::erase(enabledAnimators, this);
    // The run and what started it go together, so that a later reset finds nothing to release. The
    // parameters keep their values.
    action = state = {};
    doing = nullptr;
    triggers.clear();
    if (pose) pose->show({}, 1);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Animator>;
