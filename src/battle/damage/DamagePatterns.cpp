/*
 * Picks the creatures that an area, a cone or a chain reaches and sends one DamageInstance for
 * each through DamageController::DamageAfterOnHit. The shapes differ in how they ask the object
 * locator; the hits themselves all go through DamageCreatures. The returned list is the one the
 * locator gave, less the first link for a chain, so it can name creatures that were skipped.
 * Knockback is no damage: it is queued as a timed effect on the target.
 */
#include "battle/damage/DamagePatterns.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/ObjectLocator.h"
#include "battle/damage/DamageController.h"
#include "battle/effects/TemporalEffects.h"
#include "game/run/GameContext.h"
#include "scene/CreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Damage {

using Drund::Agents::AiCreature;
using Drund::Agents::Creature;
using Drund::Agents::Hero;
using ::Engine::Physics::DVector3;
using Game::GameContext;

DamagePatterns::Creatures DamagePatterns::Area(Creature* source, const DVector3& pos, int32_t damage, float radius,
                                               DamageElement element, Skill* sourceSkill, bool canHeadshot) {
    auto& ctx = *GameRegister::Get<GameContext>();
    // Without a source both casts give null, so the hit counts as not the hero's.
    const bool fromHero = dynamic_cast<Hero*>(source) || dynamic_cast<Agents::PetCreature*>(source);
    Creatures targets = ctx.objectLocator->GetCreaturesInRadius(pos, radius, fromHero);
    DamageCreatures(ctx, source, targets, damage, DamageType::Area, element, sourceSkill, canHeadshot);
    return targets;
}

DamagePatterns::Creatures DamagePatterns::Cone(Creature& source, const DVector3&, const DVector3& direction,
                                               int32_t damage, float radius, float angle, Skill* sourceSkill,
                                               bool canHeadshot) {
    auto& ctx = *GameRegister::Get<GameContext>();
    // The cone opens at the source itself, whatever position was passed.
    Creatures targets = ctx.objectLocator->GetAiCreaturesInCone(source.pos, radius, direction, angle);
    DamageCreatures(ctx, &source, targets, damage, DamageType::Melee, DamageElement::Physical, sourceSkill,
                    canHeadshot);
    return targets;
}

DamagePatterns::Creatures DamagePatterns::Chain(AiCreature& aiCreature, int32_t damage, int32_t jumps,
                                                float jumpDistance, bool canHeadshot) {
    auto& ctx = *GameRegister::Get<GameContext>();
    std::vector<AiCreature*> chain;
    ctx.objectLocator->GetChainNeighbors(aiCreature, jumps, jumpDistance, chain);
    // Leaves out the first entry, so GetChainNeighbors must have put at least one there.
    Creatures targets(chain.begin() + 1, chain.end());
    DamageCreatures(ctx, nullptr, targets, damage, DamageType::Dot, DamageElement::Energy, nullptr, canHeadshot);
    return targets;
}

void DamagePatterns::DamageCreatures(GameContext& ctx, Creature* source, const Creatures& targets, int32_t damage,
                                     DamageType damageType, DamageElement element, Skill* sourceSkill,
                                     bool canHeadshot) {
    for (Creature* target : targets) {
        if (!ctx.worldScene->GetBehaviour<::Client::Engine::CreatureBehaviour>(*target)) continue;
        // Filled by position, so the order must match the fields of DamageInstance; isCrit and
        // missed keep their false.
        DamageController::DamageAfterOnHit({damageType, element, source, sourceSkill, target, damage}, canHeadshot);
    }
}

void DamageEffects::Knockback(Creature& target, DVector3 pushVec) {
    const auto* monster = dynamic_cast<const AiCreature*>(&target);
    // pushVec is a copy, so the caller's vector keeps its length. Whoever isn't an AiCreature
    // takes the full push.
    pushVec.Scale(monster ? monster->def->knockbackFactor : 1);
    target.effects->Add(std::make_shared<Effects::KnockbackEffect>(pushVec));
}

void DamageEffects::KnockbackFromSource(Creature& target, const Creature& source, float power) {
    DVector3 away = target.pos - source.pos;
    // Leaves power to set the strength: power 3 against a factor of 0.5 gives a push of 1.5.
    away.SafeNormalize();
    Knockback(target, away.Scale(power));
}

}  // namespace Korvath::Model::Damage
