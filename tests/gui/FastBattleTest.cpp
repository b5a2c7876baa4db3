/*
 * Plays the quick sweep of a chapter from its price to its booked loot: first the price arithmetic
 * alone, then the window in a running game, against a server that can hold, refuse or lose its
 * answers. The fixture finishes chapter 1, brings 3 tokens and opens the window, so each window
 * test starts with it up. A test notes the profile, taps a button, waits for the loot or for the
 * buttons to work again, and compares. A battle costs 5 energy and brings 160 coins. The buttons
 * stay locked until the coins are booked, so canFight() also tells when to compare.
 */
#include "HomeSession.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "features/economy/SpendMoneyController.h"
#include "gui/fastbattle/FastBattleOffer.h"
#include "gui/fastbattle/FastBattlePopup.h"
#include "gui/menu/TopMenu.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace {

using Generated::Korvath::Common::WithdrawKindEnum;
using Korvath::GUI::FastBattle::FastBattleOffers;

TEST(FastBattleOffer, FollowsEnergyAndTokens) {
    using enum WithdrawKindEnum;
    const auto prices = [](const std::string& text) {
        Korvath::Model::Price::PriceSet set;
        set.ParseText(text);
        return set;
    };
    const std::string usual = "FAST_BATTLE_TOKEN:1&ENERGY:5;CREDITS:15&ENERGY:5";
    const std::string dear = "FAST_BATTLE_TOKEN:2&ENERGY:5;CREDITS:15&ENERGY:5";
    // The larger offer is as many battles as the energy pays for, kept between 1 and 10: 125
    // energy would do for 25 but gives 10, for 150 credits and 50 energy, while 3 or -10 still
    // gives one. Tokens can lower it further: 50 energy is enough for ten battles, but 5 tokens at
    // 2 each pay for two, so it takes 4 tokens and 10 energy. One token can't pay for four
    // battles, so with 20 energy they cost 4 * 15 = 60 credits.
    const struct {
        const char* what;
        std::string prices;
        int32_t energy, tokens;
        std::string one, many;
    } CASES[] = {
        {"never more than ten", usual, 125, 0, "CREDITS:15 & ENERGY:5", "CREDITS:150 & ENERGY:50"},
        {"never less than one", usual, 3, 0, "CREDITS:15 & ENERGY:5", "CREDITS:15 & ENERGY:5"},
        {"below zero", usual, -10, 2, "FAST_BATTLE_TOKEN:1 & ENERGY:5", "FAST_BATTLE_TOKEN:1 & ENERGY:5"},
        {"a token pays for one of many", usual, 20, 1, "FAST_BATTLE_TOKEN:1 & ENERGY:5", "CREDITS:60 & ENERGY:20"},
        {"a token, and energy for one", usual, 5, 1, "CREDITS:15 & ENERGY:5", "CREDITS:15 & ENERGY:5"},
        {"tokens limit", dear, 50, 5, "FAST_BATTLE_TOKEN:2 & ENERGY:5", "FAST_BATTLE_TOKEN:4 & ENERGY:10"},
        {"energy limits", usual, 15, 9, "FAST_BATTLE_TOKEN:1 & ENERGY:5", "FAST_BATTLE_TOKEN:3 & ENERGY:15"},
    };
    for (const auto& expected : CASES) {
        const auto offers = FastBattleOffers::Of(prices(expected.prices), expected.energy, expected.tokens);
        ASSERT_TRUE(offers);
        // The expected text goes through the same parser and printer as the offer, so that spacing
        // or the order of the parts in the table can't make a row fail.
        const auto text = [&](const std::string& price) {
            Korvath::Model::Price::Price read;
            return read.ParseText(price).ToString();
        };
        EXPECT_EQ(offers->one.AsPrice().ToString(), text(expected.one)) << expected.what;
        EXPECT_EQ(offers->many.AsPrice().ToString(), text(expected.many)) << expected.what;
    }
    // The result can be empty, so whoever calls this must test it before reading an offer. Without
    // energy in the price there is nothing to divide by, however much the player has; an empty set
    // has no price at all.
    EXPECT_FALSE(FastBattleOffers::Of(prices("CREDITS:15"), 20, 0)) << "nothing limits it";
    EXPECT_FALSE(FastBattleOffers::Of({}, 20, 0));
}

