/*
 * Draws ints, doubles and floats from a 48-bit state. Each draw goes through next, which advances
 * the state once and returns its top bits. The number and order of draws are therefore part of the
 * sequence, and changing them changes what an old seed gives.
 */
#include "common/DRandom.h"

#include <algorithm>
#include <bit>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Quorvane::Common::Random {

RandomInt::RandomInt(int32_t base) { RandomInt::rebase(base); }

void RandomInt::rebase(int32_t base) {
    baseValue = base;
    seed = initialScramble(base);
}

// The base takes part again, so a modifier of 0 gives the state that rebase left.
void RandomInt::reseed(int64_t modifier) { seed = initialScramble(modifier ^ baseValue); }

int32_t RandomInt::next(int bits) {
    // Unsigned arithmetic wraps, where a signed product could overflow with undefined behaviour.
    seed = static_cast<int64_t>((static_cast<uint64_t>(seed) * Multiplier + Addend) & Mask);
    return static_cast<int32_t>(seed >> ((48 - bits) & 63));
}

int32_t RandomInt::nextInt(int32_t n) {
    if (n <= 0) throw Runtime::ArgumentError("n must be positive");
    // A power of two needs only the top bits: for n = 8 this is the draw shifted right by 28.
    if (std::has_single_bit(static_cast<uint32_t>(n))) return static_cast<int32_t>((int64_t{n} * next(31)) >> 31);
    // Values from the last, incomplete run of n below 2^31 would be too likely.
    while (true) {
        const int32_t drawn = next(31);
        const int32_t value = drawn % n;
        // For n = 3 a draw of 2147483646 has value 0 and the sum is 2147483648, past INT32_MAX, so
        // it is drawn again.
        if (int64_t{drawn} - value + (n - 1) <= INT32_MAX) return value;
    }
}

std::span<uint8_t> RandomInt::nextBytes(std::span<uint8_t> bytes) {
    for (size_t i = 0; i < bytes.size();) {
        int32_t drawn = nextInt();
        for (size_t end = std::min(i + 4, bytes.size()); i < end; ++i, drawn >>= 1) {
            bytes[i] = static_cast<uint8_t>(drawn);
        }
    }
    return bytes;
}

double RandomInt::nextDouble() {
    // 26 high and 27 low bits fill the 53 of a double, giving [0, 1). The high part must be drawn
    // first.
    const int64_t high = int64_t{next(26)} << 27;
    return static_cast<double>(high + next(27)) * 0x1p-53;
}

float RandomInt::nextFloat() { return static_cast<float>(next(24)) * 0x1p-24f; }

std::string RandomInt::ToString() const {
    return Runtime::format("RandomInt(baseValue=0x{0:X}, seed=0x{1:X})", baseValue, seed);
}

}  // namespace Quorvane::Common::Random
