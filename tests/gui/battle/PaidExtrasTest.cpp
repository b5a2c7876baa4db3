/*
 * Plays against a server what can be had after a defeat or at the end of a run: lives for a video,
 * for crystals or from those held, and coins on top of the loot. The constructor brings the game
 * into the fight; fall() and riseBy() then lead through one defeat, finish() and takeBonus()
 * through the results. Some cases tell the server to refuse or lose something, and the word has to
 * reach it before the request is answered.
 */
#include "../../network/GameSession.h"
#include "data/SceneData.h"
#include "game/run/GameContext.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "runtime/base/Time.h"
#include "runtime/widgets/Pointer.h"
#include "scene/GameMaster.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::Game::GameStatus;

// What a server sells to whoever fell, or has come to the end.
class PaidExtras : public GameSession {
protected:
    // ASSERT_TRUE returns and so can't stand in a constructor. If the fight isn't reached, the
    // failure is noted and the test still runs.
    PaidExtras() {
        awaitCheckIn();
        EXPECT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
        receive("CREDITS:1000");
    }

    // Ends with the offer of a life or, once none is left to buy, with the results. Waiting for
    // the offer alone would fail after the third life.
    void fall() {
        stage().gameMaster->ChangeStatus(GameStatus::Lose);
        ASSERT_TRUE(until([&] { return probe->visible(REVIVE + "Revive") || shown("Screens/Results/Popup/Panel"); }));
        probe->run(0.5f);
    }
    void riseBy(const std::string& button) {
        ASSERT_TRUE(probe->tap(REVIVE + button));
        ASSERT_TRUE(until([&] { return stage().gameMaster->status() != GameStatus::Lose; }));
        probe->run(0.5f);
    }
    void lookAwayDuringTheVideo() {
        fall();
        ASSERT_TRUE(probe->tap(REVIVE + "Watch"));
        ASSERT_TRUE(until([&] { return shown("Dialogs/Advertisement"); }));
        probe->pauseApp(true);
    }
    // Starts the game again and confirms the message that comes, so that the next fall() belongs
    // to the same run as the last.
    void closeAndGoOn() {
        start();
        awaitCheckIn();
        tap("Dialogs/MessageBox/Panel/Buttons/Ok");
        ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
    }
    // The 500 coins must be in the profile before the menu is shown, because takeBonus() counts
    // the loot from them.
    void finish() {
        the<Korvath::GUI::Helpers::GuiInstructorController>().FinishTutorial();
        profile().SetRepeatChapterAwardAttempts(1);
        profile().GetSceneData()->coins = 500;
        the<Korvath::GUI::AppMenu>().sceneMenu()->ShowVictoryMenu();
        probe->run(1.5f);
        settle();
    }
    // Both amounts are changes: coins are added and credits taken off. With 370 and 0 the loot
    // must read 870, and with 0 and 0 the bonus just goes away. The old amounts are read before
    // the tap, since it changes them.
    void takeBonus(const std::string& button, int32_t coins, int32_t credits) {
        const int32_t ownCoins = profile().GetCoins(), ownCredits = profile().GetCredits();
        ASSERT_TRUE(probe->tap(BONUS + "/" + button));
        ASSERT_TRUE(until([&] { return !shown(BONUS); }));
        EXPECT_EQ(profile().GetCoins(), ownCoins + coins);
        EXPECT_EQ(profile().GetCredits(), ownCredits - credits);
        EXPECT_EQ(text("Screens/Results/Popup/Panel/Loot/Cells/Coins/Count/Label"), std::to_string(500 + coins));
        expectSameAsServer(button);
    }

    const std::string REVIVE = "Screens/Revive/Panel/Buttons/", BONUS = "Screens/Results/Popup/Panel/Bonus";
    static Korvath::Game::GameContext& stage() { return the<Korvath::Game::GameContext>(); }
};

TEST_F(PaidExtras, WhoRisesInHisAbsenceDoesNotFightAlone) {
    lookAwayDuringTheVideo();
    ASSERT_TRUE(until([&] { return stage().gameMaster->status() != GameStatus::Lose; }));
    EXPECT_TRUE(shown("Screens/Pause"));
    const float time = Runtime::Time::gameTime();
    probe->run(5);
    EXPECT_EQ(Runtime::Time::gameTime(), time);
    probe->pauseApp(false);
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
    probe->run(1);
    EXPECT_EQ(Runtime::Time::scale(), 1);
    EXPECT_FALSE(shown("Screens/Revive"));
}

TEST_F(PaidExtras, WhoIsRefusedALifeInHisAbsenceFindsHisResults) {
    lookAwayDuringTheVideo();
    server.tell("refuse 16");
    EXPECT_TRUE(until([&] { return shown("Screens/Results") || shown("Screens/Pause"); }));
    EXPECT_FALSE(shown("Screens/Pause"));
}

TEST_F(PaidExtras, ThreeLivesOfARunCanBeBoughtTheFirstWithAVideo) {
    const int32_t credits = profile().GetCredits();
    fall();
    EXPECT_EQ(text(REVIVE + "Revive/Label"), "30");
    riseBy("Watch");
    EXPECT_EQ(profile().GetCredits(), credits);
    // Adds up the prices: after the second life 60 are gone, after the third 150. The first would
    // have cost 30, but the video leaves the crystals alone.
    int32_t spent = 0;
    for (const int32_t price : {60, 90}) {
        fall();
        EXPECT_EQ(text(REVIVE + "Revive/Label"), std::to_string(price));
        EXPECT_FALSE(shown(REVIVE + "Watch"));
        riseBy("Revive");
        EXPECT_EQ(profile().GetCredits(), credits - (spent += price));
    }
    fall();
    EXPECT_FALSE(shown(REVIVE + "Revive"));
    EXPECT_TRUE(shown("Screens/Results/Popup/Panel"));
}

