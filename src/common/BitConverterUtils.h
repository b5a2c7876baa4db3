#pragma once

#include <bit>
#include <cstdint>

// Real numbers as the bit patterns that travel on the wire, and back. No byte order is involved.
namespace Quorvane::Common::BitConverterUtils {

constexpr int64_t DoubleToInt64Bits(double v) { return std::bit_cast<int64_t>(v); }
constexpr double Int64BitsToDouble(int64_t v) { return std::bit_cast<double>(v); }
constexpr int32_t FloatToInt32Bits(float v) { return std::bit_cast<int32_t>(v); }
constexpr float Int32BitsToFloat(int32_t v) { return std::bit_cast<float>(v); }

}  // namespace Quorvane::Common::BitConverterUtils
