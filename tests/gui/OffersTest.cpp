/*
 * Plays the offer windows of the menu against a test server and compares what the player sees with
 * what the server received and the profile holds. Two fixtures build on HomeSession: one pushes
 * first payment offers into their popup, the other special offers. A third starts from the boot
 * scene to see the welcome panel ahead of the tutorial. Waiting is done with probe->run() for a
 * fixed time or until() for a condition, so an assertion on something the server causes has to
 * follow one of them. Settings are changed in place in the middle of a test.
 */
#include "../common/PlayTest.h"
#include "HomeSession.h"
#include "data/Items.h"
#include "data/SceneData.h"
#include "data/ServerTimeSynchronization.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/OffersController.h"
#include "gui/bank/OffersPopup.h"
#include "gui/battlepass/BuyBattlePassPopup.h"
#include "gui/items/ItemLines.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "protocol/Shop.h"
#include "runtime/system/Http.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameSettings.h"

namespace {

using Generated::Korvath::Messages::Structures::OfferStructure;
using Korvath::Settings::GameSettings;

class FirstPayment : public HomeSession {
protected:
    // Hands the popup an offer directly, as if the server had just sent it, so no answer has to be
    // awaited. An active offer is one whose reward can be taken; the gifts are a string the popup
    // has to parse, which lets a test pass a broken one.
    void offer(bool active, const std::string& gifts = "CREDITS:100; RANDOM_RING:{chances:[RARE]}") {
        const auto offer = Korvath::makeShared<OfferStructure>();
        offer->paymentKey = "first.payment.reward.1";
        offer->paymentParams = gifts;
        offer->isActive = active;
        menu().firstPaymentOfferPopup->InitByNotify(offer);
    }
    // Asking for the events hands over those that came since the last time, so they are gathered
    // in a member: until() may call this often, and what an earlier call fetched must not be lost.
    bool isTold() {
        events += server.tell("events");
        return events.find(R"("FirstPaymentRewardPopup","State":"Show","Source":"OnStart")") != events.npos;
    }
    std::string events;
    const std::string BUTTON = "Menu/Tabs/Map/Content/Sides/Right/FirstPurchase", WINDOW = "Menu/FirstPayment";
    const std::string GO = WINDOW + "/Panel/Buttons/Go";
};

// Walks through the whole life of the offer: first the button leads to the bank, after a payment
// it gets a badge and the window gives the reward, and after that the button is gone.
TEST_F(FirstPayment, IsRewardedOnce) {
    tap(BUTTON);
    picture("first-payment");
    EXPECT_EQ(text(GO + "/Label"), say("{GotoShop}"));
    EXPECT_TRUE(shown(WINDOW + "/Panel/Description"));
    tap(GO);
    EXPECT_FALSE(shown(WINDOW));
    EXPECT_EQ(menu().GetSelectedIndex(), Korvath::GUI::Common::MainMenuScreenIndex::BANK);
    // The first crystal cell has to be in view, not merely present, since going to the shop for a
    // first payment is of use where real money is asked.
    const auto* crystals = probe->object("Menu/Tabs/Bank/Content/List/Shelves/Crystals/Cells");
    EXPECT_TRUE(Runtime::Touch::visible(*crystals->children().front())) << "they cost money";
    menu().GoToScreen(Korvath::GUI::Common::MainMenuScreenIndex::MAP, true);

    menu().buyBattlePassPopup->Show();
    probe->run(1);
    tap("Menu/BuyBattlePass/Panel/Passes/Silver/Buy");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");  // nothing is charged here
    auto& pass = *GameRegister::Get<Korvath::Network::Controllers::BattlePassController>();
    // The unlocked pass shows that the purchase has come through. The badge is awaited separately
    // below, as it may come later.
    ASSERT_TRUE(until([&] { return pass.IsUnlocked(Korvath::Rewards::BattlePassGrade::SILVER); }));

    ASSERT_TRUE(until([&] { return shown(BUTTON + "/Badge"); }));
    tap(BUTTON);
    EXPECT_FALSE(shown(WINDOW + "/Panel/Description"));
    picture("first-payment-take");
    // One refusal is ordered ahead of the tap, so the first claim fails and the second one goes
    // through.
    server.tell("refuse 16");
    tap(GO);
    ASSERT_TRUE(until([&] { return shown("Dialogs/MessageBox"); }));
    EXPECT_TRUE(shown(WINDOW)) << "he can try again";
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    // Read after the refused claim and right before the second, so the difference of 100 below is
    // the CREDITS:100 of the reward and nothing that the purchase brought.
    const int32_t credits = profile().GetCredits();
    EXPECT_TRUE(probe->object(GO)->get<Runtime::Button>()->interactable());
    tap(GO);
    closeRewards();
    EXPECT_EQ(profile().GetCredits(), credits + 100);
    EXPECT_FALSE(shown(BUTTON));
    // Two claims were sent, but the refused one must not be counted as earned.
    EXPECT_EQ(lines("SendEarnVirtualCurrencyEvent, currencyName: CREDITS, value: 100"), 1);
    expectSameAsServer("the reward for the first payment");
}

// Neither the answer nor the profile behind it has come.
TEST_F(FirstPayment, ThatWasRewardedUnseenLooksForNobodyAnyMore) {
    namespace Bank = Korvath::GUI::Bank;
    // Receives a product without a payment window, which is enough for the server to make the
    // reward ready; the badge shows it.
    the<Bank::ProductReceivingService>().ReceiveProduct(Bank::FindProduct("qel.credits.1"),
                                                        Bank::WithdrawKindEnum::FREE, {}, {});
    ASSERT_TRUE(until([&] { return shown(BUTTON + "/Badge"); }));
    const int32_t credits = profile().GetCredits();
    tap(BUTTON);
    // Two losses are ordered, one for the answer to the claim and one for the profile that
    // follows. With just one of them the credits would still arrive by the other way.
    for (const char* lost : {"half", "drop"}) server.tell(lost);
    tap(GO);
    settle();
    // The server has given the reward already, but the client can't know, so its credits stand
    // still and the window still offers the button.
    EXPECT_EQ(profile().GetCredits(), credits);
    // The second claim is answered with an error, which tells the client that the first one had
    // worked. Closing the message closes the window and removes the button too.
    tap(GO);
    ASSERT_TRUE(until([&] { return shown("Dialogs/MessageBox"); }));
    EXPECT_EQ(text("Dialogs/MessageBox/Panel/Message/Text"), say("{AlredyPurchasedError}"));
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_FALSE(shown(WINDOW));
    EXPECT_FALSE(shown(BUTTON));
    settle();
    // The profile is fetched after the error. It holds the 100 of the first claim once, not 200.
    EXPECT_EQ(profile().GetCredits(), credits + 100);
}

// CREDITS lacks its amount, so the gifts can't be parsed. The button stays away although the offer
// is active, and exactly one error is logged.
TEST_F(FirstPayment, ThatNobodyCanReadIsNone) {
    offer(true, "CREDITS");
    EXPECT_FALSE(shown(BUTTON));
    EXPECT_EQ(errors().size(), 1u);
}

// One unknown gift doesn't spoil the rest: of the two entries INDEFINITE is dropped, and
// CREDITS:100 fills the first place while the second stays empty.
TEST_F(FirstPayment, LeavesOutWhatNobodyKnows) {
    offer(false, "INDEFINITE:1; CREDITS:100");
    tap(BUTTON);
    EXPECT_TRUE(shown(WINDOW + "/Panel/Rewards/1"));
    EXPECT_FALSE(shown(WINDOW + "/Panel/Rewards/2"));
}

// A notification has come before the test begins and opened nothing, so the one sent here is the
// second. The period of 3600 seconds keeps the two later ones from opening the window again.
TEST_F(FirstPayment, OpensByItselfAtTheSecondNotification) {
    GameSettings::AutoShowFirstPaymentRewardPopupPeriodSeconds = 3600;
    EXPECT_FALSE(shown(WINDOW));
    offer(false);
    EXPECT_TRUE(shown(WINDOW));
    ASSERT_TRUE(until([&] { return isTold(); }));
    probe->run(1);
    tap(WINDOW + "/Panel/Close");
    for (int i = 0; i < 2; ++i) offer(false);
    // Long enough for a window that opens with a delay to be noticed.
    probe->run(6);
    EXPECT_FALSE(shown(WINDOW)) << "once is enough";
}

TEST_F(FirstPayment, PremiumIsOnlyCounted) {
    auto& premium = *menu().premiumSubscriptionsPopup;
    // Gives the number of AfterTutorial events since the last count. The click in the bank is
    // reported each time and proves that the reports have arrived, so that a zero isn't just a
    // late answer. Splitting at a word that occurs once gives two pieces, hence the minus one.
    const auto count = [&] {
        premium.ShowAfterTutorialIfNecessary();
        premium.ShowByClickInBankMenu();
        EXPECT_TRUE(until([] { return !Runtime::Http::busy(); }));  // they come in any order
        const std::string told = server.tell("events");
        EXPECT_NE(told.find("BankMenuClick"), told.npos);
        return Runtime::split(told, "AfterTutorial").size() - 1;
    };
    EXPECT_EQ(count(), 0u);
    GameSettings::EarlySubscriptionOffer = true;
    EXPECT_EQ(count(), 1u);
    // The player has just registered, so with an hour to wait he is too new, and the count falls
    // back to 0 although the early offer is still switched on.
    GameSettings::TimeOfDayFirstShowPremiumInSec = 3600;  // from his registration on
    EXPECT_EQ(count(), 0u);

    int answers = 0;
    premium.ShowByClickInSuggest([&] { ++answers; });
    premium.Hide();
    probe->run(1);
    EXPECT_EQ(answers, 0) << "no window has opened";
}

struct DaysOffers : HomeSession {
    static inline const std::string SIDES = "Menu/Tabs/Map/Content/Sides/", OFFERS = "Menu/Offers/Panel/View/Offers";

