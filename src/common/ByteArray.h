#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Whole numbers as big-endian bytes, and bytes as upper-case hexadecimal text.
namespace Quorvane::Collections::ByteArray {

// Bytes that don't fill a last value are left out.
std::vector<int16_t> toShortArray(std::span<const uint8_t> buffer);
std::vector<int32_t> toIntArray(std::span<const uint8_t> buffer);

std::vector<uint8_t> fromShortArray(std::span<const int16_t> buffer);
std::vector<uint8_t> fromIntArray(std::span<const int32_t> buffer);

std::string bytesToHex(std::span<const uint8_t> bytes);
std::string bytesToHex(std::span<const uint8_t> bytes, int offset, int length);
std::vector<uint8_t> hexToBytes(std::string_view hexDump);

}  // namespace Quorvane::Collections::ByteArray
