/*
 * Plays the battle pass window against the test server: opening it from the map, claiming awards,
 * buying passes and tiers, and what happens when answers fail, get lost or arrive in another
 * season. The fixture feeds awards to the player, has the controller read the pass again and then
 * works the window by taps on object paths. How the server shall behave has to be told before the
 * tap that sends the request. Results are compared on several sides: the labels, the controller
 * and what the server holds.
 */
#include "HomeSession.h"
#include "data/ServerTimeSynchronization.h"
#include "features/rewards/BattlePassController.h"
#include "gui/battlepass/BattlePassWindow.h"
#include "gui/menu/MainMenu.h"
#include "protocol/BattlePass.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "windows/AppMenu.h"

namespace {

using Generated::Korvath::Battlepass::Model::BattlePassTier;
using Korvath::makeShared;
using Korvath::Network::Controllers::BattlePassController;
using Korvath::Rewards::BattlePassStructure, Korvath::Rewards::BattleSeason;

class SeasonScreen : public HomeSession {
protected:
    // The pass is read again after the awards, so that progress or a pass among them reaches the
    // controller before a test goes on.
    void give(const std::string& awards) {
        receive(awards);
        GameRegister::Get<BattlePassController>()->RefreshBattlePassInfo();
        settle();
    }
    // Opens the season from the map.
    void open() {
        // ASSERT_TRUE leaves the function when the time runs out, which it can do only in one that
        // returns nothing.
        ASSERT_TRUE(until([&] { return probe->visible(SEASON); }));
        tap(SEASON);
        ASSERT_TRUE(until([&] { return probe->visible(WINDOW); }));
        probe->run(1);
    }
    // A part of a row in view.
    std::string row(int tier, const std::string& part) {
        // Rows are found by the number they show, not by their place in the list. Each call names
        // the active rows afresh after their Number label, so the path holds only as long as the
        // row keeps its number. A tier that no active row shows gives a path that leads nowhere.
        const std::string name = "Tier " + std::to_string(tier);
        for (auto* row : probe->object(WINDOW + "/Panel/Road/Tiers")->children())
            if (auto* number = row->child("Number"); number && row->active())
                row->setName("Tier " + number->get<Runtime::Text>()->text());
        return WINDOW + "/Panel/Road/Tiers/" + name + "/" + part;
    }
    int claims() {
        // Splitting at the request's name gives one piece more than there are requests: two
        // requests make three pieces.
        return static_cast<int>(Runtime::split(server.tell("received"), "BattlePassRewardRequest").size()) - 1;
    }

