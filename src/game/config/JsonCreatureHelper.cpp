/*
 * Builds creature definitions from JSON records, reusing JsonSkillHelper for the skills they
 * contain. MakeCreatureDef obtains a starting definition, which may be a copy of a creature
 * already in the repository, and lays the record's values over it. PopulateDefBody does most of
 * that work and leaves the choice of AI to PopulateAi. Failures are thrown with the creature's
 * prefab and id in front; uniqueness is left to the caller.
 */
#include "game/config/JsonCreatureHelper.h"

#include "game/config/DefinitionReading.h"
#include "game/config/JsonSkillHelper.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"

namespace Korvath::Game::Config {

using Drund::Skills::SkillDef;
using Model::Agents::CreatureTag;
using Model::Common::SoundGroupEx;
using Runtime::format;
using Runtime::Value;

JsonCreatureHelper::CreatureDef JsonCreatureHelper::MakeCreatureDef(const Value& record,
                                                                    const ConfigRepository& repository) {
    auto def = CreateDef<CreatureDef>(record, repository.GetCreatures(), "creature", &repository.GetCreaturesByName(),
                                      "prefab");
    // Id and prefab are assigned outright, so a copied creature does not keep those of its source.
    // They are set first because the error text below is built from them, and the prefab also
    // names the skills.
    def.id = Cfg::GetInt(record, "id");
    def.templateName = Cfg::GetString(record, "prefab");
    explained(format("Exception while populating creature def {0}({1}): ", def.templateName, def.id),
              [&] { PopulateDefBody(record, def, repository); });
    return def;
}

void JsonCreatureHelper::PopulateDefBody(const Value& record, CreatureDef& def, const ConfigRepository& repository) {
    read(record, "chapter", def.chapter);
    read(record, "baseHpLevel", def.baseHpLevel);
    read(record, "effStrengthAddend", def.effStrengthAddend);
    read(record, "maxSpeed", def.maxSpeed);
    read(record, "knockbackFactor", def.knockbackFactor);
    read(record, "collisionDamage", def.collisionDamage);
    read(record, "flying", def.flying);
    read(record, "coins", def.coins);
    read(record, "healDrop", def.healDrop);
    read(record, "isBoss", def.isBoss);
    // Tags in the record replace copied ones as a whole and are not combined with them.
    if (const auto tags = Cfg::GetCollection(record, "tags")) def.tags = ParseTags(*tags);

    // Each group has one key for added skills and one for changes to copied skills. The optional
    // function runs after the record is read, so its value wins: a death skill has a totalTime of
    // 0 whatever the file says.
    const auto readSkills = [&](const JsonSkillHelper::Group& group, CreatureDef::SkillDefs& skills) {
        JsonSkillHelper::ReadSkills(record, def.templateName, group, skills, repository);
    };
    readSkills({"skills", "overrideRefSkills"}, def.skillDefs);
    readSkills({"skillsOnDeath", "overrideRefSkillsOnDeath", [](SkillDef& skill) { skill.totalTime = 0; }},
               def.skillsOnDeath);
    readSkills({"passiveSkills", "overrideRefPassiveSkills", [](SkillDef& skill) { skill.repeatable = true; }},
               def.passiveSkills);
    readSkills({"collisionSkills", "overrideRefCollisionSkills"}, def.collisionSkills);
    if (def.skillDefs.empty() && def.skillsOnDeath.empty() && def.passiveSkills.empty() && def.collisionSkills.empty())
        Runtime::Console::warning("Creature {0}({1}) doesn't have any skills!", def.templateName, def.id);

    PopulateAi(record, def);
    SoundGroupEx::MergeSounds(def, SoundGroupEx::ParseSounds(record, "sounds"));
}

void JsonCreatureHelper::PopulateAi(const Value& record, CreatureDef& def) {
    if (const Value ai = Cfg::GetObject(record, "ai"); ai.isText()) {
        // The text is joined directly to the prefix: "Melee" becomes "Korvath.Game.Ai.FsmMelee".
        // An unregistered name fails here, during loading, and not when the creature first needs
        // its AI.
        def.aiType = std::string(AiTypePrefix) + ai.toText();
        if (!Runtime::Factory<com::quorvane::ai::state::FsmByName>::has(def.aiType))
            throw TypeLoadError(format("Ai type {0} not found for json record {1}", def.aiType, def.id));
    } else if (def.aiType.empty()) {
        throw Runtime::KeyNotFoundError(format("Creature ai is missing in json record {0}!", def.id));
    }
    // Runs for a copied AI type too, so a record can adjust the parameters without repeating the
    // type.
    JsonHelper::PopulateParams(record, def.aiParams, "aiParams");
}

// Combines the tags bit by bit: values 1 and 4 give 5, and an empty list gives 0. Chapter files
// use it as well, for the creatures they place.
CreatureTag JsonCreatureHelper::ParseTags(Cfg::Items names) {
    CreatureTag tags{};
    for (const Value& name : names) tags = tags | Cfg::ParseEnum<CreatureTag>(Cfg::ParseString(name, "tags"), "tags");
    return tags;
}

}  // namespace Korvath::Game::Config
