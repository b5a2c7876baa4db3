/*
 * Checks the rules by which the client counts pass tiers, milestones, fusable items and idle time
 * and picks between popups, without a server. The first four tests set up a season, a reward or
 * the profile by hand and ask a controller or a function what follows from it. The profile is the
 * one in GameRegister, so a change to it shows in the controller's next answer. Idle time is fed
 * with made-up answers through MainConnection, and popups are watched while the probe lets time
 * pass. Within a test the order counts, since later checks build on what earlier ones left behind.
 */
#include <gtest/gtest.h>

#include "../common/PlayTest.h"
#include "../data/GameData.h"
#include "data/Progress.h"
#include "features/dao/SavePointDao.h"
#include "features/equipment/FuseEquipmentController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/ConcurrentPopupCollisionController.h"
#include "features/rewards/StageRewardController.h"
#include "features/rewards/TimeRewardController.h"
#include "network/MainConnection.h"
#include "protocol/Awards.h"
#include "protocol/BattlePass.h"
#include "protocol/Items.h"
#include "protocol/Json.h"
#include "protocol/Profile.h"
#include "protocol/Rewards.h"
#include "runtime/system/Preferences.h"

using namespace Korvath::Network::Controllers;
using Generated::Korvath::Messages::Server::TimeRewardStateResponse;
using Generated::Korvath::Model::EquipmentItem;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::Common::CurrencyType;
using Korvath::Rewards::BattlePassGrade;
using Korvath::Rewards::BattlePassStructure;
using Korvath::Rewards::BattleSeason;
using Quorvane::Serialization::fromJson;

