/*
 * Sets a missile up from its definition and looks up its owner skill's definition and its lifetime
 * adjustment.
 */
#include "battle/Missile.h"

#include "battle/missiles/MissileComponent.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/SkillDef.h"
#include "runtime/base/Random.h"
#include "scene/missiles/MissileMovement.h"

namespace Drund::Agents {

Missile::Missile(int32_t id, const MissileDef& def, int32_t damage)
    : Agent(id), def(&def), damage(damage), maxLifetime(def.maxLifetime) {
    speed = def.speed;
}

// Defined here, where the headers of the owned types are included, since a unique_ptr cannot
// delete a type that is only declared.
Missile::~Missile() = default;

const Skills::SkillDef* Missile::OwnerSkillDef() const { return ownerSkill ? &ownerSkill->Def() : nullptr; }

float Missile::GetLifetimeAdjustment() const {
    // With the flag set the adjustment is drawn anew on each call, between 0 and the definition's
    // value.
    return def->randomLifetimeAdjustment ? Runtime::Random::range(0, def->lifetimeAdjustment) : def->lifetimeAdjustment;
}

}  // namespace Drund::Agents
