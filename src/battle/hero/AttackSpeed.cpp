/*
 * Adds the bonus before asking for the attack speed, so the weapon, if there is one, gets the
 * raised figure.
 */
#include "battle/hero/AttackSpeed.h"

#include "battle/Hero.h"
#include "battle/skills/WeaponSkill.h"
#include "data/HeroParams.h"

namespace Korvath::Model::Skills::Heroic {

void AddAttackSpeedBonus(Drund::Agents::Hero& hero, float bonus) {
    hero.heroParams->attackSpeedBonus += bonus;
    if (hero.weapon) hero.weapon->ModifySpeed(hero.heroParams->GetAttackSpeed());
}

}  // namespace Korvath::Model::Skills::Heroic