namespace {

class RewardRules : public GameData {
protected:
    RewardRules() { initialize(); }
    static Korvath::Model::UserProfile& profile() { return *GameRegister::Get<Korvath::Model::UserProfile>(); }
};

TEST_F(RewardRules, APassCountsItsTiers) {
    BattlePassController pass;
    EXPECT_EQ(pass.GetUnlockedTiersCount(), 0) << "before anything is known";
    EXPECT_EQ(pass.GetAwailableAwards(), 0);
    EXPECT_FALSE(pass.checkBattlePassAndSeason());
    pass.InitBattleSeason(fromJson<BattleSeason>(R"({"id":"s","tiers":[{"amount":10},{"amount":20},{"amount":30}]})"));
    // A season without a pass is enough to ask about awards, and even the first base award is
    // locked then.
    EXPECT_TRUE(pass.IsAwardLocked(0, BattlePassGrade::BASE));

    // Progress pays for the tiers in order, and the rest counts towards the next one. Of 25 the
    // first tier takes 10, and the other 15 leave 5 of the second tier's 20 to go, which is 15 /
    // 20 = 0.75. Exactly 10 finishes the first tier, and after the last tier nothing remains and
    // the relative progress is 1.
    const struct {
        const char* pass;
        int32_t finished, remaining;
        float relative;
        bool complete;
        int32_t awards;
    } cases[] = {
        {R"({"seasonId":"s","taskProgress":0})", 0, 10, 0, false, 0},
        {R"({"seasonId":"s","taskProgress":10})", 1, 20, 0, false, 1},
        {R"({"seasonId":"s","taskProgress":25})", 1, 5, 0.75f, false, 1},
        {R"({"seasonId":"s","taskProgress":60})", 3, 0, 1, true, 3},
        {R"({"seasonId":"s","taskProgress":30,"grade":1,"awardsTaken":"AQ=="})", 2, 30, 0, false, 3},
        {R"({"seasonId":"t","taskProgress":60,"grade":2,"awardsTaken":"BwU="})", 3, 0, 1, true, 4},
    };
    for (const auto& expected : cases) {
        pass.InitBattlePass(fromJson<BattlePassStructure>(expected.pass));
        EXPECT_EQ(pass.GetUnlockedTiersCount(), expected.finished) << expected.pass;
        EXPECT_EQ(pass.GetRemainingAmountForNextTier(), expected.remaining) << expected.pass;
        EXPECT_EQ(pass.GetRelativeProgress(), expected.relative) << expected.pass;
        EXPECT_EQ(pass.IsTaskComplete(), expected.complete) << expected.pass;
        EXPECT_EQ(pass.GetAwailableAwards(), expected.awards) << expected.pass;
    }
    // The checks from here on look at the pass of the last case, so that row has to stay last.
    EXPECT_FALSE(pass.checkBattlePassAndSeason()) << "the pass of another season";
    EXPECT_TRUE(pass.IsAwardTaken(1, BattlePassGrade::GOLD));
    EXPECT_FALSE(pass.IsAwardTaken(1, BattlePassGrade::SILVER));
}

TEST_F(RewardRules, EqualAwardsOfAPassAreAddedUp) {
    // The null among the awards and the null between the two rewards have to be skipped without
    // ending the count.
    const auto reward = fromJson<Generated::Korvath::Battlepass::Model::BattlePassReward>(
        R"({"awards":[{"awardKind":2,"count":100},null,{"awardKind":8,"count":1,"itemId":8000},)"
        R"({"awardKind":7,"count":2,"itemId":6000},{"awardKind":7,"count":2,"itemId":6001}]})");
    std::string stacked;
    for (const auto& award : Korvath::Rewards::StackAwards({reward, nullptr, reward}))
        stacked += Runtime::format("{0}*{1} ", Runtime::nameOf(award->awardKind), award->count);
    // Coins add up to 200 and scrolls only with their own item, 2 + 2 for 6000 and again for 6001,
    // while equipment is never joined. An award keeps the place where it first appeared, so the
    // second piece of equipment comes last.
    EXPECT_EQ(stacked, "COINS*200 EQUIPMENT*1 SCROLL*4 SCROLL*4 EQUIPMENT*1 ");
    EXPECT_EQ(reward->awards[0]->count, 100) << "the server's answer stays as it came";
}

TEST_F(RewardRules, MilestonesWaitOnceTheyAreReached) {
    const StageRewardController controller;
    const auto& milestones = manager.GetStageRewardResources();
    const auto& second = *milestones.at(205);
    const struct {
        int32_t chapter, progress;
        bool available;
    } cases[] = {{1, 99, false}, {2, 4, false}, {2, 5, true}, {3, 0, true}};
    for (const auto& [chapter, progress, available] : cases) {
        profile().SetCurrentChapter(chapter);
        profile().SetChapterProgress(progress);
        EXPECT_EQ(controller.IsAvailableReward(second), available) << chapter << " " << progress;
    }
    // The last case leaves chapter 3 with progress 0. Milestone 205 is reached there too, but the
    // earliest one not yet taken is offered.
    EXPECT_EQ(controller.GetAvailableReward(), milestones.begin()->second);
    EXPECT_EQ(controller.GetNextReward()->id, 305);
    profile().SetStageRewardTaken({second.id});
    EXPECT_FALSE(controller.IsAvailableReward(second));
    // Past the last milestone there is no next one, so a caller has to expect null.
    profile().SetCurrentChapter(99);
    EXPECT_EQ(controller.GetNextReward(), nullptr);
}

TEST_F(RewardRules, ThreeOfAKindCanBeFused) {
    const FuseEquipmentController controller;
    const auto add = [&](CurrencyType kind, int count) {
        for (int i = 0; i < count; ++i) profile().AddBackpack(makeShared<EquipmentItem>(kind, 1));
    };
    const auto canFuse = [&](CurrencyType kind) { return controller.CanFuse(EquipmentItem(kind, 1)); };
    add(CurrencyType::AXE, 1);
    add(CurrencyType::KNIFE, 2);
    add(CurrencyType::AXE_LEGENDARY, 3);
    // A number that is no known kind must be refused, though three of it are there.
    add(static_cast<CurrencyType>(12345), 3);
    // These axes have level 5 and the one in the backpack has level 1, so levels needn't match for
    // the three to count together.
    for (const int32_t hero : {1, 2})
        profile().SetEquipment(hero, Korvath::Common::EquipmentType::WEAPON,
                               makeShared<EquipmentItem>(CurrencyType::AXE, 5));
    EXPECT_TRUE(canFuse(CurrencyType::AXE)) << "one in the backpack and one with each hero";
    EXPECT_FALSE(canFuse(CurrencyType::KNIFE));
    EXPECT_FALSE(canFuse(CurrencyType::AXE_LEGENDARY));
    EXPECT_FALSE(canFuse(static_cast<CurrencyType>(12345)));
    EXPECT_TRUE(controller.HasItemsToFuse());
    // The first item is the axe added above. Two axes are left, and the three legendary ones and
    // the three unknown ones still don't count.
    profile().GetBackpack().erase(profile().GetBackpack().begin());
    EXPECT_FALSE(controller.HasItemsToFuse());
}

class IdleTime : public PlayTest {
protected:
    // Hands an answer to the connection as if it had arrived from the network.
    static void tell(int32_t seconds, int32_t errCode = 0) {
        const auto state = makeShared<TimeRewardStateResponse>();
        state->rewardedTime = seconds;
        state->errCode = errCode;
        GameRegister::Get<Korvath::Network::MainConnection>()->HandleResponse(state, {}, {});
    }
};

TEST_F(IdleTime, GathersUpToItsLimit) {
    auto& controller = *GameRegister::Get<TimeRewardController>();
    controller.Init();
    EXPECT_EQ(controller.TimeRewardFactor(), 0);
    EXPECT_EQ(controller.GetMaxTimeRewardValue(), 43200);
    tell(40000, 1);
    EXPECT_EQ(controller.TimeRewardFactor(), 0) << "a refusal";
    // One second less than half of the limit, 43200 / 2 = 21600, isn't enough for the popup.
    tell(21599);
    EXPECT_FALSE(controller.GetReadyToShowPopupOnStartup());
    tell(50000);
    EXPECT_EQ(controller.TimeRewardFactor(), 1);
    EXPECT_FALSE(controller.GetReadyToShowPopupOnStartup()) << "decided by the first answer";
    // The factor follows the limit at once, without a new answer: 50000 / 100000.
    controller.ChangeMaxTimeRewardValue(100000);
    EXPECT_EQ(controller.TimeRewardFactor(), 0.5f);

    GameRegister::reset();  // the next start
    // The old reference is of no use after the reset. The factor is still a half before any
    // answer, so both the gathered time and the raised limit outlast the register.
    auto& later = *GameRegister::Get<TimeRewardController>();
    later.Init();
    EXPECT_EQ(later.TimeRewardFactor(), 0.5f);
    tell(50000);
    EXPECT_TRUE(later.GetReadyToShowPopupOnStartup());
}

class PopupArbitration : public PlayTest {
protected:
    // The flag is held by reference and read when the popups are compared, so pass a variable that
    // lives until then, not a temporary.
    void put(const std::string& name, int32_t priority, const bool& ready, int32_t delay = 0) {
        controller.PutPopup(
            ConcurrentPopupCollisionController::GROUP_STARTUP, priority, [this, name] { shown += name; },
            [&ready] { return ready; }, delay);
    }

