/*
 * Gives monsters one skill after another and checks what it does to them, to the hero and to the
 * scene. A test builds a SkillDef, hands it over as an attack, a passive or an answer to death,
 * and plays frames up to just before and just after the moments at which something is due. The
 * results are read from positions, health, zones, missiles and the list of creatures. The fixtures
 * build on each other: one adds creatures that can be summoned, the next one the free tiles of a
 * stage. The first two creatures in the game are those of the base fixture, and several tests
 * count on that order.
 */
#include "SkillBattle.h"
#include "battle/Missile.h"
#include "common/GraphicsHelper.h"
#include "data/Enums.h"
#include "game/config/ConfigRepository.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "scene/Navigation.h"
#include "scene/visuals/LinkEffect.h"
#include "services/GameRegister.h"

namespace {

using Korvath::Game::Scene::Effects::LinkEffect;

constexpr float FRAME = Runtime::Probe::FRAME;

// A monster 4 units from the hero, who stands still and can take any hit.
struct MonsterSkills : SkillBattle {
    // The monster is a field and so is already there: it is the first creature, and the one added
    // here the second. The hero's million hit points let damage add up over a whole test without
    // killing him.
    MonsterSkills() {
        hero.hp.Reset(1'000'000);
        monster.OnDamage.add([this](const DamageInstance& hit) { hits.push_back(hit.value); });
        addMonster(4, 5);  // as long as one is left, the hero can be hurt
        frame();
    }

    // The missile def is shared through a pointer. A changed copy takes its place, so that whoever
    // else holds the old one doesn't see the new template.
    static SkillDef breathDef(const std::string& params = "{}") {
        SkillDef def = missileDef("BreathSkill", params);
        auto breath = *def.missileDef;
        breath.templateName = "Zone";
        def.missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>(breath);
        return def;
    }
    int32_t lost() const { return hero.hp.maxValue - hero.hp.value; }
    // The seconds until it comes true.
    template <class Condition>
    float until(Condition condition, float limit = 10) {
        float played = 0;
        for (; !condition() && played < limit; played += FRAME) frame();
        return played;
    }
    float untilOver(const Skill& skill) {
        return until([&] { return !skill.IsActive(); });
    }
    // Sets both the object in the scene and the creature's own position, so that they agree before
    // the next frame.
    void put(AiCreature& creature, float x, float z) {
        creature.behaviour->object().setPosition({x, 0, z});
        creature.Place(x, z);
    }
    // The frame afterwards lets the death take effect, with the skills that answer to it.
    void kill(AiCreature& creature) {
        creature.hp.ChangeTo(0, true);
        frame();
    }

