/*
 * A missile weapon that only a pet can carry: the constructor checks the owner and shares its
 * petParams, from which the damage comes.
 */
#include "battle/skills/PetWeaponSkill.h"

#include "battle/AiCreature.h"
#include "data/Enums.h"
#include "data/HeroParams.h"

namespace Korvath::Model::Skills {

PetWeaponSkill::PetWeaponSkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
    const auto* pet = dynamic_cast<Agents::PetCreature*>(&owner);
    if (!pet) throw Runtime::InvalidCastError("Only a pet can carry a pet's weapon.");
    petParams = pet->petParams;
    SetHitSfx(Common::SoundGroupEx::GetSound(&def, SoundKey::HitTarget));
}

// Asked anew on each call, so it follows later changes to the params.
int32_t PetWeaponSkill::GetDamage() const { return petParams->GetTotalDamage(); }

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PetWeaponSkill>;