class FastBattleScreen : public HomeSession {
protected:
    // Through the first chapter, so that it can be swept.
    FastBattleScreen() {
        play(1, 10, 0);
        receive("FAST_BATTLE_TOKEN:3; CREDITS:400");
        tap("Menu/Tabs/Map/Content/Sides/Right/FastBattle");
        probe->run(0.5f);
    }
    // False from the tap until the loot is booked, and for a moment after the window opens or its
    // price changes. Tests that wait for it must have seen it false first, or have waited for the
    // loot, else they may go on too early.
    bool canFight() { return probe->object(ONE)->get<Runtime::Button>()->interactable(); }
    // An award doesn't tell its kind, so its picture is compared with the icons of the scrolls in
    // the profile. A scroll is thus recognised once the profile has it, which means after the
    // booking.
    static bool isScroll(const Runtime::SceneObject* award) {
        const auto* icon = award->child("Icon")->get<Runtime::Image>()->picture();
        return std::ranges::any_of(profile().GetScrolls(), [&](const auto& owned) {
            return the<Korvath::Resources::ResourceManager>().GetCurrencyResource(owned.first).icon == icon;
        });
    }
    int32_t tokens() { return profile().GetBonusCount(Korvath::Common::BonusType::FAST_BATTLE_TOKEN); }

    // The other paths are built from this one, and members are initialised in the order of their
    // declaration, so it has to stay first.
    const std::string WINDOW = "Menu/FastBattle";
    const std::string LOOT = WINDOW + "/Panel/List/View/Content/Loot";
    const std::string ONE = WINDOW + "/Panel/Buttons/One", MANY = WINDOW + "/Panel/Buttons/Many";
};

TEST_F(FastBattleScreen, SweepsTheLastChapterForItsLoot) {
    ASSERT_TRUE(probe->visible(WINDOW + "/Panel"));
    picture("fast-battle");
    const int32_t coins = profile().GetCoins(), energy = profile().GetEnergy();
    // Reading the record also empties it, so what is read further down came after this point.
    server.tell("received");
    // Three tokens pay for three battles. The tap on the other button follows at once and must do
    // nothing: a fourth battle would show in the coins and energy below, 480 more and 15 less.
    EXPECT_TRUE(probe->tap(MANY));
    probe->tap(ONE);
    ASSERT_TRUE(until([&] { return probe->visible(LOOT); }));
    EXPECT_FALSE(canFight());
    tap(WINDOW + "/Dim");
    EXPECT_TRUE(shown(WINDOW)) << "an impatient click beside it would hide the loot";
    EXPECT_EQ(profile().GetCoins(), coins) << "it is booked when the coins have arrived";
    ASSERT_TRUE(until([&] { return canFight(); }));
    picture("fast-battle-loot");
    EXPECT_EQ(server.tell("received").find("FastBattleRequest"), 0u);
    EXPECT_EQ(profile().GetCoins(), coins + 3 * 160);
    EXPECT_EQ(profile().GetEnergy(), energy - 15);
    EXPECT_EQ(tokens(), 0);
    expectSameAsServer("three battles for tokens");
    tap(WINDOW + "/Dim", 1);
    EXPECT_FALSE(shown(WINDOW));
}

// Crystals are asked for where the last tokens were.
TEST_F(FastBattleScreen, ANewPriceIsSeenBeforeItCanBePaid) {
    // The first sweep uses up the 3 tokens, so the same button now costs 50 credits. Taps that
    // come right after the change, even with a refresh between them, must leave the credits alone;
    // once the button is ready again, one tap pays.
    const int32_t credits = profile().GetCredits();
    ASSERT_TRUE(probe->tap(MANY));
    ASSERT_TRUE(until([&] { return tokens() == 0; }));
    EXPECT_EQ(text(ONE + "/Money/Text"), "x50");
    tapOn(MANY, 0.3f);
    menu().fastBattlePopup->Refresh();  // energy may come back at any time
    ASSERT_TRUE(probe->tap(ONE));
    EXPECT_FALSE(canFight());
    ASSERT_TRUE(until([&] { return canFight(); }));
    EXPECT_EQ(profile().GetCredits(), credits);

    ASSERT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return profile().GetCredits() == credits - 50; }));
    // Closing and showing it at once must lock the buttons anew, as a click meant for the old
    // window could otherwise buy a battle.
    tap(WINDOW + "/Panel/Close", 0.45f);
    menu().fastBattlePopup->Show();
    EXPECT_FALSE(canFight()) << "it was opened again in haste";
    EXPECT_TRUE(until([&] { return canFight(); }));
}

TEST_F(FastBattleScreen, StaysOpenWhenItsCoinsUnlockTheTalents) {
    using Screen = Korvath::GUI::Common::MainMenuScreenIndex;
    // The tab is switched off by hand, so that the coins of this battle are what brings it back.
    // Its return must neither close the window nor move the player away from the map.
    menu().DisableTab(Screen::TALENTS);
    ASSERT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return menu().IsTabActive(Screen::TALENTS) && canFight(); }));
    probe->run(1);
    EXPECT_TRUE(shown(WINDOW));
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::MAP);
}

