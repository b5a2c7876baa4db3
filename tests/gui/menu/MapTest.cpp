/*
 * Checks the map tab and the bars around it: the choice of a chapter and its progress, the energy
 * that Play takes and gives back, notices, blocked touches, and how tabs and windows give way to
 * each other. Pressing Play takes the energy at once, while the menu hides some time later, so
 * several tests act in between. The profile's current chapter limits what SelectChapter can
 * choose, and the tests call UpdateMenu after changing the profile so that the map shows the new
 * state.
 */
#include <set>

#include "MenuTest.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "features/economy/BankMessage.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/UserProgressController.h"
#include "gui/fastbattle/FastBattlePopup.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/rewards/ChapterRewardWindow.h"
#include "runtime/scene/Resources.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Canvas.h"
#include "windows/NotificationLabel.h"
#include "windows/PopupMessage.h"

namespace {

struct MapTest : MenuTest {
    Korvath::GUI::Main::MapMenu& map() { return *menu().mapMenu; }
    // Taken from the game's own data, so the expectations follow it when a chapter gets longer.
    // The chapter has to exist.
    static int32_t stages(int32_t chapter) {
        return the<Korvath::Resources::ResourceManager>().GetChapterSceneByNumber(chapter)->stages;
    }
};

TEST_F(MapTest, ShowsHowFarThePlayerHasCome) {
    profile().SetCurrentChapter(3);
    profile().SetChapterProgress(2);
    // A chapter before the current one counts as finished and shows a full bar; the stored
    // progress of 2 belongs to chapter 3 alone.
    for (const auto& [chapter, progress] : std::vector<std::pair<int32_t, int32_t>>{{2, stages(2)}, {3, 2}}) {
        map().SelectChapter(chapter);
        map().UpdateMenu();
        EXPECT_EQ(text(MAP + "Chapter/Name").front(), static_cast<char>('0' + chapter));
        const std::string reached = Runtime::format("{0}/{1}", progress, stages(chapter));
        EXPECT_EQ(text(MAP + "Chapter/Bar/Text"), say("{ChapterProgress|" + reached + "}"));
    }
    profile().SetCurrentChapter(1);
    map().UpdateMenu();
    EXPECT_EQ(text(MAP + "Chapter/Name").front(), '1') << "what is shown is what Play starts";
    EXPECT_EQ(map().SelectedChapter().chapterNumber, 1);

    // The profile stands at 1, so asking for 99 leaves the choice at 1. Once the profile itself
    // says 99, the choice has to end at a chapter that exists.
    map().SelectChapter(99);
    EXPECT_EQ(map().SelectedChapter().chapterNumber, 1);
    EXPECT_EQ(profile().GetCurrentChapter(), 1) << "a chapter that doesn't exist advances nobody";
    profile().SetCurrentChapter(99);
    map().SelectChapter(99);
    EXPECT_GT(stages(map().SelectedChapter().chapterNumber), 0) << "the last that there is";
    EXPECT_GT(map().SelectedChapter().chapterNumber, 1);
    EXPECT_EQ(lines("There is no chapter 99"), 2);
}

// Each victory there would lead to the same chapter again, until he thought of choosing his own.
TEST_F(MapTest, LeadsBackToHisOwnChapterWhoWasSentAwayAndHasWon) {
    // Fakes the end of a run: the scene and the stage reached go into the profile's saved run, and
    // ChapterRunCompleted draws the conclusion. Progress equal to stages(chapter) is a victory,
    // one less is a defeat.
    const auto chosenAfter = [&](int32_t chapter, int32_t progress) {
        auto& run = *profile().GetSceneData();
        run.sceneId = the<Korvath::Resources::ResourceManager>().GetChapterSceneByNumber(chapter)->id;
        run.stageProgress = progress;
        the<Korvath::Network::Controllers::UserProgressController>().ChapterRunCompleted(progress);
        return map().SelectedChapter().chapterNumber;
    };
    const auto restart = [&] {
        start();
        ASSERT_TRUE(until([&] { return probe->visible(MAP + "Play"); }));
    };
    profile().SetCurrentChapter(4);
    // With 4 as his own chapter, SendBack puts him at 3. A lost run keeps him there, and the
    // restart shows that being sent away is remembered, for the victory after it leads to 4.
    map().SendBack();
    EXPECT_EQ(chosenAfter(3, stages(3) - 1), 3);
    restart();
    EXPECT_EQ(chosenAfter(3, stages(3)), 4);
    map().SelectChapter(3);
    EXPECT_EQ(chosenAfter(3, stages(3)), 3) << "this time he wanted to be there";

    // Sent away again, but he picks 2 and sets out for it. That ends the sending away, so a later
    // victory in 3 leaves him at 3.
    map().SendBack();
    map().SelectChapter(2);
    map().OnPlayBtnClick();
    ASSERT_TRUE(until([&] { return !menu().IsShowed(); }));
    map().SelectChapter(3);
    EXPECT_EQ(chosenAfter(3, stages(3)), 3) << "he has found a way of his own";
}

TEST_F(MapTest, PlayCostsEnergyOrAsksForIt) {
    // Play costs 5. With 4 the purchase box opens and nothing is taken; with 5 exactly 0 is left.
    leaveEnergy(4);
    tap(MAP + "Play");
    EXPECT_TRUE(probe->visible("Menu/EnergyBox/Panel"));
    EXPECT_EQ(profile().GetEnergy(), 4);
    menu().energyPurchaseBox->Close();
    probe->run(1);
    profile().SetEnergy(5);
    ASSERT_TRUE(probe->tap(MAP + "Play"));
    EXPECT_EQ(profile().GetEnergy(), 0);
    EXPECT_TRUE(shown(TOP + "Spent"));
    probe->run(0.4f);
    EXPECT_TRUE(menu().IsShowed());
    EXPECT_TRUE(probe->runUntil([&] { return !menu().IsShowed(); }));
}

TEST_F(MapTest, AChapterWhoseSceneIsGoneLeadsBackToTheMap) {
    // Written through the reference into the chapter that the map itself uses, so Play looks for a
    // scene that isn't there. Changing a copy would leave the real name in place.
    const_cast<Korvath::Resources::SceneResource&>(map().SelectedChapter()).sceneName = "Nowhere";
    const int32_t energy = profile().GetEnergy();
    ASSERT_TRUE(probe->tap(MAP + "Play"));
    ASSERT_TRUE(until([&] { return probe->object("Dialogs/Toasts/Toast"); }));
    EXPECT_TRUE(menu().IsShowed());
    EXPECT_TRUE(probe->visible(MAP + "Play"));
    EXPECT_EQ(profile().GetEnergy(), energy);
}

TEST_F(MapTest, WhoeverLeavesBeforeHisRunBeginsHasHisEnergyBack) {
    profile().SetEnergy(27);
    ASSERT_TRUE(probe->tap(MAP + "Play"));
    EXPECT_EQ(profile().GetEnergy(), 22);
    // The 5 are paid before the run begins, and a new start gives them back. Both 22 and 27 lie
    // above the 20 that the counter names as its limit, so filling up to that limit can't account
    // for the return.
    start();
    probe->step();
    EXPECT_EQ(profile().GetEnergy(), 27);
}

TEST_F(MapTest, NoticesOfTheMenuDontStandOverARun) {
    using namespace Korvath::GUI::Popup;
    using Notices = std::set<std::string>;
    auto& notices = the<Korvath::GUI::Popup::PopupMessage>();
    // What can be seen now: a notice that has faded to alpha 0 may still exist but doesn't count.
    // Equal texts merge into one.
    const auto seen = [&] {
        Notices all;
        for (const auto* notice : probe->object("Dialogs/Toasts")->allBelow<Runtime::CanvasGroup>())
            if (notice->alpha() > 0) all.insert(notice->object().below<Runtime::Text>()->text());
        return all;
    };
    probe->back();
    ASSERT_TRUE(probe->tap(MAP + "Play"));
    // Five notices come in before the menu hides, and of these one shows while the others wait. Of
    // those waiting, the run may show "Offline" alone, sent with Ends::ByItself; "Weaker" is red
    // too and still goes, so the colour by itself doesn't decide.
    notices.Show("Stronger", MessageColor::Green);
    notices.Show("Offline", MessageColor::Red, PopupPriority::Low, Ends::ByItself);
    notices.Show("Weaker", MessageColor::Red);
    Korvath::GUI::BankMessage::ShowNotEnoughPopup(Generated::Korvath::Common::WithdrawKindEnum::CREDITS);
    notices.Show("Stronger still", MessageColor::Green);
    EXPECT_EQ(seen(), (Notices{say("{OnExitDescription}"), "Stronger"}));
    ASSERT_TRUE(until([&] { return !menu().IsShowed(); }));

    probe->back();
    ASSERT_FALSE(probe->app().quitting()) << "nobody told him any more that he would";
    probe->run(0.2f);
    Notices duringRun;
    // Collected during the whole loading screen, so that a notice which shows only for a moment is
    // caught as well.
    ASSERT_TRUE(until([&] {
        duringRun.merge(seen());
        return !shown("Dialogs/LoadingScreen");
    }));
    probe->run(1);
    duringRun.merge(seen());
    EXPECT_EQ(duringRun, Notices{"Offline"}) << "only problems matter in a run, too";

    probe->run(6);
    notices.Show("Of the run", MessageColor::Green);
    notices.Show("The next one", MessageColor::Green);
    probe->run(5);
    EXPECT_EQ(seen(), (Notices{"Of the run", "The next one"})) << "they rise as long as ever";
}

// A chest closes, a run ends, a talent is drawn: in whatever order they begin, the last one to end opens it again.
TEST_F(MapTest, TheMenuStaysShutForWhoNeedsItLongest) {
    const auto isOpen = [] { return menu().graphicRaycaster->touchable(); };
    // After 0.6 seconds the shorter time of 0.4 is over but not the one of 1.0; after 1.2 both
    // are. Trying both orders shows that a later, shorter call doesn't cut the longer one short.
    for (const auto& [first, second] : {std::pair(1.0f, 0.4f), {0.4f, 1.0f}}) {
        menu().IgnoreTouches(first);
        menu().IgnoreTouches(second);
        probe->run(0.6f);
        EXPECT_FALSE(isOpen());
        probe->run(0.6f);
        EXPECT_TRUE(isOpen());
    }
    // Touches stay out as long as this handle is held, whatever IgnoreTouches does beside it.
    // Giving it up opens nothing while a call of IgnoreTouches still runs.
    auto drawing = menu().HoldTouches();
    menu().IgnoreTouches();
    probe->run(0.6f);
    EXPECT_FALSE(isOpen());
    menu().IgnoreTouches();
    drawing = nullptr;
    EXPECT_FALSE(isOpen());
    menu().Hide();
    probe->run(0.6f);
    menu().Show(true, true);
    EXPECT_TRUE(isOpen());
}

TEST_F(MapTest, TreasureGrowsByQuarters) {
    auto& treasure = the<Korvath::Network::Controllers::TimeRewardController>();
    treasure.ChangeMaxTimeRewardValue(100);
    // A heap stands for a full quarter and isn't rounded up: 24 of 100 shows none, 74 shows two,
    // and 100 shows four.
    for (const auto& [gathered, heaps] : std::vector<std::pair<int32_t, int>>{{0, 0}, {24, 0}, {74, 2}, {100, 4}}) {
        treasure.ChangeCurrentTimeRewardValue(gathered);
        map().UpdateMenu();
        int seen = 0;
        for (const char* heap : {"1", "2", "3", "4"}) seen += shown(MAP + "Sides/Left/Treasure/Coins/" + heap);
        EXPECT_EQ(seen, heaps) << gathered;
    }
}

// Adds nothing, but TEST_F takes the suite's name from its fixture.
struct Bars : MenuTest {};

TEST_F(Bars, CountersLeadToTheShopAndCountUp) {
    leaveEnergy(17);
    probe->run(0.6f);
    EXPECT_EQ(text(TOP + "Energy/Text"), "17/20");
    EXPECT_TRUE(shown(TOP + "Energy/Timer"));
    EXPECT_FLOAT_EQ(width(TOP + "EnergyBar/Fill"), 208 * 17 / 20.0f);

    const std::string before = text(TOP + "Coins/Text");
    // The largest int32_t, so a sum that overflows on the way would show up as a wrong number. The
    // counter keeps its old text until the function that GetTweensFromCenter returns is called.
    profile().SetCoins(2'147'483'647);
    probe->run(0.6f);
    EXPECT_EQ(text(TOP + "Coins/Text"), before) << "only who earned them may count them up";
    bool over = false;
    EXPECT_FALSE(menu().topMenu->GetTweensFromCenter(false, false, {}));
    menu().topMenu->GetTweensFromCenter(false, true, [&] { over = true; })();
    probe->run(0.5f);
    const int64_t half = std::stoll(text(TOP + "Coins/Text"));
    EXPECT_TRUE(half > 100 && half < 2'147'483'647) << half;
    EXPECT_FALSE(over);
    probe->run(0.6f);
    EXPECT_EQ(text(TOP + "Coins/Text"), "2147483647");
    EXPECT_TRUE(over);

    tap(TOP + "Credits");
    probe->run(0.5f);
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::BANK) << "though all this money opens the talents meanwhile";
    menu().Hide();
    EXPECT_FALSE(probe->tap(TOP + "Coins"));
}

// Each screen fills the menu below the top bar, whose counters can still be tapped.
TEST_F(Bars, WhateverFillsTheScreenGivesWayToACounterAndToARun) {
    profile().SetCurrentChapter(2);  // or there are no quick fights
    struct Case {
        Screen from;
        std::function<void()> open;
        std::string screen;
    };
    const std::vector<Case> cases{
        {Screen::MAP, [] { menu().chapterSelectionWindow->Show(); }, "Menu/Chapters"},
        {Screen::MAP, [] { menu().chapterRewardWindow->Show(); }, "Menu/Milestones"},
        {Screen::MAP, [] { menu().fastBattlePopup->Show(); }, "Menu/FastBattle"},
        {Screen::EQUIPMENTS, [] { menu().fuseEquipmentMenu->Show(); }, "Menu/Fuse"},
    };
    // Four windows times three moments: a tap on the counter or the start of a run may come while
    // a window is still opening or some time after.
    for (const auto& [from, open, screen] : cases)
        for (const float opening : {0.05f, 0.3f, 1.0f}) {
            SCOPED_TRACE(screen + " after " + std::to_string(opening));
            menu().GoToScreen(from, true);
            open();
            probe->run(opening);
            ASSERT_TRUE(probe->tap(TOP + "Coins"));
            probe->run(1.5f);
            EXPECT_FALSE(shown(screen));
            EXPECT_EQ(menu().GetSelectedIndex(), Screen::BANK);
            tap(BAR + "MapSmall");
            EXPECT_TRUE(probe->visible(MAP + "Play"));

            // Now the menu hides while the window is up, and when it comes back the map must be
            // free. Here even the fuse window is opened from the map.
            open();
            probe->run(opening);
            menu().Hide();  // he had pressed Play before
            probe->run(1);
            menu().Show(true, true);
            probe->run(1);
            EXPECT_TRUE(probe->visible(MAP + "Play")) << "after a run";
        }
}

// The list under the finger is switched off as soon as its tab has left the screen.
TEST_F(Bars, ASwipeInHasteLeavesNobodyBetweenTwoTabs) {
    menu().GoToScreen(Screen::BANK, true);
    probe->run(0.5f);
    // The drag comes 0.05 seconds into the slide to the map. An open tab rests at x = 0, so
    // anything else would mean that it got stuck halfway.
    menu().GoToScreen(Screen::MAP, false);
    probe->run(0.05f);
    ASSERT_TRUE(probe->drag("Menu/Tabs/Bank/Content/List", {-700, 0}));
    probe->run(1);
    EXPECT_EQ(menu().GetSelectedTab().object().localPosition().x, 0);
}

// One swipes to the next tab, the other pulls at the list below it or at the figure in that list.
TEST_F(Bars, TwoFingersLeaveNobodyBetweenTwoTabs) {
    using Runtime::Input::Feed::pointerDown, Runtime::Input::Feed::pointerMove, Runtime::Input::Feed::pointerUp;
    const Runtime::Vector2 figure{540, 1300}, backpack{540, 300};
    for (const auto& [first, second] : {std::pair{backpack, backpack}, {backpack, figure}, {figure, backpack}}) {
        menu().GoToScreen(Screen::EQUIPMENTS, true);
        probe->run(0.5f);
        // 50 to the side, so that two fingers on the backpack don't land on one point. The first
        // then moves 300 along x, the second 200 along y, and the first lifts while the other is
        // still down.
        const std::pair fingers{first, second + Runtime::Vector2{50, 0}};
        pointerDown(0, fingers.first);
        pointerDown(1, fingers.second);
        for (int i = 1; i <= 10; ++i) {
            const auto way = static_cast<float>(i);
            pointerMove(0, fingers.first + Runtime::Vector2{way * 30, 0});
            pointerMove(1, fingers.second + Runtime::Vector2{0, way * 20});
            probe->step();
        }
        pointerUp(0, fingers.first + Runtime::Vector2{300, 0});
        probe->step();
        pointerUp(1, fingers.second + Runtime::Vector2{0, 200});
        probe->run(1);
        EXPECT_EQ(menu().GetSelectedTab().object().localPosition().x, 0);
    }
}

TEST_F(Bars, TheOpenTabsButtonIsTwiceAsWide) {
    EXPECT_FLOAT_EQ(width(BAR + "MapBig"), 360);
    EXPECT_FLOAT_EQ(width(BAR + "SettingsSmall"), 180);
    std::vector<Screen> told;
    menu().OnScreenChanged.add([&](Screen screen) { told.push_back(screen); });
    tap(BAR + "SettingsSmall");
    probe->run(0.5f);
    ASSERT_FALSE(told.empty());
    EXPECT_EQ(told.back(), Screen::SETTINGS);
    EXPECT_TRUE(shown(BAR + "SettingsBig"));
    EXPECT_TRUE(shown(BAR + "MapSmall"));
    EXPECT_FALSE(shown(BAR + "MapBig") || shown(BAR + "SettingsSmall"));
    // Five buttons fill 4 * 180 + 360 = 1080. Counted from the middle, the bar ends at 540, and
    // the middle of its wide last button lies at 540 - 180 = 360.
    EXPECT_FLOAT_EQ(probe->object(BAR + "Mark")->localPosition().x, 360);
}

TEST_F(Bars, OnlyWhatCallsThePlayerMoves) {
    Runtime::SceneObject& screen = menu().topMenu->object();
    for (const char* bubble : {"Gui/Menu/Badge", "Gui/Economy/NotificationLabel"}) {
        Runtime::SceneObject& badge = Runtime::copy(*Runtime::Resources::objectTemplate(bubble), {&screen});
        auto& label = *badge.get<Korvath::GUI::Common::NotificationLabel>();
        label.SetCountOnRedBubble(3);
        probe->run(0.1f);
        EXPECT_GT(badge.localScale().x, 1) << bubble;
        // A red bubble pulses, so it was caught above its normal size. A green one must rest at
        // exactly 1, both when it has just changed from red and after its screen has been switched
        // off and on again.
        label.SetCountOnGreenBubble(2);
        for (const bool again : {false, true}) {
            screen.setActive(!again);
            screen.setActive(true);
            probe->run(0.1f);
            EXPECT_EQ(badge.localScale().x, 1) << bubble;
        }
    }
}

}  // namespace
