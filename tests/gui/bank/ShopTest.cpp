/*
 * Drives the shop of the main menu by simulated taps and checks what the player ends up owning,
 * what he paid and what he sees. Each test starts from the Shop fixture: enter() hands out gifts
 * and opens the bank, taps buy, watchChest() waits for a chest to finish and closeChest() leaves
 * its window. Many tests close with expectSameAsServer(), so that the profile on the client is
 * compared with the server's as well. Several steer the server's answers with server.tell(), and
 * the later ones vary the pauses between taps, because the timing decides whether a tap counts.
 */
#include "../HomeSession.h"
#include "data/Products.h"
#include "features/economy/ProductFamilies.h"
#include "features/rewards/BattlePassController.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/BankSections.h"
#include "gui/bank/SimpleBankMenu.h"
#include "network/NetworkMonitor.h"
#include "protocol/BattlePass.h"
#include "protocol/Shop.h"
#include "runtime/drawing/Screen.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameSettings.h"

namespace {

using Korvath::Common::BonusType;
using Korvath::GUI::Bank::FindProduct;
using Korvath::GUI::Bank::WithdrawKindEnum;

// The shop by taps, with the server's answers.
struct Shop : HomeSession {
    // The setting is static and outlives a test. Resetting it here covers a test that an ASSERT
    // ends before its own reset.
    ~Shop() override { Korvath::Settings::GameSettings::IsEpicChestBunchEqualTenEpicChests = false; }

    // CHESTS is built from SHELVES while the program starts, in the order of these lines, so
    // SHELVES has to stand first.
    static inline const std::string SHELVES = "Menu/Tabs/Bank/Content/List/Shelves/";
    static inline const std::string CHESTS = SHELVES + "Chests/";
    static inline const std::string NEXT = "Menu/ChestWindow/Next/Get";

