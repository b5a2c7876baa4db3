/*
 * Ends a run by victory or defeat and follows the player from the results back to the map. Tests
 * set up the run and the profile first, because opening the results counts the run: experience,
 * coins and progress reach the profile there. finish() then opens the screen, and taps lead on to
 * a new level, the flying coins, the next chapter or a question. Some tests change the profile
 * between these steps or start the game anew, to see that what was earned still arrives. The last
 * test checks the growth of experience by itself, without a stage.
 */
#include "StageTest.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/run/Boosters.h"
#include "features/run/UserProgressController.h"
#include "gui/battle/ExperienceGrowth.h"
#include "gui/battle/ReturnFromRun.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/base/Numbers.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Screen.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Pointer.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::GUI::Scene::ExperienceStep;
using Korvath::GUI::Scene::GrowExperience;

using Runtime::SceneObject;

struct Results : StageTest {
    static constexpr const char* PANEL = "Screens/Results/Popup/Panel";

    // Calls the menu directly, with no fight, and lets a second and a half pass so that the screen
    // has opened. What the run is to contain must be set before.
    void finish() {
        the<Korvath::GUI::AppMenu>().sceneMenu()->ShowVictoryMenu();
        probe->run(1.5f);
        ASSERT_TRUE(shown(PANEL));
    }
    // Sets the progress to the full number of stages of the run's scene. A test that changes
    // sceneId has to do so before this call, or the number comes from the wrong chapter.
    static void clearChapter() {
        run().stageProgress = the<Korvath::Resources::ResourceManager>().GetSceneById(run().sceneId).stages;
    }
    int32_t chosenChapter() {  // after a start
        probe->run(1);
        return menu().mapMenu->SelectedChapter().chapterNumber;
    }
    // One point short of what the level needs, so that a run which brings at least one point
    // completes it. Has to come before the results open.
    void gainALevel() {
        profile().SetExperience(the<Korvath::Resources::ResourceManager>().GetExperience(profile().GetLevel()) - 1);
    }
    void closeNewLevel() {
        // The window is awaited first. Otherwise the wait below would end at once, before the
        // window has even opened.
        ASSERT_TRUE(until([&] { return shown("Dialogs/LevelUp"); }));
        ASSERT_TRUE(until([&] {
            // Tapped again in each round until the window is gone, as an early tap may meet it
            // while it still opens.
            probe->tap("Dialogs/LevelUp/Panel/TapToClose");
            return !shown("Dialogs/LevelUp");
        }));
    }
    // As if the player had followed the menu's guides.
    void offerMore() {
        the<Korvath::GUI::Helpers::GuiInstructorController>().FinishTutorial();
        profile().SetRepeatChapterAwardAttempts(1);
    }
};

TEST_F(Results, TellHowManyPlayersWereBeaten) {
    const auto& scene = the<Korvath::Resources::ResourceManager>().GetSceneById(run().sceneId);
    run().stageProgress = 7;
    finish();
    // The fraction is cut off: with a ratio of 50 and 20 stages, 7 * 50 / 20 gives 17 and not
    // 17.5.
    const int32_t share = 7 * scene.finishRatio / scene.stages;
    EXPECT_EQ(text("Screens/Results/Popup/Panel/Head/Stages/Count"), "7");
    // The share stands inside a longer sentence, so the text is searched for it, together with the
    // mark for its size.
    EXPECT_NE(text("Screens/Results/Popup/Panel/Head/YouBeat").find("<size=100>" + std::to_string(share) + "%"),
              std::string::npos);
    EXPECT_TRUE(shown("Screens/Results/Popup/Panel/Head/Record"));
    EXPECT_EQ(profile().GetChapterProgress(), 7);
}