    AiCreature& monster = addMonster(0, -4);
    std::vector<int32_t> hits;  // that it dealt, also those that the hero ignored
};

// The stamp is at 0.5 s, so at 0.45 s the monster must still be standing at its start.
TEST_F(MonsterSkills, ChargeThroughTheTarget) {
    SkillDef def = skillDef("ChargeSkill", R"({"chargeSpeed": 8, "maxDistance": 9})");
    def.totalTime = 5;
    Skill& charge = giveAttack(monster, def);
    charge.Start();
    play(0.45f);
    EXPECT_NEAR(monster.pos.z, -4, 0.01);
    untilOver(charge);
    EXPECT_NEAR(monster.pos.z, 0.8, 0.2);  // 0.4 before the point 1 behind the hero
}

// With its walker switched off the monster can't move, and a distance of 99 is out of reach. The
// charge has to end by its own reckoning, 0.5 + 0.125 + 0.25 + 0.125 = 1 s after the stamp, and
// not at the total time of 5.
TEST_F(MonsterSkills, GiveUpAChargeThatGetsNowhere) {
    put(monster, 0, -3);
    monster.behaviour->object().get<Runtime::Walker>()->setEnabled(false);
    SkillDef def = skillDef("ChargeSkill", R"({"backSpeed": 2, "chargeSpeed": 8, "maxDistance": 99})");
    def.totalTime = 5;
    Skill& charge = giveAttack(monster, def);
    charge.Start();
    EXPECT_NEAR(untilOver(charge), 0.5 + 1, 0.05);  // 0.5 + 0.5 · 2 / 8 + 4² / 8² + 1 / 8 after the stamp
}

// From -4 the run covers 2 units at speed 5, which takes 0.4 s after the stamp at 0.2 and so stops
// at 0.6. From -1.5 the target is near enough at once, and it stops at 0.2. The skill ends 0.6 s
// after the stop, as long as from the second stamp, 1.4, to the total time of 2.
TEST_F(MonsterSkills, RunUpAndStrikeWhereTheRunEnds) {
    SkillDef def = skillDef("ChargeAndHitSkill", R"({"chargeSpeed": 5})");
    def.attackTimeStamps = {0.2f, 1.4f, 1.6f};
    def.totalTime = 2;
    const std::pair<float, float> runs[] = {{-4, 0.6f}, {-1.5f, 0.2f}};  // 2 units from the target it is over
    for (const auto& [start, stop] : runs) {
        put(monster, 0, start);
        // The hero's losses carry over from run to run, so a strike shows as a change against
        // this.
        const int32_t before = lost();
        Skill& charge = giveAttack(monster, def);
        charge.Start();
        const float strike = until([&] { return lost() > before; });
        EXPECT_NEAR(strike, stop + 0.1f, 0.06f);
        EXPECT_NEAR(strike + untilOver(charge), stop + 0.6f, 0.08f);
        play(1);
    }
}

// The same 0.2 s are played in steps of 1/60 and of 1/30 and must lead to about the same place, -4
// + 3.6 = -0.4.
TEST_F(MonsterSkills, SpinAcrossTheArenaAndBackAtAnyFrameRate) {
    SkillDef def = skillDef("WhirlwindChargeSkill");
    def.attackTimeStamps = {0.0f};
    def.totalTime = 20;
    Skill& whirl = giveAttack(monster, def);
    std::vector<double> reached;
    for (const float step : {1.0f / 60, 1.0f / 30}) {
        put(monster, 0, -4);
        whirl.Start();
        for (float played = 0; played < 0.2f; played += step) frame(step);
        reached.push_back(monster.pos.z);
        // Broken off here, so that the second round can start it afresh from the same place.
        whirl.Halt();
    }
    EXPECT_NEAR(reached[0], -4 + 0.2 * 0.3 * 60, 0.35);
    EXPECT_NEAR(reached[0], reached[1], 0.35);

    // Both with and without a stopRange the monster has to cross the arena, turn and come back
    // past its start.
    for (const char* params : {"{}", R"({"stopRange": 1.2})"}) {
        def.customParams = Runtime::parseJson(params);
        Skill& way = giveAttack(monster, def);
        put(monster, 0, -4);
        way.Start();
        double farthest = -4;
        // The comma lets the condition keep the farthest point as it is checked, once before each
        // frame.
        until([&] { return farthest = std::max(farthest, monster.pos.z), !way.IsActive(); });
        EXPECT_GT(farthest, 4) << params;
        EXPECT_LT(monster.pos.z, -4) << params;  // turned once, over at the second edge
        // Tells a skill that ended from one that was still going when until() gave up after 10 s.
        EXPECT_FALSE(way.IsActive()) << params;
    }
    EXPECT_GT(lost(), 0);
}

// Standing close to the wall must not count as having reached the edge while the spin hasn't begun
// to move. From the stamp at 0.5 s it covers 18 units a second, so by 0.6 s it is well past 5.
TEST_F(MonsterSkills, SpinOnTheSpotUntilTheyAreDue) {
    heroObject.setPosition({0, 0, 5});
    frame();
    put(monster, 0, 4);  // as near to the wall as where it would turn
    SkillDef def = skillDef("WhirlwindChargeSkill");
    def.totalTime = 5;
    Skill& whirl = giveAttack(monster, def);
    whirl.Start();
    play(0.45f);
    EXPECT_TRUE(whirl.IsActive());
    EXPECT_NEAR(monster.pos.z, 4, 0.01);
    play(0.15f);
    EXPECT_GT(monster.pos.z, 5);
}

// Half a unit at speed 1 is half a second of chasing, from the stamp at 0.5 s on. After that the
// monster mustn't creep any further, hence the exact comparison.
TEST_F(MonsterSkills, ChaseUntilTheRunIsOver) {
    SkillDef def = skillDef("WhirlwindChaseSkill", R"({"speed": 1})");
    def.sounds.set(Korvath::Model::Common::SoundKey::Attack, "Whirl");
    Skill& chase = giveAttack(monster, def);
    chase.Start();
    play(1.1f);
    const double end = monster.pos.z;
    EXPECT_NEAR(end, -3.5, 0.05);
    play(1);
    EXPECT_EQ(monster.pos.z, end);
}

// At 0.7 s the monster is 0.2 s into a jump of 0.3 s, so it is in the air. The first jump brings
// it next to the hero without a strike; the second, started from there, is the one that hits.
TEST_F(MonsterSkills, JumpFromAfarAndStrikeNearby) {
    SkillDef def = skillDef("JumpSkill", R"({"duration": 0.3})");
    Skill& jump = giveAttack(monster, def);
    jump.Start();
    play(0.7f);
    EXPECT_TRUE(hits.empty());
    EXPECT_GT(monster.behaviour->object().position().y, 0.3f);
    play(0.5f);
    EXPECT_LT(monster.pos.Distance(hero.pos), 1);
    jump.Start();
    play(0.6f);
    EXPECT_EQ(hits.size(), 1u);
}

// The first stamp is the jump, and the two others are a shot each. At 0.35 s it has moved but not
// fired yet.
TEST_F(MonsterSkills, JumpOnceThenShoot) {
    SkillDef def = missileDef("JumpAndShootSkill", R"({"duration": 0.1})");
    def.attackTimeStamps = {0.1f, 0.4f, 0.5f};
    Skill& skill = giveAttack(monster, def);
    monster.target = &hero;
    skill.Start();
    play(0.35f);
    EXPECT_TRUE(missiles().empty());
    EXPECT_GT(monster.pos.Distance({0, 0, -4}), 1);
    play(0.2f);
    // A missile that has hit is gone from the list but was recorded as a hit, so the sum counts
    // both shots.
    EXPECT_EQ(missiles().size() + hits.size(), 2u);  // the first may have met the hero
}

// The blink is at 0.3 s and lands the monster beside the hero, not on him. The stamps at 0.6 and
// 0.9 are strikes.
TEST_F(MonsterSkills, BlinkThenStrike) {
    SkillDef def = skillDef("BlinkAndHitSkill", R"({"minDistance": 2.1})");
    def.attackTimeStamps = {0.3f, 0.6f, 0.9f};
    giveAttack(monster, def).Start();
    play(0.4f);
    EXPECT_LT(monster.pos.Distance(hero.pos), 2.05);
    EXPECT_GT(monster.pos.Distance(hero.pos), 1.3);
    EXPECT_TRUE(hits.empty());
    play(0.6f);
    EXPECT_EQ(hits.size(), 2u);
}

// The three stamps are going down, coming up and being there again. Between the second and the
// third, at 0.54 s, the body is back at height 0 next to the hero but still counts as hidden, and
// the zone isn't there yet.
TEST_F(MonsterSkills, HideAndComeUpBesideTheTarget) {
    SkillDef def = skillDef("HideSkill", R"({"nearOnTarget": true, "damageZoneOnAppear": "Zone"})");
    def.attackTimeStamps = {0.1f, 0.5f, 0.6f};
    Skill& hide = giveAttack(monster, def);
    hide.Start();
    play(0.2f);
    const SceneObject& body = monster.behaviour->object();
    EXPECT_TRUE(monster.hidden);
    EXPECT_EQ(body.position().y, -1);
    EXPECT_FALSE(body.get<Runtime::Collider>()->enabled());
    play(0.34f);
    EXPECT_TRUE(monster.hidden);
    EXPECT_EQ(body.position().y, 0);
    EXPECT_LT(monster.pos.Distance(hero.pos), 2.55);
    EXPECT_TRUE(zones().empty());
    play(0.6f);
    EXPECT_FALSE(monster.hidden);
    EXPECT_TRUE(body.get<Runtime::Collider>()->enabled());
    EXPECT_EQ(zones().size(), 1u);
}

// Whether a stun or death interrupts the hiding, the body must not stay underground. The health
// bar comes back after the stun, but not for a dead monster.
TEST_F(MonsterSkills, ComeBackUpWhenTheirHidingIsBrokenOff) {
    SceneObject& body = Runtime::Scene::create("Digger");
    const SceneObject& bar = copy(*Runtime::Resources::objectTemplate("Battle/HealthBar"), {.parent = &body});
    AiCreature& digger = addMonster(body, monsterDef());
    SkillDef def = skillDef("HideSkill");
    def.attackTimeStamps = {0.1f, 0.5f, 0.6f};
    Skill& hide = giveAttack(digger, def);
    const auto digIn = [&] {
        hide.Start();
        play(0.2f);
        EXPECT_TRUE(digger.hidden);
        EXPECT_FALSE(bar.active());
    };
    digIn();
    viewOf(digger).Stun();
    EXPECT_EQ(body.position().y, 0);
    EXPECT_TRUE(bar.active());
    // Without this the second attempt would begin with the monster still stunned.
    viewOf(digger).RemoveStun();

    digIn();
    kill(digger);
    EXPECT_EQ(body.position().y, 0);
    EXPECT_FALSE(bar.active());
}

// The place beside the target is chosen anew each time, so one try proves little. All 40 have to
// end on walkable ground, and more than 32 of them at a distance from the hero.
TEST_F(MonsterSkills, ComeUpInsideTheWallsAlsoWhenTheTargetStandsInACorner) {
    heroObject.setPosition({4.6f, 0, 5.6f});
    SkillDef def = skillDef("HideSkill", R"({"nearOnTarget": true})");
    def.attackTimeStamps = {0.1f, 0.2f, 0.6f};
    Skill& hide = giveAttack(monster, def);
    constexpr int TIMES = 40;
    int beside = 0;  // and not on him
    for (int i = 0; i < TIMES; ++i) {
        hide.Start();
        play(0.4f);  // it is up, but doesn't walk yet
        EXPECT_TRUE(Runtime::Navigation::nearest(monster.behaviour->object().position(), 0.1f));
        beside += monster.pos.Distance(hero.pos) > 1.4;
        untilOver(hide);
    }
    EXPECT_GT(beside, TIMES * 0.8);
}

// Standing still for a second leaves one zone. The walk then covers 2 units, one FRAME of distance
// per frame, and adds four more.
TEST_F(MonsterSkills, LeaveATrailWhereTheyWalk) {
    givePassive(monster, skillDef("BurningStepSkill", R"({"prefabName": "Zone"})"));
    play(1);
    EXPECT_EQ(zones().size(), 1u);
    for (float played = 0; played < 2; played += FRAME) {
        monster.navigation->InstantMove({0, 0, FRAME});
        frame();
    }
    EXPECT_EQ(zones().size(), 5u);
}

// With followBarrelPoint the zone sits at the mouth and moves along with it in the next frame.
// When the skill is over the zone goes too.
TEST_F(MonsterSkills, BreatheFromTheirMouth) {
    SkillDef def = breathDef(R"({"followBarrelPoint": true})");
    SceneObject& mouth = Runtime::Scene::create("Mouth");
    mouth.setPosition({1, 0.5f, -4});
    monster.behaviour->barrelPoint = mouth;
    Skill& breath = giveAttack(monster, def);
    breath.Start();
    play(0.6f);
    EXPECT_EQ(zones(), (std::vector<Vector3>{{1, 0.5f, -4}}));
    mouth.setPosition({0, 0.5f, -3});
    frame();
    EXPECT_EQ(zones(), (std::vector<Vector3>{{0, 0.5f, -3}}));
    untilOver(breath);
    EXPECT_TRUE(zones().empty());
}

// Also of somebody whom the scene doesn't show.
TEST_F(MonsterSkills, AskForTheSoundOfTheirBreath) {
    SkillDef def = breathDef();
    def.sounds.set(Korvath::Model::Common::SoundKey::Attack, "Whirl");
    Skill& breath = giveAttack(monster, def);
    monster.target = &hero;
    // Without a behaviour the monster has nothing in the scene, so Update() is called by hand,
    // with enough time to pass the stamp.
    monster.behaviour = nullptr;
    breath.Start();
    breath.Update(0.6f);
    // The sound doesn't exist, so the one complaint about it proves that it was asked for, and
    // just once.
    EXPECT_EQ(lines("There is no sound \"Whirl\""), 1);
}

// The skill still remembers its zone when the pool has taken the object back and lent it out
// again. Its end must not remove what now belongs to somebody else.
TEST_F(MonsterSkills, LeaveAZoneAloneThatEndedByItself) {
    SkillDef def = breathDef();
    Skill& breath = giveAttack(monster, def);
    breath.Start();
    play(0.6f);
    pools.ReturnAll();
    maker.CreateZone("Zone", {3, 0, 3});  // the same one, for somebody else
    untilOver(breath);
    EXPECT_EQ(zones(), (std::vector<Vector3>{{3, 0, 3}}));
}

// The death comes between 0.9 and 1.1 s, and the explosion is the answer to it: the hero, 4 units
// away, is within its radius of 5 and is unhurt until then.
TEST_F(MonsterSkills, DieWhenTheirSuicideIsOver) {
    giveOnDeath(monster, skillDef("ExplodeSkill", R"({"radius": 5, "effect": "Flash"})"));
    giveAttack(monster, skillDef("SuicideSkill")).Start();
    play(0.9f);
    EXPECT_TRUE(monster.active);
    EXPECT_EQ(lost(), 0);
    play(0.2f);
    EXPECT_FALSE(monster.active);
    EXPECT_GT(lost(), 0);
}

// No frame is played between making the newcomer and starting its skill, so the skill has to cope
// with a creature that hasn't been updated yet.
TEST_F(MonsterSkills, MoveWhoeverWasMadeInTheSameFrame) {
    for (const char* type : {"RandomChargeSkill", "JumpAndShootSkill", "BlinkAndHitSkill", "HideSkill"}) {
        AiCreature& newcomer = addMonster(2, -2);
        EXPECT_NO_THROW(giveAttack(newcomer, missileDef(type)).Start()) << type;
    }
}

// Makes two kinds known to the config, 1 as the minion and 2 as the leader, each with a pool for
// its template. Tests use other ids for kinds that don't exist.
struct Summoning : MonsterSkills {
    Summoning() {
        pools.CreatePool("Battle/Minion", 0);
        pools.CreatePool("Battle/Leader", 0);
        for (const int32_t id : {1, 2}) {
            auto def = std::make_shared<CreatureDef>(monsterDef());
            def->id = id;
            def->templateName = id == 1 ? "Minion" : "Leader";
            def->aiParams = Runtime::Value::Map{};
            def->aiType = "Korvath.Game.Ai.FsmPeacefulWander";
            Korvath::GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->AddCreatureDef(def);
        }
    }
    // Whatever was added beyond the two creatures of the base fixture. The dead stay in the list
    // and count as well.
    size_t summoned() const { return game.creatures.size() - 2; }
};

// The unknown id is reported when the skill is handed over, and the known one is still used. The
// first run makes 3, the second just 1 more up to the limit of 4. A death makes room again, so the
// limit is about the living.
TEST_F(Summoning, KeepsToItsLimit) {
    Skill& summon = giveAttack(monster, skillDef("SummonSkill", R"({"count": 3, "limit": 4, "creatureIds": [1, 99]})"));
    EXPECT_EQ(lines("Creature with id 99 is not found!"), 1);
    for (const size_t living : {3u, 4u}) {
        ASSERT_TRUE(summon.CanStart());
        summon.Start();
        play(1.1f);
        EXPECT_EQ(summoned(), living);
    }
    EXPECT_FALSE(summon.CanStart());
    kill(*game.creatures.back());
    EXPECT_TRUE(summon.CanStart());
}

// The monster that dies stays in the list, so the two beyond the base are the minions, and they
// appear close to where it fell.
TEST_F(Summoning, WorksFromTheGrave) {
    giveOnDeath(monster, skillDef("SummonSkill", R"({"count": 2, "creatureIds": [1]})"));
    kill(monster);
    ASSERT_EQ(summoned(), 2u);
    EXPECT_LT(game.creatures.back()->pos.Distance(monster.pos), 1.5);
}

// Starting it in spite of CanStart() must not summon anything either.
TEST_F(Summoning, IsNoGoodWithoutKnownKinds) {
    Skill& summon = giveAttack(monster, skillDef("SummonSkill", R"({"creatureIds": [98, 99]})"));
    EXPECT_FALSE(summon.CanStart());
    summon.Start();
    play(1.1f);
    EXPECT_EQ(summoned(), 0u);
}

// The victim is itself a third creature and stays in the list, so the count is 1 before the
// raising and 1 + 3 = 4 after it.
TEST_F(Summoning, RaisesTheDeadOnce) {
    AiCreature& victim = addMonster(3, 0);
    givePassive(monster, skillDef("SummonOnCorpseSkill", R"({"count": 3, "creatureId": 1})"));
    kill(victim);
    play(0.45f);
    EXPECT_EQ(summoned(), 1u);
    play(0.1f);
    EXPECT_EQ(summoned(), 4u);
    EXPECT_LT(game.creatures.back()->pos.Distance(victim.pos), 1.1);
    kill(*game.creatures.back());  // its own kind stays dead
    play(1);
    EXPECT_EQ(summoned(), 4u);
}

// On the tiles of a stage: here those that a test names.
struct OnTiles : Summoning {
    OnTiles() { context.levelRunner = &runner; }