    static Korvath::GUI::Bank::BankMenu& bank() { return *menu().bankMenu; }
    // Asks the same price function as the shop's own code, so tests that use it go on holding when
    // a price changes. Others write prices out as numbers and have to be changed along with them.
    static int32_t crystalsFor(const char* product) {
        return Korvath::GUI::Bank::GetPriceByKind(FindProduct(product), WithdrawKindEnum::CREDITS);
    }
    // The gifts come first, so the shelves are already drawn with the keys and crystals when the
    // bank opens. The second afterwards lets the change of tabs end before anything is tapped.
    void enter(const std::string& gifts) {
        receive(gifts);
        tap("Menu/Bottom/Buttons/BankSmall");
        probe->run(1);
    }
    // Takes a pointer to one of the bank's ScrollTo methods, calls it and gives the list 0.3
    // seconds to get there, since a tap needs its target in place.
    void scrollTo(void (Korvath::GUI::Bank::BankMenu::*where)()) {
        (bank().*where)();
        probe->run(0.3f);
    }
    // Until the chest is open and the next one can be bought.
    void watchChest() {
        // A failed ASSERT in a helper leaves the helper alone; the test that called it runs on.
        // Read the first failure, as those behind it may only follow from it.
        ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow/Next"); }));
        probe->run(0.5f);
    }
    // Gives a place on the screen, not an object. A test keeps it and later taps there with
    // tapAt(), whatever stands at that spot by then. The object has to be reachable at the moment
    // of the call, or value() throws.
    Runtime::Vector2 placeOf(const std::string& path) const {
        return Runtime::Touch::reach(*probe->object(path)).value();
    }
    // Checks both sides of closing: the chest window is gone and the bank's content is there
    // again. It therefore doesn't suit a test in which another tab lies behind the chest.
    void closeChest() {
        tap("Menu/ChestWindow/Close/Note");
        probe->run(0.2f);
        ASSERT_FALSE(shown("Menu/ChestWindow"));
        ASSERT_TRUE(shown("Menu/Tabs/Bank/Content"));
    }
    void agree() { tap("Dialogs/MessageBox/Panel/Buttons/Ok"); }
    size_t cells(const std::string& shelf) const {
        return probe->object(SHELVES + shelf + "/Cells")->children().size();
    }
};

TEST_F(Shop, SellsWhateverStandsOnItsShelves) {
    enter("BULL_RING:1; GOLD_CHEST_KEY:1; CREDITS:2000");
    tap(CHESTS + "Free/Video/Button");
    watchChest();
    EXPECT_EQ(text(NEXT + "/Price"), "30") << "what a video brought costs crystals the next time";
    closeChest();
    EXPECT_FALSE(shown(CHESTS + "Free/Video/Button"));
    // Searching backwards from position 0 can match only at the very start, so a result of 0 means
    // that the text begins with this line. What follows it, the time left, is not compared.
    EXPECT_EQ(text(CHESTS + "Free/Video/Time").rfind(say("{FreeThrough}\n"), 0), 0u);

    // A key for each as long as there are any; then each one makes the next cheaper, until the last discount stays.
    EXPECT_EQ(text(CHESTS + "Gold/Key/Text"), "2 / 1");
    tap(CHESTS + "Gold/Key");
    // The window shows the price of the next chest before each tap. The first tap takes the last
    // key, the other four pay 60, 54, 48 and 48 crystals, 210 in all, which leaves 1890 of the
    // 2100.
    for (const char* next : {"1", "60", "54", "48", "48"}) {
        watchChest();
        EXPECT_EQ(text(NEXT + "/Price"), next);
        tap(NEXT);
        // The button has to vanish at once with the tap, or the next round's watchChest() would be
        // content with the old chest and read the old price.
        EXPECT_FALSE(shown("Menu/ChestWindow/Next"));
    }
    watchChest();
    closeChest();
    EXPECT_EQ(profile().GetCredits(), 100 + 2000 - 60 - 54 - 48 - 48);
    expectSameAsServer("the chests");

    scrollTo(&Korvath::GUI::Bank::BankMenu::ScrollToCoins);
    // Read after the chests, whose contents may have changed the coins; the purchase is then
    // measured by the difference alone.
    const int32_t coins = profile().GetCoins();
    tap(SHELVES + "Coins/Cells/Coins/Button");
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), coins + 400);
    scrollTo(&Korvath::GUI::Bank::BankMenu::ScrollToRunes);
    tap(SHELVES + "Runes/Cells/Coins/Button");
    tap("Menu/CrystalBox/Panel/Buy");
    closeRewards();
    EXPECT_EQ(profile().GetBonusCount(BonusType::EQUIP_REROLL_RUNE), 5);
    expectSameAsServer("coins and runes");

    // Starts the game anew and compares everything he owns with what he had before, so a purchase
    // that was only shown and never kept would be noticed here.
    const auto left = belongings();
    start();
    probe->step();
    EXPECT_EQ(belongings(), left);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

TEST_F(Shop, AsksForTheOtherPriceWhereThereAreNoVideos) {
    // Lives until the end of the test, so there are no videos from before the bank opens until the
    // last check.
    const NoVideos none;
    enter("BULL_RING:1; GOLD_CHEST_KEY:1; CREDITS:2000");
    for (const std::string chest : {"Free", "Gold", "Epic"})
        for (const char* part : {"Button", "Badge", "Time"})
            EXPECT_FALSE(shown(CHESTS + chest + "/Video/" + part)) << chest << " " << part;
    EXPECT_EQ(text("Menu/Bottom/Buttons/BankBig/Badge/Text"), "2") << "two keys are all that is waiting";
    tap(CHESTS + "Free/Price");
    watchChest();
    closeChest();

    scrollTo(&Korvath::GUI::Bank::BankMenu::ScrollToCoins);
    const int32_t coins = profile().GetCoins();
    tap(SHELVES + "Coins/Cells/Coins/Button");
    tap("Menu/CrystalBox/Panel/Buy");
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), coins + 400);
    // The free chest costs 30 crystals and the coins cost 20, so 2050 of the 2100 are left. With
    // videos to watch, neither would have cost any.
    EXPECT_EQ(profile().GetCredits(), 100 + 2000 - 30 - 20);
    expectSameAsServer("crystals in place of videos");
}