    const std::string SEASON = "Menu/Tabs/Map/Content/Sides/Left/Season";
    // HEAD and UNLOCK are built from WINDOW, and members are initialised in the order of their
    // declaration, so it must stay above them.
    const std::string WINDOW = "Menu/BattlePass", OFFER = "Menu/BuyBattlePass";
    const std::string HEAD = WINDOW + "/Panel/Head/Middle/";
    const std::string UNLOCK = WINDOW + "/Panel/Road/Tiers/UnlockTier";
    BattlePassController& pass = *GameRegister::Get<BattlePassController>();
};

TEST_F(SeasonScreen, ANewcomerSeesWhatCouldBe) {
    open();
    picture("season-new");
    EXPECT_FALSE(probe->object(HEAD + "TakeAll")->get<Runtime::Button>()->interactable());
    tap(row(1, "Base"));
    EXPECT_FALSE(probe->visible(OFFER)) << "only the tier is missing";
    // The price is read in a language that writes a decimal comma. English is set back before the
    // next picture is taken.
    Runtime::Localisation::setLanguage("German");
    tap(row(2, "Gold"));
    EXPECT_TRUE(probe->visible(OFFER));
    EXPECT_EQ(text(OFFER + "/Panel/Passes/Gold/Buy/Label"), "9,99 $");
    Runtime::Localisation::setLanguage("English");
    picture("passes");
    tap(OFFER + "/Panel/Passes/Gold/Buy");
    EXPECT_FALSE(probe->visible(OFFER));
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    ASSERT_TRUE(until([&] { return !probe->visible(HEAD + "Gold"); })) << "the window follows the new pass";
    tap(row(2, "Gold"));
    EXPECT_FALSE(probe->visible(OFFER)) << "there is none better";
    tap(HEAD + "Close");
    EXPECT_FALSE(probe->visible(WINDOW));
    EXPECT_TRUE(probe->visible("Menu/Top"));
}

TEST_F(SeasonScreen, GivesWhatIsReachedOnce) {
    give("SILVER_PASS:1; BATTLE_PASS_PROGRESS:230; CREDITS:500");
    open();
    picture("season");
    EXPECT_EQ(text(HEAD + "Level/Text"), "5");
    server.tell("refuse 16");
    tap(HEAD + "TakeAll");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_TRUE(probe->object(HEAD + "TakeAll")->get<Runtime::Button>()->interactable()) << "he can try again";
    // The list is fetched and dropped here, so that claims() further down counts just what is sent
    // from this point on.
    server.tell("received");
    tap(row(5, "Base"));
    closeRewards();
    // Five tiers with a base and a silver award each make ten, and one has been taken.
    EXPECT_EQ(pass.GetAwailableAwards(), 9);
    EXPECT_TRUE(probe->object(HEAD + "TakeAll")->get<Runtime::Button>()->interactable());
    // The server keeps its answers back while three taps come in. The second tap on the button and
    // the one on a single award fall into the first claim and must not send claims of their own.
    server.tell("hold");
    probe->tap(HEAD + "TakeAll");
    probe->tap(HEAD + "TakeAll");
    probe->tap(row(5, "Silver"));
    probe->run(0.2f);
    server.tell("release");
    ASSERT_TRUE(until([&] { return shown("Dialogs/Rewards"); }));
    EXPECT_FALSE(probe->object(HEAD + "TakeAll")->get<Runtime::Button>()->interactable()) << "it shows behind them";
    closeRewards();
    // One for the base award of tier 5 and one for all the rest.
    EXPECT_EQ(claims(), 2);
    EXPECT_EQ(pass.GetAwailableAwards(), 0);
    picture("season-taken");
    const std::string counter = "Menu/Top/In/Coins/Text";  // hidden, but it counts
    EXPECT_TRUE(until([&] { return text(counter) == std::to_string(profile().GetCoins()); })) << text(counter);
    expectSameAsServer("the season's awards");

    tap(UNLOCK);
    // The button hides while its question is open and has to return after a cancel, or the tier
    // could not be bought later.
    EXPECT_FALSE(probe->visible(UNLOCK));
    tap("Dialogs/MessageBox/Panel/Buttons/Cancel");
    EXPECT_TRUE(until([&] { return probe->visible(UNLOCK); }));
    tap(UNLOCK);
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_TRUE(until([&] { return pass.GetUnlockedTiersCount() == 6; }));
    EXPECT_TRUE(until([&] { return text(HEAD + "Level/Text") == "6"; }));
    expectSameAsServer("a tier for crystals");
    tap(HEAD + "Close");
}

TEST_F(SeasonScreen, ShowsWhatWasTakenThoughItsAnswerGotLost) {
    give("BATTLE_PASS_PROGRESS:230");
    open();
    // The claim is carried out, but its answer doesn't arrive. This is told anew before each of
    // the three requests here.
    server.tell("half");
    tap(row(5, "Base"));
    EXPECT_TRUE(until([&] { return shown(row(5, "Base/Received")); }));
    server.tell("half");
    tap(HEAD + "TakeAll");
    settle();
    settle();
    EXPECT_FALSE(probe->object(HEAD + "TakeAll")->get<Runtime::Button>()->interactable());

    tap(HEAD + "Silver");
    server.tell("half");
    tap(OFFER + "/Panel/Passes/Silver/Buy");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_TRUE(until([&] { return !probe->visible(HEAD + "Silver"); }));
    expectSameAsServer("awards whose answers got lost");
}

TEST_F(SeasonScreen, ShowsWhatCanBeReadOfIt) {
    // The copy gets tiers of its own, and the controller hears of them only through
    // InitBattleSeason.
    const auto season = makeShared<BattleSeason>(*pass.GetBattleSeason());
    // An award with nothing in it, one without a count and one of two parts. The first two show no
    // reward at all, the third shows the count of its first part, and none of them may log an
    // error.
    const std::string awards[] = {"", "COINS", "COINS:50; CREDITS:3"};
    season->tiers = Quorvane::Empty{};
    for (const std::string& text : awards) {
        const auto tier = makeShared<BattlePassTier>();
        tier->amount = 10;
        tier->baseAward = text;
        season->tiers.push_back(tier);
    }
    pass.InitBattleSeason(season);
    open();
    EXPECT_FALSE(probe->visible(row(1, "Base/Reward")));
    EXPECT_FALSE(probe->visible(row(2, "Base/Reward")));
    EXPECT_EQ(text(row(3, "Base/Reward/Count")), "x50");
    EXPECT_EQ(probe->object(WINDOW)->below<Runtime::ScrollArea>()->position().y, 1) << "shorter than its view";

    // The controller was handed this same shared season, so it is enough to empty it here and let
    // the window read it again.
    season->tiers = Quorvane::Empty{};
    menu().battlePassWindow->Init();
    EXPECT_FALSE(probe->visible(UNLOCK));
    EXPECT_EQ(errors(), std::vector<std::string>());
}

TEST_F(SeasonScreen, SellsNoTierOfTheNextSeasonForOneOfThis) {
    give("BATTLE_PASS_PROGRESS:230; CREDITS:500");
    open();
    const int32_t credits = profile().GetCredits();
    // Opens the question for a tier, lets something happen while it stands open, and then says
    // yes. The end of the season is read before that something, so the caller can tell the old
    // season from the next.
    const auto finishTier = [&](const std::function<void(int32_t end)>& meanwhile) {
        tap(UNLOCK);
        meanwhile(pass.GetSeasonEndTime());
        tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    };
    // The next season is known by its later end. The window must then have started over, at level
    // 0 and at the beginning of the road.
    const auto expectNextSeason = [&](int32_t end) {
        ASSERT_TRUE(until([&] { return pass.GetSeasonEndTime() > end && pass.checkBattlePassAndSeason(); }));
        probe->run(1);
        EXPECT_EQ(text(HEAD + "Level/Text"), "0");
        EXPECT_EQ(probe->object(WINDOW)->below<Runtime::ScrollArea>()->position().y, 1) << "the road begins anew";
    };
    int32_t last = 0;
    finishTier([&](int32_t end) {  // it is over, and the next one isn't known yet
        last = end;
        // The server jumps 2592000 seconds, which is 30 days, ahead and then holds its answers,
        // while the client's clock is set just to the end of the season. So the yes comes when the
        // old season is over and the new one has not arrived.
        server.tell("ahead 2592000");
        server.tell("hold");
        the<Korvath::Model::ServerTimeSynchronization>().Init(end);
    });
    server.tell("release");
    expectNextSeason(last);
    // This time the new season is already in the window when the yes to the old question is given.
    finishTier([&](int32_t end) {
        server.tell("ahead 2592000");
        pass.RefreshBattlePassInfo();
        expectNextSeason(end);
    });
    settle();
    // Neither yes may have cost anything or opened a tier.
    EXPECT_EQ(profile().GetCredits(), credits);
    EXPECT_EQ(pass.GetUnlockedTiersCount(), 0);

    // With nothing in between, the same yes does buy: one tier for 60 credits.
    finishTier([](int32_t) {});
    EXPECT_TRUE(until([&] { return text(HEAD + "Level/Text") == "1"; }));
    EXPECT_EQ(profile().GetCredits(), credits - 60);
    expectSameAsServer("a tier of the next season");
}

TEST_F(SeasonScreen, CountsDownWhileItIsOpen) {
    constexpr int HOUR = 3600;
    const int64_t now = the<Korvath::Model::ServerTimeSynchronization>().GetCurrentServerTime();
    // Moves the server to three and a half hours before the end, as 7 * 3600 / 2 is 12600 seconds.
    // The half hour keeps the label at 03 for the little time that opening takes.
    server.tell("ahead " + std::to_string(pass.GetSeasonEndTime() - now - 7 * HOUR / 2));
    sync();
    open();
    settle();
    EXPECT_TRUE(text(HEAD + "TimeLeft").starts_with(say("{SeasonTimeRemaining} 03 {HoursShort}")));
    // An hour in one frame and 61 seconds more leave a bit under two and a half hours, which the
    // label gives as 02.
    probe->app().frameAfter(HOUR);
    probe->run(61);
    EXPECT_TRUE(text(HEAD + "TimeLeft").starts_with(say("{SeasonTimeRemaining} 02 {HoursShort}")));
}

TEST_F(SeasonScreen, ClosesWithTheSeason) {
    open();
    // Hides the member of the same name, hence this->pass for the controller below.
    const auto pass = makeShared<BattlePassStructure>();
    // A pass that belongs to another season must close the window and take its entry off the map,
    // without an error.
    pass->seasonId = "another";
    this->pass.InitBattlePass(pass);
    GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu->battlePassWindow->Init();
    probe->run(1);
    EXPECT_FALSE(probe->visible(WINDOW));
    EXPECT_FALSE(probe->visible(SEASON));
    EXPECT_EQ(errors(), std::vector<std::string>());
}

}  // namespace
