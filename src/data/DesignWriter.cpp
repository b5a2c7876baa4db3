/*
 * Appends each value to one growing buffer without type marks, so only the order of calls tells
 * what stands where.
 */
#include "data/DesignWriter.h"

#include <bit>

namespace Korvath::Resources {

void DesignWriter::write(float value) { whole(std::bit_cast<int32_t>(value), 4); }

void DesignWriter::write(const Text& text) {
    if (text == nullptr) throw Runtime::ArgumentError("Value cannot be null.", "value");
    size_t length = text.size();
    // Seven bits go out per byte, with the top bit set while more follow: length 300 becomes 0xAC,
    // 0x02.
    for (; length >= 0x80; length >>= 7) written.push_back(static_cast<uint8_t>(length | 0x80));
    written.push_back(static_cast<uint8_t>(length));
    written.insert(written.end(), text.begin(), text.end());
}

void DesignWriter::whole(int64_t value, int size) {
    for (int i = 0; i < size; ++i) written.push_back(static_cast<uint8_t>(value >> (8 * i)));
}

}  // namespace Korvath::Resources
