#pragma once

#include "battle/skills/WeaponSkill.h"

namespace Korvath::Model::Skills {

// Strikes the target in reach; with a cleave angle all monsters there.
class MeleeWeaponSkill : public Drund::Skills::WeaponSkill {
public:
    static constexpr float MaxRangeModifier = 1.6f;  // how far the target may have gone since the blow began
    static constexpr float CleaveRangeAdjust = 0.6f;
    static const CustomParams<MeleeWeaponSkill> PARAMS;

    MeleeWeaponSkill(const SkillDef& def, Creature& owner);

    void PerformAttack() override;
    DVector3 GetTargetPosition() const override;  // zero without a target
    virtual void OnDamage(Creature& /*victim*/) {}

    float cleaveAngle = NOT_SET;  // degrees

private:
    void ApplyDamage(Creature& target);

    float knockback = NOT_SET;
};

}  // namespace Korvath::Model::Skills
