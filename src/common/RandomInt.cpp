/*
 * Steps a 32-bit seed by one multiplication and one addition, and derives the other draws from
 * that step. They call the virtual nextInt(), so overriding it changes them too.
 */
#include "common/RandomInt.h"

#include <algorithm>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Quorvane::Utils {

void RandomInt::rebase(int32_t newBase) {
    baseValue = newBase;
    seed = initialScramble(newBase);
}

// The base stays as it was, so reseeds don't build on each other, and a modifier of 0 restarts the
// sequence of the base.
void RandomInt::reseed(int32_t modifier) { seed = initialScramble(modifier ^ baseValue); }

int32_t RandomInt::nextInt() {
    // Unsigned arithmetic wraps around, where signed overflow would be undefined.
    seed = static_cast<int32_t>(static_cast<uint32_t>(seed) * a + c);
    return seed;
}

int32_t RandomInt::nextInt(int32_t n) {
    if (n <= 0) throw Runtime::ArgumentError("n must be positive");
    while (true) {
        const int32_t state = nextInt();
        const int32_t value = state % n;
        // Draws again when the run of n states around this one is cut off by the top of the range,
        // which would favour small values. For n = 10, 2147483647 is redrawn, and so is -13, but
        // -3 is returned.
        const int64_t runEnd = int64_t{state} - value + (n - 1);
        if (runEnd >= 0 && runEnd <= INT32_MAX) return value;
    }
}

std::span<int8_t> RandomInt::nextBytes(std::span<int8_t> bytes) {
    for (size_t i = 0; i < bytes.size();) {
        int32_t drawn = nextInt();
        for (size_t end = std::min(i + 4, bytes.size()); i < end; ++i, drawn >>= 1) {
            bytes[i] = static_cast<int8_t>(drawn);
        }
    }
    return bytes;
}

double RandomInt::nextDouble() { return static_cast<uint32_t>(nextInt()) / 4294967295.0; }

// Keeps the top bits: 8 shifts by 24, and 32 shifts by 0.
int32_t RandomInt::next(int bits) { return static_cast<int32_t>(static_cast<uint32_t>(nextInt()) >> (-bits & 31)); }

std::string RandomInt::ToString() const {
    return "RandomInt{base=" + std::to_string(baseValue) + ", seed=" + std::to_string(seed) + "}";
}

}  // namespace Quorvane::Utils
