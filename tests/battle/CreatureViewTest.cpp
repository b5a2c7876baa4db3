/*
 * Checks how the views of the hero and the monsters turn hits, healing, touches and skills into
 * the state of their agents. Views keeps one monster in a far corner, Fighters adds a nearer one
 * with skills that count their calls, and Hunter arms the hero. The tests mostly call a view
 * directly and read the agent afterwards; play comes between wherever protection, a cooldown or a
 * death needs time to pass.
 */
#include "Battle.h"
#include "battle/damage/DamageController.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/skills/WeaponSkill.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "scene/Navigation.h"
#include "scene/controls/EnemyScanner.h"

namespace {

using Drund::Skills::SkillDef;
using Korvath::Model::Skills::PeriodicSkill;

struct Views : Battle {
    Views() { keepsFighting(); }
    // A stage without monsters is won, and then the hero is safe.
    void keepsFighting() { addMonster(-4, -5); }
};

TEST_F(Views, HitTheHeroAtMostOnceInFourFifthsOfASecond) {
    const int32_t full = hero.hp.value;
    int told = 0;
    hero.actionsOnDamaged.add([&](HeroView&, const DamageInstance&) { ++told; });
    play(1);
    hit(hero, 10);
    hit(hero, 10);
    // Two of the four hits land. The second comes at the same moment as the first and the third
    // 0.7 s later, both too early; the fourth comes after 0.85 s. The dropped ones count neither
    // for the listeners nor in totalHpLost.
    play(0.7f);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full - 10);
    EXPECT_EQ(told, 1);
    play(0.15f);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full - 20);
    EXPECT_EQ(hero.stats.totalHpLost, 20);
}

TEST_F(Views, ProtectTheHeroAfterADodgeToo) {
    const int32_t full = hero.hp.value;
    // The blow goes to the view by hand because hit() can't mark it as missed. It costs nothing,
    // yet it starts the same protection as one that lands.
    heroView.Damage({.target = &hero, .value = 10, .missed = true});
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full);
    play(0.9f);
    hero.SetImmune(Creature::Immunity::Effect, true);
    hero.SetImmune(Creature::Immunity::Leap, true);
    // Immunity is kept for each reason apart: ending one leaves the hero immune as long as another
    // holds.
    hero.SetImmune(Creature::Immunity::Effect, false);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full);
    hero.SetImmune(Creature::Immunity::Leap, false);
    play(0.9f);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full - 10);
}

// With 36 points a deadly hit leaves him between 10 and 34. The chance is then spent, so the
// second deadly hit ends the run although he has 100 points again.
TEST_F(Views, GiveTheHeroOneLastChance) {
    hero.hp.ChangeTo(36, false);
    hit(hero, 100);
    EXPECT_GE(hero.hp.value, 10);
    EXPECT_LT(hero.hp.value, 35);
    // Lets the protection after the first hit run out, or the next one would be dropped.
    play(1);
    EXPECT_TRUE(hero.active);
    hero.hp.ChangeTo(100, false);
    hit(hero, 100);
    play(0.1f);
    EXPECT_FALSE(hero.active);
    EXPECT_FALSE(hero.behaviour);
    EXPECT_EQ(master.status(), Korvath::Game::GameStatus::Lose);
}

TEST_F(Views, GiveNoneToAHeroWhoWasWeakBefore) {
    // One point less than in the test above, and the chance is neither given nor marked as used.
    hero.hp.ChangeTo(35, false);
    hit(hero, 100);
    EXPECT_EQ(hero.hp.value, 0);
    EXPECT_FALSE(hero.lastChanceUsed);
}

TEST_F(Views, KeepTheHeroSafeOnceTheStageIsWon) {
    // The corner monster is the only one here, so without it no active enemy is left.
    game.GetCreatures().front()->active = false;
    const int32_t full = hero.hp.value;
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, full);
}

