/*
 * Finds extremes by linear scan, addresses single bits in byte arrays, and turns a share of a list
 * into a count.
 */
#include "common/ArrayUtils.h"

#include <cmath>

namespace Quorvane::Collections::ArrayUtils {

// An empty span gives 0, which is no valid index into it.
int indexOfMin(std::span<const double> values) {
    int best = 0;
    for (int i = 1; i < Compatibility::size(values); ++i) {
        if (values[i] < values[best]) best = i;
    }
    return best;
}

int indexOfMax(std::span<const double> values) {
    int best = 0;
    for (int i = 1; i < Compatibility::size(values); ++i) {
        if (values[i] > values[best]) best = i;
    }
    return best;
}

void setBit(std::span<uint8_t> bits, int ix, bool state) {
    // Bit 10 is in byte 1 under the mask Bits[2], which is 4.
    uint8_t& byte = bits[Compatibility::indexWithin(ix, Compatibility::size(bits) * 8) / 8];
    byte = static_cast<uint8_t>(state ? byte | Bits[ix % 8] : byte & ~Bits[ix % 8]);
}

bool isBit(std::span<const int8_t> bits, int ix) {
    return (bits[Compatibility::indexWithin(ix, Compatibility::size(bits) * 8) / 8] & Bits[ix % 8]) != 0;
}

int shareOf(int count, double percentile) {
    // Needs a count of at least 1, as clamp's bounds would cross otherwise.
    return static_cast<int>(std::clamp(std::round(count * percentile), 1.0, static_cast<double>(count)));
}

}  // namespace Quorvane::Collections::ArrayUtils
