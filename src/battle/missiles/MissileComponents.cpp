/*
 * Decides what becomes of a missile after it touches a wall or a creature, and what else happens
 * to the creature. A component keeps the missile going by setting its active flag to true; one
 * that returns early leaves the flag as it was. Counters such as the bounces left are kept in the
 * component and run down as it acts.
 */
#include "battle/missiles/MissileComponents.h"

#include <cmath>

#include "battle/AiCreature.h"
#include "battle/Missile.h"
#include "battle/ObjectLocator.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/Effects.h"
#include "battle/skills/SkillDef.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/scene/SceneObject.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/Vfx.h"
#include "scene/missiles/MissileBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Agents::Missiles {

using Client::Engine::CreatureBehaviour;
using Client::Engine::HeroBehaviour;
using Common::SoundGroupEx;
using Common::SoundKey;
using Drund::Agents::AiCreature;
using Game::GameContext;

void Bounce::OnObstacleCollision(Missile& missile) {
    const bool counts = missile.lifetime > lastColTime + CollisionTimeAllowance;
    // A spent component still forgives a touch that follows a counted bounce within the allowance.
    // With one bounce, walls at lifetimes 0.50 and 0.55 both keep the missile going and the second
    // is free, while one at 0.70 returns here. A lastColTime of 0 means nothing was counted yet,
    // so there is nothing to forgive.
    if (bounces < 1 && (counts || lastColTime == 0)) return;
    if (counts) {
        --bounces;
        lastColTime = missile.lifetime;
        missile.damageFactor *= obstacleCollisionDamageFactor;
    }
    missile.active = true;
    SoundGroupEx::PlaySound(missile.OwnerSkillDef(), SoundKey::HitWall, nullptr, &missile);
}

void Pierce::OnCreatureCollision(MissileView* missile, CreatureView&) {
    if (missile) missile->missile->active = true;
}

void Ricochet::OnCreatureCollision(MissileView* missile, CreatureView& target) {
    const auto* hit = dynamic_cast<AiCreature*>(target.creature);
    if (ricochets == 0 || !missile || missile->missile->target || !hit) return;
    const auto& ctx = *GameRegister::Get<GameContext>();
    const AiCreature* next =
        ctx.objectLocator->GetNearestNeighbor(*hit, Levels::ObjectLocator::DefaultMaxLookupDistance);
    const auto* nextView = next ? ctx.worldScene->GetBehaviour<CreatureBehaviour>(*next) : nullptr;
    if (!nextView) return;
    // Paid once a next creature with a view is found, so a hit with no neighbor in reach costs
    // nothing.
    --ricochets;
    Runtime::Vector3 way = nextView->object().position() - missile->object().position();
    way.y = 0;  // missiles fly level: a share of height would only slow them down
    // With both views over the same spot there is no way to normalize, and the old direction
    // stays.
    if (!way.isZero()) missile->missile->direction = way.normalized();
    missile->missile->active = true;
}

void ChainBolt::OnCreatureCollision(MissileView*, CreatureView& target) {
    if (auto* hit = dynamic_cast<AiCreature*>(target.creature)) Strike(*hit, damage, jumps);
}

void ChainBolt::Strike(AiCreature& first, int32_t damage, int32_t jumps) {
    auto struck = Damage::DamagePatterns::Chain(first, damage, jumps, JumpDistance, false);
    // Chain's result gets the first creature put in front, so that the drawn path starts there.
    struck.insert(struck.begin(), &first);
    const auto& scene = *GameRegister::Get<GameContext>()->worldScene;
    std::vector<Runtime::SceneObject*> path;
    for (const auto* creature : struck)
        if (const auto* view = scene.GetBehaviour<CreatureBehaviour>(*creature)) path.push_back(&view->object());
    Game::Scene::Vfx::PlayChainVfx("HitShockConnect", path);
}

void Knockback::OnCreatureCollision(MissileView* missile, CreatureView& target) {
    if (!missile || !target.creature) return;
    const Missile& flying = *missile->missile;
    // NaN stands for a definition without knockback, and would spoil the push if it were
    // multiplied in.
    if (flying.hitCount != 1 || std::isnan(flying.def->knockback)) return;
    Damage::DamageEffects::Knockback(*target.creature, flying.direction * flying.def->knockback);
}

// Actions need a hero but run even if the target has no creature; effects need the creature but no
// hero. Both lists are held by reference, so they must outlive this component.
void EffectPlacer::OnCreatureCollision(MissileView*, CreatureView& target) {
    const auto& player = GameRegister::Get<GameContext>()->playerObject;
    if (auto* hero = player ? player->get<HeroBehaviour>() : nullptr)
        for (const auto& action : actions) action(*hero, target);
    if (!target.creature) return;
    for (const auto& effect : effects) target.creature->effects->AddClone(*effect);
}

}  // namespace Korvath::Model::Agents::Missiles