TEST_F(Shop, WhatCostsMoneyIsGivenAwayAndSaysSo) {
    enter("BULL_RING:1");
    scrollTo(&Korvath::GUI::Bank::BankMenu::ScrollToCrystals);
    const int32_t credits = profile().GetCredits();
    const std::string pack = SHELVES + "Crystals/Cells/Crystals/Button";
    tap(pack);
    // Refusing the question must leave the crystals alone and the button usable: the same pack is
    // tapped again right afterwards, this time with consent.
    tap("Dialogs/MessageBox/Panel/Buttons/Cancel");
    probe->run(0.5f);
    EXPECT_EQ(profile().GetCredits(), credits);
    tap(pack);
    agree();
    closeRewards();
    EXPECT_EQ(profile().GetCredits(), credits + 80);
    expectSameAsServer("a pack");

    // The next starter bundle comes at once.
    const std::string starter = SHELVES + "Starter/";
    bank().ScrollToTop();
    // From the top the list is pulled up by 400 pixels, which brings the starter shelf to where it
    // can be tapped.
    probe->perform("drag Menu/Tabs/Bank/Content/List 0 400");
    probe->run(1);
    EXPECT_EQ(text(starter + "Title"), say("{FirstStarterPackTitle}"));
    tap(starter + "Buy");
    agree();
    closeRewards();
    EXPECT_EQ(text(starter + "Title"), say("{OthersStarterPackTitle|2}"));
    expectSameAsServer("the bundle");

    const std::string reduced = "Dialogs/ReducedBank/Shelves/Starter/";
    // The same bundles are sold in the small bank too. It opens with the third on offer, since the
    // first two are bought by then, and has to exchange or remove its shelf while it stays open.
    menu().simpleBankMenu->Show({});
    probe->run(0.5f);
    tap(reduced + "Buy");
    agree();
    closeRewards();
    EXPECT_EQ(text(reduced + "Title"), say("{OthersStarterPackTitle|3}")) << "while it is open";

    // Behind the last one comes none.
    tap(reduced + "Buy");
    agree();
    closeRewards();
    EXPECT_FALSE(shown(reduced + "Buy"));
    tap("Dialogs/ReducedBank/Close");
    EXPECT_TRUE(shown(SHELVES + "Crystals"));
    // The last bundle was bought in the small bank, yet the shelf in the big one has to be gone as
    // well.
    EXPECT_FALSE(shown(starter + "Buy"));
    expectSameAsServer("all bundles");
    EXPECT_FALSE(profile().IsInterstitialAvailable());
}

TEST_F(Shop, AnOfferIsTakenFromTheMapAndIsGoneEverywhere) {
    tap("Menu/Tabs/Map/Content/Sides/Right/Offers");
    probe->run(0.5f);
    // Kept as a reference to the list itself, so its children can be counted again after the
    // purchase, even though the window around it is closed by then.
    const auto& offers = *probe->object("Menu/Offers/Panel/View/Offers");
    const size_t all = offers.children().size();
    tap("Menu/Offers/Panel/View/Offers/Offer/Get");
    closeRewards();
    EXPECT_EQ(offers.children().size(), all - 1);
    EXPECT_FALSE(shown("Menu/Offers"));
    tap("Menu/Bottom/Buttons/BankSmall");
    probe->run(1);
    // The shelf in the bank has to show one special fewer too, though the offer was taken on the
    // map.
    EXPECT_EQ(cells("Specials"), all - 1);
    expectSameAsServer("the offer");
}

