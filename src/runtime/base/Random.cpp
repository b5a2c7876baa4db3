/*
 * Draws numbers by the SplitMix64 scheme: a state advances by a fixed step and mixed() scrambles
 * it. The free functions share one atomic state, which starts from the system's random device
 * until seed() sets it; each Generator advances its own.
 */
#include "runtime/base/Random.h"

#include <atomic>
#include <random>

namespace Runtime::Random {

namespace {

constexpr uint64_t STEP = 0x9E3779B97F4A7C15;

// The state only counts, so any thread may draw; this makes chance of it.
constexpr uint64_t mixed(uint64_t state) {
    state = (state ^ state >> 30) * 0xBF58476D1CE4E5B9;
    state = (state ^ state >> 27) * 0x94D049BB133111EB;
    return state ^ state >> 31;
}

constexpr int32_t within(uint64_t drawn, int32_t low, int32_t high) {
    if (high <= low) return low;
    const auto span = static_cast<uint64_t>(int64_t{high} - low);
    // Scales the upper 32 bits to the span: a draw of 0x80000000 there with the range 0 to 6 gives
    // 3. The span stays below 2^32, so the product fits 64 bits.
    return static_cast<int32_t>(low + static_cast<int64_t>((drawn >> 32) * span >> 32));
}

std::atomic<uint64_t>& source() {
    static std::atomic<uint64_t> state = [] {
        std::random_device system;
        return static_cast<uint64_t>(system()) << 32 | system();
    }();
    return state;
}

}  // namespace

void seed(uint64_t value) { source() = value; }
// fetch_add() returns the old state, so the step is added again; the same seed then gives the same
// numbers as a Generator.
uint64_t next() { return mixed(source().fetch_add(STEP) + STEP); }

// 24 bits fit a float exactly, so the result can't round up to 1.
float unit() { return static_cast<float>(next() >> 40) * 0x1p-24f; }
float range(float low, float high) {
    return low + (high - low) * (static_cast<float>(next() >> 40) / static_cast<float>((1 << 24) - 1));
}
int32_t whole(int32_t low, int32_t high) { return within(next(), low, high); }

// Points outside are drawn again, which keeps the spread even but makes the number of draws vary.
Vector3 inBall() {
    for (;;) {
        const float x = range(-1, 1), y = range(-1, 1), z = range(-1, 1);
        if (const Vector3 point{x, y, z}; point.lengthSquared() <= 1) return point;
    }
}

Vector2 inDisc() {
    for (;;) {
        const float x = range(-1, 1), y = range(-1, 1);
        if (x * x + y * y <= 1) return {x, y};
    }
}

int32_t Generator::whole(int32_t bound) { return whole(0, bound); }
int32_t Generator::whole(int32_t low, int32_t high) { return within(mixed(state += STEP), low, high); }
double Generator::unit() { return static_cast<double>(mixed(state += STEP) >> 11) * 0x1p-53; }

}  // namespace Runtime::Random
