/*
 * Checks the hero's active skills by what they leave behind: charge changes, hits, zones and
 * missiles. A test puts a skill on with wear(), which builds it by name from JSON parameters and
 * charges it fully, and then calls Start(). From there times() drives the skill in small steps and
 * notes when a counter grows, and expectTimes() compares those moments with the expected ones.
 */
#include "HeroBattle.h"
#include "battle/Missile.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/missiles/MissileComponent.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "scene/hazards/DamageZones.h"
#include "services/GameRegister.h"

namespace {

using namespace Korvath::Model::Skills::Heroic::Active;

struct Amulets : HeroBattle {
    Amulets() {
        context.levelRunner = &runner;
        for (const auto& [id, name] : {std::pair{17, "FireShots"}, {18, "PoisonShots"}}) {
            Korvath::Resources::AbilityResource ability;
            ability.id = id;
            ability.name = name;
            ability.valueStr = "30";
            sheets.AbilityResources.push_back(ability);
        }
        Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>()->Initialize(sheets, {});
    }

    // The required charge and the parameters go into def before the factory gets it. The skill is
    // charged only once the hero has it, and 3 is exactly the required charge, so a test can call
    // Start() straight away.
    ActiveSkill& wear(const std::string& type, const char* params) {
        def.requiredCharge = 3;
        def.customParams = Runtime::parseJson(params);
        hero.SetActiveSkill(
            Runtime::Factory<ActiveSkillByName>::make("Korvath.Model.Skills.Heroic.Active." + type, def, hero));
        hero.activeSkill->SetCharge(3);
        return *hero.activeSkill;
    }
    // When something happens, in seconds from now.
    template <class Count>
    static std::vector<float> times(ActiveSkill& skill, Count count, float seconds = 5) {
        constexpr float STEP = 0.01f;
        std::vector<float> found;
        // What is already there at the call is not reported, so a zone made by Start() itself is
        // missing from the result.
        size_t before = count();
        // Time is computed from a whole step number, so rounding errors do not pile up over the
        // 499 steps of 5 seconds. Two events in one step give two equal entries.
        for (int step = 1; static_cast<float>(step) * STEP < seconds; ++step) {
            skill.Update(STEP);
            for (; before < count(); ++before) found.push_back(static_cast<float>(step) * STEP);
        }
        return found;
    }
    static void expectTimes(const std::vector<float>& found, const std::vector<float>& expected) {
        // A wrong count ends this helper before the loop could index past the shorter list, but
        // the calling test goes on.
        ASSERT_EQ(found.size(), expected.size());
        for (size_t i = 0; i < found.size(); ++i) EXPECT_NEAR(found[i], expected[i], 0.06f);
    }

    DataProvider sheets;
    ActiveSkillDef def;
    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
};

TEST_F(Amulets, FireWhenChargedAndWithATarget) {
    ActiveSkill& skill = wear("StormCloudSkill", R"({"shots": 1})");
    std::vector<int32_t> changes;
    skill.SetOnChangedEvent([&](int32_t change) { changes.push_back(change); });
    skill.SetCharge(2);
    skill.Start();
    EXPECT_EQ(skill.GetCharge(), 2);
    skill.IncreaseCharge();
    skill.IncreaseCharge();
    EXPECT_TRUE(skill.IsCharged());
    hero.target = nullptr;
    skill.Start();
    EXPECT_TRUE(skill.IsCharged());
    hero.target = &foe;
    skill.Start();
    // The listener came after wear(), so the first charging is not in the list. Going from 3 to 2
    // gives -1, the first increase 1, and the second 0 because the charge is already full. The
    // start that works takes all 3. The two refused starts, one short of charge and one without a
    // target, report nothing.
    EXPECT_EQ(changes, (std::vector{-1, 1, 0, -3}));
}

TEST_F(Amulets, ASealFreezesAndLetsShardsFall) {
    ActiveSkill& skill = wear("FrozenSealSkill", R"({"damageModifier": 1.5, "radius": 2, "freezeDuration": 1,
        "shards": 5, "shardDamageFactor": 0.5, "shardsRadius": 0.7, "shardsPrefabName": "LateZone"})");
    skill.Start();
    ASSERT_EQ(hits.size(), 1u) << "without a delay it explodes at once";
    EXPECT_EQ(hits[0].value, 150);
    EXPECT_EQ(hits[0].element, Korvath::Model::Damage::DamageElement::Frost);
    // The first shard falls in the first step, at 0.01 s, which the tolerance of 0.06 s accepts as
    // 0.
    expectTimes(times(skill, [] { return zones().size(); }), {0, 0.7f, 1.4f, 2.1f, 2.8f});
    frame();
    EXPECT_TRUE(foe.frozen);
}

TEST_F(Amulets, MeteorsFallOneByOneAndTheFirstHitsItsTarget) {
    ActiveSkill& skill = wear("MeteorsRainSkill", R"({"damageModifier": 2, "meteors": 3, "meteorsSpawnDelay": 0.4,
        "meteorsSpawnOnEnemyChance": 1, "meteorsPrefabName": "LateZone"})");
    skill.Start();
    EXPECT_EQ(zones().size(), 1u);
    expectTimes(times(skill, [] { return zones().size(); }), {0.4f, 0.8f, 1.2f});
    hits.clear();
    skill.SetCharge(3);
    skill.Start();
    // Within 5 seconds exactly one hit may arrive, so the later meteors of this cast must miss the
    // foe. Its value is 100 base damage times 2.
    expectTimes(times(skill, [&] { return hits.size(); }), {0.7f});
    EXPECT_EQ(hits[0].value, 200);
}

TEST_F(Amulets, GhostsSweepAheadFromBehind) {
    // A quarter turn makes the hero's child face along x, so the ghosts must fly towards +x and
    // start at x = -2, behind him.
    heroObject.children()[0]->setAngles({0, 90, 0});
    ActiveSkill& skill = wear("PoisonGhostSkill", R"({"ghosts": 2, "ghostsDelay": 0.5, "ghostsSpeed": 4, "radius": 1.5,
        "pierce": true, "ghostPrefabName": "Missile"})");
    skill.Start();
    expectTimes(times(skill, [&] { return missiles().size(); }), {0, 0.5f});
    const MissileView& ghost = *missiles()[0];
    EXPECT_NEAR(ghost.missile->direction.x, 1, 1e-6);
    EXPECT_NEAR(ghost.object().position().x, -2, 1e-5f);
    EXPECT_FLOAT_EQ(ghost.object().localScale().z, 1.5f);
    std::string parts;
    for (const auto& [name, component] : ghost.missile->components.GetAll()) parts += name + " ";
    EXPECT_EQ(parts, "EffectPlacer Pierce ");
}

TEST_F(Amulets, CloudsStrikeThoseBelowThem) {
    addMonster(0.5, 2);
    const AiCreature& far = addMonster(0, -5);
    ActiveSkill& skill =
        wear("StormCloudSkill", R"({"shots": 3, "targetsPerShot": 1, "radius": 3, "cloudPrefabName": "Flash"})");
    skill.Start();
    // Two monsters are within the radius of 3, yet each of the three shots hits only one, so there
    // are three hits and not six. The far one, 5 units behind the hero, stays unhurt.
    expectTimes(times(skill, [&] { return hits.size(); }), {1.5f, 3, 4.5f});
    EXPECT_TRUE(far.hp.IsFull());
}

}  // namespace
