/*
 * Checks the stage's own model without its timing: who is in it, how queued player actions reach
 * the hero, how strong monsters are made, and how creatures are found by place. Actions go into
 * the game under a frame number and take effect when Step plays that frame, so the cases queue,
 * step and then read the hero. The Locator cases place creatures at distances just inside and just
 * outside a limit, which pins down whether body size and the limit itself count.
 */
#include "Battle.h"
#include "scene/VectorUtils.h"

namespace {

using Client::Engine::Utils::VectorUtils;
using Drund::ClientEvent;
using Engine::PlayerAction;

struct StageGame : Battle {
    static PlayerAction walk(int8_t toggle, std::vector<int32_t> params = {}) {
        return {.playerId = 1, .clientEvent = ClientEvent::Walk, .toggle = toggle, .clientParams = std::move(params)};
    }
};

TEST_F(StageGame, CountsItsAgentsFromOne) {
    EXPECT_EQ(hero.id, 1);
    EXPECT_EQ(hero.GetName(), "Player1");
    AiCreature& monster = addMonster(1, 1);
    EXPECT_EQ(monster.id, 2);
    EXPECT_EQ(monster.GetName(), "monster2");
    // A fresh game starts again at 1, so ids are counted per game and not shared between stages.
    EXPECT_EQ(Drund::KorvathGame().GetNextId(), 1);
    EXPECT_EQ(game.activeCreaturesCount(), 1);
    monster.active = false;
    EXPECT_EQ(game.activeCreaturesCount(), 0);
    // The fallen monster leaves the active count but stays in the list, so whoever walks the list
    // must check active.
    EXPECT_EQ(game.GetCreatures().size(), 1u);
}

TEST_F(StageGame, KeepsItsFirstHero) {
    auto& second = game.Make<Hero>(hero.heroParams);
    game.AddPlayer(1, second);
    // Adding a second hero under the same player id changes the lookup, but mainPlayer stays with
    // the first.
    EXPECT_EQ(game.GetPlayerById(1), &second);
    EXPECT_EQ(game.mainPlayer, &hero);
    EXPECT_EQ(game.GetWorld().agents.size(), 1u);
    EXPECT_THROW(game.AddPlayer(2, addMonster(0, 1)), std::bad_cast);
}

TEST_F(StageGame, AppliesActionsInTheirFrame) {
    game.AddFrameAction(walk(1, VectorUtils::PackToInts2(0, 1)), 2);
    game.Step(0);
    // These two steps play frames 0 and 1, so the action queued for frame 2 must not show yet.
    game.Step(0);
    EXPECT_EQ(hero.GetSpeedValue(), 0);
    game.Step(0);
    EXPECT_EQ(hero.direction.z, hero.speed);
    EXPECT_EQ(hero.GetSpeedValue(), hero.speed);
    game.AddCurrentFrameAction(walk(0));
    game.Step(0);
    EXPECT_EQ(hero.GetSpeedValue(), 0);
    EXPECT_GT(hero.GetMaxSpeedValue(), 0);
}

TEST_F(StageGame, DropsAnActionThatFailsAndKeepsTheNext) {
    // Walk without parameters throws out of Step. The action must be off the queue by then, or the
    // next Step would fail on it again and never reach the good one behind it.
    game.AddCurrentFrameAction(walk(1, {}));
    game.AddCurrentFrameAction(walk(1, VectorUtils::PackToInts2(1, 0)));
    EXPECT_THROW(game.Step(0), std::out_of_range);
    game.Step(0);
    EXPECT_EQ(hero.direction.x, hero.speed);
    // An unknown player is logged and skipped, where missing parameters throw.
    game.AddCurrentFrameAction({.playerId = 7, .clientEvent = ClientEvent::Walk});
    game.Step(0);
    EXPECT_EQ(lines("Failed to get player 7"), 1);
}

TEST_F(StageGame, PacksPlacesIntoFewBits) {
    EXPECT_EQ(VectorUtils::PackToInts2(1, 0.3)[0], 4190208);
    // The fraction is cut toward zero, not rounded: 0.3 is 1.2 / 4, and 1.2 cut to 12 binary
    // places is 4915 / 4096, which gives 0.29998779296875. The sign makes no difference to the
    // size.
    const auto place = VectorUtils::UnpackFromInts2(VectorUtils::PackToInts2(-0.3, 0.3));
    EXPECT_EQ(place.x, -0.29998779296875);
    EXPECT_EQ(place.z, 0.29998779296875);
}

struct Strength {
    float level, factor;
    bool inStage;
    int32_t hp;
};

TEST_F(StageGame, GivesMonstersTheStrengthOfTheirStage) {
    for (const auto& [level, factor, inStage, hp] :
         {Strength{1, 1, true, 165}, {0.1f, 1, false, 16}, {1, 1.5f, true, 248}, {0.5f, 1, true, 82}}) {
        CreatureDef def = monsterDef();
        def.baseHpLevel = level;
        levelParams.enemyHpModifier = factor;
        levelParams.enemyAttackSpeedModifier = 2;
        const AiCreature monster(9, def, inStage ? &levelParams : nullptr);
        EXPECT_EQ(monster.hp.value, hp) << level;
        // Attack speed 2 halves the skill duration. Without stage parameters it stays at 1.
        EXPECT_EQ(monster.combatParams.skillDurationModifier, inStage ? 0.5f : 1.0f);
    }
}

struct Locator : Battle {};

TEST_F(Locator, FindsWhoseBodyReachesIntoACircle) {
    AiCreature& monster = addMonster(1.2, 0);
    // The body reaches in to 1.2 - 0.1 = 1.1, outside the circle of 1. With radius 0.3 it reaches
    // 0.9 and is found.
    monster.radius = 0.1f;
    EXPECT_TRUE(locator.GetAiCreaturesInRadius({}, 1).empty());
    monster.radius = 0.3f;
    EXPECT_EQ(locator.GetAiCreaturesInRadius({}, 1).size(), 1u);
    monster.hidden = true;
    EXPECT_TRUE(locator.GetAiCreaturesInRadius({}, 1).empty());
    // Hiding takes a monster out of the circle search but not out of the nearest neighbour search.
    EXPECT_EQ(locator.GetNearestNeighbor(hero, 10), &monster);
}

TEST_F(Locator, FindsTheHeroByHisMiddle) {
    hero.Place(1.05, 0);
    EXPECT_TRUE(locator.GetCreaturesInRadius({}, 1, false).empty());
    // Both calls return the same list object, so a caller must be done with one result before
    // asking for the next.
    EXPECT_EQ(&locator.GetHeroesInRadius({}, 2), &locator.GetHeroesInRadius({}, 3));
    EXPECT_EQ(locator.GetCreaturesInRadius({}, 2, false).front(), &hero);
}

TEST_F(Locator, FindsInAConeOfItsFullAngle) {
    const auto at = [this](double degrees) {
        const double radians = degrees * 3.14159265358979 / 180;
        AiCreature& monster = addMonster(0, 0);
        monster.Place(2 * std::cos(radians), 2 * std::sin(radians));
        return &monster;
    };
    const auto inside = at(44), aside = at(-44);
    at(46);
    // 90 is the whole opening, 45 to either side, so 44 and -44 are in and 46 is out.
    EXPECT_EQ(locator.GetAiCreaturesInCone({}, 3, {1, 0, 0}, 90), (std::vector<Creature*>{inside, aside}));
}

TEST_F(Locator, ChainsEachToTheNearestThatIsLeft) {
    AiCreature& start = addMonster(0, 0);
    AiCreature& far = addMonster(3, 0);
    AiCreature& near = addMonster(1, 0);
    std::vector<AiCreature*> chain;
    locator.GetChainNeighbors(start, 3, 4, chain);
    // The far monster was added first, yet the near one precedes it, so distance sets the order.
    EXPECT_EQ(chain, (std::vector<AiCreature*>{&start, &near, &far}));
    near.Place(10, 0);
    // The range includes its end: 10 is found, while 10.01 is not, even when nobody else is left.
    far.Place(10.01, 0);
    EXPECT_EQ(locator.GetNearestNeighbor(start, 10), &near);
    near.active = false;
    EXPECT_EQ(locator.GetNearestNeighbor(start, 10), nullptr);
}

}  // namespace
