/*
 * Pins down the numbers of the double vector and its helpers: normalizing, chained changes, flat
 * angles, rounding and packing. Several expectations are exact to the last digit, so arithmetic in
 * another order can break them.
 */
#include "battle/DVector3.h"

#include <gtest/gtest.h>

#include <cmath>

#include "battle/DoubleUtils.h"
#include "runtime/base/Error.h"

using Common::Math::DoubleUtils;
using Engine::Physics::DVector3;

TEST(DVector3, NormalizesByItsLargestComponentFirst) {
    DVector3 v(3, 4, 0);
    EXPECT_TRUE(v.SafeNormalize());
    // Divided by 4 first, the vector is (0.75, 1, 0) with length 1.25; the odd last digit of x
    // comes from this detour.
    EXPECT_TRUE(v.Equals(0.6000000000000001, 0.8, 0)) << v.ToString();
    EXPECT_TRUE(DVector3(0, 0, 5).Normalize().Equals(0, 0, 1));
    EXPECT_NEAR(DVector3(1e-200, 0, 1e-200).Normalize().Length(), 1, 1e-12) << "its square would be zero";

    DVector3 zero;
    try {
        zero.Normalize();
        FAIL();
    } catch (const Runtime::InvalidOperationError& error) {
        EXPECT_EQ(error.message(), "Vector3 normalization failed: (0;0;0)");
    }
    // The failed call still leaves a usable direction behind.
    EXPECT_TRUE(zero.Equals(1, 0, 0));
}

TEST(DVector3, ChangesItselfInAChain) {
    const DVector3 hero(1, 0, 2);
    // Step by step: (1, 0, 0), (2, 0, 2), (4, 0, 4). The clone takes the changes.
    EXPECT_EQ(hero.Clone().Sub(0, 0, 2).Add(hero).Scale(2).ToString(), "[4; 0; 4]");
    EXPECT_DOUBLE_EQ(DVector3(1, 0, 0).Angle2d({0, 7, 1}), 90) << "height doesn't count";
    EXPECT_DOUBLE_EQ(DVector3(0, 0, 1).Angle2d({1, 0, 0}), -90);
}

TEST(DoubleUtils, RoundsHalvesAwayFromZeroAndSaturates) {
    for (const auto& [value, rounded] : {std::pair<double, int64_t>{2.5, 3},
                                         {-2.5, -3},
                                         {-2.4, -2},
                                         {-0.4, 0},
                                         {NAN, 0},
                                         {1e300, std::numeric_limits<int64_t>::max()}})
        EXPECT_EQ(DoubleUtils::Round(value), rounded) << value;
}

TEST(DoubleUtils, PacksDirectionsShort) {
    EXPECT_EQ(DoubleUtils::PackToInt(-0.5), 12574720);
    EXPECT_EQ(DoubleUtils::UnpackFromInt(12574720), -0.5);
    // Packing cuts precision: -0.5 comes back whole, 0.1 a little smaller.
    EXPECT_EQ(DoubleUtils::Rough(0.1), 0.0999908447265625);
    EXPECT_EQ(DoubleUtils::NormalizeToShort(0.123456), 0.1235);
    // With four decimals 3.3 would be 33000, more than a 16-bit short holds.
    EXPECT_THROW(DoubleUtils::PackToShort(3.3), Runtime::ArgumentError);
}
