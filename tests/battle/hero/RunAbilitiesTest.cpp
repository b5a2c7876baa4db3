/*
 * Checks what the abilities picked during a run change in the hero, his pet and his weapon. The
 * learn() helpers fill a record by hand and pass it straight to the ability's applicator; one test
 * goes through the resolver itself, to see what it reports. Picks add up on the same hero, so
 * within a test the order of the calls decides the expected numbers. Rounding and the kind of
 * weapon in hand matter too.
 */
#include <cmath>

#include "HeroBattle.h"
#include "battle/hero/AbilityResolver.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "data/Progress.h"
#include "game/config/ConfigRepository.h"
#include "services/GameRegister.h"

namespace {

using Korvath::Model::Agents::AbilityResolver;
using Korvath::Model::Skills::Heroic::HeroMeleeSkill;
using Korvath::Model::Skills::Heroic::HeroWeaponSkill;
using enum Korvath::Model::Abilities::AbilityType;

struct RunAbilities : HeroBattle {
    using Type = AbilityResolver::AbilityType;

    // The pet abilities write into these parameters, so they must be there before one is learned.
    RunAbilities() { hero.petParams = std::make_shared<Korvath::Model::Agents::PetParams>(); }

    // One number goes into value, while the overload below fills the named values. Which of them
    // an ability reads is up to its applicator.
    void learn(Type ability, float value) {
        Korvath::Resources::AbilityResource record;
        record.value = value;
        AbilityResolver::FindApplicator(ability)(record, hero);
    }
    void learn(Type ability, Runtime::OrderedMap<std::string, float> values) {
        Korvath::Resources::AbilityResource record;
        record.values = std::move(values);
        AbilityResolver::FindApplicator(ability)(record, hero);
    }
};

TEST_F(RunAbilities, AddUpInTheHerosNumbers) {
    struct Lesson {
        Type ability;
        float value;
        float (*read)(const Hero&);
        float expected;
    };
    // The rows run on one hero and build on each other: 100 and then 300 thousandths of damage
    // make 1.1 and then 1.4. The damage boosts count in thousandths, while attack speed, healing
    // or critical chance count in hundredths. RunSpeedBoost stands here twice, so 7.2 is the speed
    // after two picks.
    const Lesson lessons[] = {
        {DamageBoostMinor, 100, [](const Hero& h) { return h.heroParams->damageModifier; }, 1.1f},
        {DamageBoostMajor, 300, [](const Hero& h) { return h.heroParams->damageModifier; }, 1.4f},
        {AttackSpeedMinor, 10, [](const Hero& h) { return h.heroParams->attackSpeedBonus; }, 1.1f},
        {RunSpeedBoost, 20, [](const Hero& h) { return h.heroParams->attackSpeedBonus; }, 1.3f},
        {RunSpeedBoost, 0, [](const Hero& h) { return h.speed; }, 7.2f},
        {HealBoost, 40, [](const Hero& h) { return h.heroParams->healBonus; }, 1.4f},
        {CritChanceMajor, 15, [](const Hero& h) { return h.heroParams->critChance; }, 0.15f},
        {CritDamageMinor, 50, [](const Hero& h) { return h.heroParams->critBonus; }, 2.5f},
        {Headshot, 12, [](const Hero& h) { return h.heroParams->headshotChance; }, 0.12f},
        {Rage, 60, [](const Hero& h) { return h.heroParams->rageBonus; }, 1.6f},
        {DamageDecrease, 15, [](const Hero& h) { return h.heroParams->generalDamageReduction; }, 0.15f},
        {PetDamageBoost, 500, [](const Hero& h) { return h.petParams->damageModifier; }, 1.5f},
        {PetAttackSpeed, 25, [](const Hero& h) { return h.petParams->attackSpeedBonus; }, 1.25f},
        {PetCritChance, 10, [](const Hero& h) { return h.petParams->critChance; }, 0.3f},
    };
    for (const auto& [ability, value, read, expected] : lessons) {
        learn(ability, value);
        EXPECT_FLOAT_EQ(read(hero), expected) << Runtime::nameOf(ability);
    }
}

TEST_F(RunAbilities, Heal) {
    hero.heroParams->maxHp = 250;
    hero.hp.Reset(250, 0, 100);
    learn(Heal, 1);  // half a point goes to the even one
    // One per cent of 250 is 2.5, which is rounded to the even 2.
    EXPECT_EQ(hero.hp.value, 102);
    learn(MaxHealthBoost, 50.9f);
    // 50.9 is cut to 50, and both the maximum and the current hit points rise by it.
    EXPECT_EQ(hero.hp.maxValue, 300);
    EXPECT_EQ(hero.hp.value, 152);
    learn(Bloodthirst, 3.5f);
    learn(Bloodthirst, 1);
    hit(foe, 1'000'000);
    frame();
    // Each Bloodthirst pick is rounded by itself: 3.5 per cent of 300 is 10.5 and gives 10, and 1
    // per cent gives 3. A sum of 4.5 per cent would have given 14.
    EXPECT_EQ(hero.hp.value, 152 + 10 + 3);
}

TEST_F(RunAbilities, OfTheOtherKindOfHeroDoNothing) {
    const auto& blade = wield<HeroMeleeSkill>(skillDef("Heroic.HeroMeleeSkill"));
    learn(Multishot, 0);
    EXPECT_EQ(hero.heroParams->attackSpeedBonus, 1);
    learn(AttackAngleBoost, 60);
    learn(IncreasedReach, {{"angle", 30}, {"radius", 0.5f}});
    // Both picks widen the angle, 60 + 30, and the radius goes on top of the weapon's range of 20.
    EXPECT_EQ(blade.cleaveAngle, 90);
    EXPECT_EQ(blade.Range(), 20.5f);

    const auto& spear = wield<HeroWeaponSkill>(missileDef("Heroic.HeroWeaponSkill"));
    learn(Multishot, 0);
    learn(Multishot, 0);
    EXPECT_TRUE(spear.multishot);
    // Each of the two picks costs 0.15 attack speed, though the weapon can have multishot only
    // once.
    EXPECT_FLOAT_EQ(hero.heroParams->attackSpeedBonus, 0.7f);
    learn(AttackAngleBoost, 60);
    EXPECT_FLOAT_EQ(hero.heroParams->damageModifier, 1.4f);
    // The reach was learned by the blade, so the new weapon keeps its plain range.
    EXPECT_EQ(spear.Range(), 20);
}

TEST_F(RunAbilities, ExplodeWhoeverIsKilledAsOftenAsTheyWereTaken) {
    AiCreature& near = addMonster(0, 4);
    const AiCreature& far = addMonster(0, -4);
    learn(ExplodeOnKill, 50);
    hero.heroParams->baseDamage = 500;  // the first pick keeps its damage
    learn(ExplodeOnKill, 50);
    hit(foe, 1'000'000);
    frame();
    // The first pick gives 50 per cent of 100 and the second 50 per cent of 500, and both go off
    // at the one kill. The near monster is 2 units from the foe, the far one 6.
    EXPECT_EQ(near.hp.value, near.hp.maxValue - 50 - 250);
    EXPECT_TRUE(far.hp.IsFull());
}

TEST_F(RunAbilities, AddAPhantomBladeEachTime) {
    wield<HeroWeaponSkill>(missileDef("Heroic.HeroWeaponSkill"));
    // The ability names its skill by number only, so the definition must be in the repository
    // before the first pick.
    Korvath::GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->AddSkillDef(
        std::make_shared<const SkillDef>(missileDef("Heroic.PhantomWeaponSkill")));
    for (size_t blades = 1; blades <= 3; ++blades) {
        learn(PhantomWeapon, {{"weaponsPerLevel", 1}, {"passiveSkillId", 7}});
        EXPECT_EQ(hero.passiveSkills.size(), 1u);
        // Five strikes are more than the highest limit of 3, so the number of blades shows the
        // limit and not the number of strikes. Later picks raise that limit instead of adding
        // another passive skill.
        for (int hit = 0; hit < 5; ++hit) strike(foe);
        EXPECT_EQ(missiles().size(), blades);
    }
}

TEST_F(RunAbilities, TellWhatIsMissing) {
    const auto& resolver = *Korvath::GameRegister::Get<AbilityResolver>();
    // 9999 is no named ability. It is reported, and Rage behind it must still be looked at.
    resolver.ApplyAbilities(hero, {static_cast<Type>(9999), Rage});
    EXPECT_EQ(lines("Ability applicator for Undefined#9999 is missing!"), 1);
    EXPECT_EQ(lines("The ability Rage does nothing: "), 1);
    Hero unseen(9, hero.heroParams);
    resolver.ApplyAbility(unseen, Rage);
    EXPECT_EQ(lines("HeroBehaviour is null when applying the ability!"), 1);
}

TEST_F(RunAbilities, DoNothingByHalves) {
    const auto& blade = wield<HeroMeleeSkill>(skillDef("Heroic.HeroMeleeSkill"));
    EXPECT_ANY_THROW(learn(XpBonus, {{"xpBonus", 20}}));
    // The angle is given but the radius is not. Both must be read before either is applied, or the
    // blade's angle would no longer be the NaN it starts with.
    EXPECT_ANY_THROW(learn(IncreasedReach, {{"angle", 30}}));
    EXPECT_EQ(hero.heroParams->xpBonus, Korvath::Model::Agents::HeroParams().xpBonus);
    EXPECT_TRUE(std::isnan(blade.cleaveAngle));
}

}  // namespace