TEST_F(Results, TellOfARecordOnlyWhoCameFurtherThanEver) {
    run().stageProgress = 7;
    // Seven stages against a best of 6, 7 and 8: to equal the best is no record.
    for (const auto& [best, isRecord] : {std::pair(6, true), std::pair(7, false), std::pair(8, false)}) {
        profile().SetChapterProgress(best);
        the<Korvath::GUI::AppMenu>().sceneMenu()->victoryMenu->Show({});
        EXPECT_EQ(shown("Screens/Results/Popup/Panel/Head/Record"), isRecord) << "after " << best;
    }
}

TEST_F(Results, KeepTheHeroInOnePictureWhenTheWindowChangesItsSize) {
    finish();
    const auto& view = *probe->object("Screens/Results/Background")->get<Runtime::Image>();
    const auto* picture = view.picture();
    for (const int width : {700, 1300}) {
        Runtime::Screen::resize(width, 900);
        // Compares the pointers: the picture has to take its new size in place, not be replaced by
        // another.
        EXPECT_EQ(view.picture(), picture) << "each further one takes memory for ever";
        EXPECT_EQ(std::pair(picture->width(), picture->height()), std::pair(width, 900));
    }
}

TEST_F(Results, ShowAllLootInItsOrder) {
    using Korvath::Common::CurrencyType;
    // Only 647 below the largest int32_t, so adding more than that would overflow.
    run().coins = 2147483000;
    // Five spears and four knives by turns, with levels from 1 to 9, so that no two finds are
    // alike.
    for (int i = 0; i < 9; ++i) run().AddItem(1, i % 2 ? CurrencyType::KNIFE : CurrencyType::SPEAR, 1 + i);
    run().AddBonuses(1, Korvath::Common::BonusType::LIFE, 2);
    run().AddScrolls(1, CurrencyType::RING_SCROLL, 3);
    finish();
    std::string order;
    for (const SceneObject* cell : probe->object("Screens/Results/Popup/Panel/Loot/Cells")->children())
        order += cell->name()[0];
    EXPECT_EQ(order, "CIIIIIIIIISS");
    EXPECT_EQ(text("Screens/Results/Popup/Panel/Loot/Cells/Supplies/Count/Label"), "x2");

    // The nine items alone go into the backpack; coins, supplies and scrolls add nothing to it.
    EXPECT_EQ(profile().GetBackpack().size(), 9u);
}

// He won't find it in his backpack.
TEST_F(Results, ShowWhatOnlyTheOtherHeroWears) {
    using enum Korvath::Common::CurrencyType;
    for (const auto find : {SPEAR, BROAD_SWORD, BULL_RING}) run().AddItem(1, find, 1);
    finish();
    std::vector<bool> faces;
    for (const SceneObject* cell : probe->object("Screens/Results/Popup/Panel/Loot/Cells")->children())
        faces.push_back(cell->child("Worn")->child("Wearer")->active());
    // The whole list is compared, which also proves that the three finds have three cells, without
    // one for coins, as there were none.
    EXPECT_EQ(faces, (std::vector{false, true, false}));
}

TEST_F(Results, ShowThatMoreLiesBelowAndBeginAtTheTop) {
    const auto visible = [](const SceneObject* cell) { return Runtime::Touch::visible(*cell); };
    const auto finishWithFourRows = [&] {
        // Sixteen different levels of one item make sixteen cells, enough for four rows.
        for (int level = 1; level <= 16; ++level) run().AddItem(1, Korvath::Common::CurrencyType::KNIFE, level);
        finish();
        return probe->object("Screens/Results/Popup/Panel/Loot/Cells")->children();
    };
    const auto loot = finishWithFourRows();
    EXPECT_TRUE(visible(loot[10])) << "the third row peeps out";
    // The drag begins on the very label that closes the screen, and must scroll the list without
    // counting as a tap.
    ASSERT_TRUE(probe->drag("Screens/Results/Popup/Panel/Foot/TapToClose", {0, 500}));
    probe->run(1);
    EXPECT_TRUE(visible(loot.back()) && !visible(loot.front()));

    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Foot/TapToClose"));
    play();
    // A new run opens with a choice, which has to be made before the results can be shown again.
    ASSERT_TRUE(until([&] { return shown("Screens/Roulette"); }));
    ASSERT_TRUE(until([&] {
        for (int cell = 1; cell <= 9; ++cell) probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(cell));
        return !shown("Screens/Roulette");
    }));
    const auto next = finishWithFourRows();
    // The list was left scrolled to its end last time; the next results must not open there.
    EXPECT_TRUE(visible(next.front()));
}

