/*
 * Pins down two seeded generators that share a name but live in different namespaces, and the
 * helpers that draw from chance. The generators must repeat exact values, since anything replayed
 * from a seed depends on them. The helpers are drawn from many times and checked for the set, the
 * share or the distance of their results.
 */
#include <gtest/gtest.h>

#include <array>
#include <set>

#include "common/DRandom.h"
#include "common/RandomInt.h"
#include "common/RandomUtils.h"
#include "runtime/base/Error.h"

namespace {

using namespace Quorvane::Utils;
using Generator48 = Quorvane::Common::Random::RandomInt;
using Generator32 = Quorvane::Utils::RandomInt;
using Runtime::Vector3;

// Takes the generator by value, so the draws advance a copy.
template <class Generator>
std::vector<int> draws(Generator generator, int bound, int count) {
    std::vector<int> drawn;
    for (int i = 0; i < count; ++i) drawn.push_back(generator.nextInt(bound));
    return drawn;
}

TEST(RandomInt48, RepeatsItsSequence) {
    EXPECT_EQ(draws(Generator48(42), 10, 5), (std::vector{0, 3, 8, 4, 0}));
    EXPECT_EQ(draws(Generator48(42), 16, 3), (std::vector{11, 0, 10}));
    std::array<uint8_t, 6> bytes{};
    Generator48(42).nextBytes(bytes);
    EXPECT_EQ(bytes, (std::array<uint8_t, 6>{53, 154, 77, 166, 247, 123}));
    EXPECT_EQ(Generator48().nextInt(), 0);
    EXPECT_EQ(Generator48(-1).ToString(), "RandomInt(baseValue=0xFFFFFFFF, seed=0xFFFA21131992)");
    // A bound of 0 leaves nothing to draw and is refused.
    EXPECT_THROW(Generator48(1).nextInt(0), Runtime::ArgumentError);
}

TEST(RandomInt32, RepeatsItsSequence) {
    EXPECT_EQ(draws(Generator32(1), 100, 1), std::vector{15});
    EXPECT_EQ(Generator32(1).next(8), 146);
    std::array<int8_t, 4> bytes{};
    Generator32(1).nextBytes(bytes);
    EXPECT_EQ(bytes, (std::array<int8_t, 4>{17, 8, 4, 2}));
    EXPECT_EQ(Generator32().nextInt(), 12345);
    EXPECT_THROW(Generator32(1).nextInt(0), Runtime::ArgumentError);
}

// Its bounded draws can be negative; a shuffle must not write outside the list.
TEST(RandomInt32, ShufflesWithinTheList) {
    Generator32 random(3);
    const std::set<int> all{1, 2, 3, 4, 5};
    for (int i = 0; i < 1000; ++i) {
        std::vector<int> values{1, 2, 3, 4, 5};
        random.shuffle(values);
        // Five places can only hold all five values if none was lost or doubled.
        ASSERT_EQ(std::set(values.begin(), values.end()), all);
    }
}

TEST(RandomUtils, PicksWhatIsNotExcluded) {
    const std::vector<int> list{10, 11, 12, 13, 14};
    std::set<int> drawn;
    // The excluded values are unsorted, 13 comes twice and 99 isn't in the list; none of this may
    // matter. With three values left, 300 draws all but surely show each of them.
    for (int i = 0; i < 300; ++i) drawn.insert(RandomUtils::GetRandomExcluding(list, {13, 11, 13, 99}));
    EXPECT_EQ(drawn, (std::set{10, 12, 14}));
    // With everything excluded, a number still comes back instead of an error.
    EXPECT_GE(RandomUtils::GetRandomExcluding(list, list), 10);
    drawn.clear();
    for (int i = 0; i < 300; ++i) drawn.insert(RandomUtils::GetRandomExcluding(list, 10));
    EXPECT_EQ(drawn, (std::set{11, 12, 13, 14}));
}

TEST(RandomUtils, RoundsByChance) {
    int up = 0;
    // 2.3 becomes 2 or, with a chance of 0.3, 3, and only the latter adds 1. Of 2000 draws about
    // 600 should; the spread is about 20, so a margin of 120 hardly ever fails by chance.
    for (int i = 0; i < 2000; ++i) up += RandomUtils::GetValueFromFloatRange(2.3f) - 2;
    EXPECT_NEAR(up, 600, 120);
    // A whole number leaves nothing to chance, even below zero.
    EXPECT_EQ(RandomUtils::GetValueFromFloatRange(-4), -4);
}

TEST(RandomUtils, PlacesStayInReach) {
    for (int i = 0; i < 200; ++i) {
        const Vector3 ring = RandomUtils::GetRandomPointBetweenTwoCircles(1, 3);
        EXPECT_EQ(ring.z, 0);
        // The small margin allows for rounding at both circles.
        EXPECT_TRUE(ring.length() > 0.999f && ring.length() < 3.001f);
        const Vector3 near = RandomUtils::GetRandomPos({5, 0, 5}, 1, 2);
        EXPECT_TRUE(distance(near, {5, 0, 5}) >= 1 && distance(near, {5, 0, 5}) <= 2);
    }
    // No place within 0.5 has a squared distance of 0.3.
    EXPECT_NEAR(distance(RandomUtils::GetRandomPos({}, 0.3f, 0.5f), {}), 0.5f, 1e-4f);
}

}  // namespace
