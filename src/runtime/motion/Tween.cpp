/*
 * Runs tweens and series of tweens frame by frame. A tween's handle sets up a shared state, and
 * play() puts that state on the runner's list, which is advanced in the Tweens phase; what has
 * stopped playing is swept out after the pass. Tweens inside a series are not listed: the series
 * advances them itself and hands leftover time from step to step. Callbacks may kill, play or
 * append in the middle of this, which is why `playing` is tested again and some lists are copied
 * first.
 */
#include "runtime/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>

#include "runtime/base/Time.h"
#include "runtime/scene/World.h"

namespace Runtime {

namespace {

// Added-up frame times may end a hair short of a length; without this a tween could take one frame
// more.
constexpr double TOLERANCE = 1e-6;  // seconds

// Whatever the frame moves on: a tween by itself or a series.
struct Playable {
    virtual ~Playable() = default;
    virtual void advance(double seconds) = 0;
    virtual bool concerns(const Tracked& target) const = 0;
    virtual void killFor(const Tracked& target, bool complete) = 0;

    std::vector<const Tracked*> targets;  // whom it may concern
    bool playing = false;
    // Cleared by the runner's sweep, so what is played again before that is not added twice.
    bool listed = false;
    bool unscaled = false;
    int64_t playedIn = 0;  // the frame; it first moves in the next one
};

}  // namespace

struct Tween::State final : Playable {
    Ref<Tracked> target;
    Ref<Tracked> killedWith;
    std::unique_ptr<TweenDriver> driver;
    std::function<void()> onStart;
    std::function<void()> onComplete;
    double seconds = 0;
    double delay = 0;
    double elapsed = 0;
    Ease ease = Ease::OutQuad;
    bool free = false;  // has no target to end with
    bool loop = false;
    bool begun = false;

    bool alive() const { return free || target; }
    // Without an end, a step with a looping tween holds its series until the series is killed.
    double length() const { return loop ? std::numeric_limits<double>::infinity() : delay + seconds; }

    void advance(double passed) override {
        if (!playing) return;
        if (!alive()) {
            // The target is gone, so it stops without onComplete.
            playing = false;
            return;
        }
        elapsed += passed;
        if (elapsed < delay - TOLERANCE) return;
        if (!begun) {
            if (onStart) guarded(onStart);
            if (!playing || !alive()) return;
            begin();
        }
        double inside = elapsed - delay;
        // Only the time past the delay goes round, so the delay is not repeated. With seconds 2,
        // an inside of 5 becomes 1, which is half way.
        if (loop && seconds > 0) inside = std::fmod(inside, seconds);
        if (inside >= seconds - TOLERANCE && !loop) return complete();
        set(Runtime::ease(ease, seconds > 0 ? static_cast<float>(inside / seconds) : 0));
    }

    // While killedWith is there it replaces the target, so killing the target's tweens passes this
    // one by.
    bool concerns(const Tracked& other) const override { return (killedWith ? killedWith : target) == &other; }

    void killFor(const Tracked& other, bool completes) override {
        if (concerns(other)) kill(completes);
    }

    void kill(bool completes) {
        if (!playing) return;
        if (!completes || !alive()) {
            playing = false;
            if (begun && alive() && driver) guarded([&] { driver->leave(); });
            return;
        }
        // Killed to its end during the delay: the driver must begin before it is set to 1. onStart
        // is not called.
        if (!begun) begin();
        complete();
    }

private:
    void begin() {
        begun = true;
        if (driver) guarded([&] { driver->begin(); });
    }
    void set(float progress) {
        if (driver) guarded([&] { driver->set(progress); });
    }
    void complete() {
        set(1);
        if (!std::exchange(playing, false)) return;  // killed by what it moved
        // `playing` is already false here, so the handler may play the tween again.
        if (onComplete) guarded(onComplete);
    }
};

// Steps that run together.
struct Series::State final : Playable {
    struct Step {
        std::vector<std::shared_ptr<Tween::State>> tweens;
        double length = 0;
    };
    std::vector<Step> steps;
    size_t current = 0;
    double elapsed = 0;  // in the current step
    bool over = false;   // finished or killed
    std::function<void()> onComplete;

