/*
 * Checks the bounds of the random functions and that a seed fixes everything drawn after it,
 * including the numbers of separate generators.
 */
#include "runtime/base/Random.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

using namespace Runtime;

TEST(Random, StaysInBoundsAndReachesThem) {
    Random::seed(1);
    int counts[4] = {};
    for (int i = 0; i < 4000; ++i) {
        // The upper bound is left out: -1 to 2 come back, and adding 1 makes them indexes 0 to 3.
        ++counts[Random::whole(-1, 3) + 1];
        EXPECT_LT(Random::unit(), 1.0f);
        EXPECT_LE(Random::inBall().length(), 1.0001f);
    }
    // The fixed seed makes the counts repeatable; 150 is more than five standard deviations.
    for (const int count : counts) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(Random::whole(5, 5), 5);
    EXPECT_GE(Random::whole(INT32_MIN, INT32_MAX), INT32_MIN);
}

TEST(Random, RepeatsWithItsSeed) {
    const auto draw = [] {
        Random::seed(42);
        // Made after seeding, since their numbers must repeat with the seed while differing from
        // each other.
        Random::Generator first, second;
        std::vector<int> cards{1, 2, 3, 4, 5, 6, 7, 8};
        Random::shuffle(cards);
        cards.push_back(first.whole(1'000'000));
        cards.push_back(second.whole(1'000'000));
        return cards;
    };
    const auto cards = draw();
    EXPECT_EQ(cards, draw());
    EXPECT_NE(cards[8], cards[9]);
    EXPECT_EQ(std::count(cards.begin(), cards.begin() + 8, 8), 1);
}

}  // namespace
