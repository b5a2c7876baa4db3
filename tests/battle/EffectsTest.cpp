/*
 * Checks effects that last for a time on a creature: burning, poison, frost, knockback, stun,
 * immunity and the wave after a dodge. Each test adds effects to a creature's list, steps frames,
 * and reads health, flags, speed or position at moments just before and just after something
 * should change. Where an effect is added again, the tests also fix whether it is prolonged,
 * refused or ignored. The exact durations matter, since most margins are a tenth or two of a
 * second.
 */
#include "Battle.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/skills/MeleeWeaponSkill.h"
#include "common/ObjectPoolContainer.h"
#include "runtime/drawing/Particles.h"
#include "runtime/physics/Collider.h"
#include "scene/Vfx.h"

namespace {

using namespace Korvath::Model::Effects;

struct TimedEffects : Battle {
    int32_t lost() const { return full - monster.hp.value; }
    // The effect is built from the arguments and handed over as a shared pointer; the tests
    // afterwards know it only by its name or its results.
    template <class T, class... A>
    void place(Creature& creature, A... arguments) {
        creature.effects->Add(std::make_shared<T>(arguments...));
    }

    AiCreature& monster = addMonster(2, 0);
    const int32_t full = monster.hp.value;
};

TEST_F(TimedEffects, BurnSevenTimes) {
    place<BurnEffect>(monster, 10, 14, 1.5f);
    frame();
    play(2.05f);
    // The counts fit one strike each 0.3 seconds: six within 2.05 and the seventh by 2.15. The 18
    // comes out as 14 spread over seven strikes, added to 10 and multiplied by 1.5.
    EXPECT_EQ(lost(), 6 * 18);
    EXPECT_TRUE(monster.effects->HasEffect("Burn"));
    play(0.1f);
    EXPECT_EQ(lost(), 7 * 18);
    EXPECT_FALSE(monster.effects->HasEffect("Burn"));
    EXPECT_EQ(PoisonEffect(0, 15, 1).totalDamage, 2);
}

TEST_F(TimedEffects, OfOneNameProlongTheFirst) {
    place<BurnEffect>(monster, 10);
    play(1);
    place<BurnEffect>(monster, 50);
    place<BurnEffect>(monster, 99);
    play(1.9f);
    // Nine strikes in 2.9 seconds, more than one burn has, but still of 10: the later effects lend
    // their time, not their damage.
    EXPECT_EQ(lost(), 9 * 10);
    play(0.5f);
    EXPECT_FALSE(monster.effects->HasEffect("Burn"));
}

TEST_F(TimedEffects, CatchUpWithinALongFrame) {
    place<PoisonEffect>(monster, 5);
    frame(3.5f);
    // One strike a second, and a frame of 3.5 seconds has to deliver three of them. With the 30
    // frames below 33.5 seconds have passed, hence 33.
    EXPECT_EQ(lost(), 3 * 5);
    for (int i = 0; i < 30; ++i) frame(1);
    EXPECT_EQ(lost(), 33 * 5);
}

TEST_F(TimedEffects, ShowThemselvesAsLongAsTheyLast) {
    auto& pools = Runtime::Scene::create("Effects").add<Korvath::Utils::ObjectPoolContainer>();
    pools.CreatePool("Battle/FireCont", 0);
    // The container is set for the whole program and belongs to this scene, so it has to be taken
    // back at the end of the test.
    Korvath::Game::Scene::Vfx::SetPoolContainer(&pools);
    place<BurnEffect>(monster, 1);
    frame();
    const auto* fire = viewOf(monster).object().below<Runtime::Particles>();
    ASSERT_TRUE(fire);
    EXPECT_TRUE(fire->playing());
    play(2.2f);
    EXPECT_FALSE(viewOf(monster).object().below<Runtime::Particles>());
    Korvath::Game::Scene::Vfx::SetPoolContainer(nullptr);
}

TEST_F(TimedEffects, SlowAndFreezeUntilAHitBreaksTheIce) {
    const float speed = monster.speed = 2;
    place<FreezeEffect>(monster, 1.0f);
    place<SlowdownEffect>(monster, 2.0f, 0.5f);
    frame();
    EXPECT_TRUE(monster.frozen);
    // Frost and slowdown each halve the speed, and together they multiply: 2 becomes 0.5.
    EXPECT_FLOAT_EQ(monster.speed, speed / 4);
    hit(monster, 1);
    EXPECT_FALSE(monster.frozen);
    place<FreezeEffect>(monster, 1.0f);  // too early for new ice
    frame();
    EXPECT_FALSE(monster.frozen);
    play(0.98f);
    place<FreezeEffect>(monster, 1.0f);
    frame();
    EXPECT_TRUE(monster.frozen);
    // Longer than either effect, so the speed must be back at its full value and not at a rounded
    // or half restored one.
    play(2.1f);
    EXPECT_FALSE(monster.frozen);
    EXPECT_FLOAT_EQ(monster.speed, speed);

    CreatureDef def = monsterDef();
    def.isBoss = true;
    def.maxSpeed = speed;
    AiCreature& boss = addMonster(-2, 0, def);
    place<FreezeEffect>(boss, 1.0f);
    frame();
    // A boss isn't held by frost, only slowed to half.
    EXPECT_FALSE(boss.frozen);
    EXPECT_FLOAT_EQ(boss.speed, boss.def->maxSpeed / 2);
}

// Else a monster that is immune by turns would stay so for as long as frost keeps hitting it.
TEST_F(TimedEffects, FreezeNobodyWhomNothingCanHit) {
    monster.SetImmune(Creature::Immunity::Skill, true);
    place<FreezeEffect>(monster, 1.0f);
    frame();
    EXPECT_FALSE(monster.frozen);
    monster.SetImmune(Creature::Immunity::Skill, false);
    // Waits out the pause between two freezes, so that only the immunity can explain the refusal
    // above.
    play(1);
    place<FreezeEffect>(monster, 1.0f);
    frame();
    EXPECT_TRUE(monster.frozen);
}

TEST_F(TimedEffects, PushInTheFirstDirection) {
    CreatureDef def = monsterDef();
    def.maxSpeed = 1;
    AiCreature& light = addMonster(0, -3, def);
    place<KnockbackEffect>(light, KnockbackEffect::DVector3(1, 0, 0));
    frame();
    EXPECT_TRUE(light.effects->HasEffect("Knockback"));
    // The first push is still under way, so this one must not turn it: x moves on and z stays.
    place<KnockbackEffect>(light, KnockbackEffect::DVector3(0, 0, 1));
    play(0.4f);
    EXPECT_NEAR(light.pos.x, 1.1, 0.25);
    EXPECT_NEAR(light.pos.z, -3, 0.01);
}

TEST_F(TimedEffects, MakeImmuneAgainAndAgain) {
    // Immunity fills the last 2 of each 5 seconds: from 3 to 5, then from 8 to 10. The checks fall
    // at about 2.8, 3.2, 5.2 and 8.2 seconds.
    place<PeriodicImmunityEffect>(hero, 5.0f, 2.0f);
    place<LeapEvasionEffect>(hero, 1.0f);
    frame();
    // The leap works through the collider and the periodic effect through the immunity, so the two
    // can be told apart.
    EXPECT_FALSE(heroView.collider->enabled());
    play(2.8f);
    EXPECT_TRUE(heroView.collider->enabled());
    EXPECT_FALSE(hero.immune());
    play(0.4f);
    EXPECT_TRUE(hero.immune());
    play(2);
    EXPECT_FALSE(hero.immune());
    play(3);
    EXPECT_TRUE(hero.immune());
}

TEST_F(TimedEffects, AnswerADodgedHitWithAWave) {
    Drund::Skills::SkillDef def;
    def.range = 3;
    hero.SetWeapon(std::make_unique<Korvath::Model::Skills::MeleeWeaponSkill>(def, hero));
    hero.heroParams->critChance = 0;
    place<ShockWaveOnDodgeEffect>(hero, 2.0f);
    frame();
    const auto dodge = [&](bool missed) {
        // Sets the last hit back each time, so that only the wave's own pause can hold a second
        // wave off.
        hero.lastHitTime = -9;
        heroView.Damage({.target = &hero, .value = 0, .missed = missed});
    };
    const int32_t wave = hero.heroParams->GetTotalDamage() / 2;
    dodge(false);
    EXPECT_EQ(lost(), 0);
    dodge(true);
    // Within the 2 seconds of the first wave, so it adds nothing.
    dodge(true);
    EXPECT_EQ(lost(), wave);
    play(2.1f);
    dodge(true);
    EXPECT_EQ(lost(), 2 * wave);
    hero.effects->RemoveAll();
    // The pause is over again, which leaves the removed effect as the only reason why no wave
    // comes.
    play(2.1f);
    dodge(true);
    EXPECT_EQ(lost(), 2 * wave);
}

TEST_F(TimedEffects, EndWithTheirCreature) {
    place<StunEffect>(monster, 9.0f);
    frame();
    EXPECT_TRUE(monster.stunned);
    // Dying must end the stun long before its 9 seconds are over.
    monster.hp.ChangeTo(0, false);
    frame();
    EXPECT_FALSE(monster.stunned);
    EXPECT_FALSE(monster.effects->HasEffect("Stun"));
}

}  // namespace