    void append(std::shared_ptr<Tween::State> tween) {
        steps.emplace_back();
        join(std::move(tween));
    }

    void join(std::shared_ptr<Tween::State> tween) {
        Step& step = steps.back();
        // Read now: a delay or loop set on the tween after this does not lengthen the step.
        step.length = std::max(step.length, tween->length());
        // Set by hand, as the tween does not go through the runner; it also makes Tween::play()
        // leave it alone.
        tween->playing = true;
        step.tweens.push_back(std::move(tween));
    }

    void advance(double passed) override {
        while (playing && current < steps.size()) {
            const double length = steps[current].length;
            // A callback may end the series and clear its steps, hence the test of `playing`
            // before each look and the copied pointer that keeps the tween alive.
            for (size_t i = 0; playing && i < steps[current].tweens.size(); ++i)
                std::shared_ptr(steps[current].tweens[i])->advance(passed);
            elapsed += passed;
            // The clock decides, not the tweens: a step lasts its full length even when its tweens
            // were killed early.
            if (!playing || elapsed < length - TOLERANCE) return;
            for (const auto& tween : std::vector(steps[current].tweens)) tween->kill(true);  // held back by rounding
            if (!playing) return;
            // With steps of 0.1 and 0.3, a pass of 0.25 ends the first and moves the second by
            // 0.15.
            passed = std::max(elapsed - length, 0.0);  // the next step begins where this one ended
            elapsed = 0;
            ++current;
        }
        if (!playing) return;
        // Ended before the call, so that a step appended in onComplete plays at once.
        end();
        if (onComplete) guarded(onComplete);
    }

    bool concerns(const Tracked& target) const override {
        // Only the current step counts; tweens still to come are not touched.
        return current < steps.size() &&
               std::ranges::any_of(steps[current].tweens, [&](const auto& tween) { return tween->concerns(target); });
    }

    void killFor(const Tracked& target, bool complete) override {
        if (current >= steps.size()) return;
        // Kills the tweens alone; the series goes on and waits out the step.
        for (const auto& tween : std::vector(steps[current].tweens)) tween->killFor(target, complete);
    }

    void end() {
        playing = false;
        over = true;
        steps.clear();
        current = 0;
    }
};

class TweenRunner {
public:
    static void play(const std::shared_ptr<Playable>& playable) {
        playable->playing = true;
        playable->playedIn = Time::frameNumber();
        if (std::exchange(playable->listed, true)) return;
        list.push_back(playable);
        for (const Tracked* target : playable->targets) byTarget[target].push_back(playable);
    }

    static void addTarget(const std::shared_ptr<Playable>& playable, const Tracked* target) {
        if (!target || std::ranges::count(playable->targets, target) > 0) return;
        playable->targets.push_back(target);
        // play() enters the targets when it lists the playable, so one that comes later is entered
        // here.
        if (playable->listed) byTarget[target].push_back(playable);
    }
    static void addTargets(const std::shared_ptr<Playable>& series, const Playable& step) {
        for (const Tracked* target : step.targets) addTarget(series, target);
    }

    static void advance() {
        const int64_t frame = Time::frameNumber();
        const double scaled = Time::delta();
        const double unscaled = Time::unscaledDelta();
        // What is newly listed during this pass lies behind count and waits for the next frame.
        // Going by index also survives the vector's growth.
        const size_t count = list.size();
        for (size_t i = 0; i < count; ++i) {
            Playable& playable = *list[i];  // stays in the list until the end of this
            if (playable.playing && playable.playedIn < frame) playable.advance(playable.unscaled ? unscaled : scaled);
        }
        std::erase_if(list, [](const auto& playable) {
            if (playable->playing) return false;
            playable->listed = false;
            forget(playable);
            return true;
        });
    }

