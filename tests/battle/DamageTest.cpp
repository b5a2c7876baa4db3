/*
 * Checks the arithmetic of damage and whom it reaches. The fixture sends single hits through
 * DamageController, from the hero at a monster or from anything at the hero, and the later tests
 * use the area and chain patterns built on them. Results are read from health, from the hero's
 * statistics, from the totals of the run and from the last hit the hero reported. Expected values
 * are whole numbers with the fraction cut off, except for the run's total, which keeps it.
 */
#include "Battle.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/TemporalEffects.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "scene/Navigation.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using namespace Korvath::Model::Damage;

struct Hits : Battle {
    Hits() {
        // The run's data comes from the register and not from this fixture, so its totals are set
        // to 0 before they are compared.
        run.damageToEnemies = 0;
        run.enemiesKilled = 0;
        // Without chance hits the expected values are exact; tests that want a critical hit set
        // the chance themselves.
        params.critChance = 0;
        hero.OnDamage.add([this](const DamageInstance& dealt) { last = dealt; });
    }

    void byHero(AiCreature& target, int32_t value, DamageType type = DamageType::Melee,
                DamageElement element = DamageElement::Physical, const DamageModifiers* dm = nullptr) {
        DamageController::CreatureDamage(
            {.damageType = type, .element = element, .source = &hero, .target = &target, .value = value}, true, dm);
    }
    // Returns the health lost, so a heal would come out negative.
    int32_t onHero(int32_t value, DamageType type, Creature* source = nullptr) {
        const int32_t before = hero.hp.value;
        // Puts the last hit long before the start, so that the result doesn't depend on how
        // shortly before another test step struck him.
        hero.lastHitTime = -10;
        DamageController::CreatureDamage({.damageType = type, .source = source, .target = &hero, .value = value},
                                         false);
        return before - hero.hp.value;
    }

    Korvath::Model::SceneData& run = *GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData();
    Korvath::Model::Agents::HeroParams& params = *hero.heroParams;
    AiCreature& monster = addMonster(2, 0);
    // Must stay below the monster, since members are initialised in the order they are declared.
    const int32_t full = monster.hp.value;
    DamageInstance last;
};

TEST_F(Hits, OfTheHeroTakeOnHisBonusesInOrder) {
    params.elementalBonus = 7;
    params.fireDamageModifier = 1.5f;
    params.rangedDamageModifier = 1.1f;
    params.critChance = 0.5f;
    params.critBonus = 2;
    params.groundBonus = 3;
    params.meleeBonus = 4;
    // The increases join the hero's own values: chance 0.5 + 0.6 makes the critical hit certain,
    // and its factor becomes 2 + 0.5.
    const DamageModifiers dm{.damageBonusIncrease = 0.2f, .critBonusIncrease = 0.5f, .critChanceIncrease = 0.6f};
    byHero(monster, 100, DamageType::Ranged, DamageElement::Fire, &dm);
    EXPECT_TRUE(last.isCrit);
    // Step by step: 100 × 1.2 = 120, + 7 = 127, × 1.5 = 190.5, × 1.1 = 209.55, × 2.5 = 523.875, +
    // 7 = 530.875. Both flat bonuses come last and aren't multiplied.
    EXPECT_EQ(last.value, 530);  // ((120 + 7) × 1.5 × 1.1 × 2.5) + 3 + 4
    EXPECT_EQ(monster.hp.value, full - 530);
    EXPECT_EQ(hero.stats.totalDamage, 530);
    EXPECT_EQ(hero.stats.critCount, 1);
    EXPECT_NEAR(run.damageToEnemies, 530.875f, 0.001f);
}

TEST_F(Hits, OnBossesAndFlyersHaveTheirOwn) {
    params.bossDamageModifier = 2;
    params.airBonus = 5;
    // Large enough to show at once if the ground bonus were added for a flyer. The right sum is 50
    // × 2 + 5.
    params.groundBonus = 1000;
    CreatureDef def = monsterDef();
    def.isBoss = def.flying = true;
    // Certain for others, yet a boss must be exempt.
    params.headshotChance = 1;
    byHero(addMonster(-2, 0, def), 50);
    EXPECT_EQ(last.value, 105);
    EXPECT_EQ(hero.stats.headShotCount, 0);
}

TEST_F(Hits, KillAtOnceWhoIsUnhurtAndWouldSurvive) {
    params.headshotChance = 1;
    byHero(monster, 10);
    EXPECT_EQ(monster.hp.value, 0);
    EXPECT_EQ(hero.stats.headShotCount, 1);
    EXPECT_EQ(hero.stats.attacksCount, 0);
    // The hero reports no hit for such a kill, so the record is still as it was built.
    EXPECT_EQ(last.target, nullptr);
    EXPECT_EQ(run.damageToEnemies, static_cast<float>(full));
    EXPECT_EQ(run.enemiesKilled, 1);

    AiCreature& hurt = addMonster(-2, 0);
    // One point lost is enough to rule out the kill by chance; the hit then takes its plain 10, 11
    // in total. The forced one below doesn't ask for full health.
    hurt.hp.Change(-1);
    byHero(hurt, 10);
    EXPECT_EQ(hurt.hp.value, full - 11);
    const DamageModifiers forced{.isHeadshot = true};
    byHero(hurt, 10, DamageType::Melee, DamageElement::Physical, &forced);
    EXPECT_EQ(hurt.hp.value, 0);
}

