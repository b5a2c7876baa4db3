/*
 * Narrows the plain source pointer of a hit to the kind of creature the caller asks about, and
 * writes a hit out as text. The casts give null both for a hit without a source and for a source
 * of another kind, so callers have to test the result.
 */
#include "battle/damage/DamageInstance.h"

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/SkillDef.h"
#include "runtime/base/Text.h"

namespace Korvath::Model::Damage {

Drund::Agents::Hero* DamageInstance::SourceHero() const { return dynamic_cast<Drund::Agents::Hero*>(source); }
Agents::PetCreature* DamageInstance::SourcePet() const { return dynamic_cast<Agents::PetCreature*>(source); }
Drund::Agents::AiCreature* DamageInstance::SourceAiCreature() const {
    return dynamic_cast<Drund::Agents::AiCreature*>(source);
}
const Drund::Skills::SkillDef* DamageInstance::SourceSkillDef() const {
    return sourceSkill ? &sourceSkill->Def() : nullptr;
}

// Source, skill and target may each be null and then leave an empty text in their place.
std::string DamageInstance::ToString() const {
    return Runtime::format("damageType: {0}, source: {1}, sourceSkill: {2}, target: {3}, value: {4}, isCrit: {5}",
                           Runtime::nameOf(damageType), source ? source->GetName() : "",
                           sourceSkill ? SourceSkillDef()->skillType : "", target ? target->GetName() : "", value,
                           isCrit);
}

}  // namespace Korvath::Model::Damage