TEST_F(Views, BringTheHeroBack) {
    // With the chance already used, a hit for all his points really kills.
    hero.lastChanceUsed = true;
    hit(hero, hero.hp.value);
    play(0.1f);
    ASSERT_FALSE(hero.active);
    heroView.Heal(30);
    EXPECT_EQ(hero.hp.value, 0) << "a heart that was in flight";
    heroView.Revive();
    // His death has ended the stage as lost, so the status is set back by hand before time goes
    // on.
    master.ChangeStatus(Korvath::Game::GameStatus::Active);
    play(1);
    EXPECT_TRUE(hero.active);
    EXPECT_EQ(hero.behaviour, &heroView);
    EXPECT_EQ(hero.hp.value, hero.hp.maxValue);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, hero.hp.maxValue) << "immune for two seconds";
    // One second has passed since the revival; two more make three, well beyond the two of
    // immunity.
    play(2);
    hit(hero, 10);
    EXPECT_EQ(hero.hp.value, hero.hp.maxValue - 10);
}

TEST_F(Views, HealWithinTheBounds) {
    AiCreature& monster = addMonster(2, 2);
    hit(monster, 100);
    // 1650 - 100 + 30 is 1580; 300 more would be 1880 and stops at the maximum. A monster brought
    // down to 0 gets nothing back, even before the frame in which it dies.
    monster.behaviour->Heal(30);
    EXPECT_EQ(monster.hp.value, 1580);
    monster.behaviour->Heal(300);
    EXPECT_EQ(monster.hp.value, 1650);
    hit(monster, 5000);
    monster.behaviour->Heal(30);
    EXPECT_EQ(monster.hp.value, 0);
    // ChangeTo brings him to 0 without a deadly hit, so he can still be healed, unlike in
    // BringTheHeroBack.
    hero.hp.ChangeTo(0, false);
    heroView.Heal(30);
    EXPECT_EQ(hero.hp.value, 30);
    EXPECT_EQ(hero.stats.totalHeal, 30);
}

TEST_F(Views, FreezeUntilTheNextHitThatIsNoBurn) {
    AiCreature& monster = addMonster(2, 2);
    play(0.5f);
    monster.behaviour->Freeze();
    EXPECT_EQ(monster.lastFreezeTime, Runtime::Time::gameTime());
    // Both hits cost 5 points, hence 1640 in the end, but only the second one thaws.
    hit(monster, 5, DamageType::Dot);
    EXPECT_TRUE(monster.frozen);
    hit(monster, 5);
    EXPECT_FALSE(monster.frozen);
    EXPECT_EQ(monster.hp.value, 1640);
}

TEST_F(Views, PushOnlyWhoCanWalk) {
    CreatureDef def = monsterDef();
    AiCreature& rooted = addMonster(2, 2, def);
    // addMonster takes its definition by value, so this changes the walker alone.
    def.maxSpeed = 1;
    AiCreature& walker = addMonster(3, 3, def);
    play(0.1f);
    // The casts give the list one common type, which three different pointers wouldn't have. Only
    // the walker moves, from z 3 to 2.
    for (Creature* creature :
         {static_cast<Creature*>(&hero), static_cast<Creature*>(&rooted), static_cast<Creature*>(&walker)})
        creature->behaviour->Push({0, 0, -1});
    play(0.1f);
    EXPECT_NEAR(hero.pos.z, 0, 0.01);
    EXPECT_NEAR(rooted.pos.z, 2, 0.01);
    EXPECT_NEAR(walker.pos.z, 2, 0.01);
}

TEST_F(Views, ForgetTheirCreatureInThePool) {
    auto& pool = Runtime::Scene::create("Pool").add<Korvath::Utils::ObjectPool>();
    pool.source = Runtime::Resources::objectTemplate("Common/Coin");
    SceneObject& body = *pool.GetObject();
    AiCreature& first = addMonster(body, monsterDef());
    AiView& view = viewOf(first);
    play(0.1f);
    // The stun and its effect are left on purpose when the body goes back: the next creature on it
    // must not inherit them.
    view.Stun();
    first.effects->Add(std::make_shared<Korvath::Model::Effects::StunEffect>(5.0f));
    play(0.1f);
    view.RemoveFromScene();
    EXPECT_FALSE(body.active());
    EXPECT_FALSE(first.behaviour);
    EXPECT_FALSE(first.navigation);
    EXPECT_TRUE(first.active) << "it didn't die";
    EXPECT_EQ(view.creature, nullptr);
    EXPECT_EQ(view.aiCreature, nullptr);
    // Lets time pass for a creature that is still active but has neither view nor navigation.
    play(0.1f);

    // The test shows something only if the pool hands out the same body again.
    ASSERT_EQ(pool.GetObject(), &body);
    AiCreature& second = addMonster(body, monsterDef());
    play(0.1f);
    hit(second, 10);
    EXPECT_EQ(second.hp.value, 1640);
    EXPECT_EQ(first.hp.value, 1650);
    EXPECT_FALSE(second.stunned);
}

