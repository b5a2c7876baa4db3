/*
 * Runs coroutines as routines tied to a host component, and repeats plain calls at fixed distances
 * of game time. start() puts a routine into the shared list and takes its first step at once;
 * later the routine and frame-end phases resume those whose Waiting is due. A routine that ends
 * resumes the ones waiting for it, and one that fails or is stopped stops them too. Leaving just
 * empties a slot, and the gaps are closed after a pass, so indexes hold while routines run.
 */
#include "runtime/scene/Routine.h"

#include <algorithm>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/scene/World.h"

namespace Runtime {

namespace {

constexpr double TOLERANCE = 1e-6;  // seconds

}  // namespace

// All running routines, in the order in which they were started.
class RoutineRunner {
public:
    using Promise = Routine::Promise;

    static RoutineHandle start(Component& host, const Routine& routine) {
        Promise* promise = routine.promise;
        if (!host.object().active()) return refuse(host, "the object is inactive");
        if (!promise) return refuse(host, "it is empty");
        if (promise->stepping) return refuse(host, "it is in its own step");
        if (coroutine(*promise).done()) return refuse(host, "it is over");
        // A routine still running is stopped first, along with its waiters, and then goes on from
        // where it was suspended as a new run. The raised `run` makes handles of the earlier run
        // report false.
        stop(*promise);

        promise->host = host;
        promise->running = true;
        host.routines = true;
        if (promise->isMember && promise->member) promise->member->routines = true;
        RoutineHandle handle;
        handle.promise = promise;
        handle.run = ++promise->run;
        promise->place = list.size();
        list.push_back(routine);
        step(*promise);
        return handle;
    }

    static void stop(Promise& promise) {
        if (!promise.running) return;
        // leave() may drop the last other holder; this one keeps the promise alive until the
        // waiters are dealt with. They go through stop() themselves, so the stop passes along a
        // whole chain.
        const Routine kept(&promise);
        leave(promise);
        forThoseWaitingFor(promise, [](Promise& waiter) { stop(waiter); });
    }

    static void stop(const Routine& routine) {
        if (routine.promise) stop(*routine.promise);
    }

    static void stop(const RoutineHandle& handle) {
        if (handle.running()) stop(*handle.promise);
    }

    static void stopAll(const Component& host) {
        stopThose([&](const Promise& promise) { return promise.host == &host; });
    }

    static void endHostless() {
        stopThose([](const Promise& promise) {
            return !promise.host || !promise.host->object().active() || (promise.isMember && !promise.member);
        });
    }

    static void stepDue() {
        stepAll([](Waiting& waiting) { return waiting.kind != Waiting::Kind::FrameEnd && waiting.due(); });
    }

    static void stepFrameEnds() {
        // Raised before the pass: a wait begun at count 4 is due when it becomes 5, while one
        // begun during this pass notes 5 and waits for the next.
        ++frameEnds;
        stepAll([](const Waiting& waiting) {
            return waiting.kind == Waiting::Kind::FrameEnd && waiting.frameEnds < frameEnds;
        });
    }

    static inline int64_t frameEnds = 0;

private:
    static std::coroutine_handle<Promise> coroutine(Promise& promise) {
        return std::coroutine_handle<Promise>::from_promise(promise);
    }

    static RoutineHandle refuse(const Component& host, const char* why) {
        Console::error("A routine can't start on \"" + host.object().name() + "\": " + why + ".");
        return {};
    }

    template <class Test>
    static void stopThose(Test test) {
        for (size_t i = 0; i < list.size(); ++i)
            if (const Routine routine = list[i]; routine && test(*routine.promise)) stop(*routine.promise);
    }

    template <class Test>
    static void stepAll(Test isDue) {
        // Routines started during the pass lie behind `count`; start() has already given them
        // their first step.
        const size_t count = list.size();
        for (size_t i = 0; i < count; ++i) {
            const Routine routine = list[i];
            if (!routine || routine.promise->stepping) continue;
            // The test may run a stepper's code. Marked as stepping, the routine can't be
            // restarted by it, and the check on `running` afterwards catches a stop.
            routine.promise->stepping = true;
            const bool due = isDue(*routine.promise->waiting);
            routine.promise->stepping = false;
            if (due && routine.promise->running) step(*routine.promise);
        }
        std::erase_if(list, [](const Routine& routine) { return !routine; });
        // leave() finds its slot by `place`, so closing the gaps requires new numbers.
        for (size_t i = 0; i < list.size(); ++i) list[i].promise->place = i;
    }

    static void step(Promise& promise) {
        const Routine kept(&promise);  // freed behind its step, never inside
        promise.stepping = true;
        coroutine(promise).resume();
        promise.stepping = false;
        if (!promise.running || !coroutine(promise).done()) return;
        if (promise.failed) return stop(promise);
        leave(promise);
        forThoseWaitingFor(promise, step);
    }

    static void leave(Promise& promise) {
        promise.running = false;
        // The slot is empty before the old holder dies at the end of the function, so code run by
        // the coroutine's destruction doesn't meet a half-removed entry.
        const Routine left = std::exchange(list[promise.place], {});
    }

