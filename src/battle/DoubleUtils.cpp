/*
 * Rounds doubles and squeezes them into the small integers of player actions, at the price of
 * precision.
 */
#include "battle/DoubleUtils.h"

#include <bit>
#include <limits>

#include "runtime/base/Error.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"

namespace Common::Math {

int64_t DoubleUtils::Round(double value) { return Runtime::toInt<int64_t>(std::round(value)); }

// Drops the low 40 of 64 bits without rounding, so values move towards zero; 1.0 packs to
// 0x3FF000.
int32_t DoubleUtils::PackToInt(double v) { return static_cast<int32_t>(std::bit_cast<uint64_t>(v) >> 40); }

double DoubleUtils::UnpackFromInt(int32_t v) {
    return std::bit_cast<double>(static_cast<uint64_t>(static_cast<uint32_t>(v)) << 40);
}

int16_t DoubleUtils::PackToShort(double v) {
    using Limits = std::numeric_limits<int16_t>;
    // 1.5 becomes 15000; 4 would be 40000, above 32767, and throws.
    const int64_t scaled = Round(v * ShortNormalizer);
    if (scaled < Limits::min() || scaled > Limits::max()) throw Runtime::ArgumentError(Runtime::toText(v));
    return static_cast<int16_t>(scaled);
}

}  // namespace Common::Math