// Counts what its owner's view does with it.
struct CountingSkill : PeriodicSkill {
    using PeriodicSkill::PeriodicSkill;
    // The call is counted before it is passed on, so it shows whatever the skill itself makes of
    // it.
    void Start() override {
        ++starts;
        PeriodicSkill::Start();
    }
    void Halt() override {
        ++halts;
        PeriodicSkill::Halt();
    }
    int starts = 0, halts = 0;
};

struct Fighters : Views {
    CountingSkill& addSkill(AiCreature& monster, AiCreature::SkillGroup& group) {
        auto skill = std::make_unique<CountingSkill>(def, monster);
        // Taken before the move. Only the pointer moves into the group, the skill stays where it
        // is, so the reference holds while the group grows.
        CountingSkill& added = *skill;
        group.push_back(std::move(skill));
        return added;
    }
    SkillDef def = [] {
        SkillDef made;
        made.totalTime = 1;
        made.cooldownTime = 2;
        return made;
    }();
    AiCreature& monster = addMonster(2, 2);
};

TEST_F(Fighters, SwitchBetweenTheirSkills) {
    CountingSkill& bite = addSkill(monster, monster.skills);
    CountingSkill& spit = addSkill(monster, monster.skills);
    AiView& view = viewOf(monster);
    view.StartCurrentSkill();
    EXPECT_EQ(lines("No current skill selected for AiCreature!"), 1);
    view.SelectSkill(0);
    // With two skills 2 and -1 are out of range; both are ignored and the first stays chosen.
    view.SelectSkill(2);
    view.SelectSkill(-1);
    EXPECT_EQ(view.GetCurrentSkill(), &bite);
    view.StartCurrentSkill();
    EXPECT_TRUE(view.IsWeaponActive());
    view.SelectSkill(1);
    EXPECT_EQ(bite.halts, 1);
    EXPECT_EQ(view.GetCurrentSkill(), &spit);
    play(2.1f);
    EXPECT_TRUE(bite.CanStart()) << "its cooldown runs while another one is current";
}

TEST_F(Fighters, CanBeWatchedByPath) {
    // Set before addSkill, since the skill is made from this definition.
    def.id = 77;
    addSkill(monster, monster.skills);
    viewOf(monster).SelectSkill(0);
    viewOf(monster).StartCurrentSkill();
    hit(monster, 50);
    // Reads as a watcher from outside would: by the object's name, then the view's type and a
    // field. The fields answer with the agent's state of the moment, so 50 off 1650 shows as 1600.
    const auto read = [&](const std::string& field) {
        return probe->read(monster.GetName(), "Client.Engine.Behaviours.AiCreatureBehaviour." + field);
    };
    EXPECT_EQ(read("hp").toWhole(), 1600);
    EXPECT_EQ(read("maxHp").toWhole(), 1650);
    EXPECT_EQ(read("skill").toWhole(), 77);
    EXPECT_EQ(read("target").toText(), "Player1");
}

TEST_F(Fighters, EndNoIdleSkillWhenStunned) {
    CountingSkill& summon = addSkill(monster, monster.skills);
    AiView& view = viewOf(monster);
    view.SelectSkill(0);
    view.Stun();
    // The chosen skill never started, so there is nothing to halt, but the stun puts it on
    // cooldown all the same.
    EXPECT_EQ(summon.halts, 0);
    EXPECT_TRUE(summon.HasCooldown());
    view.RemoveStun();
    // Longer than the cooldown of 2 s, so the skill can start and the next stun has something to
    // halt.
    play(2.1f);
    view.StartCurrentSkill();
    view.Stun();
    // A second stun on top of the first must not halt the skill again.
    view.Stun();
    EXPECT_EQ(summon.halts, 1);
    play(2.1f);
    EXPECT_TRUE(summon.HasCooldown()) << "nothing goes on in a stunned head";
}

