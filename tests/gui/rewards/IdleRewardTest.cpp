#include "../HomeSession.h"
#include "features/rewards/TimeRewardController.h"
#include "protocol/Rewards.h"

namespace {

constexpr const char* POPUP = "Menu/IdleReward";
const std::string PANEL = "Menu/IdleReward/Panel";

struct IdleReward : HomeSession {
    void show(int seconds) {
        server.tell("ahead " + std::to_string(seconds));
        ASSERT_TRUE(tap("Menu/Tabs/Map/Content/Sides/Left/Treasure"));
        ASSERT_TRUE(until([&] { return shown(POPUP); }));
        probe->run(0.4f);
    }
    // As the popup's cell says it.
    int32_t coins() const { return std::stoi(text(PANEL + "/Rewards/1/Count").substr(1)); }
    std::string time() const { return text(PANEL + "/Time/Text"); }
    void expectClosed() {
        EXPECT_TRUE(until([&] { return !shown(POPUP); }));
    }
};

TEST_F(IdleReward, GrowsUntilItIsTaken) {
    show(36000);
    const std::string before = time();
    EXPECT_TRUE(before.starts_with("Collected in 10 h 00 m")) << before;
    probe->run(2);
    EXPECT_NE(time(), before);
    const int32_t owned = profile().GetCoins(), told = coins();
    EXPECT_GE(told, 600);
    ASSERT_TRUE(probe->tap(PANEL + "/Take"));
    expectClosed();
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), owned + told);
    expectSameAsServer("the idle hours");

    show(90000);
    EXPECT_TRUE(time().starts_with("Collected in 12 h 00 m 00 s")) << time();
    probe->run(2);
    EXPECT_TRUE(time().starts_with("Collected in 12 h 00 m 00 s")) << "no more is kept";
}

TEST_F(IdleReward, IsDoubledForCrystalsOrGrowsByAVideo) {
    show(43200);
    const int32_t price = std::stoi(text(PANEL + "/Bonus/Crystals/Label"));
    EXPECT_EQ(text(PANEL + "/Bonus/Crystals/Description"), "Coins x2");
    profile().SetCredits(price - 1);
    ASSERT_TRUE(probe->tap(PANEL + "/Bonus/Crystals"));
    probe->run(1);
    EXPECT_TRUE(shown(POPUP)) << "he can still take it without";
    profile().SetCredits(100);

    int32_t owned = profile().GetCoins(), told = coins();
    ASSERT_TRUE(probe->tap(PANEL + "/Bonus/Crystals"));
    expectClosed();
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), owned + 2 * told);
    EXPECT_EQ(profile().GetCredits(), 100 - price);
    expectSameAsServer("the doubled coins");

    show(43200);
    owned = profile().GetCoins(), told = coins();
    const std::string bonus = text(PANEL + "/Bonus/Video/Description");
    ASSERT_TRUE(bonus.starts_with("Coins +"));
    ASSERT_TRUE(probe->tap(PANEL + "/Bonus/Video"));
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), owned + told + std::stoi(bonus.substr(7)));
    expectSameAsServer("the video's coins");
}

TEST_F(IdleReward, OffersNoBonusThatIsWorthNothing) {
    show(120);
    EXPECT_FALSE(probe->object(PANEL + "/Bonus/Crystals")->active());
    EXPECT_FALSE(probe->object(PANEL + "/Bonus/Video")->active());
    ASSERT_TRUE(probe->tap(PANEL + "/Close"));
    expectClosed();

    server.tell("drop");
    ASSERT_TRUE(probe->tap("Menu/Tabs/Map/Content/Sides/Left/Treasure"));
    settle();
    probe->run(1);
    EXPECT_FALSE(shown(POPUP)) << "nobody has told what there is";
    server.tell("send TimeRewardStateResponse {\"rewardedTime\":600}");
    settle();
    probe->run(1);
    EXPECT_FALSE(shown(POPUP)) << "nobody has asked any more";
}

}  // namespace
