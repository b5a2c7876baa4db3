/*
 * Tests the run of a skill and then what shooting and striking skills do with it. The first group
 * drives Noting, which writes down when it attacks, with hand-picked steps of Update, so stamps,
 * ends, cooldowns and repeats follow from simple sums. The second group gives skills to a monster
 * 4 units from the hero and reads directions, lifetimes and places from the missiles and the drawn
 * lines. Nothing here calls play(), so time passes for a skill only through its own Update. Tests
 * that shoot several times return the pools in between, or missiles of one round would be counted
 * in the next.
 */
#include "SkillBattle.h"
#include "battle/Missile.h"
#include "battle/skills/MeleeWeaponSkill.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "runtime/drawing/Renderer.h"

namespace {

using Drund::Skills::WeaponSkill;
using Korvath::Model::ParamKeys;
using Korvath::Model::Skills::MissileWeaponSkill;

// Notes when it attacks.
struct Noting : WeaponSkill {
    using WeaponSkill::WeaponSkill;
    void PerformAttack() override {
        attacks.push_back(curTime);
        // Ends the run from within the attack, while the skill may have more stamps to go through.
        if (endsItself) Halt();
    }
    DVector3 GetTargetPosition() const override { return {}; }

    std::vector<float> attacks;
    bool endsItself = false;
};

struct Skills : SkillBattle {
    // Changes the shared definition, so what a test set in it before, such as the range, is kept.
    // The new skill replaces that of an earlier call, and a reference from that call is then no
    // longer valid.
    Noting& noting(std::vector<float> stamps, float totalTime, float cooldown = 0, bool repeatable = false) {
        def.attackTimeStamps = std::move(stamps);
        def.totalTime = totalTime;
        def.cooldownTime = cooldown;
        def.repeatable = repeatable;
        skill = std::make_unique<Noting>(def, monster);
        return *skill;
    }

