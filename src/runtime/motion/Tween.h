#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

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
float ease(Ease kind, float progress);  // exactly 0 and 1 at the ends

// What drives a tween: reads the value where it starts, sets it at a progress of 0 to 1, exactly at 1. Some eases
// swing beyond these ends.
struct TweenDriver {
    virtual ~TweenDriver() = default;
    virtual void begin() = 0;
    virtual void set(float progress) = 0;
    virtual void leave() {}  // killed on the way
};

// A description of a change over time. play() starts it, or a series takes it. It first moves in the next frame,
// reads its start value when its delay is over and goes on while its object is inactive. When its target is destroyed
// it ends in silence.
//   moveLocal(panel, {0, 100, 0}, 0.3f).ease(Ease::OutBack).onComplete([…] { … }).play();
class [[nodiscard]] Tween {
public:
    Tween(Ref<Tracked> target, float seconds, std::unique_ptr<TweenDriver> driver);

    [[nodiscard]] Tween& delay(float seconds);
    [[nodiscard]] Tween& ease(Ease kind);                      // OutQuad unless given
    [[nodiscard]] Tween& unscaled();                           // runs on real time, also while the game is paused
    [[nodiscard]] Tween& loop();                               // endless
    [[nodiscard]] Tween& onStart(std::function<void()> call);  // when the delay is over
    [[nodiscard]] Tween& onComplete(std::function<void()> call);
    [[nodiscard]] Tween& killedWith(Ref<Tracked> target);  // another target for killTweens

    Tween& play();
    void kill(bool complete = false);
    bool playing() const;

private:
    friend class Series;
    friend class TweenRunner;
    struct State;
    std::shared_ptr<State> state;
};

// Ends every tween of a target, steps of a series that have begun included. Without `complete` values stay (a shake
// goes back to where it began) and no completion is called; with it the end state is set at once and completions run.
void killTweens(const Tracked& target, bool complete = false);

// The target is what killTweens names: the object for its place, a component for what it shows.
Tween moveLocal(SceneObject& object, Vector3 to, float seconds);
Tween moveWorld(SceneObject& object, Vector3 to, float seconds);
Tween moveLocalAxis(SceneObject& object, int axis, float to, float seconds);
Tween moveAlong(SceneObject& object, std::vector<Vector3> localPoints, float seconds);  // a smooth curve
Tween scaleTo(SceneObject& object, Vector3 to, float seconds);
Tween turnTo(SceneObject& object, Vector3 localAngles, float seconds);  // exact, also past 360
Tween turnBy(SceneObject& object, Vector3 localAngles, float seconds);

// A swing that dies away and ends where it began.
struct Punch {
    int vibrato = 10;      // swings a second
    float elasticity = 1;  // how far it swings back beyond the start, 0 to 1
};
Tween punchScale(SceneObject& object, Vector3 by, float seconds, Punch how = {});
Tween punchPosition(SceneObject& object, Vector3 by, float seconds, Punch how = {});

// Swings in changing directions that end where they began.
struct Shake {
    Vector3 strength{1, 1, 1};
    int vibrato = 10;       // swings a second
    float randomness = 90;  // degrees by which a swing may miss the way back
    bool fading = true;
};
Tween shakePosition(SceneObject& object, float seconds, Shake how = {});
Tween shakeRotation(SceneObject& object, float seconds, Shake how = {});
Tween shakeScale(SceneObject& object, float seconds, Shake how = {});

// A free number with a call for each step.
Tween tweenValue(Ref<Tracked> target, float from, float to, float seconds, std::function<void(float)> step);
Tween tweenDelay(Ref<Tracked> target, float seconds);

// Any value that mix() knows: read() gives it at the start, write(value) sets it.
template <class Read, class Write>
class ValueDriver : public TweenDriver {
public:
    using Value = std::invoke_result_t<Read&>;
    ValueDriver(Value to, Read read, Write write) : to(to), read(std::move(read)), write(std::move(write)) {}
    void begin() override { from = read(); }
    void set(float progress) override { write(progress == 1 ? to : mix(from, to, progress)); }

private:
    Value from{};
    Value to;
    Read read;
    Write write;
};
template <class Read, class Write>
Tween tweenTo(Ref<Tracked> target, std::invoke_result_t<Read&> to, float seconds, Read read, Write write) {
    return {target, seconds, std::make_unique<ValueDriver<Read, Write>>(to, std::move(read), std::move(write))};
}

// Tweens one after another. Created stopped. Killing drops the steps still queued; a step appended to a finished or
// killed series runs on its own at once, on the series' clock.
class Series {
public:
    Series();
    Series& unscaled();
    Series& append(Tween step);
    Series& join(Tween step);  // together with the step that was added last
    Series& wait(float seconds);
    Series& call(std::function<void()> call);  // a step of its own
    Series& onComplete(std::function<void()> call);
    Series& play();
    void kill();
    bool playing() const;

private:
    friend class TweenRunner;
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace Runtime
