/*
 * Offers hits that reach a whole group, and pushes that move a single creature. Callers choose a
 * shape, and the lists they get back hold plain pointers that own nothing.
 */
#pragma once

#include <vector>

#include "battle/DVector3.h"
#include "battle/damage/DamageInstance.h"

namespace Korvath::Game {
class GameContext;
}

namespace Korvath::Model::Damage {

// Hits on several creatures at once. Each gives back whom it aimed at.
class DamagePatterns {
public:
    using Creature = Drund::Agents::Creature;
    using Skill = Drund::Skills::CreatureSkill;
    using Creatures = std::vector<Creature*>;
    using DVector3 = ::Engine::Physics::DVector3;

    // From the hero's side it hits monsters, from any other the hero.
    static Creatures Area(Creature* source, const DVector3& pos, int32_t damage, float radius, DamageElement element,
                          Skill* sourceSkill, bool canHeadshot);
    static Creatures Cone(Creature& source, const DVector3& pos, const DVector3& direction, int32_t damage,
                          float radius, float angle, Skill* sourceSkill, bool canHeadshot);
    // These hits carry no source and no skill, so they can't be traced to whoever set off the
    // chain.
    static Creatures Chain(Drund::Agents::AiCreature& aiCreature, int32_t damage, int32_t jumps, float jumpDistance,
                           bool canHeadshot);
    // Deals the same raw damage to each target that has a behaviour in the scene, and passes over
    // the rest.
    static void DamageCreatures(Game::GameContext& ctx, Creature* source, const Creatures& targets, int32_t damage,
                                DamageType damageType, DamageElement element, Skill* sourceSkill, bool canHeadshot);
};

class DamageEffects {
public:
    // Takes effect when the target's effects are next updated.
    static void Knockback(Drund::Agents::Creature& target, ::Engine::Physics::DVector3 pushVec);
    static void KnockbackFromSource(Drund::Agents::Creature& target, const Drund::Agents::Creature& source,
                                    float power);
};

}  // namespace Korvath::Model::Damage
