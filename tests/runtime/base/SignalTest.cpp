/*
 * Checks signals, the actions they call and the subscriptions that end a connection, above all
 * when these change during a call. Handlers made by say() append a word to heard, so its text
 * shows who was called and in what order. Listener adds the case of a handler that belongs to a
 * scene component and must end with it.
 */
#include "runtime/base/Signal.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

struct Listener : Component {
    void hear(int value) { sum += value; }
    int sum = 0;
};

class Signals : public testing::Test {
protected:
    void TearDown() override { World::clear(); }

    Action<> say(std::string word) {
        // Refers to the fixture, so the action is of use only while the test lives.
        return [this, word = std::move(word)] { heard += word; };
    }
    std::string raise() {
        heard.clear();
        signal.raise();
        return heard;
    }

    Signal<> signal;
    std::string heard;
};

TEST_F(Signals, WhoLeavesIsNotCalledAndWhoJoinsWaits) {
    Subscription b;
    bool joined = false;
    const Subscription a = signal.connect([&] {
        heard += "a";
        b.end();
        // Joins once only, or every raise would add another "d". In the first raise b is gone
        // before its turn and d isn't called yet; the second calls a, c and d.
        if (!std::exchange(joined, true)) signal.add(say("d"));
    });
    b = signal.connect(say("b"));
    signal.add(say("c"));
    EXPECT_EQ(raise(), "ac");
    EXPECT_EQ(raise(), "acd");
}

TEST_F(Signals, LetGoOfClearedHandlersAtOnce) {
    const auto held = std::make_shared<int>();
    signal.add([held] {});
    signal.clear();
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(Signals, KeepAFunctionThatReplacesItsOwnActionUntilItEnds) {
    auto held = std::make_shared<int>();
    const std::weak_ptr<int> watched = held;
    Action<> action;
    action = [&action, &watched, held = std::move(held)] {
        // Taken before the action is replaced, so the check below doesn't need the lambda's own
        // captures.
        const std::weak_ptr<int>& still = watched;
        action = {};
        EXPECT_FALSE(still.expired());
    };
    action();
    EXPECT_TRUE(watched.expired());
    action();  // there is nothing left to call
}

TEST_F(Signals, EndWithTheirSubscriptionOwnerOrSignal) {
    Signal<int> numbers;
    Listener& listener = Scene::create("listener").add<Listener>();
    const Ref<Listener> alive = listener;
    const Action<int> action(&listener, &Listener::hear);
    numbers.add(action);
    numbers.raise(2);
    EXPECT_EQ(alive->sum, 2);
    // An action made anew from the same object and method counts as equal, so the original needn't
    // be kept for removal.
    numbers.remove(Action<int>(&listener, &Listener::hear));
    numbers.raise(2);
    EXPECT_EQ(alive->sum, 2);
    numbers.add(action);
    EXPECT_FALSE(numbers.empty());
    // Destroying the object silences its action, and the signal then counts as empty without a
    // call to remove().
    listener.object().destroy();
    EXPECT_FALSE(action.alive());
    EXPECT_TRUE(numbers.empty());
    numbers.raise(2);

    auto shortLived = std::make_unique<Signal<>>();
    Subscription outlives = shortLived->connect([&] {
        heard += "x";
        // The signal goes away in the middle of its own raise; the handler behind this one is
        // still called, and ending the subscription afterwards does nothing.
        shortLived.reset();
    });
    shortLived->add(say("y"));
    shortLived->raise();
    EXPECT_EQ(heard, "xy");
    outlives.end();
}

TEST_F(Signals, ErrorsReachTheRaiserUnlessGuarded) {
    signal.add([] { throw InvalidOperationError("broken"); });
    signal.add(say("after"));
    EXPECT_THROW(signal.raise(), InvalidOperationError);
    EXPECT_EQ(heard, "");
    // Here the error becomes a console entry and the next handler still runs, unlike with raise(),
    // which stops at the error.
    signal.raiseGuarded();
    EXPECT_EQ(heard, "after");
    EXPECT_EQ(Console::entries().size(), 1u);
}

}  // namespace
}  // namespace Runtime
