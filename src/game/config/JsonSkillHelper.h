#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/skills/SkillDef.h"

namespace Korvath::Game::Config {

class ConfigRepository;

// Reads the records of weapons and of the skills of creatures and missiles.
class JsonSkillHelper {
public:
    using SkillDef = Drund::Skills::SkillDef;
    using SkillDefs = std::vector<std::shared_ptr<const SkillDef>>;
    static constexpr std::string_view SkillTypePrefix = "Korvath.Model.Skills.";

    static SkillDef MakeSkillDef(const Runtime::Value& record, const ConfigRepository& repository);

    // A group of skills: its name in a record, that of the changes to the copied ones, and what all of it have in
    // common.
    struct Group {
        std::string_view key;
        std::string_view overrideKey;
        void (*finish)(SkillDef& def) = [](SkillDef&) {};
    };
    static void ReadSkills(const Runtime::Value& record, const std::string& namePrefix, const Group& group,
                           SkillDefs& skills, const ConfigRepository& repository);

private:
    using MissileDef = Model::Skills::MissileDef;
    using WeaponFeatureDef = Model::Skills::Heroic::Features::WeaponFeatureDef;

    static void OverrideRefSkills(const Runtime::Value& record, const Group& group, SkillDefs& skills,
                                  const ConfigRepository& repository);
    static void MergeSkills(const Runtime::Value& record, const std::string& namePrefix, const Group& group,
                            SkillDefs& skills, const ConfigRepository& repository);
    static void PopulateDef(const Runtime::Value& record, SkillDef& def, const ConfigRepository& repository);
    static void PopulateDefBody(const Runtime::Value& record, SkillDef& def, const ConfigRepository& repository);
    static void PopulateMissile(const Runtime::Value& record, SkillDef& def, const ConfigRepository& repository);
    static void PopulateMissileDef(const Runtime::Value& record, MissileDef& def, const ConfigRepository& repository);
    static void PopulateFeature(const Runtime::Value& record, SkillDef& def);
    static void PopulateFeatureDef(const Runtime::Value& record, WeaponFeatureDef& def);
};

// Reads the records of amulets.
class JsonActiveSkillHelper {
public:
    using ActiveSkillDef = Model::Skills::Heroic::Active::ActiveSkillDef;

    static ActiveSkillDef MakeSkillDef(const Runtime::Value& record, const ConfigRepository& repository);
};

}  // namespace Korvath::Game::Config
