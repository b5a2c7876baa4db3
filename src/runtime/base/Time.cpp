/*
 * Keeps the clocks in one struct that advance moves once a frame, while skip adds time that no
 * frame played. Both, like restart and simulate, end with show, which publishes the simulated
 * times as atomics. realMillis and utcMillis return those, or ask the system's clocks while
 * nothing is simulated.
 */
#include "runtime/base/Time.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <optional>

namespace Runtime::Time {

namespace {

struct Clocks {
    double game = 0;
    double real = 0;
    double skipped = 0;
    float delta = 0;
    float unscaledDelta = 0;
    float scale = 1;
    int64_t frame = 0;
    std::optional<double> simulatedFrom;  // UTC in milliseconds at the start
};

Clocks clocks;

// Other threads log with these two.
constexpr int64_t OF_MACHINE = -1;
std::atomic<int64_t> simulatedReal = OF_MACHINE, simulatedUtc = OF_MACHINE;

template <class Clock>
int64_t millisOf() {
    const auto sinceStart = Clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(sinceStart).count();
}

// Sums of float steps can end just below a whole number: 0.02f seconds are 19.9999996 ms, which
// floor alone would make 19. The added 0.001 gives 20.
int64_t wholeMillis(double millis) { return static_cast<int64_t>(std::floor(millis + 1e-3)); }

double worldSeconds() { return clocks.real + clocks.skipped; }

void show() {
    // Skipped time counts for the wall clock only, not for this one.
    simulatedReal = clocks.simulatedFrom ? wholeMillis(clocks.real * 1000) : OF_MACHINE;
    simulatedUtc = clocks.simulatedFrom ? wholeMillis(*clocks.simulatedFrom + worldSeconds() * 1000) : OF_MACHINE;
}

}  // namespace

float delta() { return clocks.delta; }
float gameTime() { return static_cast<float>(clocks.game); }
double exactGameTime() { return clocks.game; }
float unscaledDelta() { return clocks.unscaledDelta; }
float realTime() { return static_cast<float>(clocks.real); }
float sinceStart() { return static_cast<float>(worldSeconds()); }
int64_t frameNumber() { return clocks.frame; }

int64_t realMillis() {
    // Read once, so that the test and the result use the same value even if the main thread stores
    // a new one in between.
    const int64_t simulated = simulatedReal;
    return simulated == OF_MACHINE ? millisOf<std::chrono::steady_clock>() : simulated;
}

int64_t utcMillis() {
    const int64_t simulated = simulatedUtc;
    return simulated == OF_MACHINE ? millisOf<std::chrono::system_clock>() : simulated;
}

Date utcNow() { return Date::fromUnixMillis(utcMillis()); }
Date localNow() { return utcNow().toLocal(); }

float scale() { return clocks.scale; }
// Takes effect with the next advance; the current delta stays as it is.
void setScale(float scale) { clocks.scale = scale; }

void advance(float seconds) {
    clocks.unscaledDelta = seconds;
    clocks.delta = seconds * clocks.scale;
    clocks.real += seconds;
    clocks.game += clocks.delta;
    ++clocks.frame;
    show();
}

void skip(double seconds) {
    clocks.skipped += seconds;
    show();
}

void restart() {
    // Also sets the scale back to 1 and ends a simulation.
    clocks = {};
    show();
}

void simulate(int64_t utcMillis) {
    // Takes off what has passed already, because show adds it again: after 5 s the start lies 5000
    // ms before the given time, and the wall clock shows exactly that time.
    clocks.simulatedFrom = static_cast<double>(utcMillis) - worldSeconds() * 1000;
    show();
}

}  // namespace Runtime::Time
