/*
 * Loads the config records from the assets and reports each custom parameter name that its skill
 * type doesn't know. Skills are reached from the skill list and from four lists of each creature.
 */
#include "../common/PlayTest.h"
#include "battle/CreatureDef.h"
#include "battle/CustomParams.h"
#include "battle/skills/SkillDef.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"

namespace {

using Drund::Skills::SkillDef;

struct Records : PlayTest {
    Records() : PlayTest({}, KORVATH_ASSETS) { Korvath::Game::Config::JsonConfigResolver::ProcessAll(repository); }

    // Follows the skills that a missile releases, to any depth, and ends at skills without a
    // missile. The owner is passed down unchanged so that a failure names the record to look in.
    static void check(const SkillDef& skill, const std::string& owner) {
        for (const std::string& key : Korvath::Model::ParamKeys::Misspelt(skill.skillType, skill.customParams))
            ADD_FAILURE() << owner << ": " << skill.skillType << " has no parameter \"" << key << "\"";
        if (!skill.missileDef) return;
        for (const auto& released : skill.missileDef->skillsOnDestroy) check(*released, owner);
    }

    Korvath::Game::Config::ConfigRepository repository;
};

TEST_F(Records, GiveSkillsParametersThatTheyKnow) {
    // With nothing loaded the loops below would pass without a single check.
    EXPECT_FALSE(repository.GetCreatures().empty());
    for (const auto& [id, weapon] : repository.GetSkills()) check(*weapon, weapon->name);
    for (const auto& [id, creature] : repository.GetCreatures())
        for (const auto* group :
             {&creature->skillDefs, &creature->skillsOnDeath, &creature->passiveSkills, &creature->collisionSkills})
            for (const auto& skill : *group) check(*skill, creature->templateName);
}

}  // namespace