TEST_F(Shop, APurchaseThatIsUnderWayIsTheOnlyOne) {
    enter("BULL_RING:1; CREDITS:900");
    const int32_t credits = profile().GetCredits();
    // While the server holds its answer, the second call meets a purchase that is still open. It
    // has to be dropped and not queued: after the release one chest is paid for, not two.
    server.tell("hold");
    for (int i = 0; i < 2; ++i) bank().BuyByPriceKind(FindProduct("chest.epic.1"), {}, WithdrawKindEnum::CREDITS);
    server.tell("release");
    watchChest();
    EXPECT_EQ(profile().GetCredits(), credits - crystalsFor("chest.epic.1"));

    // What the server refuses leaves the way out, and the shop goes on selling.
    server.tell("refuse 1");
    tap(NEXT);
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    probe->run(1);
    EXPECT_FALSE(shown("Menu/ChestWindow/Next"));
    closeChest();

    // A chest may be closed before the next one is offered.
    tap(CHESTS + "Epic/Price");
    ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow"); }));
    // Long enough for the window to stand, too short for the next chest to be offered. Closing has
    // to work in between.
    probe->run(0.3f);
    closeChest();
    tap(CHESTS + "Free/Price");
    watchChest();
    closeChest();
    EXPECT_EQ(profile().GetCredits(), credits - 2 * crystalsFor("chest.epic.1") - crystalsFor("chest.free.1"));
    expectSameAsServer("the chests");
}

// Whoever says no: the network, his purse or the server. Or nobody does, and the answer is lost.
TEST_F(Shop, TenChestsAreForSaleAgainAfterARefusal) {
    const std::string bunch = CHESTS + "Bunch/Price";
    // Looks the button up afresh at each call and asks whether it would take a tap.
    const auto isForSale = [&] { return probe->object(bunch)->get<Runtime::Button>()->interactable(); };
    enter("BULL_RING:1");
    bank().ScrollToTop();
    auto& monitor = the<Korvath::Network::NetworkMonitor>();
    // The reachability that the monitor reports matters only while pinging is switched on. The
    // results are then fed in by hand, first a failure and then a success.
    Korvath::Settings::GameSettings::ServerPingEnabled = true;
    for (const bool isReachable : {false, true}) {
        bank().ScrollToTop();
        monitor.OnResult(isReachable, 0, "", true);
        ASSERT_TRUE(until([&] { return monitor.IsServerReachable() == isReachable; }));
        tap(bunch, 0.1f);
        // With the server out of reach the network stops him; with it in reach his purse does,
        // since he has only a newcomer's 100 crystals. Either way the button has to be free again
        // after a tenth of a second.
        EXPECT_TRUE(isForSale()) << (isReachable ? "he is short of crystals" : "the server is out of reach");
    }
    receive("CREDITS:5900");
    for (const char* answer : {"refuse 1", "drop"}) {
        bank().ScrollToTop();
        probe->run(0.5f);
        server.tell(answer);
        // No time passes after this tap, so the button is seen locked before the server's answer
        // comes in.
        tap(bunch, 0);
        EXPECT_FALSE(isForSale()) << "until the answer";
        settle();
        EXPECT_TRUE(until([&] { return !shown("Dialogs/Spinner"); }));
        probe->run(0.1f);
        EXPECT_TRUE(isForSale()) << answer;
        // Compares contents, as the string on the right makes this no comparison of pointers. A
        // refusal leaves a message box to confirm; a lost answer leaves none.
        if (answer != std::string("drop")) agree();
    }
}

TEST_F(Shop, WhatAChestHoldsIsSeenHoweverHastilyHeTaps) {
    enter("BULL_RING:1; CREDITS:9000");
    // Both places are taken while the shelves lie open. Once a chest window covers them, the
    // second tap of a pair lands on whatever is there.
    const auto epic = placeOf(CHESTS + "Epic/Price"), bunch = placeOf(CHESTS + "Bunch/Price");
    for (const float pause : {0.1f, 0.3f, 0.6f, 1.0f, 1.5f}) {
        SCOPED_TRACE(pause);
        const int32_t credits = profile().GetCredits();
        // The second tap may fall before the chest opens, while it does or after it has. With each
        // pause it must neither buy a second chest nor close the window before its contents are
        // seen.
        for (int i = 0; i < 2; ++i) tapAt(epic, pause);
        watchChest();
        const auto again = placeOf(NEXT);
        for (int i = 0; i < 2; ++i) tapAt(again, pause);
        watchChest();
        closeChest();
        EXPECT_EQ(profile().GetCredits(), credits - crystalsFor("chest.epic.1") - crystalsFor("chest.epic.discount.1"));
    }
    for (int i = 0; i < 5; ++i) tapAt(bunch, 0.5f);  // ten things take their time
    watchChest();
    closeChest();
}

