#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "runtime/base/Guard.h"
#include "runtime/base/Ref.h"

namespace Runtime {

// A function to call later. With an owner it is dead from the moment the owner is destroyed. Two actions are equal
// when owner and method are the same; copies of one action made from a lambda are equal too.
template <class... A>
class Action {
public:
    Action() = default;
    Action(std::nullptr_t) {}
    template <class F>
    requires(!std::same_as<std::remove_cvref_t<F>, Action> && std::invocable<F&, A...>) Action(F function)
        : function(std::make_shared<Function>(Function(std::move(function)))) {}

    // The owner is a service or a component; a component's life is watched.
    template <class T, class U, class R>
    requires std::derived_from<T, U> Action(T* owner, R (U::*method)(A...))
        : Action([owner, method](A... args) { (owner->*method)(args...); }) {
        watch(owner);
        identity.owner = owner;
        static_assert(sizeof method <= sizeof identity.method);
        std::memcpy(identity.method.data(), &method, sizeof method);
    }
    // A function that ends with its owner.
    template <class T, class F>
    requires(std::derived_from<T, Tracked>&& std::invocable<F&, A...>) Action(T* owner, F function)
        : Action(std::move(function)) {
        watch(owner);
    }

    explicit operator bool() const { return function != nullptr; }
    bool alive() const { return function && (!owned || owner); }
    // Does nothing without a function or once the owner is gone. What runs may replace or destroy this action.
    void operator()(A... args) const {
        if (!alive()) return;
        const auto running = function;
        (*running)(args...);
    }

    friend bool operator==(const Action& a, const Action& b) {
        if (a.identity.owner || b.identity.owner) return a.identity == b.identity;
        return a.function == b.function;
    }

private:
    using Function = std::function<void(A...)>;
    struct Identity {
        const void* owner = nullptr;
        std::array<char, 2 * sizeof(void*)> method{};
        friend bool operator==(const Identity&, const Identity&) = default;
    };

    template <class T>
    void watch(T* object) {
        if constexpr (std::derived_from<T, Tracked>) {
            owner = Ref<Tracked>(object);
            owned = true;
        }
    }

    std::shared_ptr<Function> function;
    Ref<Tracked> owner;
    bool owned = false;
    Identity identity;
};

// Ends a connection when it is destroyed. It may outlive the signal.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<bool> connected) : connected(std::move(connected)) {}
    Subscription(Subscription&& other) noexcept : connected(std::exchange(other.connected, {})) {}
    Subscription& operator=(Subscription&& other) noexcept {
        end();
        connected = std::exchange(other.connected, {});
        return *this;
    }
    ~Subscription() { end(); }

    void end() {
        if (const auto flag = connected.lock()) *flag = false;
        connected.reset();
    }
    void keep() { connected.reset(); }  // the connection lasts as long as the signal or the action's owner

private:
    std::weak_ptr<bool> connected;
};

std::shared_ptr<bool> makeConnection();  // one that lasts

// Handlers run in order of connection. While a signal is raised, whoever leaves isn't called any more and whoever
// joins waits for the next time. A handler's exception reaches the raiser. Main thread only.
template <class... A>
class Signal {
public:
    Signal() = default;
    Signal(Signal&&) noexcept = default;
    Signal& operator=(Signal&&) noexcept = default;

    [[nodiscard]] Subscription connect(Action<A...> action) {
        auto connected = makeConnection();
        if (!state) state.reset(new State());
        state->handlers.push_back({std::move(action), connected});
        return Subscription(connected);
    }
    // Connected until disconnect() or until the action's owner is destroyed.
    void add(Action<A...> action) { connect(std::move(action)).keep(); }
    void remove(const Action<A...>& action) {
        if (!state) return;
        for (auto& handler : state->handlers)
            if (*handler.connected && handler.action == action) {
                *handler.connected = false;
                return;
            }
    }
    void clear() {
        if (!state) return;
        for (auto& handler : state->handlers) *handler.connected = false;
        state.reset();  // whoever is raising it has a hold of it
    }
    bool empty() const {
        return !state || std::none_of(state->handlers.begin(), state->handlers.end(), [](const Handler& handler) {
            return *handler.connected && handler.action.alive();
        });
    }

    void raise(A... args) const {
        eachHandler([&](const Action<A...>& action) { action(args...); });
    }
    // For what this layer raises itself: an exception ends its own handler only.
    void raiseGuarded(A... args) const {
        eachHandler([&](const Action<A...>& action) { guarded([&] { action(args...); }); });
    }

private:
    struct Handler {
        Action<A...> action;
        std::shared_ptr<bool> connected;
    };
    struct State {
        std::vector<Handler> handlers;
        int raising = 0;
    };
    struct Raising {
        explicit Raising(State& state) : state(state) { ++state.raising; }
        ~Raising() {
            if (--state.raising == 0) std::erase_if(state.handlers, [](const Handler& h) { return !*h.connected; });
        }
        State& state;
    };

    template <class Call>
    void eachHandler(Call call) const {
        const std::shared_ptr<State> kept = state;  // a handler may destroy this signal
        if (!kept) return;
        const Raising raising(*kept);
        const size_t count = kept->handlers.size();
        for (size_t i = 0; i < count; ++i) {
            const Handler& handler = kept->handlers[i];
            if (!*handler.connected) continue;
            if (!handler.action.alive()) {
                *handler.connected = false;
                continue;
            }
            call(handler.action);
        }
    }

    std::shared_ptr<State> state;  // from the first connection on
};

}  // namespace Runtime