    static void kill(const Tracked& target, bool complete) {
        // The index only narrows the search; concerns() decides, as killedWith or the series'
        // current step may rule one out.
        const auto found = byTarget.find(&target);
        if (found == byTarget.end()) return;
        for (const auto& playable : Playables(found->second))  // the end of one may start others
            if (playable->playing && playable->concerns(target)) playable->killFor(target, complete);
    }

    static void clear() {
        list.clear();
        byTarget.clear();
    }

private:
    using Playables = std::vector<std::shared_ptr<Playable>>;

    static void forget(const std::shared_ptr<Playable>& playable) {
        for (const Tracked* target : playable->targets) {
            const auto found = byTarget.find(target);
            if (found != byTarget.end() && std::erase(found->second, playable) > 0 && found->second.empty())
                byTarget.erase(found);
        }
    }

    static inline Playables list;
    static inline std::unordered_map<const Tracked*, Playables> byTarget;  // a dead one's address may come again
};

Tween::Tween(Ref<Tracked> target, float seconds, std::unique_ptr<TweenDriver> driver)
    : state(std::make_shared<State>()) {
    state->target = target;
    state->seconds = seconds;
    state->driver = std::move(driver);
    TweenRunner::addTarget(state, target.get());
}

Tween& Tween::delay(float seconds) {
    state->delay = seconds;
    return *this;
}

Tween& Tween::ease(Ease kind) {
    state->ease = kind;
    return *this;
}

Tween& Tween::unscaled() {
    state->unscaled = true;
    return *this;
}

Tween& Tween::loop() {
    state->loop = true;
    return *this;
}

Tween& Tween::onStart(std::function<void()> call) {
    state->onStart = std::move(call);
    return *this;
}

Tween& Tween::onComplete(std::function<void()> call) {
    state->onComplete = std::move(call);
    return *this;
}

Tween& Tween::killedWith(Ref<Tracked> target) {
    state->killedWith = target;
    TweenRunner::addTarget(state, target.get());
    return *this;
}

Tween& Tween::play() {
    // Also true for a tween inside a series, which must not be advanced by the runner as well.
    if (state->playing) return *this;
    state->elapsed = 0;
    state->begun = false;
    TweenRunner::play(state);
    return *this;
}

void Tween::kill(bool complete) { state->kill(complete); }
bool Tween::playing() const { return state->playing; }

void killTweens(const Tracked& target, bool complete) { TweenRunner::kill(target, complete); }

Series::Series() : state(std::make_shared<State>()) {}

Series& Series::unscaled() {
    state->unscaled = true;
    return *this;
}

Series& Series::append(Tween step) {
    if (!state->over) {
        state->append(step.state);
        TweenRunner::addTargets(state, *step.state);
        return *this;
    }
    // A series that is over takes no more steps: the tween plays by itself, on the series' clock.
    step.state->unscaled = state->unscaled;
    step.play();
    return *this;
}

Series& Series::join(Tween step) {
    // With no step to join, it becomes the first one.
    if (state->over || state->steps.empty()) return append(std::move(step));
    state->join(step.state);
    TweenRunner::addTargets(state, *step.state);
    return *this;
}

Series& Series::wait(float seconds) {
    Tween pause(nullptr, seconds, nullptr);
    pause.state->free = true;
    return append(pause);
}

Series& Series::call(std::function<void()> call) {
    Tween moment(nullptr, 0, nullptr);
    // Without a target it must be free, or alive() would stop it before the call.
    moment.state->free = true;
    return append(moment.onComplete(std::move(call)));
}

Series& Series::onComplete(std::function<void()> call) {
    state->onComplete = std::move(call);
    return *this;
}

Series& Series::play() {
    if (!state->over && !state->playing) TweenRunner::play(state);
    return *this;
}

// Drops the steps where they are: neither onComplete nor a driver's leave() is called.
void Series::kill() { state->end(); }
bool Series::playing() const { return state->playing; }

static const OnPhase tweens(Phase::Tweens, TweenRunner::advance);
static const OnClear clearing(TweenRunner::clear);

}  // namespace Runtime