// Neither before the chest opens nor behind one that closes.
TEST_F(Shop, AHastyHandBuysNothingElse) {
    enter("BULL_RING:1; CREDITS:900");
    const int32_t credits = profile().GetCredits();
    const auto epic = placeOf(CHESTS + "Epic/Price");
    const size_t items = profile().GetBackpack().size();
    tap(CHESTS + "Free/Video/Button");
    // The backpack grows as soon as the answer is in, before the chest is fully open. That is the
    // moment in which the tap on the epic chest must buy nothing.
    ASSERT_TRUE(until([&] { return profile().GetBackpack().size() > items; }));
    tapAt(epic, 0.2f);
    watchChest();
    // The first of these taps may close the window. The others then fall on the epic chest's
    // button right behind it, and the crystals have to stay as they were.
    for (int i = 0; i < 3; ++i) tapAt(epic, 0.2f);
    probe->run(1);
    EXPECT_FALSE(shown("Menu/ChestWindow"));
    EXPECT_EQ(profile().GetCredits(), credits);
}

TEST_F(Shop, WhoStopsItsShelvesBuysNothing) {
    enter("BULL_RING:1; CREDITS:900");
    const auto before = belongings();
    // A short, quick drag leaves the list rolling. The next press stops it and must not count as a
    // press on the button under the finger.
    ASSERT_TRUE(probe->drag("Menu/Tabs/Bank/Content/List", {0, 100}, 0.05f));
    tap(CHESTS + "Epic/Price", 1);
    EXPECT_EQ(belongings(), before);
    tap(CHESTS + "Epic/Price");  // who means the button presses again
    watchChest();
}

TEST_F(Shop, ScrollsBesideItsShelvesToo) {
    using namespace Runtime::Input::Feed;
    enter("");
    // So wide a window leaves room left and right of the shelves. The wheel is turned at x = 100
    // and the finger drags at x = 2500, both beside the list.
    Runtime::Screen::resize(2560, 1080);
    probe->run(0.1f);
    const auto& list = *probe->object("Menu/Tabs/Bank/Content/List")->get<Runtime::ScrollArea>();
    ASSERT_EQ(list.position().y, 1);
    pointerMove(-1, {100, 400});
    probe->step();
    wheel({0, -1});
    probe->run(1);
    const float turned = list.position().y;
    // The list stands at 1 when it is at its top and falls as it scrolls down, so each of the two
    // gestures has to lower the value.
    EXPECT_LT(turned, 1);
    pointerDown(0, {2500, 400});
    probe->step();
    pointerMove(0, {2500, 700});
    probe->step();
    pointerUp(0, {2500, 700});
    probe->run(1);
    EXPECT_LT(list.position().y, turned);
}

// Where the key was there is a price now, on the shelf and on the button "Again".
TEST_F(Shop, WhoTapsOnAfterHisLastKeyPaysNoCrystals) {
    enter("BULL_RING:1; EPIC_CHEST_KEY:2; CREDITS:900");
    const int32_t credits = profile().GetCredits();
    const auto epic = placeOf(CHESTS + "Epic/Key");
    tapAt(epic, 0);
    watchChest();
    // The first key opened the chest from the shelf, the second goes with this tap. From here on
    // both buttons name a price in crystals.
    tapAt(placeOf(NEXT), 0);
    // First the button has to go, then come back. Waiting only for it to be shown would be met at
    // once by the old one.
    ASSERT_TRUE(until([&] { return !shown("Menu/ChestWindow/Next"); }));
    ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow/Next"); }));
    probe->run(0.3f);
    const Runtime::Box2 again = Runtime::rectangle(*probe->object(NEXT)).pixels();
    // Two quick taps and three slower ones, all on the middle of the button. None may pay, and
    // none may count as a tap beside it, which would close the window.
    for (const float pause : {0.15f, 0.15f, 0.6f, 0.6f, 0.6f})
        tapAt({again.x + again.width / 2, again.y + again.height / 2}, pause);
    EXPECT_TRUE(shown("Menu/ChestWindow/Next")) << "he hasn't hit what lies around it either";

    tapAt(epic, 0.2f);
    EXPECT_FALSE(shown("Menu/ChestWindow"));
    for (int tap = 0; tap < 6; ++tap) tapAt(epic, 0.2f);
    probe->run(1);
    EXPECT_EQ(profile().GetCredits(), credits);

    // After the pause a tap is meant. Each of the two prices is tapped once and has to cost
    // crystals, so the lock is known to end on the shelf as well as on the button.
    for (const std::string& price : {CHESTS + "Epic/Price", NEXT}) {
        const int32_t left = profile().GetCredits();
        tap(price);
        EXPECT_TRUE(until([&] { return profile().GetCredits() < left; })) << "he has seen it by now";
        watchChest();
    }
}