    ConcurrentPopupCollisionController controller;
    std::string shown;
};

TEST_F(PopupArbitration, ShowsOneOfTwo) {
    bool yes = true, no = false;
    put("a", 2, yes);
    EXPECT_EQ(shown, "") << "alone";
    put("b", 5, yes);
    EXPECT_EQ(shown, "b");
    put("c", 1, yes);
    EXPECT_EQ(shown, "b") << "the first two are over";
    put("d", 1, yes);
    EXPECT_EQ(shown, "bc") << "of equals the earlier one";

    // Whoever isn't ready is waited for, or stays.
    put("e", 2, no);
    put("f", 1, no);
    put("g", 1, yes);
    EXPECT_EQ(shown, "bcg");
    controller.Init();
    for (const bool inTime : {false, true}) {
        shown.clear();
        bool late = false;
        put("slow", 2, late, 5);
        put("quick", 1, yes);
        // The delay of 5 seconds gives the slow one time to become ready. At 4.9 nothing is
        // decided yet, and at 5.1 the higher priority wins only if its flag is set by then.
        probe->run(4.9f);
        EXPECT_EQ(shown, "");
        late = inTime;
        probe->run(0.2f);
        EXPECT_EQ(shown, inTime ? "slow" : "quick");
    }
}

}  // namespace
