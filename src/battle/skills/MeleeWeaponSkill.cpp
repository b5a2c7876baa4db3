/*
 * Deals a blow to the owner's target, or to a whole cone when a cleave angle is set. PerformAttack
 * measures the distance anew when the blow falls and shows a miss if the target has got away.
 * Otherwise ApplyDamage deals the damage first, then pushes each victim back if knockback is set
 * and reports him to OnDamage.
 */
#include "battle/skills/MeleeWeaponSkill.h"

#include <cmath>

#include "battle/Creature.h"
#include "battle/damage/DamagePatterns.h"
#include "data/Enums.h"
#include "scene/CreatureBehaviour.h"
#include "scene/FloatingText.h"

namespace Korvath::Model::Skills {

const CustomParams<MeleeWeaponSkill> MeleeWeaponSkill::PARAMS{
    WeaponSkill::PARAMS,
    {{"cleaveAngle", &MeleeWeaponSkill::cleaveAngle}, {"knockback", &MeleeWeaponSkill::knockback}}};

MeleeWeaponSkill::MeleeWeaponSkill(const SkillDef& def, Creature& owner) : WeaponSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
}

MeleeWeaponSkill::DVector3 MeleeWeaponSkill::GetTargetPosition() const {
    return owner.target ? owner.target->pos : DVector3::Zero;
}

void MeleeWeaponSkill::PerformAttack() {
    if (!owner.target || !owner.target->behaviour) return;
    // A range of 1 and a target radius of 0.5 give a reach of 1.5 * 1.6 = 2.4, so a squared
    // distance above 5.76 is a miss.
    const float reach = (range + owner.target->radius) * MaxRangeModifier;
    if (owner.target->pos.SqrDistance(owner.pos) > reach * reach) {
        if (owner.behaviour) owner.behaviour->floatingText->ShowMiss();
        return;
    }
    PlaySound(SoundKey::Attack);
    ApplyDamage(*owner.target);
}

void MeleeWeaponSkill::ApplyDamage(Creature& target) {
    // Holds the target for the single hit. A cleave replaces the list with what Cone returns, so
    // knockback and OnDamage then go by that list alone.
    std::vector<Creature*> victims{&target};
    if (std::isnan(cleaveAngle))
        HitTarget(GetDamage(), true);
    else
        victims = Damage::DamagePatterns::Cone(owner, target.pos, target.pos - owner.pos, GetDamage(),
                                               range + CleaveRangeAdjust, cleaveAngle, this, true);
    for (Creature* victim : victims) {
        if (!std::isnan(knockback)) Damage::DamageEffects::KnockbackFromSource(*victim, owner, knockback);
        OnDamage(*victim);
    }
}

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::MeleeWeaponSkill>;