TEST_F(Results, CloseWithATapAndLeadToTheMap) {
    run().coins = 12;
    finish();
    // Taps the loot and not the label at the foot: with no offer open, this closes the screen as
    // well.
    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Loot"));
    play();
    EXPECT_TRUE(probe->runUntil([&] { return shown("Screens/Roulette"); })) << "a run begins with a choice";
    EXPECT_EQ(run().coins, 0);
    EXPECT_FALSE(run().isTutorialRun);
}

TEST_F(Results, SendCoinsToTheirCounterInPlainSight) {
    run().coins = 12;
    finish();
    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Loot"));
    // Stops at the first frame in which the coins fly, so the next line tells whether the loading
    // screen had gone by then.
    ASSERT_TRUE(probe->runUntil([&] { return shown("Menu/Top/In/FlyingCoins"); }));
    EXPECT_FALSE(shown("Dialogs/LoadingScreen"));
}

// He rose again and bought from a merchant, and paid for more coins with the crystals of his new level.
TEST_F(Results, WhatWasEarnedFliesToCountersThatRise) {
    using Counters = std::pair<int32_t, int32_t>;
    const auto counters = [&] {
        return Counters{std::stoi(text("Menu/Top/In/Coins/Text")), std::stoi(text("Menu/Top/In/Credits/Text"))};
    };
    profile().SetCoins(1000);
    profile().SetCredits(100);
    // Brings the counters to 1000 and 100. The profile is lowered afterwards without telling them,
    // so they show outdated amounts when the run ends.
    menu().topMenu->UpdateAllParameters(true, true);
    profile().SetCoins(300);
    profile().SetCredits(40);
    gainALevel();
    run().coins = 12;
    finish();
    // The new level brings 10 credits on top of the 40.
    ASSERT_EQ(profile().GetCredits(), 50);
    profile().SetCredits(5);
    closeNewLevel();
    tap("Screens/Results/Popup/Panel/Foot/TapToClose", 0);
    ASSERT_TRUE(until([&] { return menu().IsShowed(); }));
    Counters last = counters();
    // Counters start at what is owned less what was earned: 312 - 12 gives 300 coins, while 5 - 10
    // credits would be below zero and starts at 0.
    EXPECT_EQ(last, Counters(300, 0));
    EXPECT_TRUE(until([&] {
        const Counters now = counters();
        // Checked at each look on the way, since a counter that first fell and then rose would
        // still end at the right sum.
        EXPECT_TRUE(now.first >= last.first && now.second >= last.second);
        last = now;
        return now == Counters(312, 5);
    }));
}

TEST_F(Results, AreSeenBeforeTheNewLevelCoversThem) {
    gainALevel();
    finish();
    EXPECT_FALSE(shown("Dialogs/LevelUp"));
    // Waits for the star to reach level 2, so the growth can be watched before the window covers
    // it.
    ASSERT_TRUE(until([&] { return text(std::string(PANEL) + "/Head/Experience/Star/Level") == "2"; }));
    closeNewLevel();
    tap(std::string(PANEL) + "/Foot/TapToClose", 1);
    EXPECT_FALSE(shown("Screens/Results"));
}

TEST_F(Results, ATapLeadsToTheNewLevelAtOnce) {
    gainALevel();
    finish();
    ASSERT_TRUE(probe->tap(std::string(PANEL) + "/Foot/TapToClose"));
    probe->step();
    // One frame after the tap the window is there, and the results stay open beneath it. A second
    // tap, after the window has closed, ends them.
    EXPECT_TRUE(shown("Dialogs/LevelUp") && shown("Screens/Results"));
    closeNewLevel();
    tap(std::string(PANEL) + "/Foot/TapToClose", 1);
    EXPECT_FALSE(shown("Screens/Results"));
}

