/*
 * Checks the rows for talents, abilities, rewards and the fortune wheel, and the groups of AB
 * tests. Several rows hold a list packed into one text and unpack it in Init(), so a text changed
 * afterwards needs another Init() to count. AB test groups go to text and back with a dot between
 * test and group.
 */
#include "data/Progress.h"

#include <gtest/gtest.h>

#include <cmath>

#include "data/ABTestGroup.h"
#include "runtime/base/Error.h"

using namespace Korvath::Resources;
using Generated::Korvath::Common::AwardKindEnum;

TEST(TalentResource, HoldsTheValueOfEachLevel) {
    TalentResource talent;
    talent.levelUpgradesParams = "5, 10,15";
    talent.Init();
    EXPECT_TRUE(talent.HasLevel(3));
    EXPECT_FALSE(talent.HasLevel(4));
    EXPECT_EQ(talent.GetCurLevelParam(2), 10);
    // Levels count from 1, so level 2 gives the second number. Level 0 gives NaN instead of an
    // error, and as NaN equals nothing, isnan has to tell.
    EXPECT_TRUE(std::isnan(talent.GetCurLevelParam(0)));
}

TEST(AbilityResource, ReadsOneValueOrNamedOnes) {
    AbilityResource ability;
    ability.id = 33;
    ability.name = "Rage";
    ability.valueStr = "0.25";
    ability.requiredNPC = ";Angel,,Trainer;";
    ability.heroIdsStr = "1, 2";
    ability.Init();
    EXPECT_EQ(ability.abilityType, Korvath::Model::Abilities::AbilityType::Rage);
    EXPECT_EQ(ability.value, 0.25f);
    // Empty parts between the semicolons are skipped, and the text left out gives NO_NPCS.
    EXPECT_EQ(ability.requiredNPCs, (std::vector<std::string>{"Angel", "Trainer"}));
    EXPECT_EQ(ability.allowedForNPCs, AbilityResource::NO_NPCS);
    EXPECT_EQ(ability.heroIds, (std::vector{1, 2}));

    // Cleared first, to show that named values go into the map and leave this field alone.
    ability.value = 0;
    ability.valueStr = "damage:0.5, radius:2";
    ability.Init();
    EXPECT_EQ(ability.values.at("damage"), 0.5f);
    EXPECT_EQ(ability.values.at("radius"), 2);
    EXPECT_EQ(ability.value, 0);

    // A name given twice is an error; the later value doesn't quietly win.
    ability.valueStr = "a:1, a:2";
    EXPECT_THROW(ability.Init(), Runtime::ArgumentError);
}

TEST(StageRewardResource, ListsItsAwardsInOrder) {
    StageRewardResource reward;
    reward.credits = 10;
    reward.bonusesStr = "COINS:50;EXPERIENCE:5";
    reward.Init();
    // The credits field gives the first award, then the parts of the text follow in their order.
    ASSERT_EQ(reward.awards.size(), 3u);
    EXPECT_EQ(reward.awards[0]->awardKind, AwardKindEnum::CREDITS);
    EXPECT_EQ(reward.awards[1]->count, 50);
    EXPECT_EQ(reward.awards[2]->awardKind, AwardKindEnum::EXPERIENCE);

    for (const char* wrong : {"COINS", "coins:1", "COINS:many"}) {
        StageRewardResource bad;
        bad.bonusesStr = wrong;
        EXPECT_THROW(bad.Init(), Runtime::Error) << wrong;
    }
}

TEST(FortuneWheelResource, RecognisesTheServersReward) {
    FortuneWheelResource sector;
    sector.rewardType = Korvath::Services::FortuneWheelReward::Coins;
    sector.value = 100;
    Generated::Korvath::Messages::Structures::GenericAwardStructure award;
    award.count = 100;
    award.awardKind = AwardKindEnum::COINS;
    // The wheel and the server name kinds in different enums, so Coins has to be matched to COINS.
    EXPECT_TRUE(sector.IsSameReward(award));
    award.awardKind = AwardKindEnum::CREDITS;
    EXPECT_FALSE(sector.IsSameReward(award));
    EXPECT_EQ(sector.Clone()->value, 100);
}

TEST(ABTestGroup, SurvivesItsTextForm) {
    EXPECT_EQ(ABTestGroup::RestoreFromString("."), ABTestGroup::Idle);
    EXPECT_TRUE(ABTestGroup::RestoreFromString(".")->IsIdle());
    const auto group = ABTestGroup::RestoreFromString("test.A");
    EXPECT_EQ(*group, ABTestGroup("test", "A"));
    EXPECT_TRUE(group->IsTestName("TEST"));
    EXPECT_EQ(ABTestGroup::SerializeToString(group), "test.A");
    // The blank at the end belongs to the name; if it were trimmed, the restored group would
    // differ.
    const ABTestGroup blank("test", "A ");
    EXPECT_EQ(*ABTestGroup::RestoreFromString(blank.SerializeToString()), blank);
    EXPECT_TRUE(ABTestGroup::SerializeToString(nullptr) == nullptr);
    // The text needs exactly one dot. Even the idle group is written ".", so an empty text stands
    // for no group.
    for (const char* wrong : {"a.b.c", "ab", ""}) EXPECT_FALSE(ABTestGroup::RestoreFromString(wrong)) << wrong;
}

TEST(ABTestResource, FindsGroupsWithoutRegardToCase) {
    ABTestResource test;
    test.groups = {"HERO1", "None"};
    EXPECT_EQ(test.IndexOfGroup("none"), 1);
    EXPECT_EQ(test.IndexOfGroup("HERO2"), -1);
}
