#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "runtime/Enum.h"
#include "runtime/Ref.h"
#include "runtime/Vectors.h"

namespace Runtime {

class SceneObject;

enum class Ease : int {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
};
constexpr auto enumRows(Ease) {
    return std::to_array<EnumRow<Ease>>({
        {Ease::Linear, "Linear"},
        {Ease::InSine, "InSine"},
        {Ease::OutSine, "OutSine"},
        {Ease::InOutSine, "InOutSine"},
        {Ease::InQuad, "InQuad"},
        {Ease::OutQuad, "OutQuad"},
        {Ease::InOutQuad, "InOutQuad"},
        {Ease::InCubic, "InCubic"},
        {Ease::OutCubic, "OutCubic"},
        {Ease::InOutCubic, "InOutCubic"},
        {Ease::InQuart, "InQuart"},
        {Ease::OutQuart, "OutQuart"},
        {Ease::InOutQuart, "InOutQuart"},
        {Ease::InQuint, "InQuint"},
        {Ease::OutQuint, "OutQuint"},
        {Ease::InOutQuint, "InOutQuint"},
        {Ease::InExpo, "InExpo"},
        {Ease::OutExpo, "OutExpo"},
        {Ease::InOutExpo, "InOutExpo"},
        {Ease::InCirc, "InCirc"},
        {Ease::OutCirc, "OutCirc"},
        {Ease::InOutCirc, "InOutCirc"},
        {Ease::InElastic, "InElastic"},
        {Ease::OutElastic, "OutElastic"},
        {Ease::InOutElastic, "InOutElastic"},
        {Ease::InBack, "InBack"},
        {Ease::OutBack, "OutBack"},
        {Ease::InOutBack, "InOutBack"},
        {Ease::InBounce, "InBounce"},
        {Ease::OutBounce, "OutBounce"},
        {Ease::InOutBounce, "InOutBounce"},
    });
}
float ease(Ease kind, float progress);
Ease easeNamed(std::string_view name);  // an unknown name raises

// What drives a tween: reads the value where it starts, sets it at a progress of 0 to 1, exactly at 1.
struct TweenDriver {
    virtual ~TweenDriver() = default;
    virtual void begin() = 0;
    virtual void set(float progress) = 0;
};

// A description of a change over time. play() starts it, or a series takes it. It first moves in the next frame,
// reads its start value when its delay is over and goes on while its object is inactive.
//   moveLocal(panel, {0, 100, 0}, 0.3f).ease(Ease::OutBack).onComplete([…] { … }).play();
class Tween {
public:
    Tween(Ref<Tracked> target, float seconds, std::unique_ptr<TweenDriver> driver);

    Tween& delay(float seconds);
    Tween& ease(Ease kind);
    Tween& unscaled();  // runs on real time, also while the game is paused
    Tween& loop();      // endless
    Tween& onStart(std::function<void()> call);
    Tween& onComplete(std::function<void()> call);
    Tween& killedWith(Ref<Tracked> target);  // another target for killTweens

    Tween& play();
    void kill(bool complete = false);
    bool playing() const;

private:
    friend class Series;
    struct State;
    std::shared_ptr<State> state;
};

// Ends every tween of a target. Without `complete` values stay and no completion is called; with it the end state
// is set at once and completions run.
void killTweens(const Tracked& target, bool complete = false);

Tween moveLocal(SceneObject& object, Vector3 to, float seconds);
Tween moveWorld(SceneObject& object, Vector3 to, float seconds);
Tween moveLocalAxis(SceneObject& object, int axis, float to, float seconds);
Tween moveWorldAxis(SceneObject& object, int axis, float to, float seconds);
Tween moveAlong(SceneObject& object, std::vector<Vector3> threeLocalPoints, float seconds);  // smooth curve
Tween scaleTo(SceneObject& object, Vector3 to, float seconds);
Tween turnTo(SceneObject& object, Vector3 localAngles, float seconds);  // exact, also past 360
Tween turnBy(SceneObject& object, Vector3 localAngles, float seconds);
struct Punch {
    int vibrato = 10;
    float elasticity = 1;
};
Tween punchScale(SceneObject& object, Vector3 by, float seconds, Punch how = {});
Tween punchPosition(SceneObject& object, Vector3 by, float seconds, Punch how = {});
struct Shake {
    Vector3 strength{1, 1, 1};
    int vibrato = 10;
    float randomness = 90;
    bool fading = true;
};
Tween shakePosition(SceneObject& object, float seconds, Shake how = {});
Tween shakeRotation(SceneObject& object, float seconds, Shake how = {});
Tween shakeScale(SceneObject& object, float seconds, Shake how = {});
// A free number with a call for each step.
Tween tweenValue(Ref<Tracked> target, float from, float to, float seconds, std::function<void(float)> step);
Tween tweenDelay(Ref<Tracked> target, float seconds);

// Tweens one after another. Created stopped. Killing drops the steps still queued; a step appended to a finished or
// killed series runs on its own at once, on the series' clock.
class Series {
public:
    Series();
    Series& unscaled();
    Series& append(Tween step);
    Series& join(Tween step);  // together with the last step
    Series& prepend(Tween step);
    Series& wait(float seconds);
    Series& call(std::function<void()> call);  // a step of its own
    Series& onComplete(std::function<void()> call);
    Series& play();
    void kill();
    bool playing() const;

private:
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace Runtime
