/*
 * Holds what one missile carries: its damage, owner, movement, components and the skills kept for
 * its destruction. The constructor takes speed and maxLifetime from the definition, while owner,
 * ownerSkill, movement and target start out null and are filled through the public fields.
 */
#pragma once

#include <memory>
#include <vector>

#include "battle/Agent.h"
#include "battle/Components.h"
#include "battle/damage/DamageElement.h"

namespace Drund::Skills {
class CreatureSkill;
struct SkillDef;
}  // namespace Drund::Skills
namespace Korvath::Game::Movement {
class MissileMovement;
}
namespace Korvath::Model::Agents::Missiles {
class MissileComponent;
}
namespace Korvath::Model::Skills {
struct MissileDef;
}

namespace Drund::Agents {

class Creature;

class Missile : public Agent {
public:
    using MissileDef = ::Korvath::Model::Skills::MissileDef;

    Missile(int32_t id, const MissileDef& def, int32_t damage);
    ~Missile() override;

    const Skills::SkillDef* OwnerSkillDef() const;
    float GetLifetimeAdjustment() const;

    // Neither owned nor copied, so the definition must outlive the missile.
    const MissileDef* def;
    int32_t damage;
    ::Korvath::Model::Damage::DamageElement element = ::Korvath::Model::Damage::DamageElement::Physical;
    Agent* owner = nullptr;
    // May be null, and OwnerSkillDef then answers null as well.
    Skills::CreatureSkill* ownerSkill = nullptr;
    bool ownerIsHero = false;
    bool ignoresWalls = false;
    float damageFactor = 1;
    // Starts as the definition's value without the adjustment, which GetLifetimeAdjustment gives
    // separately.
    float maxLifetime;
    int32_t hitCount = 0;
    std::unique_ptr<::Korvath::Game::Movement::MissileMovement> movement;
    // Borrowed, like owner and ownerSkill; movement and skillsOnDestroy are owned and die with the
    // missile.
    Creature* target = nullptr;
    ::Korvath::Model::Components<::Korvath::Model::Agents::Missiles::MissileComponent> components;
    std::vector<std::unique_ptr<Skills::CreatureSkill>> skillsOnDestroy;
};

}  // namespace Drund::Agents
