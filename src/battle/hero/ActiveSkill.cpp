/*
 * Gates the amulet's attack: Start fires it only with a full charge and a target, and a missing
 * target costs no charge.
 */
#include "battle/hero/ActiveSkill.h"

#include "battle/Hero.h"
#include "data/HeroParams.h"
#include "runtime/base/Numbers.h"
#include "scene/FloatingText.h"
#include "scene/HeroBehaviour.h"

namespace Korvath::Model::Skills::Heroic::Active {

const CustomParams<ActiveSkill> ActiveSkill::PARAMS{{"damageModifier", &ActiveSkill::damageModifier}};

ActiveSkill::ActiveSkill(const ActiveSkillDef& def, Hero& owner)
    : def(def), owner(owner), charge(def.requiredCharge, 0, 0) {
    PARAMS.Read(def.customParams, *this);
}

void ActiveSkill::Start() {
    if (!IsCharged()) return;
    if (!owner.target) {
        if (owner.behaviour && owner.behaviour->floatingText) owner.behaviour->floatingText->ShowNoAbilityTarget();
        return;
    }
    // The charge is spent before Execute, so charge gained during the attack counts towards the
    // next one.
    SetCharge(0);
    Execute();
}

int32_t ActiveSkill::GetDamage() const {
    return Runtime::toInt(damageModifier * static_cast<float>(owner.heroParams->GetTotalDamage()));
}

}  // namespace Korvath::Model::Skills::Heroic::Active
