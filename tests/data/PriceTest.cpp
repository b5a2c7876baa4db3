/*
 * Fixes the price syntax and its errors: semicolons part alternatives, an ampersand joins what is
 * paid together, and ToString() writes a form that can be read again.
 */
#include "data/Price.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"

using namespace Korvath::Model::Price;

TEST(Price, ReadsAlternativesAndWhatIsPaidTogether) {
    PriceSet set;
    set.ParseText("CREDITS : 50;COINS:1000&ENERGY:5");
    ASSERT_EQ(set.Count(), 2);
    EXPECT_EQ(set.Item(1).Item(1).priceKind, WithdrawKindEnum::ENERGY);
    EXPECT_EQ(set.ToString(), "CREDITS:50;COINS:1000 & ENERGY:5");
    EXPECT_EQ(PriceSet().ParseText(set.ToString()).ToString(), set.ToString());
    EXPECT_THROW(set.Item(2), Runtime::IndexRangeError);
}

TEST(Price, RefusesWhatIsNoPrice) {
    // Parts of one Price are paid together, so a kind may occur there once; as alternatives in a
    // PriceSet it can repeat.
    for (const char* text : {"", "coins:1", "COINS:1&COINS:2"})
        EXPECT_THROW(Price().ParseText(text), Runtime::ArgumentError) << text;
    EXPECT_THROW(Price().ParseText("COINS"), Runtime::IndexRangeError);
    EXPECT_THROW(Price().ParseText("COINS:x"), Runtime::FormatError);
    EXPECT_THROW(PriceSet().Count(), Runtime::NullReferenceError) << "there are no prices yet";
    EXPECT_EQ(PriceSet().ParseText("COINS:1;COINS:2").Count(), 2);
}
