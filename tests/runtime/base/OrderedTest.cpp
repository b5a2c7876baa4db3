/*
 * Checks that the ordered map and set remember the order of insertion: a new value for a known key
 * leaves it in place, while an erased key comes back at the end.
 */
#include "runtime/base/Ordered.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using namespace Runtime;

// Long enough to be searched by index, not one by one.
TEST(OrderedMap, KeepsTheOrderOfFirstSetting) {
    OrderedMap<std::string, int> map;
    for (int i = 40; i > 0; --i) map[std::to_string(i)] = i;
    map["7"] = 70;
    EXPECT_TRUE(map.erase("40"));
    EXPECT_FALSE(map.erase("40"));
    map["40"] = 400;

    EXPECT_EQ(map.begin()->first, "39");
    EXPECT_EQ((map.end() - 1)->second, 400);
    // The order is now 39 down to 1, then 40, so 7 stands at 39 - 7 = 32.
    EXPECT_EQ(map.find("7") - map.begin(), 32);
    EXPECT_EQ(map.at("7"), 70);
    EXPECT_THROW(map.at("x"), KeyNotFoundError);
    while (map.size() > 3) map.erase(map.begin()->first);
    EXPECT_EQ(map, (OrderedMap<std::string, int>{{"2", 2}, {"1", 1}, {"40", 400}}));
}

TEST(OrderedSet, HoldsEachElementOnce) {
    OrderedSet<int> set;
    // 7 and 50 share no factor, so the first fifty rounds give every number below 50 once and the
    // rest only repeat them.
    for (int i = 0; i < 100; ++i) set.insert(i * 7 % 50);
    EXPECT_EQ(set.size(), 50u);
    EXPECT_EQ(*(set.begin() + 1), 7);
    set.erase(0);
    EXPECT_TRUE(set.insert(0));
    EXPECT_EQ(*(set.end() - 1), 0);
}

}  // namespace
