/*
 * Plays whole scenes of the real assets through the probe and looks at what a player would meet
 * there. One trial waits until a monster hurts the hero; the others open a level by its name and
 * then ask whether a later start offers a saved run. The waits end on a condition, and the checks
 * after them rely on what that condition has established.
 */
#include "../common/PlayTest.h"
#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "features/run/SavePointService.h"
#include "game/run/GameContext.h"
#include "game/run/SceneObjects.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

namespace {

struct SkillTrials : PlayTest {
    SkillTrials() : PlayTest("SkillTrial", KORVATH_ASSETS) {}
};

// The whole way: the start of the game, a chapter, its stage, a monster that finds the hero.
TEST_F(SkillTrials, LetAMonsterFightTheHero) {
    const auto& context = *Korvath::GameRegister::Get<Korvath::Game::GameContext>();
    ASSERT_TRUE(probe->runUntil([] { return Runtime::Scene::current() == "SkillTrialArena"; }));
    // The hero is asked for first, so currentGame is followed only once he is there; front() below
    // needs the list to be filled.
    ASSERT_TRUE(probe->runUntil([&] { return context.playerHero && !context.currentGame->creatures.empty(); }));
    const auto& monster = *context.currentGame->creatures.front();
    probe->step();
    // Whatever he has at this moment is the measure, so a loss of one point is enough.
    const int32_t full = context.playerHero->hp.value;
    EXPECT_TRUE(probe->runUntil([&] { return context.playerHero->hp.value < full; }));
    probe->run(20);
    EXPECT_TRUE(monster.active && context.playerHero->active);
}

struct LevelTrials : PlayTest {
    static constexpr const char* ATRIUM = "Chapter3/Atrium";

    LevelTrials() : PlayTest(ATRIUM, KORVATH_ASSETS) {}

    bool showsAtrium() {
        return until([] {
            const auto* scene = GameRegister::Find<Korvath::Scene::SceneObjects>();
            return scene && scene->levelRoot && scene->levelRoot->name() == "Atrium(Clone)";
        });
    }
    // Starts without naming a level, gives it two frames and takes a visible Ok button for the
    // offer.
    bool nextStartOffersARun() {
        start();
        probe->run(2);
        return probe->visible("Dialogs/MessageBox/Panel/Buttons/Ok");
    }
};

TEST_F(LevelTrials, ShowTheLevelThatTheSceneNames) {
    EXPECT_TRUE(showsAtrium());
    EXPECT_EQ(Runtime::Scene::current(), "Chapter3");
}

TEST_F(LevelTrials, LeaveSavedRunsAsTheyAre) {
    ASSERT_TRUE(showsAtrium());
    probe->run(3);
    EXPECT_FALSE(nextStartOffersARun()) << "of the trial";

    // The game still runs from the plain start inside nextStartOffersARun, and the save point
    // awaited here comes from that run.
    ASSERT_TRUE(until([] { return !the<Korvath::Services::SavePointService>().IsEmpty(); })) << "the newcomer's own";
    start(ATRIUM);
    ASSERT_TRUE(showsAtrium());
    probe->run(3);
    EXPECT_TRUE(nextStartOffersARun()) << "of the player";
}

}  // namespace
