/*
 * Lets creatures with different state machines loose in a simulated battle and judges them by
 * where they walk and when their attacks start. The helper thinker adds a monster, gives it a
 * single recording skill, makes its machine by name and initialises it, after which play moves the
 * time forward. Start times go into one list shared by all thinkers of a test, so the tests that
 * count attacks make do with one thinker.
 */
#include "scene/ai/AiTypes.h"

#include "../../battle/Battle.h"
#include "battle/skills/PeriodicSkill.h"
#include "battle/skills/SkillDef.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Navigation.h"
#include "scene/Navigation.h"

using com::quorvane::ai::state::BotFsmController;
using com::quorvane::ai::state::FsmByName;
using Korvath::Model::Skills::PeriodicSkill;
using Runtime::Value;

// Creatures that think, on a floor without anything in the way. Their attacks do nothing but last a while.
class AiTypesTest : public Battle {
protected:
    // A fixed seed makes the random choices of the wanderers the same in every run.
    AiTypesTest() { Runtime::Random::seed(7); }

    // Notes the game time of each start in the fixture's list. Clearing allowed holds the attack
    // back, which lets a test watch the walking alone.
    struct Attack : PeriodicSkill {
        Attack(const SkillDef& def, Creature& owner, std::vector<float>& starts)
            : PeriodicSkill(def, owner), starts(starts) {}
        void Start() override {
            PeriodicSkill::Start();
            starts.push_back(Runtime::Time::gameTime());
        }
        bool CanStart() const override { return allowed && PeriodicSkill::CanStart(); }
        std::vector<float>& starts;
        bool allowed = true;
    };

    static CreatureDef quick() {
        CreatureDef def = monsterDef();
        def.maxSpeed = 3;
        return def;
    }

    // The skill is set and selected before the machine is made and initialised, so the machine
    // finds a creature that is ready to attack. The default definition moves at speed 3.
    AiCreature& thinker(const std::string& ai, double x, double z, Value params = Value::Map(),
                        CreatureDef def = quick()) {
        AiCreature& monster = addMonster(x, z, std::move(def));
        AiCreature::SkillGroup skills;
        skills.push_back(std::make_unique<Attack>(attack, monster, starts));
        monster.SetSkills(std::move(skills));
        monster.SelectSkill(0);
        monster.fsm = Runtime::Factory<FsmByName>::make("Korvath.Game.Ai.Fsm" + ai, params);
        monster.fsm->Init(monster.behaviour->object());
        return monster;
    }
    static Attack& attackOf(AiCreature& monster) { return dynamic_cast<Attack&>(*monster.skills[0]); }
    double toHero(const Creature& monster) const { return monster.pos.Distance(hero.pos); }

    Drund::Skills::SkillDef attack = [] {
        Drund::Skills::SkillDef def;
        def.totalTime = 0.3f;
        return def;
    }();
    std::vector<float> starts;
};

TEST_F(AiTypesTest, AChaserWaitsABreathThenWalksToItsTargetUntilItCanAttack) {
    AiCreature& chaser = thinker("Chaser", 0, 5);
    attackOf(chaser).allowed = false;
    play(0.15f);
    // The distance must still be exactly 5, so not even a small step is tolerated during the first
    // 0.15 seconds.
    EXPECT_EQ(toHero(chaser), 5);
    play(1.5f);
    EXPECT_LT(toHero(chaser), 4);

    attackOf(chaser).allowed = true;
    const double before = toHero(chaser);
    play(1);
    // Once it may attack it stands still, and attacks of 0.3 seconds leave room for at least two
    // starts in this second.
    EXPECT_NEAR(toHero(chaser), before, 0.1);
    EXPECT_GE(starts.size(), 2u);
}

TEST_F(AiTypesTest, MonstersOfAWaveDontWait) {
    AiCreature& chaser = thinker("Chaser", 0, 5);
    attackOf(chaser).allowed = false;
    // Despite its name, the call makes the creature set off at once: it has moved after 0.15
    // seconds, when the chaser without it still stands at 5.
    chaser.fsm->ForceInitialWait();
    play(0.15f);
    EXPECT_LT(toHero(chaser), 5);
}

TEST_F(AiTypesTest, AWanderingShooterAttacksInSeriesWhereItArrives) {
    AiCreature& shooter =
        thinker("WanderingShooter", 0, 0, Value::Map{{"minAttacks", 2}, {"maxAttacks", 2}, {"skillDelay", 3}});
    // Runs until two series of two attacks are recorded, but gives up after 30 seconds so that a
    // creature that never attacks fails the test instead of hanging it.
    for (int i = 0; i < 30 && starts.size() < 4; ++i) play(1);
    ASSERT_GE(starts.size(), 4u);
    EXPECT_GT(toHero(shooter), 0);
    EXPECT_LT(starts[1] - starts[0], 1) << "one right behind the other";
    EXPECT_GT(starts[2] - starts[0], 3) << "the next series after its delay";
}

TEST_F(AiTypesTest, AWanderChaserRushesInAndTurnsAway) {
    AiCreature& monster = thinker("WanderChaser", 0, 5.5);
    attackOf(monster).allowed = false;
    play(1.2f);
    const double near = toHero(monster);
    EXPECT_LT(near, 4) << "it begins with a rush";
    attackOf(monster).allowed = true;
    play(0.2f);
    EXPECT_EQ(starts.size(), 1u);
    play(1.4f);
    EXPECT_EQ(starts.size(), 1u) << "one attack a rush";
}

