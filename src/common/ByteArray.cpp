#include "common/ByteArray.h"

#include <type_traits>

#include "runtime/base/Error.h"

namespace Quorvane::Collections::ByteArray {

namespace {

template <class Whole>
std::vector<Whole> unpack(std::span<const uint8_t> buffer) {
    std::vector<Whole> values(buffer.size() / sizeof(Whole));
    for (size_t i = 0; i < values.size() * sizeof(Whole); ++i) {
        auto bits = static_cast<std::make_unsigned_t<Whole>>(values[i / sizeof(Whole)]);
        values[i / sizeof(Whole)] = static_cast<Whole>(bits << 8 | buffer[i]);
    }
    return values;
}

template <class Whole>
std::vector<uint8_t> pack(std::span<const Whole> values) {
    std::vector<uint8_t> bytes;
    bytes.reserve(values.size_bytes());
    for (const Whole value : values) {
        for (int shift = 8 * (sizeof(Whole) - 1); shift >= 0; shift -= 8) {
            bytes.push_back(static_cast<uint8_t>(value >> shift));
        }
    }
    return bytes;
}

int hexDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    throw Runtime::FormatError("Not a hexadecimal digit");
}

}  // namespace

std::vector<int16_t> toShortArray(std::span<const uint8_t> buffer) { return unpack<int16_t>(buffer); }
std::vector<int32_t> toIntArray(std::span<const uint8_t> buffer) { return unpack<int32_t>(buffer); }
std::vector<uint8_t> fromShortArray(std::span<const int16_t> buffer) { return pack(buffer); }
std::vector<uint8_t> fromIntArray(std::span<const int32_t> buffer) { return pack(buffer); }

std::string bytesToHex(std::span<const uint8_t> bytes) { return bytesToHex(bytes, 0, static_cast<int>(bytes.size())); }

std::string bytesToHex(std::span<const uint8_t> bytes, int offset, int length) {
    static constexpr std::string_view hexArray = "0123456789ABCDEF";
    if (offset < 0 || length < 0 || static_cast<size_t>(offset) + length > bytes.size()) {
        throw Runtime::IndexRangeError("The range lies outside the bytes");
    }
    std::string text;
    text.reserve(2 * static_cast<size_t>(length));
    for (const uint8_t byte : bytes.subspan(offset, length)) {
        text += hexArray[byte >> 4];
        text += hexArray[byte & 15];
    }
    return text;
}

std::vector<uint8_t> hexToBytes(std::string_view hexDump) {
    std::vector<uint8_t> bytes(hexDump.size() / 2);
    for (size_t i = 0; i < bytes.size(); ++i) {
        bytes[i] = static_cast<uint8_t>(hexDigit(hexDump[2 * i]) << 4 | hexDigit(hexDump[2 * i + 1]));
    }
    return bytes;
}

}  // namespace Quorvane::Collections::ByteArray
