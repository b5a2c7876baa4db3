/*
 * Derives the final damage and healing numbers from the parameter fields on each call and stores
 * nothing.
 */
#include "data/HeroParams.h"

#include "runtime/base/Numbers.h"

namespace Korvath::Model::Agents {

using Runtime::roundEven;
using Runtime::toInt;

// Set in the body because these fields belong to the base struct.
HeroParams::HeroParams() {
    namespace Base = Settings::DefaultPlayerSettings;
    maxHp = Base::BaseHp;
    moveSpeed = Base::BaseMovementSpeed;
    baseDamage = Base::BaseAttack;
    attackSpeed = Base::BaseAttackSpeed;
}

// Halves go to the even neighbour: 1.5 times 3 is 4.5 and gives 4.
int32_t HeroParams::GetTotalDamage() const {
    const float damage = damageModifier * static_cast<float>(weaponDamage + baseDamage);
    return toInt(roundEven(static_cast<double>(damage)));
}

// Scales the already rounded damage: 10 with rageBonus 2 at hpRate 0.5 gives 15.
int32_t HeroParams::GetTotalDamage(float hpRate) const {
    return toInt(GetMissingHealthBonus(hpRate, rageBonus) * static_cast<float>(GetTotalDamage()));
}

int32_t HeroParams::GetCombatHeal() const { return toInt(healBonus * static_cast<float>(combatHeal)); }
int32_t HeroParams::GetLevelUpHeal() const { return toInt(healBonus * static_cast<float>(levelUpHeal)); }

int32_t PetParams::GetTotalDamage() const {
    return toInt(roundEven(static_cast<double>(damageModifier * static_cast<float>(baseDamage))));
}

}  // namespace Korvath::Model::Agents
