#pragma once

#include <string>

#include "battle/damage/DamageElement.h"

namespace Drund::Agents {
class AiCreature;
class Creature;
class Hero;
}  // namespace Drund::Agents
namespace Drund::Skills {
class CreatureSkill;
struct SkillDef;
}  // namespace Drund::Skills
namespace Korvath::Model::Agents {
class PetCreature;
}

namespace Korvath::Model::Damage {

// One hit: the raw value on its way in, the final one afterwards.
struct DamageInstance {
    Drund::Agents::Hero* SourceHero() const;
    Agents::PetCreature* SourcePet() const;
    Drund::Agents::AiCreature* SourceAiCreature() const;  // a pet is one too
    const Drund::Skills::SkillDef* SourceSkillDef() const;
    std::string ToString() const;

    DamageType damageType = DamageType::Melee;
    DamageElement element = DamageElement::Physical;
    Drund::Agents::Creature* source = nullptr;  // none for burns, poison, chains and hazards
    Drund::Skills::CreatureSkill* sourceSkill = nullptr;
    Drund::Agents::Creature* target = nullptr;
    int32_t value = 0;
    bool isCrit = false;
    bool missed = false;
};

// What the hero's listeners add to one hit of his.
struct DamageModifiers {
    bool isHeadshot = false;
    float damageBonusIncrease = 0;
    float critBonusIncrease = 0;
    float critChanceIncrease = 0;
};

}  // namespace Korvath::Model::Damage