TEST_F(Hits, OnTheImmuneCountAsAttacksAlone) {
    params.headshotChance = 1;
    const DamageModifiers forced{.isHeadshot = true};
    monster.SetImmune(Creature::Immunity::Skill, true);
    byHero(monster, 10, DamageType::Melee, DamageElement::Physical, &forced);
    EXPECT_EQ(monster.hp.value, full);
    EXPECT_EQ(hero.stats.headShotCount, 0);
    EXPECT_EQ(hero.stats.attacksCount, 1);
    EXPECT_EQ(run.damageToEnemies, 0);
}

TEST_F(Hits, KillOnce) {
    // Only health that was there counts as damage: 5 of this hit are lost, and the second hit
    // finds nobody alive to add to either total.
    byHero(monster, full + 5);
    byHero(monster, full + 5);
    EXPECT_EQ(run.enemiesKilled, 1);
    EXPECT_EQ(run.damageToEnemies, static_cast<float>(full));
}

TEST_F(Hits, OnTheHeroAreDodgedOrDefended) {
    params.dodgeChance = 1;
    int32_t dodged = 0;
    hero.actionsOnDamaged.add([&](HeroView&, const DamageInstance& hit) { dodged += hit.missed; });
    EXPECT_EQ(onHero(100, DamageType::Melee), 0);
    EXPECT_EQ(onHero(100, DamageType::Ranged), 0);
    EXPECT_EQ(dodged, 2);
    // A dodged hit still counts as one he received, though it costs no health.
    EXPECT_EQ(hero.stats.beenDamagedCount, 0 + 2);
    EXPECT_EQ(hero.stats.totalHpLost, 0);
    // Area damage can't be dodged even at a chance of 1.
    EXPECT_EQ(onHero(100, DamageType::Area), 100);

    params.dodgeChance = 0;
    params.generalDamageReduction = 0.1f;
    params.generalDamageReductionFixed = 20;
    params.missileDamageReduction = 0.25f;
    params.collisionDamageReduction = 0.5f;
    EXPECT_EQ(onHero(101, DamageType::Ranged), 50);  // (75.75 − 20) × 0.9 = 50.175
    // Melee uses the collision reduction: (50.5 − 20) × 0.9 = 27.45.
    EXPECT_EQ(onHero(101, DamageType::Melee), 27);
    // Damage over time has no reduction of its own kind here: (101 − 20) × 0.9 = 72.9.
    EXPECT_EQ(onHero(101, DamageType::Dot), 72);
    params.generalDamageReductionFixed = 60;
    // The formula itself may go below 0, (50 − 60) × 0.9; the limit is applied where the hero's
    // health changes.
    EXPECT_FLOAT_EQ(DamageController::ApplyDefences(50, DamageType::Dot, hero, nullptr), -9);
    EXPECT_EQ(onHero(50, DamageType::Dot), 0);  // never a heal
}

TEST_F(Hits, OfMonstersGrowWithTheStageAndShrinkBeforeABlock) {
    monster.combatParams.damageModifier = 1.5f;
    EXPECT_EQ(onHero(100, DamageType::Area, &monster), 150);
    params.block = 40;
    hero.navigation->SetDirection({0, 0, 1});
    EXPECT_EQ(onHero(100, DamageType::Area, &monster), 110);
    // 20 grows to 30, which is less than the block of 40. Half of it, 15, still gets through;
    // above, the full 40 came off 150.
    EXPECT_EQ(onHero(20, DamageType::Area, &monster), 15);
}

TEST_F(Hits, OverAnAreaFindTheOtherSide) {
    AiCreature& far = addMonster(-4, 0);
    int asked = 0;
    hero.OnHit.add([&](Hero&, Creature& target, const DamageInstance&, DamageModifiers& dm) {
        EXPECT_EQ(&target, &monster);
        // Handlers of OnHit may change the modifiers before the damage is worked out: an increase
        // of 1 doubles 10 to 20.
        dm.damageBonusIncrease = 1;
        ++asked;
    });
    EXPECT_EQ(DamagePatterns::Area(&hero, {2, 0, 0}, 10, 1, DamageElement::Physical, nullptr, false).size(), 1u);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(monster.hp.value, full - 20);
    EXPECT_EQ(far.hp.value, full);
    const int32_t before = hero.hp.value;
    // Without a source the area strikes the hero instead of monsters.
    DamagePatterns::Area(nullptr, {0.5, 0, 0}, 10, 1, DamageElement::Physical, nullptr, false);
    EXPECT_EQ(hero.hp.value, before - 10);
}

TEST_F(Hits, JumpFromOneToTheNext) {
    AiCreature& second = addMonster(4, 2);
    AiCreature& third = addMonster(4, 5);
    addMonster(-4, 0);
    // The chain goes on from whom it struck last: the second is 2.8 away from the start and the
    // third 3 from the second, though 5.4 from the start. The one at -4 is 6 away. The start
    // itself is neither hurt nor listed.
    const auto struck = DamagePatterns::Chain(monster, 30, 3, 4, false);
    EXPECT_EQ(struck, (DamagePatterns::Creatures{&second, &third}));
    EXPECT_EQ(monster.hp.value, full);
    EXPECT_EQ(third.hp.value, full - 30);
    EXPECT_EQ(run.damageToEnemies, 60);
}

}  // namespace