TEST_F(FastBattleScreen, BooksOnceWhenTheProfileComesFirst) {
    const int32_t coins = profile().GetCoins(), energy = profile().GetEnergy();
    EXPECT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return probe->visible(LOOT); }));
    // The check-in brings a profile that already holds the 160 coins while they still fly on the
    // screen. When they land, and also when the player closes the window before that, they must
    // not be added again: the total stays at 160 more, not 320.
    sync();
    EXPECT_EQ(profile().GetCoins(), coins + 160);
    tap(WINDOW + "/Panel/Close");
    ASSERT_TRUE(until([&] { return canFight(); }));
    EXPECT_EQ(profile().GetCoins(), coins + 160);
    EXPECT_EQ(profile().GetEnergy(), energy - 5);
    EXPECT_EQ(tokens(), 2);
    expectSameAsServer("a battle and a check-in");
}

// The answer to the second one tells all coins that the player has.
TEST_F(FastBattleScreen, BooksOnceWhenATalentIsBoughtMeanwhile) {
    // These coins are there to pay for the talent. Its answer comes while the loot of the battle
    // is still on its way.
    receive("COINS:1000");
    EXPECT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return probe->visible(LOOT); }));
    the<Korvath::Network::Controllers::SpendMoneyController>().BuyTalent({});
    ASSERT_TRUE(until([&] { return canFight(); }));
    expectSameAsServer("a battle and a talent");
}

TEST_F(FastBattleScreen, CountsItsCoinsWhileTheyFly) {
    const std::string counter = "Menu/Top/In/Coins/Text";
    // Two rounds use two of the three tokens. In the second one the profile has the coins before
    // they land, and yet the counter must still climb step by step.
    for (const bool booked : {false, true}) {
        SCOPED_TRACE(booked ? "the profile came first" : "");
        const int32_t coins = profile().GetCoins();
        ASSERT_TRUE(probe->tap(ONE));
        ASSERT_TRUE(until([&] { return probe->record("sounds").toList().back().toText() == "CoinsFinal"; }));
        if (booked) sync();
        // The counter is read in the middle of its climb: more than 100 of the 160 coins are
        // counted, but not yet all of them. A jump to the end or a late start would both fail
        // here.
        probe->run(0.8f);
        const int32_t counted = std::stoi(text(counter));
        EXPECT_GT(counted, coins + 100);
        EXPECT_LT(counted, coins + 160);
        ASSERT_TRUE(until([&] { return canFight(); }));
        EXPECT_EQ(text(counter), std::to_string(coins + 160));
    }
}

// What he buys meanwhile shows all counters anew, and so ends the flight of the coins.
TEST_F(FastBattleScreen, CountsAllCoinsWhenEnergyIsBoughtMeanwhile) {
    ASSERT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return probe->record("sounds").toList().back().toText() == "CoinsFinal"; }));
    // This stands in for the purchase, which redraws the counters in the same way. The remaining
    // coins of the flight must not be added on top of the fresh number, so the text is compared
    // after another second.
    menu().topMenu->UpdateAllParameters(true, true);
    ASSERT_TRUE(until([&] { return canFight(); }));
    probe->run(1);
    EXPECT_EQ(text("Menu/Top/In/Coins/Text"), std::to_string(profile().GetCoins()));
}

TEST_F(FastBattleScreen, GivesWayToTheShopAndBringsItsLootAllTheSame) {
    for (const bool answered : {false, true}) {
        SCOPED_TRACE(answered ? "while its loot flies" : "while its answer is on the way");
        const int32_t coins = profile().GetCoins();
        // While the server holds its answer the loot can't show up, so the shop is sure to open
        // first. The wait below then ends at once in this round, and in the other one it lasts
        // until the loot is seen.
        if (!answered) server.tell("hold");
        ASSERT_TRUE(probe->tap(ONE));
        ASSERT_TRUE(until([&] { return !answered || probe->visible(LOOT); }));
        tap("Menu/Top/In/Credits");
        probe->run(1);
        EXPECT_FALSE(shown(WINDOW));
        if (!answered) server.tell("release");
        // The window is hidden by now, so the booking can't depend on it being on the screen.
        ASSERT_TRUE(until([&] { return profile().GetCoins() == coins + 160; }));

        // Back on the map the window must open afresh, with working buttons and without the loot
        // of the battle that ended behind the shop.
        tap("Menu/Bottom/Buttons/MapSmall", 1);
        tap("Menu/Tabs/Map/Content/Sides/Right/FastBattle");
        EXPECT_TRUE(shown(WINDOW) && canFight());
        EXPECT_FALSE(probe->visible(LOOT));
    }
    expectSameAsServer("two battles behind the shop");
}