TEST_F(Fighters, ActOnceMoreWhenTheyDie) {
    CountingSkill& bite = addSkill(monster, monster.skills);
    CountingSkill& burst = addSkill(monster, monster.skillsOnDeath);
    viewOf(monster).SelectSkill(0);
    viewOf(monster).StartCurrentSkill();
    int kills = 0;
    hero.actionsOnKill.push_back([&](auto&, auto&) { ++kills; });
    hit(monster, 5000);
    EXPECT_TRUE(monster.active) << "until its next frame";
    // Death is carried out in a frame, not in the hit: there the running skill is halted, the one
    // for death starts and the hero's listeners hear of the kill.
    play(0.05f);
    EXPECT_FALSE(monster.active);
    EXPECT_FALSE(monster.behaviour);
    EXPECT_EQ(bite.halts, 1);
    EXPECT_EQ(burst.starts, 1);
    EXPECT_EQ(kills, 1);
}

TEST_F(Fighters, HurtTheHeroByTouch) {
    CreatureDef spiky = monsterDef();
    spiky.collisionDamage = 20;
    // At a distance of 1 the two capsules of radius 0.35 don't meet, so the touches are those made
    // by hand below.
    AiCreature& urchin = addMonster(1, 0, spiky);
    CountingSkill& sting = addSkill(urchin, urchin.collisionSkills);
    const int32_t full = hero.hp.value;
    play(0.1f);
    // A knockback without any force still counts as one: while it lasts, a touch neither stings
    // nor hurts.
    urchin.effects->Add(std::make_shared<Korvath::Model::Effects::KnockbackEffect>(Engine::Physics::DVector3()));
    play(0.05f);
    heroView.onTouch(urchin.behaviour->object());
    EXPECT_EQ(sting.starts, 0);
    play(1);
    heroView.onTouch(urchin.behaviour->object());
    EXPECT_EQ(sting.starts, 1);
    EXPECT_EQ(hero.hp.value, full - 20);
    heroView.onTouch(urchin.behaviour->object());
    EXPECT_EQ(sting.starts, 1);
}

// Counts its blows and harms nobody, so the monster stays alive as a target. It needs a target to
// aim at, since it follows the pointer unasked.
struct Blade : Drund::Skills::WeaponSkill {
    using WeaponSkill::WeaponSkill;
    void PerformAttack() override { ++strikes; }
    DVector3 GetTargetPosition() const override { return owner.target->pos; }
    int strikes = 0;
};

struct Hunter : Fighters {
    Hunter() {
        // The blow falls in the middle of an attack of one second, and without a cooldown the next
        // attack can follow at once.
        def.attackTimeStamps = {0.5f};
        def.cooldownTime = 0;
        auto made = std::make_unique<Blade>(def, hero);
        // The hero owns the blade; this plain pointer is only for reading its count.
        blade = made.get();
        hero.SetWeapon(std::move(made));
        heroObject.add<Korvath::Controls::Scan::EnemyScanner>();
        // Battle has called this before there was a weapon or a scanner, so it is called again now
        // that he has both.
        heroView.InitOnStart();
    }
    Blade* blade;
};

TEST_F(Hunter, StrikesWhileHeStands) {
    play(0.2f);
    EXPECT_EQ(hero.target, &monster);
    EXPECT_TRUE(heroView.IsWeaponActive());
    // Even a direction of zero counts as being steered, until StopDirectedMovement. It comes about
    // 0.2 s into the attack, before the blow at 0.5 s.
    hero.navigation->SetDirection({0, 0, 0});
    play(0.5f);
    EXPECT_FALSE(heroView.IsWeaponActive()) << "a blow that hasn't fallen is given up";
    EXPECT_EQ(blade->strikes, 0);
    hero.navigation->StopDirectedMovement();
    // The attack begins anew, so 0.6 s are enough for one blow at 0.5 s but not for a second.
    play(0.6f);
    EXPECT_EQ(blade->strikes, 1);
    hero.navigation->SetDirection({0, 0, 0});
    play(0.1f);
    EXPECT_TRUE(heroView.IsWeaponActive()) << "one that fell comes to its end";
}

TEST_F(Hunter, KeepsHisTargetUntilItFallsOrHides) {
    play(0.2f);
    // This one is about 1.4 away and the old target about 2.8, yet being nearer alone doesn't draw
    // him off.
    AiCreature& nearer = addMonster(1, 1);
    play(0.2f);
    EXPECT_EQ(hero.target, &monster);
    monster.hidden = true;
    play(0.2f);
    EXPECT_EQ(hero.target, &nearer);
    hit(nearer, 5000);
    play(0.2f);
    EXPECT_NE(hero.target, &nearer);
}

}  // namespace
