#pragma once

#include <memory>

#include "data/CombatParams.h"
#include "services/DefaultPlayerSettings.h"

namespace Korvath::Model::Agents {

// What the current hero fights with, made of talents and equipment. Numbers are exact: single precision, one operation
// at a time. A change of equipment makes a new object, so who keeps one keeps the old numbers.
struct HeroParams : CombatParams {
    HeroParams();

    int32_t combatHeal = Settings::DefaultPlayerSettings::BaseCombatHeal;
    int32_t levelUpHeal = 0;
    float healBonus = 1;
    int32_t weaponDamage = 0;
    float collisionDamageReduction = 0;
    float missileDamageReduction = 0;
    float generalDamageReduction = 0;
    float bossDamageReduction = 0;
    int32_t generalDamageReductionFixed = 0;
    float dodgeChance = 0;
    float equipBonus = 1;
    float critChance = Settings::DefaultPlayerSettings::BaseCritChance;
    float critBonus = Settings::DefaultPlayerSettings::BaseCritBonus;
    int32_t airBonus = 0;
    int32_t groundBonus = 0;
    int32_t meleeBonus = 0;
    int32_t rangedBonus = 0;
    int32_t elementalBonus = 0;
    float sphereDamageBonus = 0;
    float rageBonus = 1;  // the highest multiplier, at the last hit point
    float coinBonus = 1;
    float xpBonus = 1;
    int32_t maxLevel = Settings::DefaultPlayerSettings::MaxLevel;
    float headshotChance = 0;
    float heartChanceBonus = 0;
    float moveSpeedModifier = 1;
    float bossDamageModifier = 1;
    float fireDamageModifier = 1;
    float frostDamageModifier = 1;
    float energyDamageModifier = 1;
    float poisonDamageModifier = 1;
    float meleeDamageModifier = 1;
    float rangedDamageModifier = 1;

    int32_t GetTotalDamage() const;
    int32_t GetTotalDamage(float hpRate) const;
    int32_t GetBaseDamage() const { return baseDamage + weaponDamage; }
    static float GetMissingHealthBonus(float hpRate, float maxBonus) { return 1 + (1 - hpRate) * (maxBonus - 1); }
    int32_t GetCombatHeal() const;
    int32_t GetLevelUpHeal() const;
    std::shared_ptr<HeroParams> Clone() const { return std::make_shared<HeroParams>(*this); }
};

struct PetParams {
    int32_t baseDamage = 0;
    float damageModifier = 1;
    float critChance = Settings::DefaultPlayerSettings::BaseCritChance;
    float critBonus = Settings::DefaultPlayerSettings::BaseCritBonus;
    float attackSpeed = 1;
    float attackSpeedBonus = 1;
    bool canBlockProjectiles = false;

    int32_t GetTotalDamage() const;
    float GetAttackSpeed() const { return attackSpeed * attackSpeedBonus; }
};

}  // namespace Korvath::Model::Agents
