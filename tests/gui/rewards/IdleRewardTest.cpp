/*
 * Follows the coins that gather over time, from the treasure button on the map through the popup
 * to the balance in the profile. Most tests put the server ahead by some seconds, open the popup
 * through show(), read the amounts from its labels, tap a button and compare the profile with what
 * was read. The labels therefore have to be read before the tap. What is told to the server, such
 * as "hold" or "drop", has to come before the request that it is meant to meet.
 */
#include "../HomeSession.h"
#include "features/economy/SpendMoneyController.h"
#include "features/rewards/TimeRewardController.h"
#include "protocol/Awards.h"
#include "protocol/Rewards.h"

namespace {

constexpr const char* POPUP = "Menu/IdleReward";
// A std::string, unlike POPUP, so that the rest of a path can be appended to it with a plain +.
const std::string PANEL = "Menu/IdleReward/Panel";

struct IdleReward : HomeSession {
    // The seconds come on top of what has gathered since the last time it was taken. After the
    // popup is up, 0.4 s more pass before a test reads or taps in it.
    void show(int seconds) {
        server.tell("ahead " + std::to_string(seconds));
        tap("Menu/Tabs/Map/Content/Sides/Left/Treasure");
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
    // 36000 s are 10 hours and 00 minutes. The seconds are left out of the comparison because they
    // run on while the popup opens.
    EXPECT_TRUE(before.starts_with(say("{TotalPlaytime} 10 {HoursShort} 00 {MinutesShort}"))) << before;
    probe->run(2);
    EXPECT_NE(time(), before);
    // Both are read directly before the tap, with no frame between them, since the amount may
    // still grow.
    const int32_t owned = profile().GetCoins(), told = coins();
    // 36000 s are 600 minutes, so this asks for one coin a minute at the least.
    EXPECT_GE(told, 600);
    ASSERT_TRUE(probe->tap(PANEL + "/Take"));
    expectClosed();
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), owned + told);
    expectSameAsServer("the idle hours");

    // 90000 s are 25 hours, more than the 12 that are kept. At that limit the seconds stand at 00
    // too, so here they can be compared, and two more seconds must change nothing.
    show(90000);
    const std::string most = say("{TotalPlaytime} 12 {HoursShort} 00 {MinutesShort} 00 {SecondsShort}");
    EXPECT_TRUE(time().starts_with(most)) << time();
    probe->run(2);
    EXPECT_TRUE(time().starts_with(most)) << "no more is kept";
}

TEST_F(IdleReward, NamesWhatPatienceBringsInAMinute) {
    play(1, 5, 100000);  // to a level that may learn much
    receive("COINS:10000000");
    // BuyTalent is not told which talent to buy, so one is bought after the other until
    // TIME_REWARD has been among them. Each purchase is awaited before the level is looked at
    // again.
    while (profile().GetTalentLevelByType(Korvath::Common::TalentType::TIME_REWARD) == 0) {
        bool learned = false;
        the<Korvath::Network::Controllers::SpendMoneyController>().BuyTalent([&](auto, auto) { learned = true; });
        ASSERT_TRUE(until([&] { return learned; }));
    }
    show(36000);
    const std::string rate = text(PANEL + "/Income/Coins/Text").substr(1);
    // The popup stood for 600 minutes: a rate of 1.25 would have to go with 750 coins. The
    // tolerance of 1 leaves room for rounding.
    EXPECT_NEAR(std::stof(rate) * 600, static_cast<float>(coins()), 1) << rate;
    // A rate rounded to whole coins could be wrong by half a coin a minute, which makes 300 in
    // these 600 minutes.
    EXPECT_NE(rate.find('.'), rate.npos);
}

// Coins gather all the time, so it would nearly always move.
TEST_F(IdleReward, StandsStillAsLongAsAMilestoneWaits) {
    const std::string side = "Menu/Tabs/Map/Content/Sides/Left/";
    show(3600);
    tap(PANEL + "/Close", 1);
    // The run to stage 5 in beAtHome() has already reached a milestone that nobody has taken.
    ASSERT_TRUE(shown(side + "Rewards/Button/Badge"));
    // Watches for up to 3 s whether the icon grows beyond 1.1 of its size, so a false answer means
    // that it stayed below that all the while.
    const auto moves = [&](const std::string& icon) {
        return probe->runUntil([&] { return probe->object(side + icon)->localScale().x > 1.1f; }, 3);
    };
    EXPECT_TRUE(moves("Rewards/Button/Icon"));
    EXPECT_FALSE(moves("Treasure/Icon"));
}

TEST_F(IdleReward, ShowsHowRareAnItemIs) {
    auto& treasure = the<Korvath::Network::Controllers::TimeRewardController>();
    // Changes the first award each time a state arrives, so that the popup has an item to show
    // without the server giving one. It has to be added before show() asks for the state.
    treasure.OnStateChanged.add([&](bool) {
        auto& axe = *treasure.GetState()->awards.at(0);
        axe.awardKind = Generated::Korvath::Common::AwardKindEnum::EQUIPMENT;
        axe.itemId = static_cast<int32_t>(Korvath::Common::CurrencyType::AXE_GREAT);
        axe.count = 1;
    });
    show(3600);
    EXPECT_EQ(probe->read(PANEL + "/Rewards/1/Back", "Runtime.Image.picture").toText(), "offer_item_GREAT");
    // text() does not ask whether the label is enabled, so that is checked apart from what it
    // says.
    EXPECT_TRUE(probe->object(PANEL + "/Rewards/1/Count")->get<Runtime::Text>()->enabled());
    EXPECT_EQ(text(PANEL + "/Rewards/1/Count"), "x1");
}

