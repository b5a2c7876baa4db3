#pragma once

#include <cstdint>

namespace Korvath::Model::Agents {

// What every creature fights with.
struct CombatParams {
    int32_t maxHp = 0;
    float moveSpeed = 0;
    int32_t baseDamage = 0;
    float damageModifier = 1;
    float attackSpeed = 1;  // attacks a second
    float attackSpeedBonus = 1;
    float skillDurationModifier = 1;
    float missileSpeedModifier = 1;
    int32_t block = 0;  // taken off a hit while moving, at most half of it

    float GetAttackSpeed() const { return attackSpeed * attackSpeedBonus; }
};

}  // namespace Korvath::Model::Agents
