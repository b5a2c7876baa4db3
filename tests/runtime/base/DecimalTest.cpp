/*
 * Checks decimals that remember how many places they were written with. Texts go in through
 * number() and results are compared as text, so that lost or added zeros show up.
 */
#include "runtime/base/Decimal.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

Decimal number(std::string_view text) { return Decimal::parse(text).value(); }

TEST(Decimal, KeepsTheScaleItWasWrittenWith) {
    for (const char* text : {"5.00", "0.65", "-0.05", "-12", "0", "922337203685477580.7"})
        EXPECT_EQ(number(text).text(), text);
    EXPECT_EQ(number(" +.5 ").text(), "0.5");
    // At most eighteen decimals are kept.
    EXPECT_EQ(number("0.65000000000000000000000000001").text(), "0.650000000000000000");
    // With all twelve decimals the digits would exceed the largest 64-bit integer, so the last
    // place is rounded away: 9015 becomes 902.
    EXPECT_EQ(number("12345678.123456789015").text(), "12345678.12345678902");
    for (const char* text : {"", "1,5", "1.2.3", "5 0", "x", "9223372036854775808"})
        EXPECT_FALSE(Decimal::parse(text)) << text;
    // Scale matters to the text, not to comparisons.
    EXPECT_EQ(number("5.0"), number("5"));
    EXPECT_LT(number("-0.051"), number("-0.05"));
}

TEST(Decimal, CalculatesExactly) {
    EXPECT_EQ((number("0.10") + number("0.2")).text(), "0.30");
    EXPECT_EQ((number("1") + number("-0.99")).text(), "0.01");
    // A product has the places of both factors together, here 2 + 1 = 3.
    EXPECT_EQ((number("4.99") * number("0.7")).text(), "3.493");
    EXPECT_EQ((number("0.333333333333333333") * number("-0.2")).text(), "-0.066666666666666667");
    EXPECT_THROW(number("9000000000000000000") * number("2"), InvalidOperationError);
}

}  // namespace
