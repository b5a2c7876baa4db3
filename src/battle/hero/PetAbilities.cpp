#include "battle/Hero.h"
#include "battle/hero/Abilities.h"
#include "data/HeroParams.h"
#include "data/Progress.h"

// The pet takes them on when it is made, at the next stage at the latest.
namespace Korvath::Model::Agents::Abilities {

void PetAbilities::ApplyPetDamageBoost(const AbilityResource& a, Hero& h) {
    h.petParams->damageModifier += a.value * 0.001f;
}

void PetAbilities::ApplyPetAttackSpeed(const AbilityResource& a, Hero& h) {
    h.petParams->attackSpeedBonus += a.value * 0.01f;
}

void PetAbilities::ApplyPetCritChance(const AbilityResource& a, Hero& h) { h.petParams->critChance += a.value * 0.01f; }

void PetAbilities::ApplyPetProjectilesBlock(const AbilityResource&, Hero& h) {
    h.petParams->canBlockProjectiles = true;
}

}  // namespace Korvath::Model::Agents::Abilities
