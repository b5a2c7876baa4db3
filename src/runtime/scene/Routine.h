#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "runtime/scene/Component.h"

namespace Runtime {

// Something that is stepped once a frame until it says false.
struct Stepper {
    virtual ~Stepper() = default;
    virtual bool step() = 0;
};

// A coroutine that a component hosts:
//   Routine Door::open(float wait) { co_await seconds(wait); … }
//   start(*this, open(0.5f));
// It takes its arguments by value, is no member of anything but a component, and a coroutine lambda captures nothing:
// the compiler checks that. A co_await is a statement of its own, or g++ 12 corrupts memory. A routine ends when its
// host, or the component whose member it is, is destroyed or the host's object becomes inactive, not when the host is
// merely disabled.
class [[nodiscard]] Routine {
public:
    class Promise;
    using promise_type = Promise;

    Routine() = default;
    Routine(const Routine& other) : Routine(other.promise) {}
    Routine(Routine&& other) noexcept : promise(std::exchange(other.promise, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(promise, other.promise);
        return *this;
    }
    ~Routine();
    explicit operator bool() const { return promise; }

private:
    friend class RoutineRunner;
    explicit Routine(Promise* promise);

    Promise* promise = nullptr;  // counts its holders; the last one frees the coroutine
};

// One start of a routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool running() const;
    explicit operator bool() const { return running(); }

private:
    friend class RoutineRunner;
    friend class Waiting;
    Ref<Routine::Promise> promise;
    unsigned run = 0;
};

// The first step runs inside the call. A stopped routine can be started again: its next step runs inside the call.
RoutineHandle start(Component& host, Routine routine);
void stop(const RoutineHandle& handle);
void stop(const Routine& routine);
void stopAll(Component& host);

// What a routine can wait for.
class [[nodiscard]] Waiting {
public:
    bool await_ready();
    void await_suspend(std::coroutine_handle<Routine::Promise> waiter);
    void await_resume() const;

private:
    friend class RoutineRunner;
    friend Waiting nextFrame();
    friend Waiting seconds(float scaled);
    friend Waiting frameEnd();
    friend Waiting ended(const RoutineHandle& other);
    friend Waiting waitFor(std::shared_ptr<Stepper> stepper);

    enum class Kind { Frame, Seconds, FrameEnd, Routine, Stepper };
    explicit Waiting(Kind kind) : kind(kind) {}

    bool due();
    bool stepperOver();

    Kind kind;
    double until = 0;  // game time
    RoutineHandle routine;
    std::shared_ptr<Stepper> stepper;
    int64_t frame = 0;           // in which it began
    int64_t frameEnds = 0;       // that had begun by then
    std::exception_ptr failure;  // the stepper's
};

Waiting nextFrame();
Waiting seconds(float scaled);                  // never inside the call, even for 0
Waiting frameEnd();                             // after drawing, in the same frame
Waiting ended(const RoutineHandle& other);      // goes on right behind its last step, or at once if it is over
Waiting ended(const RoutineHandle&&) = delete;  // give it a name first

// Stepped at once, then once a frame; goes on in the frame in which it is over.
Waiting waitFor(std::shared_ptr<Stepper> stepper);
template <std::derived_from<Stepper> T>
Waiting stepped(const std::shared_ptr<T>& stepper) {
    return waitFor(stepper);
}
template <std::derived_from<Stepper> T>
Waiting stepped(T& stepper) {  // a variable of the routine
    return waitFor(std::shared_ptr<Stepper>(std::shared_ptr<void>(), &stepper));
}
template <class T>
Waiting stepped(const T&&) = delete;  // give it a name first

// Scaled time, first after `seconds`; goes on while the object is inactive and ends with the component.
void repeatEvery(Component& owner, float seconds, std::function<void()> call);

// The life-cycle's part: routines whose host is gone or inactive end.
void endHostlessRoutines();

// What the compiler makes a routine of.
class Routine::Promise : public Tracked {
public:
    Promise() = default;
    template <class First, class... Rest>
    explicit Promise(First& first, Rest&...) {
        using Owner = std::remove_cvref_t<First>;  // g++ 12 deduces a reference for *this
        if constexpr (std::is_base_of_v<Component, Owner>) {
            isMember = true;
            member = const_cast<Owner*>(&first);
        } else if constexpr (isLambda<Owner>()) {
            static_assert(std::is_empty_v<Owner>, "A routine lambda captures nothing: hand it arguments.");
        }
    }

    Routine get_return_object() { return Routine(this); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() noexcept;

    template <class T>
    static consteval bool isLambda() {
        const std::string_view name = __PRETTY_FUNCTION__;
        return name.find("<lambda") != name.npos || name.find("(lambda") != name.npos;
    }
    template <class First, class... Rest>
    static consteval bool takesValues() {
        if constexpr ((std::is_reference_v<Rest> || ...))
            return false;
        else if constexpr (!std::is_reference_v<First> || isLambda<First>())
            return true;
        else
            return std::is_base_of_v<Component, std::remove_cvref_t<First>>;
    }

private:
    friend class Routine;
    friend class RoutineHandle;
    friend class RoutineRunner;
    friend class Waiting;

    int holders = 0;
    unsigned run = 0;                    // counts its starts
    size_t place = 0;                    // among the running ones
    std::vector<Ref<Promise>> awaiting;  // those that wait for its end
    bool running = false;
    bool stepping = false;
    bool failed = false;
    Ref<Component> host;
    Ref<Component> member;  // the component whose member it is
    bool isMember = false;
    Waiting* waiting = nullptr;  // lies in the coroutine itself
};

}  // namespace Runtime

template <class... A>
struct std::coroutine_traits<Runtime::Routine, A...> {
    static_assert(Runtime::Routine::Promise::takesValues<A...>(),
                  "A routine takes its arguments by value, and only components have routines as members.");
    using promise_type = Runtime::Routine::Promise;
};
template <>
struct std::coroutine_traits<Runtime::Routine> {
    using promise_type = Runtime::Routine::Promise;
};