// Whoever wants to put on what he has found isn't kept waiting.
TEST_F(Shop, OnlyThePriceBehindTheLastKeyIsHeldBack) {
    using enum Korvath::GUI::MainMenu::MainMenuScreenIndex;
    enter("BULL_RING:1; EPIC_CHEST_KEY:2; CREDITS:900");
    const int32_t credits = profile().GetCredits();
    const auto epic = placeOf(CHESTS + "Epic/Key"), gear = placeOf("Menu/Bottom/Buttons/EquipmentSmall");
    tapAt(epic, 0);
    watchChest();
    // Closes the window by a tap on the shelf behind it. The tap on the equipment that follows
    // comes too soon and is ignored, the one after it goes through.
    tapAt(epic, 0.2f);
    tapAt(gear, 0.2f);
    EXPECT_EQ(menu().GetSelectedIndex(), BANK) << "many tap twice";
    tapAt(gear, 0.3f);
    EXPECT_EQ(menu().GetSelectedIndex(), EQUIPMENTS);

    menu().GoToScreen(BANK, true);
    probe->run(0.5f);
    const auto beside = placeOf(CHESTS + "Epic/Title");
    tapAt(epic, 0);
    watchChest();
    tapAt(beside, 0.5f);
    // Redrawing the shelves must not lift the lock on the price that has replaced the last key;
    // the taps after it would pay otherwise.
    bank().Refresh();
    for (int turn = 0; turn < 2; ++turn) {  // he opens and closes in a row
        tapAt(epic, 0.2f);
        tapAt(beside, 0.2f);
    }
    EXPECT_EQ(profile().GetCredits(), credits);
    // Only the chest whose last key went is held back. The free one takes its price at once.
    tap(CHESTS + "Free/Price", 0);
    EXPECT_TRUE(until([&] { return profile().GetCredits() < credits; })) << "another chest";
}

TEST_F(Shop, AnOpenedChestGivesWayToWhatIsSoldBehindIt) {
    enter("BULL_RING:1; CREDITS:900");
    for (const std::string wanted : {"Coins", "Credits"}) {
        tap(CHESTS + "Free/Price");
        ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow"); }));
        // Asking for the bank while the bank is open must not close the chest. A tap on the coins
        // or crystals at the top does, once the contents have been seen.
        menu().GoToScreen(Korvath::GUI::MainMenu::MainMenuScreenIndex::BANK, false);  // tapped just before
        EXPECT_TRUE(shown("Menu/ChestWindow")) << "nobody has seen what it holds";
        watchChest();
        tap("Menu/Top/In/" + wanted, 1);
        EXPECT_FALSE(shown("Menu/ChestWindow"));
        bank().ScrollToTop();
        probe->run(1);
    }
}

TEST_F(Shop, AChestThatARunInterruptedOpensAfterIt) {
    enter("BULL_RING:1");
    tap(CHESTS + "Free/Price");
    ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow"); }));
    // The menu is hidden with the chest window just open. When it returns, the chest has to come
    // to its end, and closing it leads to the map and not to the bank.
    menu().Hide();  // he had pressed Play before
    probe->run(3);
    menu().Show(true, true);
    watchChest();
    tap("Menu/ChestWindow/Close/Note");
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));
}