    // Shows one offer for each price. The end is that of the offers now running, so the popup
    // doesn't take these for expired.
    static void offer(std::initializer_list<const char*> prices) {
        const auto offers = Korvath::makeShared<Generated::Korvath::Messages::Structures::SpecialOffersStructure>();
        offers->expireTime = the<Korvath::Network::Controllers::OffersController>().GetEndTime();
        for (const char* price : prices) {
            const auto& offer = offers->offers.emplace_back(Korvath::makeShared<OfferStructure>());
            // The offer is in the list already when the size is read, so the keys count from 1:
            // the first is qel.offer.test.1.
            offer->paymentKey = "qel.offer.test." + std::to_string(offers->offers.size());
            offer->paymentParams = "COINS:5";
            offer->priceString = std::string(price);
            offer->isActive = true;
        }
        menu().offersPopup->InitByNotify(offers);
        menu().offersPopup->Show();
    }
    size_t cells() const { return probe->object(OFFERS)->children().size(); }
};

// Offers and season are both past their end after 30 days (2592000 seconds), yet they are renewed
// only when the player is back at the menu.
TEST_F(DaysOffers, AndTheSeasonAreFollowedByTheNextOnes) {
    const auto ends = [] {
        return std::pair(the<Korvath::Network::Controllers::OffersController>().GetEndTime(),
                         the<Korvath::Network::Controllers::BattlePassController>().GetSeasonEndTime());
    };
    const auto before = ends();
    const auto atMenu = profile().GetSceneData();
    // Scene data of another scene makes the game believe that a run is on. The old data is kept in
    // atMenu and put back later.
    profile().SetSceneData(std::make_shared<Korvath::Model::SceneData>(int16_t{2}));
    server.tell("ahead 2592000");
    sync();
    probe->run(2);
    EXPECT_EQ(ends().first, before.first) << "a run isn't disturbed";
    profile().SetSceneData(atMenu);
    EXPECT_TRUE(until([&] { return ends().first > before.first && ends().second > before.second; }));
    probe->run(1);
    EXPECT_TRUE(shown(SIDES + "Right/Offers"));
    EXPECT_TRUE(shown(SIDES + "Left/Season"));

    server.tell("ahead -2592000");  // a wrong clock is set right
    sync();
    // Both ends have to be exactly those from the start, so going back in time brings the earlier
    // offers again instead of yet newer ones.
    EXPECT_TRUE(until([&] { return ends() == before && shown(SIDES + "Left/Season"); }));
}

// Also right after they were renewed. The game has played a moment since then, the machine slept for the rest.
TEST_F(DaysOffers, AreTodaysWhenTheMachineWakes) {
    constexpr int DAY = 86400;
    const auto& offers = the<Korvath::Network::Controllers::OffersController>();
    // From the second day on the offers have been renewed just before, which is the case that a
    // single day would miss. Server and game are moved by the same 86400 seconds, the game in a
    // single frame.
    for (int day = 0; day < 3; ++day) {
        const int32_t end = offers.GetEndTime();
        server.tell("ahead " + std::to_string(DAY));
        probe->app().frameAfter(DAY);
        probe->run(1);
        settle();
        EXPECT_GT(offers.GetEndTime(), end) << day;
    }
}

// Else the same ones would come again.
TEST_F(DaysOffers, ArentRenewedBeforeTheyHaveSurelyEnded) {
    auto& clock = the<Korvath::Model::ServerTimeSynchronization>();
    // Sets the clock to the given time for one frame and tells whether the game asked for new
    // offers in it. The first look at what was received empties the list, so an earlier CheckIn
    // isn't mistaken for this one.
    const auto asksAt = [&](int64_t time) {
        server.tell("received");
        const int64_t now = clock.GetCurrentServerTime();
        clock.Init(time);
        probe->step();
        // The true time is back before the answers are awaited, so nothing else happens under the
        // borrowed one.
        clock.Init(now);
        settle();
        return server.tell("received").find("CheckIn") != std::string::npos;
    };
    const int32_t end = the<Korvath::Network::Controllers::OffersController>().GetEndTime();
    // The end itself still belongs to the old offers; one second later they are over.
    EXPECT_FALSE(asksAt(end));
    EXPECT_TRUE(asksAt(end + 1));
}

TEST_F(DaysOffers, AreGoneOnceTheServerHasGivenThem) {
    menu().offersPopup->Show();
    probe->run(1);
    const size_t before = cells();
    // Each look at what was received takes it away, so the pieces are joined until the request
    // shows up in them.
    const auto watch = [&] {
        tap(OFFERS + "/Offer/Get");
        std::string received;
        until([&] { return (received += server.tell("received")).find("PurchaseRequest") != received.npos; });
        settle();
    };
    // The first answer is spoilt after the server has given the goods, so the cell stays. The
    // second try brings a message, and the next time the popup opens that one offer is missing.
    server.tell("half");
    watch();
    EXPECT_EQ(cells(), before);
    watch();
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    menu().offersPopup->Show();
    EXPECT_EQ(cells(), before - 1);
}

TEST_F(DaysOffers, ScrollWhereTheyAreMany) {
    offer({"CASH:1.99", "CASH:1.99", "CASH:1.99", "CASH:1.99", "CASH:1.99", "CASH:1.99", "CASH:1.99", "CASH:1.99"});
    probe->run(1);
    picture("many-offers");
    EXPECT_TRUE(probe->visible("Menu/Offers/Panel/Heading"));
    const auto& last = *probe->object(OFFERS)->children().back();
    const float below = last.position().y;
    // Pulling the content up by 600 has to raise the last of the eight cells by more than 100,
    // while the close button outside the view still takes its tap.
    probe->perform("drag Menu/Offers/Panel/View 0 600");
    probe->run(1);
    EXPECT_GT(last.position().y, below + 100);
    tap("Menu/Offers/Panel/Close");
    EXPECT_FALSE(shown("Menu/Offers"));
}

TEST_F(DaysOffers, AndItemsWriteNumbersInTheGamesLanguage) {
    for (const auto& [language, price, mark] :
         {std::tuple("English", "1.99 $", "."), std::tuple("German", "1,99 $", ",")}) {
        // The language is set before the offers are built, so the new labels are written in it. In
        // German 1.99 becomes 1,99 and 5.1 becomes 5,1.
        Runtime::Localisation::setLanguage(language);
        offer({"CASH:1.99"});
        EXPECT_EQ(text(OFFERS + "/Offer/Get/Label"), price);
        const std::string usual = text(OFFERS + "/Offer/Before/Text");
        EXPECT_TRUE(usual.ends_with(" $") && usual.find(mark) != std::string::npos) << usual;
        EXPECT_EQ(Korvath::GUI::Equipment::ItemLines::Number(5.1f), std::string("5") + mark + "1");
        EXPECT_EQ(
            Korvath::Resources::Items::Currency::CurrencyResource::GetParamHintValue("", 5.1f, 0, false, "+", "%"),
            std::string(": +5") + mark + "1%");
        probe->run(1);
    }
    // The language is set by a static call and not kept in the fixture, so it is put back here.
    Runtime::Localisation::setLanguage("English");
}

TEST_F(DaysOffers, AndAllElseThatVideosBringGoesWithTheAdvertisements) {
    // Lives until the end of the test, so the windows opened below are without videos as well.
    const NoVideos none;
    // Of the two offers the one paid with a video is left out, which leaves one cell.
    offer({"CASH:1.99", "ADVERTISING:1"});
    EXPECT_EQ(cells(), 1u);
    probe->run(1);
    tap("Menu/Offers/Panel/Close");
    server.tell("ahead 43200");
    // The close button proves that the window did open; without it a missing video button would
    // mean nothing.
    const struct {
        std::string open, button, close;
    } WINDOWS[] = {
        {"Menu/Top/In/Energy", "Menu/EnergyBox/Panel/Offers/Video", "Menu/EnergyBox/Panel/Close"},
        {SIDES + "Left/Rewards/Button", "Menu/Milestones/Panel/Buttons/Double", "Menu/Milestones/Panel/Close"},
        {SIDES + "Left/Treasure", "Menu/IdleReward/Panel/Bonus/Video", "Menu/IdleReward/Panel/Close"},
    };
    for (const auto& window : WINDOWS) {
        tap(window.open, 1);
        // The loop goes by reference, so the distance to the start of the array numbers the
        // pictures 0, 1 and 2.
        picture("no-videos-" + std::to_string(&window - WINDOWS));
        EXPECT_TRUE(shown(window.close));
        EXPECT_FALSE(shown(window.button)) << window.button;
        tap(window.close, 1);
    }
}

struct Welcome : PlayTest {
    Welcome() : PlayTest("boot", KORVATH_ASSETS) {}
};

TEST_F(Welcome, ComesBeforeTheTutorial) {
    probe->step();
    GameSettings::ShowPrivacyAndPremiumOnStart = true;  // as a group of players has it
    const std::string panel = "Menu/Welcome/Panel", go = panel + "/Buttons/Go";
    ASSERT_TRUE(probe->runUntil([&] { return probe->visible(go); }));
    probe->run(1);
    picture("welcome");
    const std::string premium = text(panel + "/Premium/1/Text");
    EXPECT_NE(premium.find("<color=#FEEA5EFF><b>"), std::string::npos);
    // The same button is tapped twice: first it leads on to the terms, and there it starts the
    // tutorial. The fight must not show up in between.
    probe->tap(go);
    probe->run(2);
    EXPECT_TRUE(probe->visible(panel + "/Terms/Use"));
    picture("welcome-terms");
    EXPECT_FALSE(probe->visible("Screens/Fight/Hud"));
    probe->tap(go);
    EXPECT_TRUE(probe->runUntil([&] { return probe->visible("Screens/Fight/Hud/Pause"); })) << "the tutorial begins";
}

}  // namespace