// However the first one came: with a video, or from those that he holds.
TEST_F(PaidExtras, ClosingTheGameMakesNoLifeCheaper) {
    for (const bool held : {false, true}) {
        SCOPED_TRACE(held);
        if (held) receive("LIFE:2");
        fall();
        EXPECT_EQ(text(REVIVE + "Revive/Label"), held ? "1" : "30");
        riseBy(held ? "Revive" : "Watch");
        // The game is closed before each further fall, so a count that was lost with it would show
        // as 30 again. Held lives don't help either: two were received, yet 60 is asked after the
        // first.
        for (const char* price : {"60", "90"}) {
            closeAndGoOn();
            fall();
            EXPECT_EQ(text(REVIVE + "Revive/Label"), price);
            EXPECT_FALSE(shown(REVIVE + "Watch"));
            riseBy("Revive");
        }
        the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
        tap("Menu/Tabs/Map/Content/Play");
        ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
    }
}

TEST_F(PaidExtras, CrystalsThatAreBoughtToRiseAreSeenAtOnce) {
    profile().SetCredits(0);
    fall();
    tap(REVIVE + "Revive");
    const std::string shop = "Dialogs/ReducedBank/", balance = shop + "Balance/Credits/Text";
    ASSERT_TRUE(until([&] { return shown(shop + "Shelves/Crystals"); }));
    probe->step();
    EXPECT_EQ(text(balance), "0");
    probe->object(shop + "Shelves/Crystals/Cells")->children().front()->setName("Smallest");
    tap(shop + "Shelves/Crystals/Cells/Smallest/Button");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_TRUE(until([&] { return text(balance) == "80"; }));
}

// Twenty crystals bring 500 coins in the next case, so fifteen would be worth 375. The video gives
// 370.
TEST_F(PaidExtras, AVideoBringsAsManyCoinsAsFifteenCrystals) {
    finish();
    takeBonus("Video", 370, 0);
}

TEST_F(PaidExtras, CrystalsDoubleTheCoins) {
    finish();
    takeBonus("Buy", 500, 20);
}

TEST_F(PaidExtras, WhoStillClicksOnHisFoesBuysNoCoins) {
    finish();
    // The spot is taken while the button can be reached. The menu then opens anew and four clicks
    // fall there early, as from a player who hasn't noticed it.
    const auto buy = Runtime::Touch::reach(*probe->object(BONUS + "/Buy")).value();
    probe->run(1);
    profile().SetRepeatChapterAwardAttempts(1);
    the<Korvath::GUI::AppMenu>().sceneMenu()->victoryMenu->Show({});
    const int32_t credits = profile().GetCredits();
    for (int click = 0; click < 4; ++click) tapAt(buy, 0.3f);
    settle();
    EXPECT_EQ(profile().GetCredits(), credits);
    EXPECT_TRUE(shown(BONUS));
}

TEST_F(PaidExtras, CoinsWhoseAnswerGotLostAreSeenAllTheSame) {
    finish();
    server.tell("half");
    takeBonus("Video", 370, 0);
}

// Nor has the profile come that would have told.
TEST_F(PaidExtras, NobodyWatchesAVideoForCoinsThatHeHasAlready) {
    finish();
    const int32_t coins = profile().GetCoins(), credits = profile().GetCredits();
    for (const char* lost : {"half", "drop"}) server.tell(lost);
    ASSERT_TRUE(probe->tap(BONUS + "/Buy"));
    // Video is tapped at every look until the bonus goes. The purchase has counted on the server,
    // so the amounts must be those of Buy, and no rewarded video may have been asked for.
    ASSERT_TRUE(until([&] {
        probe->tap(BONUS + "/Video");  // once it reacts again
        return !shown(BONUS);
    }));
    EXPECT_EQ(toJson(probe->record("sdk")).find("ads.rewarded"), std::string::npos);
    EXPECT_EQ(text("Screens/Results/Popup/Panel/Loot/Cells/Coins/Count/Label"), "1000");
    EXPECT_EQ(profile().GetCoins(), coins + 500);
    EXPECT_EQ(profile().GetCredits(), credits - 20);
}

TEST_F(PaidExtras, CoinsThatTheServerRefusesAreOfferedNoLonger) {
    finish();
    server.tell("refuse 37");
    takeBonus("Buy", 0, 0);
}

// The server still takes the run before it for the last one.
TEST_F(PaidExtras, ARunWhoseCheckInWasLostIsRepeatedOnceTheServerKnowsOfIt) {
    const auto earlier = Quorvane::makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
    earlier->chapter = earlier->heroId = 1;
    // An amount far from 500, so a bonus reckoned from this run instead of the finished one would
    // show.
    earlier->coins.push_back(30'000);
    the<Korvath::Dao::ChapterRunDao>().Append(earlier);
    sync();
    server.tell("drop");
    finish();
    const auto before = belongings();
    for (const char* button : {"/Buy", "/Video"}) {
        server.tell("drop");
        ASSERT_TRUE(probe->tap(BONUS + button));
        // Each attempt has to end before the next word to the server, or the drop could hit the
        // wrong request.
        settle();
        EXPECT_EQ(belongings(), before);
        EXPECT_FALSE(probe->object("Dialogs/Toasts")->children().empty()) << "he learns why";
        EXPECT_EQ(toJson(probe->record("sdk")).find("ads.rewarded"), std::string::npos) << "no video for nothing";
    }
    takeBonus("Buy", 500, 20);
}

}  // namespace
