/*
 * Turns vectors of doubles into lists of ints and back, leaving the conversion of each number to
 * DoubleUtils.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "battle/DVector3.h"
#include "battle/DoubleUtils.h"

namespace Client::Engine::Utils {

// Places and directions as the short numbers of player actions.
struct VectorUtils {
    using DVector3 = ::Engine::Physics::DVector3;
    using Packed = std::vector<int32_t>;

    // Height is dropped, so z sits at index 1 here but at index 2 in the longer form. A list must
    // be unpacked by the function of its own length.
    static Packed PackToInts2(double x, double z) { return {pack(x), pack(z)}; }
    static Packed PackToInts3(double x, double y, double z) { return {pack(x), pack(y), pack(z)}; }
    static Packed PackToInts3(const DVector3& v) { return PackToInts3(v.x, v.y, v.z); }
    // Height comes back as 0. A list that is too short throws std::out_of_range, and extra numbers
    // are ignored.
    static DVector3 UnpackFromInts2(const Packed& ints) { return {unpack(ints.at(0)), 0, unpack(ints.at(1))}; }
    static DVector3 UnpackFromInts3(const Packed& ints) {
        return {unpack(ints.at(0)), unpack(ints.at(1)), unpack(ints.at(2))};
    }

private:
    static int32_t pack(double value) { return ::Common::Math::DoubleUtils::PackToInt(value); }
    static double unpack(int32_t value) { return ::Common::Math::DoubleUtils::UnpackFromInt(value); }
};

}  // namespace Client::Engine::Utils