TEST_F(Results, CloseWithTheFirstTapIfNoWindowWaitsForTheNewLevel) {
    gainALevel();
    // With no listener left, no window opens. The tap must then close the results and not wait for
    // one.
    the<Korvath::Network::Controllers::UserProgressController>().OnLevelUp.clear();
    finish();
    tap(std::string(PANEL) + "/Foot/TapToClose", 1);
    EXPECT_FALSE(shown("Screens/Results"));
}

// One case of a run that ends near the highest level. A negative lack means that the run brings
// more than is needed, 0 that it fits exactly.
struct Growth {
    int32_t levelsBelowHighest;
    int32_t lacking;  // to the next level, beyond what the run brings
    const char* booster;
};

// Whoever has reached the highest level needs no more, also if nothing is left over.
TEST_F(Results, EndWithAsMuchExperienceAsTheMapShows) {
    lose();
    ASSERT_TRUE(until([&] { return shown(PANEL); }));
    probe->run(1.5f);
    const auto& table = the<Korvath::Resources::ResourceManager>();
    // The filled part of a bar from 0 to 1. The margin on the left is taken off on both sides: a
    // fill of 90 in a parent of 200 with a margin of 10 gives 90 / 180, a half.
    const auto share = [&](const std::string& bar) {
        const auto& fill = Runtime::rectangle(*probe->object(bar));
        return fill.width() / (fill.parent()->width() - 2 * fill.anchoredPosition().x);
    };
    for (const auto& [below, lacking, booster] :
         {Growth{5, 20, "EXPERIENCE:1"}, Growth{1, -3, "EXPERIENCE:1"}, Growth{1, 0, "EXPERIENCE:1"},
          Growth{1, 5, "EXPERIENCE:2"}, Growth{3, 5, "EXPERIENCE:200"}, Growth{0, 0, "EXPERIENCE:2"}}) {
        SCOPED_TRACE(Runtime::format("{0} levels below, {1} lacking, {2}", below, lacking, booster));
        the<Korvath::Services::Boosters::BoosterService>().SetActiveBoosters({booster});
        const int32_t level = table.GetMaxProfileLvl() - below;
        const auto earned = the<Korvath::Network::Controllers::UserProgressController>().GetExpFromRun();
        profile().SetLevel(level);
        // Works back from the end: if the level needs 100, the run brings 30 and 20 are to be
        // lacking, he starts with 50. With -3 he starts with 73 and ends 3 above the need. The
        // highest level has no need, hence 0.
        profile().SetExperience(below == 0 ? 0 : table.GetExperience(level) - Runtime::toInt(earned) - lacking);
        the<Korvath::GUI::AppMenu>().sceneMenu()->victoryMenu->Show({});
        // Long enough for the bar to grow through several levels and come to rest.
        probe->run(5);
        menu().topMenu->UpdateAllParameters(false, false);
        const float onMap = share("Menu/Top/In/Experience/Fill");
        EXPECT_NEAR(share("Screens/Results/Popup/Panel/Head/Experience/Boosted"), onMap, 0.01f);
        // The first case stays below the highest level, so its bar isn't full; the others must all
        // end there.
        if (below == 5) continue;
        EXPECT_EQ(profile().GetLevel(), table.GetMaxProfileLvl());
        EXPECT_EQ(onMap, 1);
        EXPECT_EQ(share("Screens/Results/Popup/Panel/Head/Experience/Run"), 1);
    }
}

TEST_F(Results, TappedTwiceBeginNoFurtherRun) {
    finish();
    const int32_t energy = profile().GetEnergy();
    // Both taps go to the place of the map's button while the results are still open. Neither may
    // begin a run, which the unchanged energy tells as well.
    tapTwice("Menu/Tabs/Map/Content/Play");
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));
    EXPECT_EQ(profile().GetEnergy(), energy);
}

