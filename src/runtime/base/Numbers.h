/*
 * Converts, rounds, limits and blends numbers without keeping any state.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace Runtime {

// The one conversion from real to whole numbers: truncates, saturates, and NaN gives 0.
template <class T = int32_t, class R>
constexpr T toInt(R value) {
    static_assert(std::is_floating_point_v<R>);
    if (value != value) return 0;
    // The largest int32_t has no exact float and rounds up to 2147483648, so the test must include
    // equality: that value would no longer fit the cast below.
    if (value >= static_cast<R>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    if (value <= static_cast<R>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

constexpr int32_t saturated(int64_t value) {
    constexpr int64_t lowest = std::numeric_limits<int32_t>::min(), highest = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(value < lowest ? lowest : value > highest ? highest : value);
}

// Halves go to the even neighbour.
template <class R>
R roundEven(R value) {
    return std::nearbyint(value);
}

template <class T>
constexpr T clamp(T value, T low, T high) {
    // NaN fails both comparisons and comes back as it is.
    return value < low ? low : value > high ? high : value;
}

constexpr float clamp01(float value) { return clamp(value, 0.0f, 1.0f); }
constexpr float mix(float a, float b, float factor) { return a + (b - a) * factor; }

}  // namespace Runtime