    // Lays the zones and gives their places. They are copied before everything goes back to the
    // pools, so that the next call starts with an empty scene.
    std::vector<Vector3> zonesOf(const char* params, std::vector<float> stamps = {0.1f}) {
        SkillDef def = missileDef("DamageZoneSkill", params);
        def.attackTimeStamps = std::move(stamps);
        giveAttack(monster, def).Start();
        play(0.5f);
        const auto made = zones();
        pools.ReturnAll();
        return made;
    }
    long near(const std::vector<Vector3>& places, Vector3 to, float distance) {
        return std::ranges::count_if(places, [&](Vector3 place) { return Runtime::distance(place, to) < distance; });
    }

    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
    std::vector<Vector3>& tiles = runner.FreeTiles();
};

// Three zones at each of two stamps make six, of which a single one is on the hero, not one per
// stamp. The tiles are all at z 4, so no other can lie on him by chance.
TEST_F(OnTiles, LieZonesOfWhichOneHitsTheTarget) {
    for (float x = -4; x <= 4; ++x) tiles.push_back({x, 0, 4});
    const char* params = R"({"prefabName": "Zone", "count": 3, "oneOnTarget": true})";
    for (int run = 0; run < 10; ++run) {
        const auto made = zonesOf(params, {0.1f, 0.2f});
        EXPECT_EQ(made.size(), 6u);
        EXPECT_EQ(near(made, {0, 0, 0}, 0.01f), 1);
    }
}

// A tile 1 unit from the hero is too close to be used, even if it is the only one; the one at 2
// will do. Having no tiles at all is fine and gives no zones.
TEST_F(OnTiles, LieNoZonesOnTheTargetUnlessAsked) {
    const char* params = R"({"prefabName": "Zone", "notOnTarget": true})";
    tiles = {{0, 0, 1}};
    EXPECT_TRUE(zonesOf(params).empty());
    tiles = {{0, 0, 1}, {0, 0, 2}};
    // Repeated, as a single run might pick the right tile by luck.
    for (int run = 0; run < 10; ++run) EXPECT_EQ(near(zonesOf(params), {0, 0, 2}, 0.5f), 1);
    tiles.clear();
    EXPECT_TRUE(zonesOf(params).empty());
}

// The skill is over after 0.6 s, and the zone goes off later than 0.9 s. It then has to fire its
// five missiles from its own place without the running skill.
TEST_F(OnTiles, LateZonesThrowMissilesEvenAfterTheRun) {
    tiles = {{2, 0, 2}};
    SkillDef def = missileDef("DamageZoneSkill", R"({"prefabName": "LateZone", "projectilesOnTrigger": 5})");
    auto missile = *def.missileDef;
    missile.lifetimeFitsTarget = true;
    def.missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>(missile);
    def.totalTime = 0.6f;
    giveAttack(monster, def).Start();
    play(0.9f);
    EXPECT_TRUE(missiles().empty());
    until([&] { return !missiles().empty(); }, 1);
    ASSERT_EQ(missiles().size(), 5u);
    EXPECT_LT(Runtime::distance(missiles()[0]->object().position(), {2, 1, 2}), 0.8f);
}

// Listed twice, so that the monster ends up at the same place whichever entry it takes, and the
// other one remains. The tile comes back when the skill is over.
TEST_F(OnTiles, IsATileTakenWhileSomebodyHidesThere) {
    tiles = {{2, 0, 3}, {2, 0, 3}};
    SkillDef def = skillDef("HideSkill");
    def.attackTimeStamps = {0.1f, 0.2f};
    Skill& hide = giveAttack(monster, def);
    hide.Start();
    play(0.5f);
    EXPECT_EQ(tiles.size(), 1u);
    EXPECT_LT(monster.pos.Distance({2, 0, 3}), 0.01);
    untilOver(hide);
    EXPECT_EQ(tiles.size(), 2u);
}

// Without free tiles the teleport does nothing. The same skill, started again once there is one,
// takes the monster there.
TEST_F(OnTiles, StaysATeleporterWithoutThem) {
    giveAttack(monster, skillDef("RandomTeleportSkill")).Start();
    play(1.1f);
    EXPECT_LT(monster.pos.Distance({0, 0, -4}), 0.01);
    tiles = {{-3, 0, 3}};
    monster.currentSkill->Start();
    play(1.1f);
    EXPECT_LT(monster.pos.Distance({-3, 0, 3}), 0.01);
}

// The leader is made before its minion and so comes right after the two base creatures. It stands
// on the tile itself.
TEST_F(OnTiles, ComesALeaderWithItsMinions) {
    tiles = {{2, 0, 2}};
    Skill& pack = giveAttack(monster, skillDef("SummonPackSkill", R"({"leaderId": 2, "minionIds": [1]})"));
    ASSERT_TRUE(pack.CanStart());
    pack.Start();
    play(1);
    ASSERT_EQ(summoned(), 2u);
    EXPECT_EQ(game.creatures[2]->def->id, 2);
    EXPECT_LT(game.creatures[2]->pos.Distance({2, 0, 2}), 0.1);
    EXPECT_FALSE(pack.CanStart());
}

// The leader's template doesn't exist, so making it fails. That must neither keep the minion away
// nor leave the skill running.
TEST_F(OnTiles, ComeTheMinionsOfALeaderWhoCantBeMade) {
    tiles = {{2, 0, 2}};
    auto faulty = std::make_shared<CreatureDef>(monsterDef());
    faulty->id = 3;
    faulty->templateName = "NoSuchTemplate";
    Korvath::GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->AddCreatureDef(faulty);
    Skill& pack = giveAttack(monster, skillDef("SummonPackSkill", R"({"leaderId": 3, "minionIds": [1]})"));
    pack.Start();
    play(1.1f);
    EXPECT_EQ(summoned(), 1u);
    EXPECT_FALSE(pack.IsActive());
}

// There are no stamps, as a dying monster has no time to wait for them. The only tile is far from
// the hero, so the zone on him comes from oneOnTarget.
TEST_F(OnTiles, LiesAZoneOfTheDyingOnTheTarget) {
    tiles = {{4, 0, 4}};
    SkillDef def = missileDef("DamageZoneSkill", R"({"prefabName": "Zone", "oneOnTarget": true})");
    def.attackTimeStamps.clear();
    giveOnDeath(monster, def);
    kill(monster);
    EXPECT_EQ(near(zones(), {0, 0, 0}, 0.01f), 1);
}

// The blasts go from -4 towards the hero in steps of 2, so the third, at 0.3 s, is right on him.
// The seventh would be at -4 + 6 · 2 = 8, outside the arena, so the chain ends there at 0.7 s.
TEST_F(OnTiles, EndsAChainOfBlastsAtTheEdge) {
    SkillDef def = skillDef("ExplosionsChainSkill", R"({"startRadius": 1, "explosionsOffsetStep": 2})");
    def.attackTimeStamps = {0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f};
    Skill& chain = giveAttack(monster, def);
    chain.Start();
    play(0.25f);
    EXPECT_EQ(lost(), 0);  // radius 1.25 at 2 units from the hero
    play(0.1f);
    EXPECT_GT(lost(), 0);
    EXPECT_NEAR(untilOver(chain), 0.35f, 0.05f);  // the seventh would lie 8 units beyond him
}

struct Auras : MonsterSkills {};

// Of each run the first 0.4 s are protected: at 0.3 s the monster is immune and at 0.6 s it isn't.
// The last wait leaves it immune, so Halt() has to take that away, even from a monster that is no
// longer active.
TEST_F(Auras, ProtectForTheFirstPartOfEachRun) {
    SkillDef def = skillDef("PeriodicImmunitySkill", R"({"duration": 0.4})");
    Skill& immunity = givePassive(monster, def);
    for (int run = 0; run < 2; ++run) {
        play(0.3f);
        EXPECT_TRUE(monster.immune());
        play(0.3f);
        EXPECT_FALSE(monster.immune());
        until([&] { return monster.immune(); });
    }
    monster.active = false;
    immunity.Halt();
    EXPECT_FALSE(monster.immune());
}

// The attack lifts the invisibility while it goes on; the passive itself keeps running.
TEST_F(Auras, HideWhoeverIsNotAttacking) {
    givePassive(monster, skillDef("InvisibilityPassiveSkill"));
    Skill& attack = giveAttack(monster, skillDef("SuicideSkill"));
    play(0.1f);
    EXPECT_TRUE(monster.hidden);
    attack.Start();
    play(0.1f);
    EXPECT_FALSE(monster.hidden);
}

// Equal limits make the changing time exactly 1 s. Each look is taken in the middle of a second,
// away from the change itself. A death has to leave the monster visible.
TEST_F(Auras, TurnIncorporealByTurns) {
    givePassive(monster, skillDef("PeriodicIncorporealSkill", R"({"minTime": 1, "maxTime": 1})"));
    for (const bool hidden : {false, true, false, true}) {
        play(0.5f);
        EXPECT_EQ(monster.hidden, hidden);
        play(0.5f);
    }
    kill(monster);
    EXPECT_FALSE(monster.hidden);
}

// The passive has no stamps of its own and fires during an attack, turning by 30 degrees from shot
// to shot.
TEST_F(Auras, ShootRoundAndRoundDuringAttacks) {
    SkillDef def = missileDef("PassiveRadialShotsSkill");
    def.attackTimeStamps = {};
    givePassive(monster, def);
    play(0.5f);
    EXPECT_TRUE(missiles().empty());
    std::vector<double> angles;
    giveAttack(monster, skillDef("SuicideSkill")).Start();
    play(0.35f);
    for (const MissileView* view : missiles())
        angles.push_back(std::atan2(view->missile->direction.x, view->missile->direction.z) * Runtime::DEGREES);
    ASSERT_GE(angles.size(), 3u);
    // The remainder takes care of the jump at 180 degrees: from 170 to -160 the difference less 30
    // is -360, which comes out as 0.
    EXPECT_NEAR(std::remainder(angles[1] - angles[0] - 30, 360), 0, 0.01);
    EXPECT_NEAR(std::remainder(angles[2] - angles[1] - 30, 360), 0, 0.01);
}

// From 4 units away the dying monster fires one missile, from 2.7 none. Earlier missiles go back
// to the pool first, so each place is counted alone.
TEST_F(Auras, AnswerFromTheGraveUnlessTheHeroIsClose) {
    const std::pair<float, size_t> places[] = {{-4, 1}, {-2.7f, 0}};
    for (const auto& [z, shots] : places) {
        pools.ReturnAll();
        AiCreature& dying = addMonster(0, z);
        giveOnDeath(dying, missileDef("RetaliationSkill"));
        kill(dying);
        EXPECT_EQ(missiles().size(), shots);
    }
}

// Each step adds half of the original speed: 2, then 3, then 4. The third death changes nothing,
// so the growth ends at twice the speed.
TEST_F(Auras, GrowFasterWithEveryDeath) {
    AiCreature* victims[] = {&addMonster(3, 0), &addMonster(3, 2), &addMonster(3, 4)};
    monster.speed = 2;
    givePassive(monster, skillDef("AvengerSkill", R"({"speedModifierStep": 0.5, "skillsIds": [7]})"));
    std::vector<float> speeds;
    for (AiCreature* victim : victims) {
        kill(*victim);
        frame();
        speeds.push_back(monster.speed);
    }
    EXPECT_EQ(speeds, (std::vector<float>{3, 4, 4}));
}

// Three linked monsters make three pairs. While one is inactive, a single pair is left, and so it
// is again after one of them dies.
TEST_F(Auras, JoinEveryPairByOneBeam) {
    // The second creature of the base fixture has no link and is taken out first.
    kill(*game.creatures[1]);
    AiCreature* linked[] = {&monster, &addMonster(2, 0), &addMonster(-2, 0)};
    SceneObject& late = linked[2]->behaviour->object();
    late.setActive(false);  // behind a portal
    for (AiCreature* one : linked) givePassive(*one, skillDef("DamageLinkSkill"));
    const auto beams = [] {
        int count = 0;
        for (SceneObject* o = Runtime::Scene::firstActive(); o; o = Runtime::Scene::nextActive(*o)) {
            const auto* link = o->get<LinkEffect>();
            if (!link) continue;
            // A beam is half as wide in scale as the distance it has to span, so its length is
            // checked at every count.
            EXPECT_NEAR(2 * o->localScale().x, distance(o->position(), link->other->position()), 0.5f);
            ++count;
        }
        return count;
    };
    while (beams() == 0) frame();
    EXPECT_EQ(beams(), 1);
    late.setActive(true);
    play(0.1f);
    EXPECT_EQ(beams(), 3);
    kill(*linked[1]);
    frame();
    EXPECT_EQ(beams(), 1);
}

// The last beam that came back is the next one lent: another order would be another run with the same seed.
TEST_F(Auras, TakeTheirBeamsBackInTheOrderOfTheirMaking) {
    for (float x = 1; x < 8; ++x) addMonster(x, 0);
    givePassive(monster, skillDef("DamageLinkSkill"));
    frame();
    std::vector<SceneObject*> lent;
    // Collects the beams in the order of the creatures they lead to, which is the order in which
    // those were made. The scene's own order may differ.
    for (const AiCreature* creature : game.creatures)
        for (SceneObject* o = Runtime::Scene::firstActive(); o; o = Runtime::Scene::nextActive(*o))
            if (const auto* link = o->get<LinkEffect>(); link && link->other == &creature->behaviour->object())
                lent.push_back(o);
    // One beam for each creature but the monster itself.
    ASSERT_EQ(lent.size(), game.creatures.size() - 1);
    kill(monster);
    frame();
    EXPECT_TRUE(std::ranges::equal(lent.front()->parent()->children(), lent));
}

// The first healing comes as soon as the skill is given. In 2.1 s two more runs begin, so 100
// becomes 110 and then 130.
TEST_F(Auras, HealAtTheStartOfEveryRun) {
    monster.hp.ChangeTo(100, false);
    givePassive(monster, skillDef("HealSkill", R"({"healValue": 10, "effectName": "Flash"})"));
    EXPECT_EQ(monster.hp.value, 110);
    play(2.1f);
    EXPECT_EQ(monster.hp.value, 130);
}

}  // namespace
