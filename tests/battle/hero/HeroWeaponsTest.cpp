/*
 * Checks what the hero's weapons let fly or strike, and when. Missile tests call the weapon
 * directly and inspect the missiles in flight: direction, place, damage factor and attached
 * components. Blade tests mostly let the battle run and count the hits the fixture collects. The
 * expected numbers rest on the fixture's 100 damage and one attack a second.
 */
#include <cmath>

#include "HeroBattle.h"
#include "battle/Missile.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "battle/hero/PhantomWeaponSkill.h"
#include "battle/missiles/MissileComponent.h"
#include "scene/Navigation.h"
#include "scene/controls/EnemyScanner.h"

namespace {

using namespace Korvath::Model::Skills::Heroic;
using Korvath::Model::Effects::StunEffect;

struct Thrower : HeroBattle {
    // The base class has already built the hero when this initialiser runs, so the weapon can be
    // put into his hand here.
    HeroWeaponSkill& weapon = wield<HeroWeaponSkill>(missileDef("Heroic.HeroWeaponSkill"));

    static std::string partsOf(const MissileView& view) {
        std::string names;
        for (const auto& [name, component] : view.missile->components.GetAll()) names += name + " ";
        return names;
    }
};

TEST_F(Thrower, HitsHarderInRageTheFewerHitPointsAreLeft) {
    hero.hp.Reset(1000);
    hero.heroParams->rageBonus = 1.5f;
    // The bonus grows with the share of hit points lost, from 1 at full health to 1.5 at none. At
    // 250 of 1000 it is 1 + 0.5 * 0.75 = 1.375, and the 137.5 is cut to 137.
    for (const auto& [hp, damage] : {std::pair{1000, 100}, {500, 125}, {250, 137}, {0, 150}}) {
        hero.hp.ChangeTo(hp, false);
        EXPECT_EQ(weapon.GetDamage(), damage) << hp;
    }
}

TEST_F(Thrower, LetsFlyWhatTheRunHasTaught) {
    struct Lesson {
        void (*learn)(HeroWeaponSkill&);
        std::vector<int> angles;
        float damageFactor;
    };
    // Lessons add up on the same weapon, so a row expects the missiles of those above it too, and
    // their order matters. The front shot lowers the factor of all missiles to 0.75, and multishot
    // takes it to 0.75 * 0.9 = 0.675. Multishot adds no angle, because its second volley does not
    // fly within this call.
    const Lesson lessons[] = {
        {[](HeroWeaponSkill&) {}, {0}, 1},
        {[](HeroWeaponSkill& w) { w.diagonalShots = 1; }, {0, -45, 45}, 1},
        {[](HeroWeaponSkill& w) { w.sideShots = true; }, {0, -45, 45, -90, 90}, 1},
        {[](HeroWeaponSkill& w) { w.backShot = true; }, {0, -45, 45, -90, 90, 180}, 1},
        {[](HeroWeaponSkill& w) { w.frontShot = true; }, {0, 0, -45, 45, -90, 90, 180}, 0.75f},
        {[](HeroWeaponSkill& w) { w.multishot = true; }, {0, 0, -45, 45, -90, 90, 180}, 0.675f},
    };
    for (const auto& [learn, angles, damageFactor] : lessons) {
        learn(weapon);
        weapon.ShootMissile({0, 0, 3});
        std::vector<int> flown;
        for (const MissileView* view : missiles()) {
            const auto& way = view->missile->direction;
            const long angle = std::lround(std::atan2(way.x, way.z) * Runtime::DEGREES);
            // Straight back can come out as either sign of 180, depending on the sign of a tiny or
            // zero x.
            flown.push_back(angle == -180 ? 180 : static_cast<int>(angle));
            EXPECT_FLOAT_EQ(view->missile->damageFactor, damageFactor);
        }
        EXPECT_EQ(flown, angles);
        // Without this the next row would also find the missiles of this one.
        pools.ReturnAll();
    }
}

TEST_F(Thrower, PutsTwoFrontShotsSideBySide) {
    weapon.frontShot = true;
    weapon.ShootMissile({0, 0, 1});
    ASSERT_EQ(missiles().size(), 2u);
    EXPECT_NEAR(distance(missiles()[0]->object().position(), {-0.3f, 0.8f, 0.3f}), 0, 1e-5f);
    EXPECT_NEAR(distance(missiles()[1]->object().position(), {0.3f, 0.8f, 0.3f}), 0, 1e-5f);
}

TEST_F(Thrower, OnlyAFrontShotRicochets) {
    weapon.bounces = weapon.ricochets = weapon.diagonalShots = 1;
    weapon.pierce = true;
    weapon.chainBoltDamage = 5;
    weapon.ShootMissile({0, 0, 1});
    ASSERT_EQ(missiles().size(), 3u);
    // The first missile is the front one and the next a diagonal one. Only the ricochet sets them
    // apart; the other components are on both.
    EXPECT_EQ(partsOf(*missiles()[0]), "Bounce Pierce Ricochet ChainBolt Knockback EffectPlacer ");
    EXPECT_EQ(partsOf(*missiles()[1]), "Bounce Pierce ChainBolt Knockback EffectPlacer ");
}

// The repeat keeps its delay at any attack speed, and the cycle is that much longer.
TEST_F(Thrower, RepeatsAVolleyButNoneThatNeverFlew) {
    constexpr float STEP = 0.005f;
    weapon.multishot = true;
    weapon.ModifySpeed(2);
    const auto cycle = [&] {
        std::vector<float> times;
        weapon.Start();
        for (float time = STEP; weapon.IsActive(); time += STEP) {
            weapon.Update(STEP);
            // One missile flies per volley, so the number of times noted is also the number of
            // missiles seen. The end of the attack adds one last entry, and it is the only one
            // when there is no target.
            if (missiles().size() > times.size() || !weapon.IsActive()) times.push_back(time);
        }
        return times;
    };
    hero.target = nullptr;
    EXPECT_EQ(cycle().size(), 1u);
    hero.target = &foe;
    const auto times = cycle();
    ASSERT_EQ(times.size(), 3u);
    // The attack would last 0.5 s at double speed. The first volley flies at 0.25 s, the repeat
    // 0.135 s later, and the end moves back by the same 0.135 s to 0.635 s.
    EXPECT_NEAR(times[0], 0.25f, 2 * STEP);
    EXPECT_NEAR(times[1], 0.385f, 2 * STEP);
    EXPECT_NEAR(times[2], 0.635f, 2 * STEP);
}

TEST_F(HeroBattle, ABladePutsTheHerosEffectsOnAllWhomItHits) {
    SkillDef def = skillDef("Heroic.HeroMeleeSkill", R"({"cleaveAngle": 90})");
    def.range = 3;
    auto& blade = wield<HeroMeleeSkill>(def);
    // At (1, 2) it stands about 27 degrees off the line to the foe, inside the 45 degrees that a
    // cleave of 90 gives to each side.
    AiCreature& beside = addMonster(1, 2);
    AiCreature& behind = addMonster(0, -1);
    int touched = 0;
    hero.actionsOnHit.push_back([&](auto&, auto&) { ++touched; });
    hero.effectsOnHit.push_back(std::make_shared<StunEffect>(1));
    blade.PerformAttack();
    frame();
    EXPECT_EQ(touched, 2);
    EXPECT_TRUE(foe.stunned);
    EXPECT_TRUE(beside.stunned);
    EXPECT_FALSE(behind.stunned);
}

TEST_F(HeroBattle, ABladeTurnsToWhoComesNearWhileItsTargetIsOutOfReach) {
    heroObject.add<Korvath::Controls::Scan::EnemyScanner>();
    SkillDef def = skillDef("Heroic.HeroMeleeSkill");
    def.range = 1;
    wield<HeroMeleeSkill>(def);
    play(0.1f);
    // The foe is chosen although a blade of range 1 cannot reach it, because nobody else is there.
    // Once someone stands within reach, the target must change.
    ASSERT_EQ(hero.target, &foe);
    const AiCreature& near = addMonster(1, 0);
    play(0.1f);
    EXPECT_EQ(hero.target, &near);
    EXPECT_TRUE(heroView.IsWeaponActive());
}

// A frame hardly ever ends with an attack. Of 3 per cent more speed nothing would be left.
TEST_F(HeroBattle, StrikesAsOftenAsItsSpeedSaysWhateverTheFrames) {
    SkillDef def = skillDef("Heroic.HeroMeleeSkill");
    def.range = 3;
    const auto hitsIn = [&](int frames, float length, float speed) {
        hero.heroParams->attackSpeed = speed;
        // A fresh weapon for each run keeps a half-finished attack of the last one out of the
        // count.
        wield<HeroMeleeSkill>(def);
        hits.clear();
        for (int i = 0; i < frames; ++i) frame(length);
        return static_cast<float>(hits.size());
    };
    // 2400 frames are 40 s. The last two speeds should give about 83 and 86 blows, so with a
    // tolerance of 1 the 3 per cent must show.
    for (const float speed : {1.6f, 2.08f, 2.08f * 1.03f})
        EXPECT_NEAR(hitsIn(2400, 1.0f / 60, speed), speed * 40, 1) << speed;
    EXPECT_EQ(hitsIn(36, 0.2f, 2.8f), 18) << "a slow machine costs no blow";
    // An attack of 1 s takes four frames of 0.3 s, and the 0.2 s left over are not carried on. So
    // 12 s hold 10 blows instead of 12.
    EXPECT_EQ(hitsIn(40, 0.3f, 1), 10) << "after a long step the next attack begins anew";
}

TEST_F(HeroBattle, AWeaponThatMustCoolDownStrikesAgainAfterwards) {
    SkillDef def = skillDef("Heroic.HeroMeleeSkill");
    def.range = 3;
    def.cooldownTime = 0.5f;
    wield<HeroMeleeSkill>(def);
    play(1.8f);
    // Attack and cooldown together take 1.5 s, so the second blow comes that long after the first:
    // later than 1.8 s, but before 2.2 s.
    EXPECT_EQ(hits.size(), 1u);
    play(0.4f);
    EXPECT_EQ(hits.size(), 2u);
}

TEST_F(Thrower, CallsAsManyPhantomBladesAsItMay) {
    SkillDef def = missileDef("Heroic.PhantomWeaponSkill", R"({"weaponDamageMultiplier": 1.25})");
    // The definition is copied, changed and wrapped anew, which leaves the shared original as it
    // was.
    auto missile = *def.missileDef;
    missile.moveStartDelay = 0.5f;
    def.missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>(missile);
    const auto skill = make(def, hero);
    auto& blades = dynamic_cast<PhantomWeaponSkill&>(*skill);
    EXPECT_EQ(blades.GetDamage(), 125);
    hero.navigation->SetDirection({0, 0, 0});         // he throws nothing himself
    foe.behaviour->object().setPosition({-4, 0, 5});  // out of the way of blades that hover
    frame();
    strike(foe);
    strike(foe);
    // Two strikes but one blade: the limit is 1 until it is raised.
    EXPECT_EQ(missiles().size(), 1u);
    blades.AddMaximumWeapons(1);
    strike(foe);
    strike(foe);
    ASSERT_EQ(missiles().size(), 2u);

    const MissileView& blade = *missiles()[0];
    foe.hidden = true;
    const AiCreature& seen = addMonster(4, -4);
    play(0.55f);
    const auto& way = blade.missile->direction;
    const auto& from = blade.missile->pos;
    // The blades were called while the foe could be seen, and the new monster came later. Flying
    // at the newcomer shows that a blade picks its target when its 0.5 s delay ends. The angle is
    // measured from the blade's own place, not the hero's.
    EXPECT_NEAR(std::atan2(way.x, way.z), std::atan2(seen.pos.x - from.x, seen.pos.z - from.z), 0.01);
}

}  // namespace
