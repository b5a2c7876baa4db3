/*
 * Plays the boxes, popups and windows over the main menu by taps, drags and clicks, and checks
 * what is shown against what the profile holds. Boxes hands out two of the purchase boxes and
 * brings the player to level two for the tests of a level's award. Several tests tell the server
 * to hold, release or lose its answers, and what it is told must come before the answer in
 * question. Time moves on by probe, so a check straight after a tap and one after a wait mean
 * different things.
 */
#include "../HomeSession.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/EnergyController.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/run/Boosters.h"
#include "features/run/UserProgressController.h"
#include "gui/bank/CrystalPurchaseBox.h"
#include "gui/economy/AwardPopups.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/NewChapterUnblockedWindow.h"
#include "gui/menu/RateApplicationPopup.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "gui/rewards/ChapterRewardWindow.h"
#include "network/NetworkMonitor.h"
#include "protocol/Awards.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Screen.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

namespace {

constexpr const char* VIDEO = "Menu/EnergyBox/Panel/Offers/Video";

struct Boxes : HomeSession {
    Korvath::GUI::Main::EnergyPurchaseBox& energy() { return *menu().energyPurchaseBox; }
    Korvath::GUI::Main::CoinsPurchaseBox& coins() { return *the<Korvath::GUI::AppMenu>().coinsPurchaseBox; }
    // Wins a level through the progress controller instead of setting it, so that the award comes
    // about as in play. The run, the level and the experience must be in place before
    // ChapterRunCompleted reads them. The ASSERT leaves just this method when it fails, not the
    // test that called it.
    void reachLevelTwo() {
        auto& progress = *GameRegister::Get<Korvath::Network::Controllers::UserProgressController>();
        auto& run = *profile().GetSceneData();
        run.sceneId = 2;  // the first chapter, all of it
        run.stageProgress = 10;
        profile().SetLevel(1);
        profile().SetExperience(0);
        progress.ChapterRunCompleted(1);
        ASSERT_EQ(profile().GetLevel(), 2);
        settle();
    }
    // With a tap for each answer that gets lost.
    void repeatALevelsAward(const std::vector<const char*>& lost) {
        reachLevelTwo();
        the<Korvath::GUI::AppMenu>().lvlUpPopup->Show({}, "Rewards", false, {}, true);
        probe->run(1);
        const int32_t credits = profile().GetCredits();
        // The server is told of all losses before the first tap, so they are used up in this
        // order, however many requests one tap causes.
        for (const char* answer : lost) server.tell(answer);
        for (size_t taps = 0; taps < lost.size(); ++taps) {
            tap("Dialogs/LevelUp/Panel/Buttons/Again");
            // The first tap shows a video. A later one must do without, as the player has watched
            // one for this award already.
            EXPECT_EQ(shown("Dialogs/Advertisement"), taps == 0);
            ASSERT_TRUE(until([&] { return !shown("Dialogs/Advertisement"); }));
            probe->run(1);  // the first answer is lost by then, and the profile asked for
            settle();
        }
        // Nothing taps the popup away here. It has to go by itself, with the credits in the
        // profile and on the server alike.
        EXPECT_TRUE(until([&] { return !shown("Dialogs/LevelUp"); }));
        EXPECT_GT(profile().GetCredits(), credits);
        expectSameAsServer("a lost repetition");
    }
};

TEST_F(Boxes, EnergyComesForAVideoAndForCrystals) {
    // With all energy spent, the amounts below are plain sums: 0 + 5 from the video makes 5, and
    // 20 more for 40 crystals make 25.
    the<Korvath::Network::Controllers::EnergyController>().SpendEnergy(profile().GetEnergy());
    const int32_t credits = profile().GetCredits();
    energy().Show();
    EXPECT_EQ(text("Menu/EnergyBox/Panel/Offers/Video/Attempts"), say("{BuyEnergyAttempts|4}"));
    EXPECT_EQ(text("Menu/EnergyBox/Panel/Offers/Crystals/Buy/Label"), "x40");
    tap("Menu/EnergyBox/Panel/Offers/Video/Watch");
    ASSERT_TRUE(until([&] { return profile().GetEnergy() == 5; }));
    closeRewards();

    // Opened anew, the box counts one video less, 3 instead of 4.
    energy().Show();
    EXPECT_EQ(text("Menu/EnergyBox/Panel/Offers/Video/Attempts"), say("{BuyEnergyAttempts|3}"));
    tap("Menu/EnergyBox/Panel/Offers/Crystals/Buy");
    ASSERT_TRUE(until([&] { return profile().GetEnergy() == 25; }));
    EXPECT_EQ(profile().GetCredits(), credits - 40);
    closeRewards();

    // The video can vanish for two reasons, which are tried one at a time. Here no attempts are
    // left.
    profile().SetBuyByAdEnergyAttempts(0);
    energy().Show();
    EXPECT_FALSE(probe->object(VIDEO)->active());
    energy().Close();
    probe->run(1);
    // The attempts are given back first, so that the booster alone can be why the video is
    // missing.
    profile().SetBuyByAdEnergyAttempts(4);
    GameRegister::Get<Korvath::Services::Boosters::BoosterService>()->SetActiveBoosters({"DISABLE_ADS"});
    energy().Show();
    EXPECT_FALSE(probe->object(VIDEO)->active()) << "who has paid sees no advertisements";

    // The same button that sold energy above leads to the bank when there are no crystals to pay
    // with.
    profile().SetCredits(0);
    tap("Menu/EnergyBox/Panel/Offers/Crystals/Buy");
    EXPECT_TRUE(until([&] { return menu().GetSelectedIndex() == Korvath::GUI::MainMenu::MainMenuScreenIndex::BANK; }))
        << "crystals are sold there";
}

// A run begins with a choice, which holds time still.
TEST_F(Boxes, EnergyThatComesAsARunBeginsIsTaken) {
    energy().Show();
    tap("Menu/EnergyBox/Panel/Offers/Video/Watch");
    // Held from here on, the answer to the video can't arrive before the roulette is open.
    // Released then, it brings its rewards in the middle of the choice.
    server.tell("hold");
    tap("Menu/Tabs/Map/Content/Play", 0);
    ASSERT_TRUE(until([&] { return shown("Screens/Roulette"); }));
    server.tell("release");
    closeRewards();
    // Closing the rewards must not set time going again, for the choice below them is still open.
    EXPECT_EQ(Runtime::Time::scale(), 0);
    EXPECT_TRUE(shown("Screens/Roulette"));
}

TEST_F(Boxes, ANewDayBringsNewVideosToWhoStaysOnTheMap) {
    namespace Bank = Korvath::GUI::Bank;
    const auto pack = Bank::FindProduct(Bank::ENERGY_BY_ADS_PAYMENT_NAME);
    // Uses up the videos of today: the count of remaining ones becomes 0, and RefreshAttempts has
    // to follow before the box is opened.
    Bank::SetBuyByAdRemainingAttempts(0, pack, profile().GetAdvertisingCountPurchases());
    Bank::RefreshAttempts(profile());
    energy().Show();
    EXPECT_FALSE(shown(VIDEO));
    energy().Close();
    // One whole day in milliseconds. The clock jumps while the program runs, without a restart or
    // a change of screen.
    probe->setWallClock(Runtime::Time::utcMillis() + 24 * 60 * 60 * 1000);
    // A little more than a minute, within which the new day has to be noticed.
    probe->run(61);
    energy().Show();
    EXPECT_TRUE(shown(VIDEO));
    EXPECT_EQ(text(std::string(VIDEO) + "/Attempts"), say("{BuyEnergyAttempts|4}"));
}

TEST_F(Boxes, MissingCoinsAreBoughtForWhoAsked) {
    // The price is asked for before the purchase, to compare it with the label on the button and
    // with the crystals that are gone in the end.
    const int32_t had = profile().GetCoins(), credits = profile().GetCredits();
    const int32_t price = GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>()->GetCoinExchangePrice(125);
    std::string told;
    // Each callback adds a word of its own to told, so the string shows who was answered, how, how
    // often and in which order.
    coins().Show(125, [&](bool bought) { told += bought ? "first+" : "first-"; });
    EXPECT_EQ(text("Dialogs/CoinsBox/Panel/Buttons/Buy/Label"), "x" + std::to_string(price));
    // Keeps the purchase open, so that the next Show comes while its answer is still missing.
    server.tell("hold");
    tap("Dialogs/CoinsBox/Panel/Buttons/Buy");
    probe->run(1);
    // A second request during a purchase must not take the place of the first: its callback stays
    // silent, and the button stays locked until the answer is there.
    coins().Show(999, [&](bool) { told += "second"; });
    EXPECT_FALSE(probe->object("Dialogs/CoinsBox/Panel/Buttons/Buy")->get<Runtime::Button>()->interactable());
    server.tell("release");
    ASSERT_TRUE(until([&] { return !told.empty(); }));
    EXPECT_EQ(told, "first+");
    // At least the coins asked for, as the exchange may give more, while the crystals must fit the
    // price exactly.
    EXPECT_GE(profile().GetCoins(), had + 125);
    EXPECT_EQ(profile().GetCredits(), credits - price);
    probe->run(1);
    tap("Dialogs/CoinsBox/Panel/Close");
    probe->run(1);
    EXPECT_EQ(told, "first+") << "who closes the box tells nobody";

    // Without crystals the refusal comes within the tap, so nothing is waited for. The new
    // callback adds its minus to what the first one left, which makes "first+-".
    profile().SetCredits(0);
    coins().Show(125, [&](bool bought) { told += bought ? "+" : "-"; });
    tap("Dialogs/CoinsBox/Panel/Buttons/Buy");
    EXPECT_EQ(told, "first+-") << "at once";
}

TEST_F(Boxes, CloseAtATapBesideThemNotInThem) {
    // Each case holds the path of a box, a heading inside it and the way to open it. The box is a
    // std::string because paths are put together from it.
    const struct {
        std::string box;
        const char* heading;
        std::function<void()> show;
    } CASES[] = {
        {"Menu/EnergyBox", "/Panel/Title", [&] { energy().Show(); }},
        {"Dialogs/CoinsBox", "/Panel/Title", [&] { coins().Show(125, {}); }},
        {"Menu/CrystalBox", "/Panel/Heading", [] { menu().crystalPurchaseBox->Show("runesPack1", 20, 5, 0, {}); }},
        {"Menu/FirstPayment", "/Panel/Title", [] { menu().firstPaymentOfferPopup->Show(); }},
    };
    for (const auto& [box, heading, show] : CASES) {
        show();
        // The heading lies inside the panel, so a tap there has to leave the box open. The same
        // tap on the dimmed ground closes it.
        tap(box + heading, 1);
        EXPECT_TRUE(shown(box)) << box;
        tap(box + "/Dim", 1);
        EXPECT_FALSE(shown(box)) << box;
    }
}

TEST_F(Boxes, ASlowDoubleClickOpensAndClosesNothingAgain) {
    // The place is worked out once, while the button is still free. Later taps go to the same
    // pixels, whatever lies on top there by then.
    const auto place = Runtime::Touch::reach(*probe->object("Menu/Top/In/Energy")).value();
    // The first click opens the box and the second, 0.45 later, meets the open box. It must
    // neither close it nor open another.
    for (int click = 0; click < 2; ++click) tapAt(place, 0.45f);
    EXPECT_TRUE(shown("Menu/EnergyBox"));
    probe->run(0.5f);
    // After half a second more, the same tap at the same place does close the box.
    tapAt(place, 1);
    EXPECT_FALSE(shown("Menu/EnergyBox")) << "he has seen it";
}

TEST_F(Boxes, ALevelsAwardComesAgainForAVideo) {
    reachLevelTwo();
    // As for a level that a letter has brought: what came with it shall fly to its counter.
    the<Korvath::GUI::AppMenu>().lvlUpPopup->Show({}, "Rewards", false, {}, true);
    probe->run(1);
    // Both are read after the level's own award has been booked, so the differences below are what
    // the video adds.
    const int32_t credits = profile().GetCredits(), energy = profile().GetEnergy();
    picture("level-up");
    tap("Dialogs/LevelUp/Panel/Buttons/Again");
    ASSERT_TRUE(until([&] { return profile().GetCredits() > credits; }));
    // The video brings the same award once more, and the cell shows both together. If 10 crystals
    // come again, it reads x20.
    const int32_t again = profile().GetCredits() - credits;
    // Gives the cells time to reach their new numbers before they are read.
    probe->run(3);
    EXPECT_FALSE(probe->visible("Dialogs/LevelUp/Panel/Buttons")) << "once";
    const auto count = [&](size_t cell) {
        const auto cells = probe->object("Dialogs/LevelUp/Panel/Rewards/Cells")->children();
        return cells[cell]->child("Count")->get<Runtime::Text>()->text();
    };
    EXPECT_EQ(count(0), "x" + std::to_string(2 * again));
    EXPECT_EQ(count(1), "x" + std::to_string(2 * (profile().GetEnergy() - energy)));
    // The counter at the top still shows the old number while the popup is open. It catches up
    // after the tap that closes it.
    EXPECT_NE(text("Menu/Top/In/Credits/Text"), std::to_string(profile().GetCredits()));
    tap("Dialogs/LevelUp/Panel/TapToClose");
    EXPECT_TRUE(until([&] { return text("Menu/Top/In/Credits/Text") == std::to_string(profile().GetCredits()); }));
}

// The list runs to its end by itself, and the first are gone before anybody has read them.
TEST_F(Boxes, WhoDragsBackALongListOfRewardsSeesTheFirstAgain) {
    Korvath::GUI::Common::Awards awards;
    // Nineteen awards make the list longer than its view, which the scrolling below needs. Their
    // counts differ, so the pictures show which ones are in view.
    for (int32_t count = 1; count <= 19; ++count) {
        awards.push_back(Quorvane::makeShared<Generated::Korvath::Messages::Structures::GenericAwardStructure>());
        awards.back()->awardKind = Generated::Korvath::Common::AwardKindEnum::COINS;
        awards.back()->count = count;
    }
    const auto& app = the<Korvath::GUI::AppMenu>();
    // Both popups show their awards in a list like this and have to pass the same steps. Their
    // paths come from the names of their objects.
    for (auto* popup : std::vector<Korvath::GUI::Common::RewardingPopup*>{app.rewardingPopup(), app.lvlUpPopup.get()}) {
        const std::string window = "Dialogs/" + popup->object().name();
        const auto middle = [](const Runtime::Box2& box) {
            return Runtime::Vector2{box.x + box.width / 2, box.y + box.height / 2};
        };
        const auto view = [&] { return Runtime::rectangle(*probe->object(window + "/Panel/Rewards")).pixels(); };
        // The first cell counts as in view while its middle lies within the list's rectangle. Both
        // are measured in pixels, anew at each call, because the list moves.
        const auto firstInView = [&] {
            auto& cell = *probe->object(window + "/Panel/Rewards/Cells")->children().front();
            return view().contains(middle(Runtime::rectangle(cell).pixels()));
        };
        popup->Show(awards, "Rewards", true, {}, false);
        probe->run(1);
        // Pulled while it still stands near its beginning, the list goes on by itself afterwards,
        // until the first cell has left the view.
        ASSERT_TRUE(probe->drag(window, {0, -300}));
        EXPECT_TRUE(firstInView());
        ASSERT_TRUE(until([&] { return !firstInView(); }));
        // Once the first cell has gone, the player pulls it back, and from then on the list must
        // stand still. Ten seconds would be enough for it to run off again.
        ASSERT_TRUE(probe->drag(window, {0, -500}));
        probe->run(10);
        EXPECT_TRUE(shown(window));
        EXPECT_TRUE(firstInView()) << "it stays where the player wants it";
        picture(popup->object().name());
        tap(window + "/Panel/TapToClose", 1);
        EXPECT_FALSE(shown(window));

        // Shown once more, so that the list moves by itself again. A tap into it closes the popup,
        // where a drag would have moved the list.
        popup->Show(awards, "Rewards", true, {}, false);
        probe->run(1);
        ASSERT_TRUE(until([&] { return !firstInView(); }));
        tapAt(middle(view()), 1);
        EXPECT_FALSE(shown(window)) << "also while it moves by itself";
    }
}

// Nobody watches a second video for crystals that he has already.
TEST_F(Boxes, ALevelsAwardWhoseAnswerGotLostIsOfferedNoLonger) { repeatALevelsAward({"half"}); }
// Two lost answers mean two taps, and repeatALevelsAward expects the advertisement at the first of
// them alone.
TEST_F(Boxes, ALevelsAwardIsLookedForBeforeASecondVideo) { repeatALevelsAward({"half", "drop"}); }

TEST_F(Boxes, ALevelsAwardThatNeverCameIsAskedForOnceMore) {
    constexpr const char* AGAIN = "Dialogs/LevelUp/Panel/Buttons/Again";
    reachLevelTwo();
    the<Korvath::GUI::AppMenu>().lvlUpPopup->Show({}, "Rewards", false, {}, true);
    probe->run(1);
    const int32_t credits = profile().GetCredits();
    // Waits for the advertisement to appear before waiting for its end. Without the first wait,
    // the second would be over at once.
    const auto watch = [&] {
        tap(AGAIN);
        ASSERT_TRUE(until([&] { return shown("Dialogs/Advertisement"); }));
        ASSERT_TRUE(until([&] { return !shown("Dialogs/Advertisement"); }));
        probe->run(1);
    };
    // Both losses are told before the video starts, so the first round ends without the award and
    // the button can be tapped again.
    for (int lost = 0; lost < 2; ++lost) server.tell("drop");
    watch();
    settle();
    tap(AGAIN);
    // Told after the tap but before the advertisement is over, so the answer is kept back while
    // the button is looked at. A button that could be tapped now would ask twice.
    server.tell("hold");
    ASSERT_TRUE(until([&] { return !shown("Dialogs/Advertisement"); }));
    probe->run(1);
    EXPECT_FALSE(probe->object(AGAIN)->get<Runtime::Button>()->interactable()) << "the answer is on its way";
    server.tell("release");
    EXPECT_TRUE(until([&] { return profile().GetCredits() > credits; }));
    // Here the popup stays when the award arrives, unlike in repeatALevelsAward, where it goes by
    // itself.
    EXPECT_TRUE(shown("Dialogs/LevelUp")) << "with what came";
}

// He has no other button there until something fails.
TEST_F(Boxes, WhoIsSparedTheVideosCanLeaveALevelsAwardWithoutTheServer) {
    constexpr const char *AGAIN = "Dialogs/LevelUp/Panel/Buttons/Again", *OK = "Dialogs/LevelUp/Panel/Buttons/Ok";
    // The booster must be active before the popup opens, because it decides which buttons are
    // there.
    the<Korvath::Services::Boosters::BoosterService>().SetActiveBoosters({"DISABLE_ADS"});
    reachLevelTwo();
    const int32_t credits = profile().GetCredits();
    Korvath::Settings::GameSettings::ServerPingEnabled = true;
    // The monitor must not find out by itself how the server is. What it knows comes from OnResult
    // below.
    Korvath::Settings::GameSettings::NetworkMonitorInterval = 100'000;  // never
    const auto open = [&] {
        the<Korvath::GUI::AppMenu>().lvlUpPopup->Show({}, "Rewards", false, {}, true);
        probe->run(1);
        // At first there is just the button for the award. Ok has to wait until something has
        // failed.
        EXPECT_TRUE(shown(AGAIN) && !shown(OK));
    };
    // One way to fail: the monitor knows of nothing, but two answers in a row are lost.
    const auto loseAnswers = [&] {
        for (int lost = 0; lost < 2; ++lost) server.tell("drop");
        tap(AGAIN);
    };
    // The other way: the monitor has heard already that the server is away. The step between lets
    // the menu take notice before the tap.
    const auto knowThatItIsAway = [&] {
        the<Korvath::Network::NetworkMonitor>().OnResult(false, 0, "", true);
        probe->step();
        tap(AGAIN);
    };
    // After either failure Ok must appear and close the popup, and the credits stay as they were,
    // since nothing was received.
    for (const std::function<void()>& fail : {std::function<void()>(loseAnswers), {knowThatItIsAway}}) {
        open();
        fail();
        ASSERT_TRUE(until([&] { return shown(OK); }));
        settle();
        tap(OK, 1);
        EXPECT_FALSE(shown("Dialogs/LevelUp"));
        EXPECT_EQ(profile().GetCredits(), credits);
    }

    // The third round fails like the first, but the player tries again instead of leaving. Both
    // losses are used up by then, so the award comes, and a tap to close takes the place of the
    // buttons.
    open();
    loseAnswers();
    ASSERT_TRUE(until([&] { return shown(OK); }));
    settle();
    tap(AGAIN);
    EXPECT_TRUE(until([&] { return profile().GetCredits() > credits; })) << "the server is back";
    EXPECT_TRUE(until([&] { return shown("Dialogs/LevelUp/Panel/TapToClose"); }));
    EXPECT_FALSE(shown(OK) || shown(AGAIN));
}

TEST_F(Boxes, ANewChapterIsAnnouncedWithItsAbilities) {
    bool closed = false;
    // The 6 is the id of a scene, not the number of a chapter. The test after this one looks up
    // such an id by the number.
    menu().newChapterUnblockedWindow->Show(6, [&] { closed = true; });
    EXPECT_TRUE(probe->object("Menu/NewChapter/Panel/Column/Abilities/Cells/Ability")->active());
    EXPECT_TRUE(probe->object("Menu/NewChapter/Panel/Column/NewAbilities")->active());
    // No time passes after this tap, so the next check sees the window on its way out, when the
    // callback must not have been called yet.
    tap("Menu/NewChapter/Panel/Column/Go", 0);
    EXPECT_FALSE(closed) << "not before it is gone";
    ASSERT_TRUE(until([&] { return closed; }));
    EXPECT_FALSE(probe->object("Menu/NewChapter")->active());
    // An id that belongs to no chapter is refused with an exception instead of an empty window.
    EXPECT_THROW(menu().newChapterUnblockedWindow->Show(999, {}), std::exception);
}

TEST_F(Boxes, ANewChapterListsAllItsAbilities) {
    constexpr const char *OK = "Menu/NewChapter/Panel/Column/Go", *LIST = "Menu/NewChapter/Panel/Column/Abilities";
    const auto& resources = the<Korvath::Resources::ResourceManager>();
    // Opens the window for chapter 2 and returns the cells as they are after that opening. The
    // last check calls it again to get fresh ones.
    const auto announce = [&] {
        menu().newChapterUnblockedWindow->Show(resources.GetChapterSceneByNumber(2)->id, {});
        probe->run(1);
        return probe->object(std::string(LIST) + "/Cells")->children();
    };
    // Both strings end every name with a bar, so comparing them checks the names, their number and
    // their order at once.
    std::string brought, listed;
    for (const auto& [id, ability] : resources.GetAbilities())
        if (ability->unlockChapter == 2) brought += say("{" + ability->nameKey + "}|");
    const auto cells = announce();
    for (const auto* cell : cells) listed += cell->child("Name")->get<Runtime::Text>()->text() + "|";
    EXPECT_EQ(listed, brought);
    picture("new-chapter");

    const auto visible = [](const Runtime::SceneObject* cell) { return Runtime::Touch::visible(*cell); };
    // The list has to be longer than its view, or the pulling below would prove nothing.
    EXPECT_TRUE(visible(cells.front()) && !visible(cells.back()));
    // The pulls start on the button itself. They must scroll the list and not press the button,
    // which is why it has to be shown still afterwards.
    for (int pull = 0; pull < 5; ++pull) ASSERT_TRUE(probe->drag(OK, {0, 600}));
    probe->run(1);
    EXPECT_TRUE(shown(OK) && !visible(cells.front()) && visible(cells.back()));
    tap(OK, 1);
    EXPECT_TRUE(visible(announce().front())) << "it begins at its top again";
}

TEST_F(Boxes, WhatSlidesUpHidesTheMenuAlsoWhileItSwings) {
    auto& bar = *probe->object("Menu/Bottom");
    // Follows a panel for 60 frames and looks at those in which it has swung above its resting
    // place. A gap could open below it then, so the bar must not be seen at the lowest edge of the
    // screen.
    const auto watch = [&](const Runtime::SceneObject& panel) {
        int higher = 0;  // frames in which it stands above its place
        for (int frame = 0; frame < 60; ++frame) {
            probe->step();
            if (panel.localPosition().y <= 0) continue;
            ++higher;
            EXPECT_FALSE(seen(bar, {bar.position().x, 1})) << panel.parent()->name() << ", frame " << frame;
        }
        // Without a single frame above its place, the check in the loop would never have run.
        EXPECT_GT(higher, 0);
    };
    // Opens and closes a window and watches both ways, as the panel swings at each. What follows
    // the window is passed on to its Show.
    const auto look = [&](auto& window, auto... what) {
        window.Show(what...);
        watch(window.GetPopupTransform()->object());
        window.Hide();
        watch(window.GetPopupTransform()->object());
    };
    look(*menu().chapterRewardWindow);
    look(*menu().chapterSelectionWindow);
    // The types are written out because the parameters of look are deduced, and a bare pair of
    // braces has no type.
    look(*menu().newChapterUnblockedWindow, int16_t(6), Runtime::Action<>());
    look(*menu().fuseEquipmentMenu);
}

TEST_F(Boxes, TheQuestionForARatingDimsAllOfTheScreenFromTheStart) {
    auto& prompt = *menu().rateApplicationPopup;
    prompt.Show({}, true);
    auto& dim = prompt.object().below<Runtime::Button>()->object();
    // Looks at the very first frames, in which the popup is still growing. The dimmed ground must
    // not grow with it but cover all 1080 by 1920 pixels.
    for (int frame = 0; frame < 30; ++frame) {
        probe->step();
        EXPECT_EQ(Runtime::rectangle(dim).pixels(), (Runtime::Box2{0, 0, 1080, 1920})) << frame;
    }
    tap("Menu/RatePrompt/" + dim.name());
    EXPECT_FALSE(prompt.object().active()) << "a tap beside it closes it";
}

TEST_F(Boxes, TheNextChapterOpensWhenTheLastIsDone) {
    auto& picker = *menu().chapterSelectionWindow;
    const int32_t stages = GameRegister::Get<Korvath::Resources::ResourceManager>()->GetChapterSceneByNumber(2)->stages;
    // Makes chapter 2 the current one with the given number of finished stages. The map is told to
    // select it before the picker opens.
    const auto open = [&](int32_t progress) {
        profile().SetCurrentChapter(2);
        profile().SetChapterProgress(progress);
        menu().mapMenu->SelectChapter(2);
        picker.Show();
        probe->run(1);
    };
    // Cards count from 0, so the card of chapter 3 is number 2.
    const auto locked = [&](size_t card) {
        const auto cards = probe->object("Menu/Chapters/Panel/Cards")->children();
        return cards[card]->get<Korvath::GUI::ChapterSelection::ChapterZoneCell>()->Locked();
    };
    // One stage short of the end, chapters 1 and 2 are open and chapter 3 is still locked.
    open(stages - 1);
    EXPECT_FALSE(locked(0) || locked(1));
    EXPECT_TRUE(locked(2) && locked(10));
    EXPECT_NE(text("Menu/Chapters/Panel/Header/Name").find("2. "), std::string::npos);
    picker.Hide();
    probe->run(1);

    // With exactly all stages done, chapter 3 opens, and no more than that one.
    open(stages);
    EXPECT_FALSE(locked(2));
    EXPECT_TRUE(locked(3));
    auto& cards = *probe->object("Menu/Chapters/Panel/Cards")->get<Runtime::SnappingView>();
    cards.step(1);
    probe->step();
    // Called one frame after the cards began to move. A choice made now must be ignored, so the
    // chapter stays 2 until they have come to rest.
    picker.OnSelectClick();
    EXPECT_EQ(profile().GetCurrentChapter(), 2) << "nobody knows yet where it will stop";
    probe->run(1);
    const int32_t energy = profile().GetEnergy();
    // The first tap chooses chapter 3 and leads back to the map. The second comes so soon that it
    // must not start a run, which would cost energy.
    tapTwice("Menu/Chapters/Panel/Select");
    EXPECT_EQ(profile().GetCurrentChapter(), 3);
    EXPECT_EQ(profile().GetChapterProgress(), 0);
    EXPECT_EQ(profile().GetEnergy(), energy) << "the second tap begins no run";
}

TEST_F(Boxes, IslandsComeToTheMiddleByClicksAndByTheWheel) {
    auto& view = *probe->object("Menu/Chapters/Panel/Cards")->get<Runtime::SnappingView>();
    // Pixels on a screen 1080 wide: 540 is its middle, and 1020 lies 60 from the right edge. The
    // same distance from the left is 1080 - 1020 = 60.
    const float middle = 540, aside = 1020, height = 1000, besideChoose = 200;
    const auto click = [&](float x, int times = 1) {
        for (int i = 0; i < times; ++i) tapAt({x, height}, 0.1f);
    };
    // The pointer is brought to its place a frame before the first turn. Each turn then gets a
    // frame of its own, as from a real wheel.
    const auto wheel = [&](const std::vector<Runtime::Vector2>& turns) {
        Runtime::Input::Feed::pointerMove(-1, {middle, besideChoose});
        probe->step();
        for (const Runtime::Vector2 turn : turns) {
            Runtime::Input::Feed::wheel(turn);
            probe->step();
        }
    };
    // Gives the cards time to stop, then compares by chapter. The index counts from 0, so chapter
    // 3 has index 2.
    const auto expect = [&](int chapter, const char* after) {
        probe->run(1);
        EXPECT_EQ(view.selectedIndex() + 1, chapter) << after;
    };
    // The arrow on the map opens the picker one chapter on. To the left of chapter 1 there is
    // none, so it stays there.
    tap("Menu/Tabs/Map/Content/Chapter/Left", 1);
    expect(1, "nothing lies before the first chapter");
    click(aside);
    expect(2, "a click beside the middle");
    click(middle);
    expect(2, "a click on the middle");
    // Two quick clicks beside the middle move by one island, from 2 to 3, and not by two.
    click(aside, 2);
    expect(3, "a double click");
    click(1080 - aside);
    expect(2, "a click on the other side");
    wheel({{0, -1}});
    expect(3, "a notch");
    // Halves of a notch add up: -0.5 twice gives one step, from 3 to 4.
    wheel({{0, -0.5f}, {0, -0.5f}});
    expect(4, "parts of one");
    // Fifteen turns in a row count as one swipe and move back a single chapter, from 4 to 3. The
    // slight sideways part makes no difference.
    wheel(std::vector(15, Runtime::Vector2{0.02f, 1}));
    expect(3, "a swipe on a touchpad");
    EXPECT_TRUE(shown("Menu/Chapters/Panel/Header/Name"));

    tap("Menu/Chapters/Panel/Close", 1);
    tap("Menu/Tabs/Map/Content/Chapter/Right", 1);
    expect(2, "one on from the chosen chapter");
    tap("Menu/Chapters/Panel/Close", 1);
    // Chapter 10 is the last one that can be played. One further on stands a card that can be
    // looked at but not chosen.
    profile().SetCurrentChapter(10);
    menu().mapMenu->SelectChapter(10);
    tap("Menu/Tabs/Map/Content/Chapter/Right", 1);
    expect(11, "what lies behind the last chapter");
    EXPECT_FALSE(shown("Menu/Chapters/Panel/Select")) << "nobody can play there";
    EXPECT_EQ(probe->object("Menu/Chapters/Panel/Header")->localScale(), Runtime::Vector3()) << "it has no name";

    Runtime::Screen::resize(2560, 1080);
    probe->run(0.5f);
    // On the wide screen the middle is at 1280 and islands stand 360 apart, so this is the third
    // to the left of 11, which is 8. The second click must not lead on from there.
    for (int i = 0; i < 2; ++i) tapAt({1280 - 3 * 360, 600}, 0.2f);
    expect(8, "a double click on an island far away");
}

TEST_F(Boxes, AWordSwitchesLikeTheSwitchBesideIt) {
    menu().GoToScreen(Korvath::GUI::Common::MainMenuScreenIndex::SETTINGS, true);
    probe->run(1);
    for (const std::string row : {"Sound", "Music"}) {
        const std::string path = "Menu/Tabs/Settings/Content/Panel/" + row;
        const auto& shown = *probe->object(path + "/Switch")->get<Runtime::Toggle>();
        const Runtime::Box2 word = Runtime::rectangle(*probe->object(path + "/Caption")).pixels();
        // Taps 20 pixels into the word at half its height, well away from the switch. The switch
        // must go off by that, and on again by a tap on itself.
        tapAt({word.x + 20, word.y + word.height / 2}, 0.1f);
        EXPECT_FALSE(shown.value()) << row;
        tap(path + "/Switch");
        EXPECT_TRUE(shown.value()) << row;
    }
}

}  // namespace