TEST_F(FastBattleScreen, IsPaidForAlsoWhenItsAnswerIsLost) {
    const int32_t coins = profile().GetCoins(), energy = profile().GetEnergy();
    // The server books the battle but its answer never arrives. The loot and the price, 5 energy
    // and one of 3 tokens, come with the profile of the next check-in.
    server.tell("half");
    EXPECT_TRUE(probe->tap(ONE));
    ASSERT_TRUE(until([&] { return profile().GetCoins() == coins + 160; }));
    EXPECT_EQ(profile().GetEnergy(), energy - 5);
    EXPECT_EQ(tokens(), 2);
    expectSameAsServer("the check-in behind it");
}

TEST_F(FastBattleScreen, OffersWhatIsMissing) {
    tap(ONE);
    ASSERT_TRUE(until([&] { return canFight(); }));
    const auto energy = profile().GetEnergy();
    // One less than a battle costs. The time of the last update is set to now, or the refresh
    // could add the energy that has grown since and pay for the battle after all.
    profile().SetEnergy(4);
    profile().SetLastEnergyUpdateTime(
        GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->GetCurrentServerTime());
    menu().fastBattlePopup->Refresh();
    tap(ONE);
    EXPECT_TRUE(shown("Menu/EnergyBox"));
    EXPECT_TRUE(shown(WINDOW));
    tap("Menu/EnergyBox/Panel/Close");
    EXPECT_TRUE(probe->visible(LOOT)) << "the last one's";

    profile().SetEnergy(energy);
    // With the energy back but no tokens and no credits, the tap leads to the bank. The record is
    // emptied before it, so the empty answer at the end proves that no request was sent.
    profile().AddBonus(Korvath::Common::BonusType::FAST_BATTLE_TOKEN, -tokens());
    profile().AddCredits(-profile().GetCredits());
    menu().fastBattlePopup->Refresh();
    server.tell("received");
    tap(ONE);
    EXPECT_FALSE(shown(WINDOW));
    EXPECT_EQ(menu().GetSelectedIndex(), Korvath::GUI::Common::MainMenuScreenIndex::BANK);
    EXPECT_EQ(server.tell("received"), "");
}

TEST_F(FastBattleScreen, CostsNothingWhenTheServerRefuses) {
    const auto before = belongings();
    server.tell("refuse 16");
    tap(ONE);
    ASSERT_TRUE(until([&] { return shown("Dialogs/MessageBox"); }));
    EXPECT_TRUE(canFight());
    // Time for a late booking or loot to turn up, if the refusal had left one behind.
    probe->run(3);
    EXPECT_EQ(before, belongings());
    EXPECT_FALSE(probe->visible(LOOT));
}

// From the fifth chapter on most fights bring more than fits side by side.
TEST_F(FastBattleScreen, ShowsAllOfALongLootToWhoeverDragsIt) {
    const std::string list = WINDOW + "/Panel/List", &first = LOOT;
    tap(WINDOW + "/Panel/Close");
    // Loot of a single early chapter would fit into the row, so the player first gets as far as
    // chapter 10 and then sweeps that one.
    for (int16_t chapter = 2; chapter <= 10; ++chapter) play(chapter, 50);
    receive("FAST_BATTLE_TOKEN:10; ENERGY:50");
    tap("Menu/Tabs/Map/Content/Sides/Right/FastBattle");
    tap(MANY);
    ASSERT_TRUE(until([&] { return canFight(); }));
    EXPECT_FALSE(probe->visible(first));
    probe->drag(list, {0, -900});
    probe->run(1);
    ASSERT_TRUE(probe->visible(first)) << "up and down the list moves, wherever the finger lies";

    // In each row the awards that aren't scrolls must form the front part: a single scroll before
    // another award breaks the partition.
    for (const auto* row : probe->object(list + "/View/Content")->children())
        EXPECT_TRUE(
            std::ranges::is_partitioned(row->child("Awards")->child("Cells")->children(), std::not_fn(isScroll)))
            << "scrolls come last";
    const auto awards = probe->object(first + "/Awards/Cells")->children();
    ASSERT_GT(awards.size(), 6u);
    EXPECT_TRUE(Runtime::Touch::visible(*awards[6])) << "it peeps out, or nobody would look for it";
    const auto right = [](Runtime::SceneObject& object) {
        const auto box = Runtime::rectangle(object).pixels();
        return box.x + box.width;
    };
    // At first the last award ends to the right of its row, and after the drag sideways it ends
    // inside. The list itself moves up and down, so both directions must work from within the same
    // area.
    EXPECT_GT(right(*awards.back()), right(*probe->object(first)));
    picture("fast-battle-long-loot");
    probe->drag(first, {-900, 0});
    probe->run(1);
    picture("fast-battle-end-of-long-loot");
    EXPECT_LT(right(*awards.back()), right(*probe->object(first)));
    tap(first);
    EXPECT_TRUE(shown(WINDOW));
}

}  // namespace