TEST_F(AiTypesTest, AChaoticWandererNeverCutsItsAttackShort) {
    // Has to be set before thinker, which makes the skill from this definition. At 2.4 of 2.5
    // seconds the first attack must still be running.
    attack.totalTime = 2.5f;
    AiCreature& monster = thinker("ChaoticWander", 0, 0);
    play(2.4f);
    EXPECT_EQ(starts.size(), 1u);
    EXPECT_TRUE(monster.IsCurrentSkillActive());
}

TEST_F(AiTypesTest, WhoCannotMoveStillAttacks) {
    // The plain definition lacks the speed that quick sets, so the position has to stay exactly as
    // it was.
    AiCreature& rooted = thinker("WanderingShooter", 2, 2, Value::Map(), monsterDef());
    play(6);
    EXPECT_GE(starts.size(), 2u);
    EXPECT_EQ(rooted.pos.x, 2);
}

TEST_F(AiTypesTest, APeacefulWandererRoamsAndHarmsNobody) {
    AiCreature& roaming = thinker("PeacefulWander", 2, 2);
    play(8);
    EXPECT_NE(roaming.pos.x, 2);
    EXPECT_TRUE(starts.empty());
}

TEST_F(AiTypesTest, AWandererWhoseWayIsClosedSoonTakesAnother) {
    CreatureDef slow = quick();
    slow.maxSpeed = 0.5f;  // it gives a place up after 12 seconds
    std::vector<AiCreature*> wanderers;
    for (const double x : {-4, -2, 0, 2, 4}) wanderers.push_back(&thinker("PeacefulWander", x, -4, Value::Map(), slow));
    play(1);
    // Sends them all straight ahead to z = 5, replacing whatever places they chose themselves.
    for (const AiCreature* wanderer : wanderers)
        wanderer->navigation->SetTargetPoint({static_cast<float>(wanderer->pos.x), 0, 5});
    auto& wall = Runtime::Scene::create("Wall").add<Runtime::Obstacle>();
    // Covers z from -2.5 to 6.5 and x from -5 to 5, so the targets lie inside it. After one second
    // at speed 0.5 the wanderers are at most at z = -3.5, still outside.
    wall.center = {0, 0, 2};
    wall.size = {10, 1, 9};
    play(12.5f);

    std::vector<Creature::DVector3> stuck;
    for (const AiCreature* wanderer : wanderers) stuck.push_back(wanderer->pos);
    play(8);
    for (size_t i = 0; i < wanderers.size(); ++i) EXPECT_GT(wanderers[i]->pos.Distance(stuck[i]), 0.5) << i;
}

TEST_F(AiTypesTest, TheLastFlyerComesBackFromBeyondTheWater) {
    constexpr float SHORE = -2;
    auto& pond = Runtime::Scene::create("Pond").add<Runtime::Obstacle>();
    // The water reaches from z = -2 to 6, so the flyer at z = 5 starts above it while the hero
    // stands on the near side at z = -4.
    pond.center = {0, 0, SHORE + 4};
    pond.size = {10, 1, 8};
    heroObject.setPosition({0, 0, -4});
    CreatureDef fly = quick();
    fly.flying = true;
    const AiCreature& flyer = thinker("PeacefulWander", 0, 5, Value::Map(), fly);
    AiCreature& other = addMonster(4, -5);
    // Waits up to 5 seconds, which at speed 3 would be enough for 15 units, about twice the way to
    // the shore.
    const auto comes = [&] {
        for (int i = 0; i < 50 && flyer.pos.z > SHORE; ++i) play(0.1f);
        return flyer.pos.z <= SHORE;
    };
    EXPECT_FALSE(comes()) << "the hero has others to fight";
    hit(other, other.hp.value);
    EXPECT_TRUE(comes());
}

TEST_F(AiTypesTest, APetKeepsNearTheHeroAndHurriesWhenHeIsFar) {
    heroObject.setPosition({-3, 0, -4});
    AiCreature& pet = thinker("PetGuardian", -2.5, -3.5, Value::Map{{"skillDelay", 1}});
    play(4);
    EXPECT_LT(toHero(pet), 2.5);
    EXPECT_LT(pet.speed, 3);
    EXPECT_GE(starts.size(), 2u);

    // The hero jumps 6 units along x and 8 along z, 10 in all. The speed is sampled at every step
    // because the pet slows down again once it is near.
    heroObject.setPosition({3, 0, 4});
    float fastest = 0;
    for (int i = 0; i < 20; ++i) {
        play(0.1f);
        fastest = std::max(fastest, pet.speed);
    }
    EXPECT_EQ(fastest, 3);
    play(3);
    EXPECT_LT(toHero(pet), 2.5);
}

TEST_F(AiTypesTest, TheDeadThinkNoMore) {
    AiCreature& chaser = thinker("Chaser", 0, 5);
    hit(chaser, 100000);
    play(0.1f);
    // Toggling the flag by hand shows that the machine of a dead creature stays off even if the
    // creature counts as active again.
    chaser.active = false;
    chaser.fsm->Update();
    chaser.active = true;
    chaser.fsm->Update();
    EXPECT_FALSE(chaser.fsm->active);
    EXPECT_TRUE(starts.empty());
}
