#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "battle/SoundGroupEx.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Json.h"

namespace Drund::Skills {
struct SkillDef;
}

namespace Korvath::Game::Scene::Effects {

// What a skill shows on its creature while it runs.
enum class CreatureEffectType : int32_t { None, Shields, Incorporeal, Immunity };
constexpr auto enumRows(CreatureEffectType) {
    return std::to_array<Runtime::EnumRow<CreatureEffectType>>({{CreatureEffectType::None, "None"},
                                                                {CreatureEffectType::Shields, "Shields"},
                                                                {CreatureEffectType::Incorporeal, "Incorporeal"},
                                                                {CreatureEffectType::Immunity, "Immunity"}});
}

}  // namespace Korvath::Game::Scene::Effects

namespace Korvath::Model::Skills {

constexpr float NOT_SET = std::numeric_limits<float>::quiet_NaN();

// What a missile skill shoots.
struct MissileDef {
    static constexpr float DefaultMaxLifetime = 5;

    std::string templateName;
    float speed = 0;
    bool ignoresWalls = false;
    bool ignoresBorders = false;
    bool ignoresCreatures = false;
    bool unlimitedHeight = false;
    float damageRadius = NOT_SET;
    float knockback = NOT_SET;
    float maxLifetime = DefaultMaxLifetime;
    bool lifetimeFitsTarget = false;
    float lifetimeAdjustment = 0;
    float gravity = 9.8f;
    bool randomLifetimeAdjustment = false;
    float moveStartDelay = 0;
    bool returning = false;
    std::string templateOnDestroy;
    std::string movementType;
    Runtime::Value movementParams;
    std::vector<std::shared_ptr<const Drund::Skills::SkillDef>> skillsOnDestroy;

    MissileDef Clone() const { return *this; }
};

}  // namespace Korvath::Model::Skills

namespace Korvath::Model::Skills::Heroic::Features {

// What a weapon of EPIC grade or better can do besides.
struct WeaponFeatureDef {
    std::string descriptionKey;
    std::string controllClass;
    std::vector<float> values;  // EPIC first
    Runtime::Value customParams = Runtime::Value::Map();
};

}  // namespace Korvath::Model::Skills::Heroic::Features

namespace Korvath::Model::Skills::Heroic::Active {

// The active skill of an amulet.
struct ActiveSkillDef : Common::ISoundGroup {
    int32_t id = 0;
    int32_t requiredCharge = 0;
    std::string skillType;
    Runtime::Value customParams;

    ActiveSkillDef Clone() const { return *this; }
    std::string ToString() const;
};

}  // namespace Korvath::Model::Skills::Heroic::Active

namespace Drund::Skills {

// A weapon of the hero or an attack of a creature. Classes are named in full; ConfigRepository makes them. Definitions
// are read once, shared, and never change after that.
struct SkillDef : Korvath::Model::Common::ISoundGroup {
    int32_t id = 0;
    std::string name;
    int32_t damage = 125;
    float range = 20;
    std::vector<float> attackTimeStamps;
    float totalTime = 0;
    float cooldownTime = 0;
    bool cooldownOnStart = false;
    bool repeatable = false;
    std::string skillType;
    std::shared_ptr<const Korvath::Model::Skills::MissileDef> missileDef;
    bool aimFollowsTarget = false;
    bool targetHeroByDefault = false;
    Runtime::Value customParams;
    Korvath::Game::Scene::Effects::CreatureEffectType effectType{};
    uint8_t animationTypeId = 0;
    std::shared_ptr<const Korvath::Model::Skills::Heroic::Features::WeaponFeatureDef> weaponFeatureDef;

    SkillDef Clone() const;  // neither repeatable nor with the feature
    std::string ToString() const;
};

}  // namespace Drund::Skills
