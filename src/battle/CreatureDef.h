#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "battle/CreatureTag.h"
#include "battle/SoundGroupEx.h"
#include "runtime/base/Json.h"

namespace Drund::Skills {
struct SkillDef;
}

namespace Korvath::Model::Agents {

// What a monster or pet is. Definitions are read once, shared, and never change after that.
struct CreatureDef : Common::ISoundGroup {
    using SkillDefs = std::vector<std::shared_ptr<const Drund::Skills::SkillDef>>;

    int32_t id = 0;
    std::string templateName;
    int32_t chapter = 0;  // whose folder holds the template
    float baseHpLevel = 0;
    float effStrengthAddend = 0;
    float maxSpeed = 0;
    float knockbackFactor = 1;
    bool isBoss = false;
    int32_t collisionDamage = 125;
    bool flying = false;
    SkillDefs skillDefs;
    SkillDefs skillsOnDeath;
    SkillDefs passiveSkills;
    SkillDefs collisionSkills;
    int32_t coins = 0;
    float healDrop = 0.05f;
    std::string aiType;  // in full
    Runtime::Value aiParams;
    CreatureTag tags{};

    float EffectiveStrength() const { return baseHpLevel + effStrengthAddend; }
    CreatureDef Clone() const { return *this; }
    std::string ToString() const;
};

}  // namespace Korvath::Model::Agents
