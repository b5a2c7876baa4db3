#pragma once

#include <cmath>
#include <cstdint>
#include <span>

namespace Common::Math {

// Numbers of the battle: comparisons with a tolerance, rounding, and the short forms that player actions carry.
class DoubleUtils {
public:
    static constexpr double Epsilon = 1e-7;
    static constexpr float EpsilonF = 1e-5f;
    static constexpr int16_t ShortNormalizer = 10000;

    static bool Equals(double a, double b, double epsilon) { return std::abs(a - b) < epsilon; }
    static bool EqualsZero(double value) { return std::abs(value) < Epsilon; }
    static bool EqualsZero(float value) { return std::abs(value) < EpsilonF; }
    static int64_t Round(double value);  // halves away from zero
    static constexpr double Clamp(double v, double rangeMin, double rangeMax) {
        return v < rangeMin ? rangeMin : v > rangeMax ? rangeMax : v;
    }

    static double Sum(std::span<const double> values) {
        return Sum(values, [](double value) { return value; });
    }
    static double Average(std::span<const double> values) {  // of nothing: 0
        return Average(values, [](double value) { return value; });
    }
    template <class Items, class Extractor>
    static double Sum(const Items& items, Extractor valueOf) {
        double sum = 0;
        for (const auto& item : items) sum += valueOf(item);
        return sum;
    }
    template <class Items, class Extractor>
    static double Average(const Items& items, Extractor valueOf) {
        return std::size(items) == 0 ? 0 : Sum(items, valueOf) / static_cast<double>(std::size(items));
    }

    // 24 bits: sign, exponent and the first 12 bits behind the point.
    static int32_t PackToInt(double v);
    static double UnpackFromInt(int32_t v);
    static double Rough(double v) { return UnpackFromInt(PackToInt(v)); }

    // Steps of 0.0001; what 16 bits can't hold is an error.
    static int16_t PackToShort(double v);
    static double UnpackFromShort(int16_t v) { return static_cast<double>(v) / ShortNormalizer; }
    static double NormalizeToShort(double v) { return UnpackFromShort(PackToShort(v)); }
};

}  // namespace Common::Math