    AiCreature& monster = addMonster(3, 0);
    SkillDef def = skillDef("Noting");
    std::unique_ptr<Noting> skill;
};

// The step from 0 to 0.25 passes both stamps at 0.2, and equal stamps count separately. The step
// to 0.375 passes none, so the action frame is over, and the one to 0.625 passes 0.5.
TEST_F(Skills, AttackAtTheirTimeStamps) {
    Noting& skill = noting({0.2f, 0.2f, 0.5f}, 1);
    skill.Start();
    EXPECT_TRUE(skill.attacks.empty());
    skill.Update(0.25f);
    EXPECT_EQ(skill.attacks.size(), 2u);
    EXPECT_TRUE(skill.IsActionFrame());
    skill.Update(0.125f);
    EXPECT_FALSE(skill.IsActionFrame());
    skill.Update(0.25f);
    EXPECT_EQ(skill.attacks.size(), 3u);
    EXPECT_TRUE(skill.HasAttacked());
}

// The end is looked at before the stamps: a step to exactly 0.5 finishes the run and the attack at
// 0.5 is lost. The deactivation frame lasts until the next Update.
TEST_F(Skills, EndBeforeAStampThatLiesAtTheirEnd) {
    Noting& skill = noting({0.5f}, 0.5f, 1);
    skill.Start();
    skill.Update(0.5f);
    EXPECT_TRUE(skill.attacks.empty());
    EXPECT_FALSE(skill.IsActive());
    EXPECT_TRUE(skill.HasCooldown());
    EXPECT_TRUE(skill.IsDeactivationFrame());
    skill.Update(0.1f);
    EXPECT_FALSE(skill.IsDeactivationFrame());
}

// Start alone does everything here: the attack, the end and the cooldown, with no stamp needed.
TEST_F(Skills, WithoutLengthAttackOnce) {
    Noting& skill = noting({}, 0, 1);
    skill.Start();
    EXPECT_EQ(skill.attacks.size(), 1u);
    EXPECT_FALSE(skill.IsActive());
    EXPECT_TRUE(skill.HasCooldown());
}

// Such a run ends inside Start, so a repeat would begin again with no time in between. The skill
// stays inactive and logs a line instead.
TEST_F(Skills, WithoutLengthAreNotRepeated) {
    Noting& skill = noting({}, 0, 0, true);
    skill.Start();
    EXPECT_EQ(skill.attacks.size(), 1u);
    EXPECT_FALSE(skill.IsActive());
    EXPECT_EQ(lines("can't be repeated"), 1);
}

// At speed 2 the stamps 0.4 and 0.8 become 0.2 and 0.4. Speed 1 then brings back 0.4 and 0.8,
// which it wouldn't if it were applied to the stamps already shortened. An attack is noted at the
// end of the step that passes its stamp, so it can be up to 0.05 late.
TEST_F(Skills, ChangeTheirSpeedFromTheDefinitionOn) {
    Noting& skill = noting({0.4f, 0.8f}, 1);
    for (const float speed : {2.0f, 1.0f}) {
        skill.ModifySpeed(speed);
        skill.Start();
        // The bound on the steps keeps a skill that doesn't end from hanging the test.
        for (int i = 0; i < 40 && skill.IsActive(); ++i) skill.Update(0.05f);
    }
    ASSERT_EQ(skill.attacks.size(), 4u);
    EXPECT_NEAR(skill.attacks[0], 0.2f, 0.051f);
    EXPECT_NEAR(skill.attacks[1], 0.4f, 0.051f);
    EXPECT_NEAR(skill.attacks[2], 0.4f, 0.051f);
    EXPECT_NEAR(skill.attacks[3], 0.8f, 0.051f);
}

// With a range of 2 and a hero of radius 1, a distance of 3 is just too far and 2.9 is enough.
TEST_F(Skills, StartWithinReachAndAfterTheirCooldown) {
    def.range = 2;
    Noting& skill = noting({}, 1, 1);
    hero.radius = 1;
    EXPECT_FALSE(skill.CanStart());  // 3 units away
    monster.Place(2.9, 0);
    EXPECT_TRUE(skill.CanStart());
    skill.SetOnCooldown();
    // That makes 0.9 of the 1 second of cooldown, and the step after it goes past the end.
    for (int frames = 0; frames < 3; ++frames) skill.UpdateCooldown(0.3f);
    EXPECT_FALSE(skill.CanStart());
    skill.UpdateCooldown(0.3f);
    EXPECT_TRUE(skill.CanStart());
}

// While the owner is active, Halt begins the next run instead of a cooldown. The time starts again
// from 0, so the second attack is noted at 0.1 and not at 0.3. Once the owner is inactive, the
// same call ends the skill and sets the cooldown.
TEST_F(Skills, RepeatThemselvesWhileTheirOwnerLives) {
    Noting& skill = noting({0.1f}, 0.5f, 1, true);
    skill.Start();
    skill.Update(0.2f);
    skill.Halt();
    EXPECT_TRUE(skill.IsActive());
    EXPECT_FALSE(skill.HasCooldown());
    skill.Update(0.1f);
    EXPECT_EQ(skill.attacks, (std::vector{0.2f, 0.1f}));
    monster.active = false;
    skill.Halt();
    EXPECT_FALSE(skill.IsActive());
    EXPECT_TRUE(skill.HasCooldown());
}

// The first of three attacks due at once halts the skill, and the other two must not follow. For a
// repeatable skill Halt starts a new run in the middle of that, and the stamps of the new run must
// not fire in the same pass either.
TEST_F(Skills, FireNothingMoreOnceAnAttackHasEndedTheRun) {
    for (const bool repeatable : {false, true}) {
        Noting& skill = noting({0, 0, 0}, 1, 0, repeatable);
        skill.endsItself = true;
        skill.Start();
        skill.Update(0.1f);
        EXPECT_EQ(skill.attacks.size(), 1u);
        EXPECT_EQ(skill.IsActive(), repeatable);
    }
}

TEST_F(Skills, TellWhatIsWrongWithTheirParameters) {
    const std::pair<SkillDef, const char*> wrong[] = {
        {skillDef("MeleeWeaponSkill", R"({"baseSpeed": 0})"), "baseSpeed"},
        {skillDef("MeleeWeaponSkill", R"({"knockback": "far"})"), "knockback"},
        {skillDef("SummonSkill"), "creatureIds"},
        {skillDef("JumpSkill", R"({"ease": "Wobbly"})"), "Wobbly"},
        {skillDef("ChargeAndHitSkill"), "time stamps"},
    };
    // The definitions are refused when the skill is made, before it could start, and the message
    // has to name the part at fault.
    for (const auto& [def, part] : wrong) {
        try {
            make(def, monster);
            ADD_FAILURE() << def.skillType;
        } catch (const Runtime::Error& error) {
            EXPECT_NE(error.message().find(part), std::string::npos) << error.message();
        }
    }
    // The second name differs from the first only by a small letter, which is enough to be
    // reported.
    const auto params = Runtime::parseJson(R"({"chargeSpeed": 1, "chargespeed": 1, "baseSpeed": 1, "drawAim": true})");
    EXPECT_EQ(ParamKeys::Misspelt("Korvath.Model.Skills.RandomChargeSkill", params),
              std::vector<std::string>{"chargespeed"});
}

struct Shooting : SkillBattle {
    // Turned to the shooter, who stands ahead of the hero: 0 is toward him, 90 to the shooter's right.
    std::vector<int> shotAngles(const std::string& params, const std::string& type = "MissileWeaponSkill") {
        SkillDef def = missileDef(type, params);
        // With no length Start shoots at once. The skill itself is gone after the next statement,
        // but its missiles stay in the level.
        def.totalTime = 0;
        make(std::move(def), monster)->Start();
        std::vector<int> angles;
        for (const MissileView* view : missiles()) {
            const auto& dir = view->missile->direction;
            // With x before z, 0 is along positive z, from the monster to the hero, and 90 is
            // along positive x.
            angles.push_back(static_cast<int>(std::lround(std::atan2(dir.x, dir.z) * Runtime::DEGREES)));
            view->missile->active = false;
        }
        return angles;
    }