TEST_F(Results, OfferTheCoinsOnceMoreForCredits) {
    offerMore();
    run().coins = 500;
    finish();
    // 4500 coins for 180 credits are 25 for one. So 500 coins cost 20, and 15 credits buy 375,
    // which is shown as 370.
    EXPECT_EQ(text("Screens/Results/Popup/Panel/Bonus/Buy/Label"), "20") << "500 of the 4500 that cost 180";
    EXPECT_EQ(text("Screens/Results/Popup/Panel/Bonus/Video/Texts/Gives"), say("{Coins} +370"))
        << "what 15 credits buy";
    // The result of this tap isn't asserted, as it is meant to have no effect: an open offer must
    // not be lost by a stray tap.
    probe->tap("Screens/Results/Popup/Panel/Loot");
    probe->run(0.6f);
    EXPECT_TRUE(probe->visible(PANEL)) << "only its own button closes an open offer";
    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Foot/NoThanks"));
    probe->run(0.6f);
    EXPECT_FALSE(shown("Screens/Results"));
}

TEST_F(Results, CountTheRunAlsoWithoutAPrice) {
    offerMore();
    // A price that can't be read takes away the offer, but the 500 coins must be credited just the
    // same.
    the<Korvath::Resources::ResourceManager>().GetPaymentResource("coins.growing.3")->paymentParams = "nonsense";
    run().coins = 500;
    const int32_t coins = profile().GetCoins();
    finish();
    EXPECT_FALSE(shown("Screens/Results/Popup/Panel/Bonus"));
    EXPECT_EQ(profile().GetCoins(), coins + 500);
}

TEST_F(Results, LeadToTheNewChapterAlsoIfTheGameIsClosedThere) {
    clearChapter();
    finish();
    // Starts anew with the results still open, so the victory must have been stored when they
    // opened and not when they close.
    start();
    EXPECT_EQ(chosenChapter(), 2);
}

// By a missile that was still on its way. The run is counted at the next start.
TEST_F(Results, LeadToTheNewChapterAlsoIfTheHeroFellBehindTheLastBoss) {
    clearChapter();
    lose();
    start();
    EXPECT_EQ(chosenChapter(), 2);
}

// As an answer from before the victory leaves the profile until the next one.
TEST_F(Results, LeadToTheNewChapterAlsoIfAnOlderProfileComesMeanwhile) {
    clearChapter();
    finish();
    // Takes back the step to chapter 2 that the victory has just made. Closing the results must
    // still lead there.
    profile().SetCurrentChapter(1);
    the<Korvath::GUI::AppMenu>().sceneMenu()->victoryMenu->Close();
    ASSERT_TRUE(until([&] { return shown("Menu/NewChapter"); }));
    EXPECT_EQ(chosenChapter(), 2);
}

// Nothing opens behind the last chapter.
TEST_F(Results, TellOnceThatNobodyHasComeFurther) {
    const auto& scenes = the<Korvath::Resources::ResourceManager>();
    // Counts up until no scene has the next number, so the test keeps fitting when chapters are
    // added.
    int32_t last = 1;
    while (scenes.GetChapterSceneByNumber(last + 1)) ++last;
    profile().SetLevel(scenes.GetMaxProfileLvl());  // no other window follows
    profile().SetCurrentChapter(last);
    menu().mapMenu->SelectChapter(last);
    run().sceneId = scenes.GetChapterSceneByNumber(last)->id;
    // Coins are needed because their flight is the sign that the return to the map has begun.
    run().coins = 12;
    clearChapter();
    finish();
    const auto expectCards = [&](bool open) {
        ASSERT_TRUE(until([&] { return shown("Menu/Top/In/FlyingCoins"); })) << "in any case";
        probe->run(1);
        EXPECT_EQ(shown("Menu/Chapters"), open);
    };
    tap("Screens/Results/Popup/Panel/Foot/TapToClose", 0);
    expectCards(true);
    EXPECT_FALSE(shown("Menu/Chapters/Panel/Select"));
    tap("Menu/Chapters/Panel/Close", 1);
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));

    start();
    probe->run(1);
    // Takes the first two characters of the name, which fits a last chapter with a number of two
    // digits.
    EXPECT_EQ(text("Menu/Tabs/Map/Content/Chapter/Name").substr(0, 2), std::to_string(last));
    // Returns once more without another run. The cards were shown before the restart and must not
    // open again, so that they were seen has to outlast it.
    Korvath::GUI::Scene::ReturnFromRun::FromResults(nullptr, {.coins = 12});
    expectCards(false);
}

