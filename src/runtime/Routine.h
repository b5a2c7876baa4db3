#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>

#include "runtime/Component.h"

namespace Runtime {

// Something that is stepped once a frame until it says false.
struct Stepper {
    virtual ~Stepper() = default;
    virtual bool step() = 0;
};

// A coroutine that a component hosts:
//   Routine Door::open(float wait) { co_await seconds(wait); … }
//   start(*this, open(0.5f));
// It takes its arguments by value, and a coroutine lambda captures nothing: the compiler checks both. A co_await is
// a statement of its own, or g++ 12 corrupts memory. A routine ends when its host, or the component whose member it
// is, is destroyed or the host's object becomes inactive, not when the host is merely disabled.
class Routine {
public:
    struct Promise;
    using promise_type = Promise;

    Routine() = default;
    explicit operator bool() const { return promise != nullptr; }

private:
    friend class RoutineHandle;
    friend class RoutineRunner;
    friend struct Promise;
    std::shared_ptr<struct RoutineFrame> promise;
};

// One start of a routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool running() const;
    explicit operator bool() const { return running(); }

private:
    friend class RoutineRunner;
    std::weak_ptr<struct RoutineFrame> frame;
    unsigned run = 0;
};

// The first step runs inside the call. A stopped routine can be started again: its next step runs inside the call.
RoutineHandle start(Component& host, Routine routine);
void stop(const RoutineHandle& handle);
void stop(const Routine& routine);
void stopAll(Component& host);

struct Waiting {
    enum class Kind { Frame, Seconds, FrameEnd, Routine, Stepper };
    Kind kind;
    float seconds = 0;
    RoutineHandle routine;
    std::shared_ptr<Stepper> stepper;

    bool await_ready() const { return false; }
    bool await_suspend(std::coroutine_handle<Routine::Promise> waiter);
    void await_resume() const {}
};

Waiting nextFrame();
Waiting seconds(float scaled);                      // never inside the call, even for 0
Waiting frameEnd();                                 // after drawing, in the same frame
Waiting ended(const RoutineHandle& other);          // not at all if it is over
Waiting stepped(std::shared_ptr<Stepper> stepper);  // stepped at once, then once a frame

// Scaled time, first after `seconds`; goes on while the object is inactive and ends with the component.
void repeatEvery(Component& owner, float seconds, std::function<void()> call);

}  // namespace Runtime
