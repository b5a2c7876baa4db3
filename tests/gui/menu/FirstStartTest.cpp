/*
 * Follows a new player from the tutorial run to the map and into further runs, and checks what is
 * kept when the program is killed or started again. StageTest has begun the first run before each
 * test, so some tests go on from there, while others call start for a new beginning on the same
 * data folder. Energy shows whether a run was paid for, and startTimePoint whether it is still the
 * same one.
 */
#include <cmath>

#include "../battle/StageTest.h"
#include "game/run/SceneObjects.h"
#include "gui/battle/SceneMenu.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/widgets/FloorLabel.h"
#include "runtime/widgets/Localisation.h"
#include "windows/AppMenu.h"

namespace {

constexpr const char *PLAY = "Menu/Tabs/Map/Content/Play", *CHAPTER = "Menu/Tabs/Map/Content/Chapter",
                     *COINS = "Menu/Top/In/Coins/Text", *CLOSE_RESULTS = "Screens/Results/Popup/Panel/Foot/TapToClose",
                     *ANSWER = "Dialogs/MessageBox/Panel/Buttons/Ok";

struct FirstStart : StageTest {
    // A run counts as begun when the hero is there and the menu has gone.
    bool plays() {
        return probe->runUntil([&] { return the<Korvath::Game::GameContext>().playerHero && !shown("Menu"); });
    }
    int32_t number(std::string_view path) const { return std::stoi(text(path)); }
};

// From an empty data folder through the tutorial to the map, by the picker into a second run.
TEST_F(FirstStart, LeadsThroughTheTutorialToTheMapAndOn) {
    EXPECT_TRUE(run().isTutorialRun);
    // The 40 coins of the run are added beforehand, so this is what the counter has to show once
    // they have all arrived.
    const int32_t energy = profile().GetEnergy(), coins = profile().GetCoins() + 40;
    run().coins = 40;
    profile().SetExperience(5);
    lose();
    tap(CLOSE_RESULTS);

    ASSERT_TRUE(probe->runUntil([&] { return probe->visible(PLAY); }));
    EXPECT_LT(number(COINS), coins) << "they are still on their way";
    probe->run(2);
    EXPECT_EQ(number(COINS), coins);

    tap(CHAPTER);
    tap("Menu/Chapters/Panel/Select");
    tap(PLAY);
    // The picker must stay shut between the tap on Play and the run, so this tap has to find
    // nothing.
    EXPECT_FALSE(probe->tap(CHAPTER)) << "nothing opens while the run begins";
    ASSERT_TRUE(plays());
    EXPECT_FALSE(run().isTutorialRun);
    // The energy was read during the tutorial, so the 5 are the price of the second run alone.
    EXPECT_EQ(profile().GetEnergy(), energy - 5);
}

TEST_F(FirstStart, TellsOnTheFloorHowToMoveAndToAttack) {
    const auto& stage = the<Korvath::Scene::SceneObjects>();
    const auto hints = stage.levelRoot->allBelow<Runtime::FloorLabel>();
    EXPECT_EQ(hints.size(), 2u);
    const std::string before = Runtime::Localisation::language();
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        for (const auto* hint : hints) {
            const Runtime::Bounds words = hint->bounds();
            // Half the floor, less the distance of the words from its middle, less half their
            // width. On a floor 10 wide, words 4 wide around 1 leave 5 - 1 - 2 = 2.
            const float toTheWall = stage.walkArea->bounds().size.x / 2 - std::abs(words.center.x) - words.size.x / 2;
            EXPECT_GT(toTheWall, 0.25f) << language;
        }
    }
    // The language outlives this test, so the old one is put back.
    Runtime::Localisation::setLanguage(before);
}

TEST_F(FirstStart, TheFirstFoesSpareWhoWalksUpToThemAndStands) {
    const auto& game = the<Korvath::Game::GameContext>();
    probe->holdKey("W");
    probe->run(1.7f);
    probe->releaseKey("W");
    int32_t least = game.playerHero->hp.value;
    // The lowest health is noted at every look, so later healing can't hide a loss. Abilities are
    // picked on the way, because an open choice holds time still.
    EXPECT_TRUE(until([&] {
        pickAbility();
        least = std::min<int32_t>(least, game.playerHero->hp.value);
        return game.gameMaster->status() != Korvath::Game::GameStatus::Active;
    }));
    EXPECT_GE(least, 150);
}

// Each start begins the first run anew, as long as he leaves it with nothing.
TEST_F(FirstStart, TakesNoEnergyThatIsNotThere) {
    // A run costs 5, or what is left: 8 - 5 = 3, then 3 becomes 0, and with 0 it begins all the
    // same.
    profile().SetEnergy(8);
    for (const int32_t left : {3, 0, 0}) {
        the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
        ASSERT_TRUE(probe->runUntil([&] { return probe->visible(PLAY); }));
        start();
        ASSERT_TRUE(plays());
        EXPECT_EQ(profile().GetEnergy(), left);
    }
}

// What lies on the disk in the middle of a run is what a killed program leaves.
TEST_F(FirstStart, ARunThatWasKilledGoesOnWhenThePlayerWants) {
    const auto left = data.string() + "-killed";
    const auto begun = run().startTimePoint;
    const int32_t energy = profile().GetEnergy();
    // Lets the run go on for a while before its folder is copied, so that there is something to
    // continue.
    probe->run(3);
    std::filesystem::copy(data, left, std::filesystem::copy_options::recursive);
    // Both answers start from the same copy. The running program must end before its folder is
    // replaced, or it could still write into it.
    for (const bool goesOn : {true, false}) {
        probe.reset();
        std::filesystem::remove_all(data);
        std::filesystem::copy(left, data, std::filesystem::copy_options::recursive);
        start();
        probe->step();
        EXPECT_EQ(profile().GetEnergy(), energy) << "the run is paid";
        probe->run(1);
        probe->back();
        probe->run(1);
        EXPECT_TRUE(shown("Dialogs/MessageBox")) << "nobody loses a run by a hasty Escape";
        ASSERT_TRUE(probe->tap(goesOn ? ANSWER : "Dialogs/MessageBox/Panel/Buttons/Cancel"));
        EXPECT_EQ(shown("Dialogs/MessageBox"), !goesOn) << "what is answered doesn't hang over the loading screen";
        if (goesOn) {
            ASSERT_TRUE(plays());
            // The same starting time shows that the old run goes on and no new one has begun.
            EXPECT_EQ(run().startTimePoint, begun);
        } else {
            EXPECT_TRUE(probe->runUntil([&] { return probe->visible(PLAY); }));
            EXPECT_TRUE(run().AtMainMenu());
        }
    }
    std::filesystem::remove_all(left);
}

// The map needs a moment to fill itself, and the question about the run waits for it, too.
TEST_F(FirstStart, TheSplashStaysUntilTheMapIsFull) {
    probe->run(3);
    start();
    // Looks at every frame in which the splash is shown. The question about the run left behind
    // must not appear before it has gone.
    for (probe->step(); shown("Dialogs/Intro"); probe->step()) EXPECT_FALSE(shown("Dialogs/MessageBox"));
    EXPECT_TRUE(Runtime::Camera::main()) << "it shows no place";
    EXPECT_TRUE(shown("Dialogs/MessageBox"));
}

}  // namespace