TEST_F(Shop, ComesBackWhicheverTabIsOpenBehindTheChest) {
    using enum Korvath::GUI::MainMenu::MainMenuScreenIndex;
    enter("BULL_RING:1");
    tap(CHESTS + "Free/Price");
    ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow"); }));
    // The tab changes behind the open chest. Closing must then show the map, and the bank has to
    // be complete when he returns to it, not left hidden by the chest.
    menu().GoToScreen(MAP, true);  // the swipe had begun before
    tap("Menu/ChestWindow/Close/Note");
    probe->run(0.2f);
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));
    menu().GoToScreen(BANK, true);
    probe->run(0.2f);
    EXPECT_TRUE(probe->visible(CHESTS + "Free/Price"));
}

TEST_F(Shop, WhoIsShortOfCrystalsIsHelpedAndPays) {
    enter("BULL_RING:1; CREDITS:100");  // and the hundred of every newcomer
    tap(CHESTS + "Epic/Price");
    watchChest();
    EXPECT_EQ(heardWhile([&] { tap(NEXT); }), "WindowOpen ");
    EXPECT_EQ(heardWhile([&] { tap("Dialogs/ReducedBank/Close"); }), "WindowClose ");
    // Of 200 crystals the first chest took 150. The remaining 50 don't pay for the second, so the
    // tap on it opened the small bank, and closing that bought nothing.
    EXPECT_EQ(profile().GetCredits(), 50) << "he has changed his mind";
    tap(NEXT);
    // The cells share one name, so the second gets its own to be found by path. Its pack brings
    // 450 crystals, 50 + 450 = 500.
    probe->object("Dialogs/ReducedBank/Shelves/Crystals/Cells")->children().begin()[1]->setName("Second");
    tap("Dialogs/ReducedBank/Shelves/Crystals/Cells/Second/Button");
    agree();
    closeRewards();
    EXPECT_EQ(profile().GetCredits(), 500);
    tap("Dialogs/ReducedBank/Close");
    // The chest he wanted is paid for as soon as the small bank closes, without another tap on its
    // button.
    ASSERT_TRUE(until([] { return profile().GetCredits() == 500 - crystalsFor("chest.epic.discount.1"); }));
    watchChest();
    expectSameAsServer("the second chest");
}

TEST_F(Shop, TenKeysOpenAChestAtOnce) {
    Korvath::Settings::GameSettings::IsEpicChestBunchEqualTenEpicChests = true;
    enter("BULL_RING:1; CREDITS:5900");
    tap(CHESTS + "Bunch/Price");
    watchChest();
    // Ten keys were bought and one opened the chest at once, so nine are left. The window offers
    // the next for one of them.
    EXPECT_EQ(profile().GetBonusCount(BonusType::EPIC_CHEST_KEY), 9);
    EXPECT_EQ(text(NEXT + "/Price"), "9 / 1");
    closeChest();
    expectSameAsServer("the keys");
    Korvath::Settings::GameSettings::IsEpicChestBunchEqualTenEpicChests = false;

    // Keys alone have no chest that could open. The window can be closed all the same.
    bank().BuyByPriceKind(FindProduct("chest.key.epic.10"), {}, WithdrawKindEnum::CREDITS);
    ASSERT_TRUE(until([&] { return shown("Menu/ChestWindow"); }));
    closeChest();
}

// A pass comes with its notification, not as a thing.
TEST_F(Shop, ABetterPassIsHadLikeWhateverCostsMoney) {
    using Generated::Korvath::Battlepass::Model::BattlePassGrade;
    // Asks the controller anew at each call, since the better grade arrives some time after the
    // purchase.
    const auto grade = [] {
        return GameRegister::Get<Korvath::Network::Controllers::BattlePassController>()->GetBattlePass()->grade;
    };
    ASSERT_NE(grade(), BattlePassGrade::SILVER);
    bank().OnCellClick(FindProduct("qel.battle.pass.1"), {});
    agree();
    ASSERT_TRUE(until([&] { return grade() == BattlePassGrade::SILVER; }));
    // Time enough for a rewards window to open, if one were coming. None may, as the pass is no
    // thing to be shown there.
    probe->run(1);
    EXPECT_FALSE(shown("Dialogs/Rewards"));
}

}  // namespace
