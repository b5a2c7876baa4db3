/*
 * Names a creature from its text and id, gives it an empty set of effects, and keeps its immunity
 * as bits, one for each reason.
 */
#include "battle/Creature.h"

#include "battle/effects/Effects.h"
#include "runtime/scene/SceneObject.h"
#include "scene/CreatureBehaviour.h"

namespace Drund::Agents {

Creature::Creature(int32_t id, const std::string& name)
    : Agent(id), name(name + std::to_string(id)), effects(std::make_unique<::Korvath::Model::Effects::Effects>()) {}

Creature::~Creature() = default;

Creature::DVector3 Creature::GetBarrelPoint() const {
    if (!behaviour || !behaviour->barrelPoint) return pos;
    return behaviour->barrelPoint->position();
}

void Creature::SetImmune(Immunity reason, bool on) {
    const auto bit = static_cast<uint8_t>(reason);
    // With Effect and Skill set the bits are 5; taking Effect away leaves 4, still immune.
    immunities = static_cast<uint8_t>(on ? immunities | bit : immunities & ~bit);
}

}  // namespace Drund::Agents