// A case for the question whether to go back a chapter: the current chapter, the stages reached,
// the number of entries in the history, and whether the player is asked.
struct Stuck {
    int32_t chapter, stages;
    size_t runs;
    bool asked;
};

TEST_F(Results, LeadBackWhoIsStuckInANewChapter) {
    const auto& second = *the<Korvath::Resources::ResourceManager>().GetChapterSceneByNumber(2);
    const int32_t half = second.stages / 2;
    run().sceneId = second.id;
    auto& history = the<Korvath::Network::Controllers::UserProgressController>().CurrentChapterStagesHistory;
    // He is asked in chapter 2 with fewer than half its stages and two entries. Reaching exactly
    // half, a third entry, or being in chapter 3 or 1 each end it.
    for (const Stuck& stuck : {Stuck{2, half - 1, 2, true}, Stuck{2, half, 2, false}, Stuck{2, half - 1, 3, false},
                               Stuck{3, half - 1, 0, false}, Stuck{1, 0, 0, false}}) {
        profile().SetCurrentChapter(stuck.chapter);
        run().stageProgress = stuck.stages;
        // The entries are all 1, so the cases differ in how many there are and not in what they
        // hold.
        history.assign(stuck.runs, 1);
        EXPECT_EQ(Korvath::GUI::Scene::ReturnFromRun::SuggestPrevChapter(), stuck.asked) << stuck.chapter;
    }

    // The last case has left no stages and an empty history, so with chapter 2 set again the run
    // counts as a poor one there.
    profile().SetCurrentChapter(2);
    finish();
    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Foot/TapToClose"));
    probe->run(0.5f);
    // Consent leads to the map with chapter 1 chosen, though the profile stands at 2.
    ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
    ASSERT_TRUE(probe->runUntil([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
    EXPECT_EQ(the<Korvath::GUI::AppMenu>().mainMenu->mapMenu->SelectedChapter().chapterNumber, 1);
}

// Needs of 100, 200 and 300; level 4 is the last.
TEST(Experience, GrowsStepByStep) {
    const Korvath::GUI::Scene::ExperienceTable table{[](int32_t level) { return level * 100; }, 4};
    using Steps = std::vector<ExperienceStep>;
    // 20 and 30 of the 100 needed fill half the bar. No level is reached, hence the 0.
    EXPECT_EQ(GrowExperience(table, 1, 20, 30, 0), (Steps{{0.5f, false, 0}}));
    EXPECT_EQ(GrowExperience(table, 1, 20, 80, 0), (Steps{{1, false, 2}}));
    // 20 + 130 fills level 1 and leaves 50 of 200, a quarter. The extra 25 make 75 of 200, which
    // is 0.375, in a step of its own marked true.
    EXPECT_EQ(GrowExperience(table, 1, 20, 130, 25), (Steps{{1, false, 2}, {0.25f, false, 0}, {0.375f, true, 0}}));
    // Three levels take 100 + 200 + 300. The remaining 400 and the extra 10 are dropped, as level
    // 4 is the last.
    EXPECT_EQ(GrowExperience(table, 1, 0, 1000, 10), (Steps{{1, false, 2}, {1, false, 3}, {1, false, 4}}));
    EXPECT_EQ(GrowExperience(table, 4, 0, 50, 50), Steps{});
}

}  // namespace