TEST_F(IdleReward, IsDoubledForCrystalsOrGrowsByAVideo) {
    // 43200 s are the full 12 hours, so the coins no longer grow between the reading and the tap.
    show(43200);
    const int32_t price = std::stoi(text(PANEL + "/Bonus/Crystals/Label"));
    EXPECT_EQ(text(PANEL + "/Bonus/Crystals/Description"), say("{Coins} x2"));
    // One crystal too few: the tap must neither buy anything nor close the popup.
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
    const std::string bonus = text(PANEL + "/Bonus/Video/Texts/Gives");
    const std::string more = say("{Coins} +");
    ASSERT_TRUE(bonus.starts_with(more));
    ASSERT_TRUE(probe->tap(PANEL + "/Bonus/Video"));
    closeRewards();
    // The label reads like "Coins +360"; what follows the common beginning is the number that
    // comes on top of the coins in the cell.
    EXPECT_EQ(profile().GetCoins(), owned + told + std::stoi(bonus.substr(more.size())));
    expectSameAsServer("the video's coins");
}

// Left open for a night: the machine slept, and what the game asked first in the morning got lost.
TEST_F(IdleReward, ShowsWhatHasGatheredMeanwhile) {
    constexpr int NIGHT = 28800;
    show(0);
    EXPECT_FALSE(shown(PANEL + "/Rewards/1"));
    // The server moves on by 8 hours, the next exchange with it is lost, and the game gets a
    // single frame as long as the night. The popup can show the coins only if it asks again by
    // itself.
    server.tell("ahead " + std::to_string(NIGHT));
    server.tell("drop");
    probe->app().frameAfter(NIGHT);
    ASSERT_TRUE(until([&] {
        // Checked on every round of the wait, as a spinner that shows only briefly would be missed
        // afterwards.
        EXPECT_FALSE(shown("Dialogs/Spinner")) << "he has asked for nothing";
        return shown(PANEL + "/Rewards/1");
    }));
    const int32_t owned = profile().GetCoins(), told = coins();
    ASSERT_TRUE(probe->tap(PANEL + "/Take"));
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), owned + told);
    // Long enough for a later question or answer to come, which must not open the popup again.
    probe->run(100);
    settle();
    EXPECT_FALSE(shown(POPUP));
    expectSameAsServer("the night");
}

TEST_F(IdleReward, CostsWhatTheServerTakesThoughMoreHasGathered) {
    profile().SetCredits(100);
    show(7200);
    const std::string price = text(PANEL + "/Bonus/Crystals/Label");
    // With the 2 hours from before this makes 12, so the price on the label is out of date. What
    // the server says is held back until the tap is done.
    server.tell("ahead 36000");
    server.tell("hold");
    probe->run(61);
    ASSERT_TRUE(probe->tap(PANEL + "/Bonus/Crystals"));
    server.tell("release");
    closeRewards();
    // More than the label's price must be gone, as the server charges for all 12 hours.
    EXPECT_LT(profile().GetCredits(), 100 - std::stoi(price));
    expectSameAsServer("doubled coins");
}

TEST_F(IdleReward, GrowsOnTheMapFromRunToRun) {
    const std::string treasure = "Menu/Tabs/Map/Content/Sides/Left/Treasure";
    EXPECT_FALSE(shown(treasure + "/Coins/1"));
    // 12000 s are 3 hours 20 minutes and bring the first coins. Twice that is 6 hours 40 minutes,
    // beyond half of the 12 hours, and brings the second. The map hears of it because play()
    // syncs.
    server.tell("ahead 12000");
    play(1, 3);
    EXPECT_TRUE(shown(treasure + "/Coins/1"));
    EXPECT_FALSE(shown(treasure + "/Coins/2"));
    server.tell("ahead 12000");
    play(1, 4);
    EXPECT_TRUE(shown(treasure + "/Coins/2")) << "also beyond half of it";

    // After a new start the badge can come only from what the check-in brings.
    start();
    awaitCheckIn();
    ASSERT_TRUE(until([&] { return shown(treasure + "/Badge"); }));
    play(1, 5);
    EXPECT_TRUE(shown(treasure + "/Badge")) << "half of it still waits";
}

// Else a hurried finger begins a run behind it, or asks twice.
TEST_F(IdleReward, KeepsAllTouchesUntilItOpens) {
    for (const int32_t hero : {1, 2}) {
        profile().SetCurrentHero(hero);
        for (int answers = 0; answers < 2; ++answers) server.tell("delay 100");
        ASSERT_TRUE(probe->tap("Menu/Tabs/Map/Content/Sides/Left/Treasure"));
        ASSERT_TRUE(until([&] {
            // Tried on each round until the popup is there; a single tap that gets through to Play
            // fails the test.
            EXPECT_FALSE(probe->tap("Menu/Tabs/Map/Content/Play")) << "hero " << hero;
            return shown(POPUP);
        }));
        server.tell("forget");
        tap(PANEL + "/Close");
        expectClosed();
    }
}

TEST_F(IdleReward, OffersNoBonusThatIsWorthNothing) {
    // Two minutes bring so little that neither bonus would add anything.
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
    // A state that comes unasked, after the question was lost, must not open the popup late.
    server.tell("send TimeRewardStateResponse {\"rewardedTime\":600}");
    settle();
    probe->run(1);
    EXPECT_FALSE(shown(POPUP)) << "nobody has asked any more";
}

}  // namespace
