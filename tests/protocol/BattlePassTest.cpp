#include "protocol/BattlePass.h"

#include <gtest/gtest.h>

namespace Generated::Korvath::Battlepass::Model {
namespace {

BattleSeason season(std::initializer_list<int32_t> amounts) {
    BattleSeason made;
    for (const int32_t amount : amounts) {
        auto tier = makeShared<BattlePassTier>();
        tier->amount = amount;
        made.tiers.push_back(tier);
    }
    return made;
}

TEST(BattleSeason, FindsTheTierOfAProgress) {
    const struct {
        int32_t progress, tier, offset, amount;
    } cases[] = {{-5, 0, 0, 10}, {0, 0, 0, 10}, {9, 0, 0, 10}, {10, 1, 10, 20}, {59, 2, 30, 30}};
    for (const auto& row : cases) {
        const auto info = season({10, 20, 30}).GetTierByProgress(row.progress);
        ASSERT_TRUE(info);
        EXPECT_EQ(info->tierIx, row.tier);
        EXPECT_EQ(info->offset, row.offset);
        EXPECT_EQ(info->amount, row.amount);
    }
    EXPECT_FALSE(season({10, 20, 30}).GetTierByProgress(60));
    EXPECT_FALSE(season({}).GetTierByProgress(0));
    EXPECT_EQ(season({0, 5}).GetTierByProgress(0)->tierIx, 1);
}

TEST(BattlePassStructure, KnowsTakenAwardsAndUnlockedGrades) {
    BattlePassStructure pass;
    EXPECT_FALSE(pass.IsAwardTaken(0, BattlePassGrade::BASE));
    pass.awardsTaken = {0, 0, 0, 5};
    EXPECT_TRUE(pass.IsAwardTaken(3, BattlePassGrade::BASE));
    EXPECT_FALSE(pass.IsAwardTaken(3, BattlePassGrade::SILVER));
    EXPECT_TRUE(pass.IsAwardTaken(3, BattlePassGrade::GOLD));
    EXPECT_FALSE(pass.IsAwardTaken(4, BattlePassGrade::BASE));
    EXPECT_FALSE(pass.IsAwardTaken(-1, BattlePassGrade::BASE));
    pass.grade = BattlePassGrade::SILVER;
    EXPECT_TRUE(pass.IsUnlocked(BattlePassGrade::BASE));
    EXPECT_TRUE(pass.IsUnlocked(BattlePassGrade::SILVER));
    EXPECT_FALSE(pass.IsUnlocked(BattlePassGrade::GOLD));
}

}  // namespace
}  // namespace Generated::Korvath::Battlepass::Model
