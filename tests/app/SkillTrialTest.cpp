#include "../common/PlayTest.h"
#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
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
    ASSERT_TRUE(probe->runUntil([&] { return context.playerHero && !context.currentGame->creatures.empty(); }));
    const auto& monster = *context.currentGame->creatures.front();
    probe->step();
    const int32_t full = context.playerHero->hp.value;
    EXPECT_TRUE(probe->runUntil([&] { return context.playerHero->hp.value < full; }));
    probe->run(20);
    EXPECT_TRUE(monster.active && context.playerHero->active);
}

struct LevelTrials : PlayTest {
    LevelTrials() : PlayTest("Chapter3/Atrium", KORVATH_ASSETS) {}
};

TEST_F(LevelTrials, ShowTheLevelThatTheSceneNames) {
    ASSERT_TRUE(probe->runUntil([] { return Runtime::Scene::current() == "Chapter3"; }));
    const auto& level = Korvath::GameRegister::Get<Korvath::Scene::SceneObjects>()->levelRoot;
    EXPECT_TRUE(probe->runUntil([&] { return level && level->name() == "Atrium(Clone)"; }));
}

}  // namespace