    // The points of each line, in the order in which they were drawn.
    static std::vector<std::vector<Vector3>> aims() {
        std::vector<std::vector<Vector3>> lines;
        for (auto* object = Runtime::Scene::firstActive(); object; object = Runtime::Scene::nextActive(*object))
            if (const auto* aim = object->get<Runtime::Line>()) lines.push_back(aim->points);
        return lines;
    }

    AiCreature& monster = addMonster(0, -4);
};

// Without a given angle the step between shots is 90 divided by one more than the side shots: 45
// for one a side, 30 for two. The front shot comes first in the list. Without it the rest close
// the gap, half a step to each side of the middle, so 30 gives -45, -15, 15 and 45. A negative
// angle swaps the sides.
TEST_F(Shooting, SpreadsItsSideShots) {
    const std::pair<const char*, std::vector<int>> volleys[] = {
        {"{}", {0}},
        {R"({"sideShots": 1})", {0, -45, 45}},
        {R"({"sideShots": 1, "sideShotAngle": 20})", {0, -20, 20}},
        {R"({"sideShots": 2})", {0, -60, -30, 30, 60}},
        {R"({"sideShots": 2, "noFrontShot": true})", {-45, -15, 15, 45}},
        {R"({"sideShots": 1, "noFrontShot": true, "sideShotAngle": -20})", {10, -10}},
        {R"({"lockedShotDir": [1, 0]})", {90}},
    };
    for (const auto& [params, angles] : volleys) {
        EXPECT_EQ(shotAngles(params), angles) << params;
        pools.ReturnAll();
    }
}

TEST_F(Shooting, NeedsATarget) {
    monster.target = nullptr;
    for (const char* type : {"MissileWeaponSkill", "MissileVolleySkill"}) EXPECT_TRUE(shotAngles("{}", type).empty());
}

// The target's place is taken at Start. The hero moves 4 units aside before the stamp at 0.5, and
// the missile still flies straight ahead.
TEST_F(Shooting, AimsWhereItsTargetStoodAtTheStart) {
    Skill& skill = giveAttack(monster, missileDef("MissileWeaponSkill"));
    skill.Start();
    hero.Place(4, 0);
    skill.Update(0.6f);
    ASSERT_EQ(missiles().size(), 1u);
    EXPECT_NEAR(missiles()[0]->missile->direction.x, 0, 1e-6);
}

// The lifetime is the distance divided by the missile's speed of 10: 4 units give 0.4 seconds.
// From half a unit it would be 0.05, but 0.1 is the least.
TEST_F(Shooting, FitsLifetimesToTheTarget) {
    SkillDef def = missileDef("MissileWeaponSkill");
    auto missile = *def.missileDef;
    missile.lifetimeFitsTarget = true;
    def.missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>(missile);
    def.totalTime = 0;
    const auto skill = make(def, monster);
    const std::pair<double, float> lifetimes[] = {{-4, 0.4f}, {-0.5, 0.1f}};
    for (const auto& [z, lifetime] : lifetimes) {
        monster.Place(0, z);
        skill->Start();
        EXPECT_NEAR(missiles().back()->missile->maxLifetime, lifetime, 1e-6);
        pools.ReturnAll();
    }
}

// Three stamps of two missiles each make six. The third volley has no lifetime of its own in the
// list and takes the last one, 2.
TEST_F(Shooting, GivesEveryVolleyItsLifetime) {
    SkillDef def = missileDef("MissileVolleySkill", R"({"missileCount": 2, "missileLifetimes": [1, 2]})");
    def.attackTimeStamps = {0.1f, 0.2f, 0.3f};
    Skill& skill = giveAttack(monster, def);
    skill.Start();
    skill.Update(0.4f);
    std::vector<float> lifetimes;
    for (const MissileView* view : missiles()) lifetimes.push_back(view->missile->maxLifetime);
    EXPECT_EQ(lifetimes, (std::vector<float>{1, 1, 2, 2, 2, 2}));
}

// In a row the missiles fly parallel from places one unit apart, 0.5 to each side. The spread
// given here doesn't turn them.
TEST_F(Shooting, PutsARowSideBySide) {
    EXPECT_EQ(shotAngles(R"({"sideShots": 1, "noFrontShot": true, "spread": 30})", "MissileRowSkill").size(), 2u);
    const auto row = missiles();
    EXPECT_EQ(row[0]->missile->direction.x, row[1]->missile->direction.x);
    EXPECT_NEAR(row[0]->object().position().x, -0.5f, 1e-6);
    EXPECT_NEAR(row[1]->object().position().x, 0.5f, 1e-6);
}

// The walls are 1 thick, so their inner faces are at 4.5 and -4.5. Two bounces make four points:
// the start, a corner at each wall and the end. The line goes away once the shot at 0.5 has been
// fired.
TEST_F(Shooting, DrawsItsAimRoundCorners) {
    addWall({0, 0, 5}, {20, 3, 1});
    addWall({0, 0, -5}, {20, 3, 1});
    Skill& skill = giveAttack(monster, missileDef("MissileWeaponSkill", R"({"drawAim": true, "bounces": 2})"));
    skill.Start();
    const auto aims = level.allBelow<Runtime::Line>();
    const auto* aim = Runtime::Scene::one<Runtime::Line>();
    ASSERT_TRUE(aim);
    ASSERT_EQ(aim->points.size(), 4u);
    EXPECT_NEAR(aim->points[1].z, 4.5f, 1e-4);
    EXPECT_NEAR(aim->points[2].z, -4.5f, 1e-4);
    skill.Update(0.6f);
    EXPECT_FALSE(Runtime::Scene::one<Runtime::Line>());
}

TEST_F(Shooting, AnnouncesARowWhereItsMissilesWillFly) {
    addWall({0, 0, 5}, {20, 3, 1});
    giveAttack(monster, missileDef("MissileRowSkill", R"({"drawAim": true, "noFrontShot": true, "sideShots": 1})"))
        .Start();
    const auto lines = aims();
    ASSERT_EQ(lines.size(), 2u);
    for (size_t i = 0; i < 2; ++i)
        for (const Vector3 point : lines[i]) EXPECT_NEAR(point.x, i == 0 ? -0.5f : 0.5f, 1e-4);
}

// The aim is drawn while the muzzle still looks aside and must nevertheless show where the
// missiles will go. The push comes after Start, so the lines have to be brought up to date by the
// next Update, from the monster's new place. They are read then, and the muzzle is moved before
// the shot.
TEST_F(Shooting, AnnouncesTheWayOfEachMissile) {
    addWall({0, 0, 5}, {20, 3, 1});
    addWall({1, 0, -3.5f}, {0.4f, 3, 0.2f});  // beside the monster, where a muzzle is farther ahead
    SceneObject& barrel = Runtime::Scene::create("Barrel");
    monster.behaviour->barrelPoint = barrel;
    const std::pair<const char*, const char*> attacks[] = {
        {"MissileWeaponSkill", R"({"drawAim": true, "sideShots": 1, "sideShotAngle": 30})"},
        {"MissileRowSkill", R"({"drawAim": true, "sideShots": 1, "shotsOffset": 0.7, "spawnOffset": 0.2})"},
    };
    for (const auto& [type, params] : attacks) {
        monster.Place(0, -4);
        barrel.setPosition({1, 0.8f, -4});  // it looks aside
        Skill& skill = giveAttack(monster, missileDef(type, params));
        skill.Start();
        monster.Place(0.4, -4);  // somebody pushes it
        barrel.setPosition({1.4f, 0.8f, -4});
        skill.Update(0.1f);
        const auto lines = aims();
        // One unit from the monster straight toward the hero, where the muzzle is once the monster
        // has turned to him.
        barrel.setPosition(Vector3{0.4f, 0.8f, -4} + Vector3{-0.4f, 0, 4}.normalized());
        skill.Update(0.5f);
        const auto shots = missiles();
        ASSERT_EQ(shots.size(), 3u);
        ASSERT_EQ(lines.size(), 3u) << type;
        for (size_t i = 0; i < 3; ++i) {
            const Vector3 way = lines[i][1] - shots[i]->object().position();
            const auto& dir = shots[i]->missile->direction;
            // This cross product is 0 when the corner at the wall lies on the missile's course.
            // The starting points of line and missile needn't be the same.
            EXPECT_NEAR(way.x * dir.z - way.z * dir.x, 0, 1e-4) << type << ", line " << i;
            EXPECT_NEAR(lines[i][1].z, 4.5f, 1e-4) << type << ", line " << i;
        }
        pools.ReturnAll();
    }
}

// The muzzle is at z 1, past the hero at 0, while the monster stands at -4. The shots therefore
// fly from there back toward the hero, against the way the monster looks, and the lines have to
// start at the muzzle and point the same way.
TEST_F(Shooting, AnnouncesThatItShootsBackAtWhoStandsBeforeItsMuzzle) {
    addWall({0, 0, -6}, {20, 3, 1});
    SceneObject& barrel = Runtime::Scene::create("Barrel");
    barrel.setPosition({0, 0.8f, 1});  // the hero stands between them
    monster.behaviour->barrelPoint = barrel;
    Skill& skill = giveAttack(
        monster, missileDef("MissileWeaponSkill", R"({"drawAim": true, "sideShots": 1, "sideShotAngle": 30})"));
    skill.Start();
    const auto lines = aims();
    skill.Update(0.6f);
    const auto shots = missiles();
    ASSERT_EQ(shots.size(), 3u);
    ASSERT_EQ(lines.size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
        const Vector3 way = (lines[i][1] - lines[i][0]).normalized();
        EXPECT_NEAR(distance(way, Vector3(shots[i]->missile->direction)), 0, 1e-4) << i;
        EXPECT_NEAR(lines[i][0].z, 1, 1e-4) << i;
    }
}

// The block reaches from x 1.5 to 2.5, so at x 2 the monster is inside it. The line vanishes there
// and must come back when the monster leaves, as long as the first shot is still to come.
TEST_F(Shooting, DrawsItsAimAgainWhenABlockIsOutOfTheWay) {
    addWall({0, 0, 5}, {20, 3, 1});
    addWall({2, 0, -4}, {1, 3, 1});
    SkillDef def = missileDef("MissileWeaponSkill", R"({"drawAim": true})");
    def.attackTimeStamps = {0.5f, 0.8f};
    Skill& skill = giveAttack(monster, def);
    const auto linesAt = [&](double x) {
        monster.Place(x, -4);
        skill.Update(0.1f);
        return aims().size();
    };
    skill.Start();
    EXPECT_EQ(linesAt(0), 1u);
    EXPECT_EQ(linesAt(2), 0u) << "from inside a block no missile flies";
    EXPECT_EQ(linesAt(0), 1u);
    // The three calls above have used 0.3 seconds, so this goes to 0.6, past the first stamp but
    // not the second at 0.8.
    skill.Update(0.3f);
    EXPECT_EQ(missiles().size(), 1u);
    EXPECT_EQ(linesAt(0), 0u) << "the first shot has told the way of the second";
}

// Range and hero's radius make 2, yet a blow from 3.1 still lands, and one from 3.3 doesn't. This
// margin is for a target that moves off between the start and the blow. Start is called directly,
// without asking CanStart, so the blow alone decides.
TEST_F(Shooting, StrikesATargetThatStepsBackALittle) {
    SkillDef def = skillDef("MeleeWeaponSkill");
    def.range = 1;
    def.totalTime = 0;
    def.damage = 10;
    hero.radius = 1;
    const auto blow = make(def, monster);
    const int32_t full = hero.hp.value;
    monster.Place(0, -3.3);
    blow->Start();
    EXPECT_EQ(hero.hp.value, full);
    monster.Place(0, -3.1);
    blow->Start();
    EXPECT_LT(hero.hp.value, full);
}

}  // namespace
