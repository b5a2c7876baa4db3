/*
 * Builds skill definitions, with their missiles and weapon features, and by a shorter path active
 * skills. A definition may start as a copy of one in the repository, and the record's values are
 * laid over it. Reading is recursive: a skill may have a missile, whose skillsOnDestroy are again
 * read as skills. Finished definitions are held as shared pointers to const, so changing a copied
 * skill, missile or feature means making a new object and swapping the pointer.
 */
#include "game/config/JsonSkillHelper.h"

#include <cmath>

#include "game/config/DefinitionReading.h"
#include "runtime/base/Factory.h"

namespace Korvath::Game::Config {

using Model::Common::SoundGroupEx;
using Runtime::format;
using Runtime::Value;

namespace {

// A skill's class by the name in its record; a copied skill keeps the class of its source.
template <class Constructor>
void PopulateType(const Value& record, int32_t id, std::string& skillType) {
    // With a type already set, the record's skillType is not even looked at, so a copy cannot
    // change its class.
    if (!skillType.empty()) return;
    const std::string name =
        std::string(JsonSkillHelper::SkillTypePrefix) +
        Cfg::GetStringOrThrow(record, "skillType", format("Skill type is missing in json record {0}!", id));
    // Constructor selects the factory to search, as skills and active skills have separate ones
    // under the same prefix. The field is set only once the name is known to exist.
    if (!Runtime::Factory<Constructor>::has(name))
        throw TypeLoadError(format("Skill type {0} not found for json record {1}", name, id));
    skillType = name;
}

}  // namespace

void read(const Value& record, std::string_view key, std::vector<float>& field) {
    const auto items = Cfg::GetCollection(record, key);
    if (!items) return;
    field.clear();
    for (const Value& item : *items) {
        if (!item.isNumber() || item.isWhole())
            throw Runtime::InvalidCastError(format("\"{0}\": Expected numbers with a fraction, such as 1.0, found {1}.",
                                                   key, Runtime::toJson(item)));
        field.push_back(static_cast<float>(item.toReal()));
    }
}

JsonSkillHelper::SkillDef JsonSkillHelper::MakeSkillDef(const Value& record, const ConfigRepository& repository) {
    // CreateDef looks into the record before PopulateDef is reached, so the kind is tested here
    // first. PopulateDef repeats the test because OverrideRefSkills calls it directly.
    if (!record.isMap())
        throw Runtime::InvalidCastError("A skill must be a map, not " + std::string(record.kindName()));
    SkillDef def = CreateDef<SkillDef>(record, repository.GetSkills(), "skill", &repository.GetSkillsByName(), "name");
    PopulateDef(record, def, repository);
    return def;
}

void JsonSkillHelper::ReadSkills(const Value& record, const std::string& namePrefix, const Group& group,
                                 SkillDefs& skills, const ConfigRepository& repository) {
    // Overrides go first because they match by position; after the merge they could hit skills
    // that were just added. With two copied skills, one change and one addition, the change
    // applies to skill 0 and the addition gets index 2.
    OverrideRefSkills(record, group, skills, repository);
    MergeSkills(record, namePrefix, group, skills, repository);
}

// The copied skills by position; records beyond them change nothing.
void JsonSkillHelper::OverrideRefSkills(const Value& record, const Group& group, SkillDefs& skills,
                                        const ConfigRepository& repository) {
    const Cfg::Items changes = Cfg::GetCollection(record, group.overrideKey).value_or(Cfg::Items());
    // Without changes the list keeps pointing to the same skill objects as its source.
    if (changes.empty()) return;
    for (size_t i = 0; i < skills.size(); ++i) {
        // The object may be shared with the definition it was copied from, so the changes go into
        // a clone. Skills without a change of their own are cloned and finished as well.
        SkillDef copy = skills[i]->Clone();
        if (i < changes.size()) PopulateDef(changes[i], copy, repository);
        group.finish(copy);
        skills[i] = std::make_shared<const SkillDef>(std::move(copy));
    }
}

void JsonSkillHelper::MergeSkills(const Value& record, const std::string& namePrefix, const Group& group,
                                  SkillDefs& skills, const ConfigRepository& repository) {
    const Cfg::Items additions = Cfg::GetCollection(record, group.key).value_or(Cfg::Items());
    for (const Value& added : additions) {
        SkillDef def = MakeSkillDef(added, repository);
        // Replaces any name from the record. The index is the list's current size, so with prefix
        // "Wolf" and two skills present the next is "Wolf_Skill2"; the name must be set before
        // push_back.
        def.name = format("{0}_Skill{1}", namePrefix, skills.size());
        group.finish(def);
        skills.push_back(std::make_shared<const SkillDef>(std::move(def)));
    }
}

void JsonSkillHelper::PopulateDef(const Value& record, SkillDef& def, const ConfigRepository& repository) {
    if (!record.isMap()) throw Runtime::InvalidCastError(format("A skill must be a map, not {0}.", record.kindName()));
    // Id and name come before the body because the error text is built from them before the body
    // runs.
    read(record, "id", def.id);
    def.name = Cfg::GetString(record, "name");
    explained(format("Exception while populating skill def {0}({1}): ", def.name, def.id),
              [&] { PopulateDefBody(record, def, repository); });
}

void JsonSkillHelper::PopulateDefBody(const Value& record, SkillDef& def, const ConfigRepository& repository) {
    using Korvath::Game::Scene::Effects::CreatureEffectType;
    read(record, "damage", def.damage);
    // NOT_SET is a NaN, hence isnan: NaN never compares equal, even to itself. A missing range
    // keeps the present value, while 0 counts as given.
    if (const float range = Cfg::GetFloat(record, "range", Model::Skills::NOT_SET); !std::isnan(range))
        def.range = range;
    read(record, "aimFollowsTarget", def.aimFollowsTarget);
    read(record, "targetHeroByDefault", def.targetHeroByDefault);
    read(record, "cooldownOnStart", def.cooldownOnStart);
    read(record, "totalTime", def.totalTime);
    read(record, "cooldownTime", def.cooldownTime);
    read(record, "attackTimeStamps", def.attackTimeStamps);
    PopulateType<Drund::Skills::SkillByName>(record, def.id, def.skillType);
    JsonHelper::PopulateParams(record, def.customParams, "customParams");
    PopulateMissile(record, def, repository);
    PopulateFeature(record, def);
    SoundGroupEx::MergeSounds(def, SoundGroupEx::ParseSounds(record, "sounds"));
    // Absent keys here mean None and 1, also in a copied skill. The cast keeps only the lowest
    // eight bits, so animationTypeId has to lie between 0 and 255.
    def.effectType = Cfg::GetEnum(record, "effectType", CreatureEffectType::None);
    def.animationTypeId = static_cast<uint8_t>(Cfg::GetInt(record, "animationTypeId", 1));
}

void JsonSkillHelper::PopulateMissile(const Value& record, SkillDef& def, const ConfigRepository& repository) {
    const Value* given = Cfg::GetRec(record, "missile");
    // Without a missile record the skill keeps its copied missile, or has none.
    if (!given) return;
    MissileDef missile = def.missileDef ? def.missileDef->Clone() : MissileDef();
    PopulateMissileDef(*given, missile, repository);
    // Tested on the merged result: a record that changes only the speed passes when the copied
    // missile already has a prefab.
    if (missile.templateName.empty())
        throw Runtime::AssertionError(
            format("Prefab is missing in missile record for skill {0}:{1}!", def.id, def.name));
    def.missileDef = std::make_shared<const MissileDef>(std::move(missile));
}

void JsonSkillHelper::PopulateMissileDef(const Value& record, MissileDef& def, const ConfigRepository& repository) {
    read(record, "prefab", def.templateName);
    read(record, "ignoresWalls", def.ignoresWalls);
    read(record, "ignoresBorders", def.ignoresBorders);
    read(record, "ignoresCreatures", def.ignoresCreatures);
    read(record, "unlimitedHeight", def.unlimitedHeight);
    read(record, "damageRadius", def.damageRadius);
    read(record, "speed", def.speed);
    read(record, "knockback", def.knockback);
    read(record, "maxLifetime", def.maxLifetime);
    read(record, "lifetimeFitsTarget", def.lifetimeFitsTarget);
    read(record, "lifetimeAdjustment", def.lifetimeAdjustment);
    read(record, "gravity", def.gravity);
    read(record, "randomLifetimeAdjustment", def.randomLifetimeAdjustment);
    read(record, "moveStartDelay", def.moveStartDelay);
    read(record, "returning", def.returning);
    read(record, "prefabOnDestroy", def.templateOnDestroy);
    read(record, "movementType", def.movementType);
    JsonHelper::PopulateParams(record, def.movementParams, "movementParams");
    // The missile's prefab prefixes the names of these skills, so it has to be read before them.
    // Each one goes through MakeSkillDef and may carry a missile of its own, to any depth the
    // record gives.
    ReadSkills(record, def.templateName,
               {"skillsOnDestroy", "overrideRefSkillsOnDestroy", [](SkillDef& skill) { skill.totalTime = 0; }},
               def.skillsOnDestroy, repository);
}

void JsonSkillHelper::PopulateFeature(const Value& record, SkillDef& def) {
    const Value* given = Cfg::GetRec(record, "epicFeature");
    if (!given) return;
    // Works on a copy of the present feature, as the original may be shared with the skill this
    // one came from.
    WeaponFeatureDef feature = def.weaponFeatureDef ? *def.weaponFeatureDef : WeaponFeatureDef();
    PopulateFeatureDef(*given, feature);
    def.weaponFeatureDef = std::make_shared<const WeaponFeatureDef>(std::move(feature));
}

void JsonSkillHelper::PopulateFeatureDef(const Value& record, WeaponFeatureDef& def) {
    read(record, "descriptionKey", def.descriptionKey);
    const std::string controller = Cfg::GetString(record, "controllClass");
    // A record without a controller changes only the descriptionKey; its values and customParams
    // are not read.
    if (controller.empty()) return;
    def.controllClass = std::string(SkillTypePrefix) + controller;
    if (!Runtime::Factory<Model::Skills::Heroic::Features::FeatureByName>::has(def.controllClass))
        throw TypeLoadError("Controller class " + controller + " not found");
    // Numbers meant for a former controller must not carry over when the record names a controller
    // but gives no values.
    def.values.clear();
    read(record, "values", def.values);
    JsonHelper::PopulateParams(record, def.customParams, "customParams");
}

JsonActiveSkillHelper::ActiveSkillDef JsonActiveSkillHelper::MakeSkillDef(const Value& record,
                                                                          const ConfigRepository& repository) {
    auto def = CreateDef<ActiveSkillDef>(record, repository.GetActiveSkills(), "active skill");
    // Read ahead of the rest because both the error prefix and the message about a missing type
    // quote the id.
    read(record, "id", def.id);
    explained(format("Exception while populating active skill def ({0}): ", def.id), [&] {
        read(record, "requiredCharge", def.requiredCharge);
        JsonHelper::PopulateParams(record, def.customParams, "customParams");
        // The same rule as for ordinary skills: a copied class stays, otherwise the record must
        // name one, here looked up among the active skills.
        PopulateType<Model::Skills::Heroic::Active::ActiveSkillByName>(record, def.id, def.skillType);
        SoundGroupEx::MergeSounds(def, SoundGroupEx::ParseSounds(record, "sounds"));
    });
    return def;
}

}  // namespace Korvath::Game::Config