    template <class Use>
    static void forThoseWaitingFor(Promise& over, Use use) {
        const unsigned run = over.run;
        std::vector<Ref<Promise>> waiters = std::exchange(over.awaiting, {});
        const auto started = [](const Ref<Promise>& waiter) { return waiter ? waiter->place : 0; };
        std::sort(waiters.begin(), waiters.end(), [&](auto& a, auto& b) { return started(a) < started(b); });
        for (const Ref<Promise>& waiter : waiters) {
            if (!waiter || !waiter->running || waiter->stepping) continue;
            const Routine kept(waiter.get());
            const RoutineHandle& awaited = waiter->waiting->routine;
            // Entries in `awaiting` aren't taken back when a waiter is stopped or restarted, so it
            // must still be waiting for this very run. `run` was read first because a resumed
            // waiter may start `over` anew.
            if (awaited.promise == &over && awaited.run == run) use(*waiter);
        }
    }

    static inline std::vector<Routine>& list = *new std::vector<Routine>;  // no order of destruction to mind
};

Routine::Routine(Promise* promise) : promise(promise) {
    if (promise) ++promise->holders;
}

Routine::~Routine() {
    if (promise && --promise->holders == 0) std::coroutine_handle<Promise>::from_promise(*promise).destroy();
}

void Routine::Promise::unhandled_exception() noexcept {
    failed = true;
    reportCaught();
}

bool RoutineHandle::running() const { return promise && promise->run == run && promise->running; }

RoutineHandle start(Component& host, Routine routine) { return RoutineRunner::start(host, routine); }
void stop(const RoutineHandle& handle) { RoutineRunner::stop(handle); }
void stop(const Routine& routine) { RoutineRunner::stop(routine); }
void stopAll(Component& host) { RoutineRunner::stopAll(host); }

void endHostlessRoutines() { RoutineRunner::endHostless(); }

Waiting nextFrame() { return Waiting(Waiting::Kind::Frame); }

Waiting seconds(float scaled) {
    Waiting waiting(Waiting::Kind::Seconds);
    waiting.until = Time::exactGameTime() + scaled;
    return waiting;
}

Waiting frameEnd() { return Waiting(Waiting::Kind::FrameEnd); }

Waiting ended(const RoutineHandle& other) {
    Waiting waiting(Waiting::Kind::Routine);
    waiting.routine = other;
    return waiting;
}

Waiting waitFor(std::shared_ptr<Stepper> stepper) {
    Waiting waiting(Waiting::Kind::Stepper);
    waiting.stepper = std::move(stepper);
    return waiting;
}

bool Waiting::await_ready() {
    // A stepper takes its first step right here; if it is over with that, the routine goes on
    // without suspending.
    if (kind == Kind::Stepper) return !stepper->step();
    return kind == Kind::Routine && !routine.running();
}

void Waiting::await_suspend(std::coroutine_handle<Routine::Promise> waiter) {
    frame = Time::frameNumber();
    frameEnds = RoutineRunner::frameEnds;
    // The Waiting lives in the waiter's coroutine frame while that is suspended. For an awaited
    // routine the promise below isn't null, as await_ready() has just seen it running.
    waiter.promise().waiting = this;
    if (kind == Kind::Routine) routine.promise->awaiting.emplace_back(waiter.promise());
}

void Waiting::await_resume() const {
    if (failure) std::rethrow_exception(failure);
}

bool Waiting::due() {
    // Even a wait of 0 seconds lasts to the next frame: begun in frame 10, it is due in frame 11
    // at the earliest.
    if (Time::frameNumber() <= frame) return false;
    switch (kind) {
        case Kind::Frame:
            return true;
        case Kind::Seconds:
            // A tiny rounding error mustn't cost a frame: with `until` at 2.0, a time of 1.9999995
            // is enough.
            return Time::exactGameTime() >= until - TOLERANCE;
        case Kind::Stepper:
            return stepperOver();
        default:
            return false;
    }
}

bool Waiting::stepperOver() {
    try {
        return !stepper->step();
    } catch (...) {
        failure = std::current_exception();  // goes on in the routine
        return true;
    }
}

namespace {

struct Repeat {
    Ref<Component> owner;
    double next;
    float seconds;
    std::function<void()> call;
};

std::vector<std::shared_ptr<Repeat>> repeats;

void callRepeats() {
    const size_t count = repeats.size();
    for (size_t i = 0; i < count; ++i) {
        const std::shared_ptr<Repeat> repeat = repeats[i];
        // Catches up on missed calls: with 0.5 seconds, `next` at 1.0 and the time at 2.1, it
        // calls three times and leaves `next` at 2.5. The owner is asked before each call because
        // the last one may have destroyed it.
        while (repeat->owner && repeat->next <= Time::exactGameTime() + TOLERANCE) {
            repeat->next += repeat->seconds;
            guarded(repeat->call);
        }
    }
    std::erase_if(repeats, [](const auto& repeat) { return !repeat->owner; });
}

const OnPhase routinePhase(Phase::Routines, RoutineRunner::stepDue);
const OnPhase repeatPhase(Phase::Repeats, callRepeats);
const OnPhase endPhase(Phase::FrameEnd, RoutineRunner::stepFrameEnds);
const OnClear clearing([] { repeats.clear(); });

}  // namespace

void repeatEvery(Component& owner, float seconds, std::function<void()> call) {
    // With a distance of 0, `next` would stand still and the loop in callRepeats() wouldn't end.
    if (seconds <= 0) throw ArgumentError("A repeating call needs a time between its calls.", "seconds");
    repeats.push_back(std::make_shared<Repeat>(owner, Time::exactGameTime() + seconds, seconds, std::move(call)));
}

}  // namespace Runtime
