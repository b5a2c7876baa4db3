/*
 * Gives the hero's hits, kills and circling spheres their elemental effects. Shots put an effect
 * or a chain bolt on what he strikes with and change the look of the weapon; spheres are scene
 * objects already below the hero, which are filled with damage and then switched on. Damage is
 * worked out when the ability is taken, so later changes of the parameters do not reach the
 * numbers already handed out. A missing weapon or sphere is passed over quietly.
 */
#include <memory>
#include <string>

#include "battle/Hero.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/Abilities.h"
#include "battle/hero/AbilityDamage.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "battle/missiles/MissileComponents.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/visuals/CollisionHandlers.h"
#include "scene/visuals/HeroEffects.h"

namespace Korvath::Model::Agents::Abilities {

using Damage::DamageElement;
using Effects::BurnEffect;
using Effects::FreezeEffect;
using Effects::PoisonEffect;
using Game::Scene::Effects::EffectOnCollision;
using Game::Scene::Effects::ShockOnCollision;

namespace {

constexpr float EXPLOSION_RADIUS = 3;

// Three quarters of the base damage, raised by the sphere bonus: 100 with a bonus of 0.2 gives 100
// * 0.75 * 1.2 = 90.
int32_t SphereDamage(const HeroParams& params) {
    const double damage = params.GetBaseDamage() * 0.75 * (1 + static_cast<double>(params.sphereDamageBonus));
    return Runtime::toInt(Runtime::roundEven(damage));
}

std::shared_ptr<BurnEffect> Burn(const AbilityResource& a, const Hero& h) {
    const HeroParams& params = *h.heroParams;
    return std::make_shared<BurnEffect>(AbilityDamage(a, params), params.elementalBonus, params.fireDamageModifier);
}

std::shared_ptr<PoisonEffect> Poison(const AbilityResource& a, const Hero& h) {
    const HeroParams& params = *h.heroParams;
    return std::make_shared<PoisonEffect>(AbilityDamage(a, params), params.elementalBonus, params.poisonDamageModifier);
}

// How his strikes look and sound from now on; an empty name leaves what was.
void ShowOnWeapon(Hero& h, const std::string& hitVfx, const std::string& hitSfx, const std::string& trail) {
    auto* weapon = h.HeroWeapon();
    if (!weapon) return;
    if (!hitVfx.empty()) weapon->SetHitVfx(hitVfx);
    if (!hitSfx.empty()) weapon->SetHitSfx(hitSfx);
    // Set without a test for an empty name, since each caller here passes a trail.
    weapon->SetTrail(trail);
}

using Sphere = Runtime::Ref<Runtime::SceneObject> Game::Scene::Effects::HeroEffects::*;

// The pointer to member chooses which sphere is meant, so one function serves all elements. Null
// when the hero has no effects object or that sphere is not set.
Runtime::SceneObject* SphereOf(const Hero& h, Sphere sphere) {
    const auto& effects = h.HeroBehaviour()->heroEffects;
    return effects ? ((*effects).*sphere).get() : nullptr;
}

void LightSpheres(Hero& h, Sphere sphere, const std::shared_ptr<Effects::TemporalEffect>& effect,
                  DamageElement element) {
    Runtime::SceneObject* root = SphereOf(h, sphere);
    if (!root) return;
    for (auto* ball : root->allBelow<EffectOnCollision>(true)) {
        // All balls of a sphere share this one effect object; a change to it would show in each of
        // them.
        ball->effect = effect;
        ball->baseDamage = SphereDamage(*h.heroParams);
        ball->damageElement = element;
        ball->source = &h;
    }
    // Switched on last, so that no ball can touch an enemy before it has its damage and source.
    root->setActive(true);
}

}  // namespace

void EffectAbilities::ApplyFireShots(const AbilityResource& a, Hero& h) {
    h.effectsOnHit.push_back(Burn(a, h));
    ShowOnWeapon(h, "HitFire", "FireHit", "AttackFire");
}

void EffectAbilities::ApplyPoisonShots(const AbilityResource& a, Hero& h) {
    h.effectsOnHit.push_back(Poison(a, h));
    ShowOnWeapon(h, "HitPoison", "", "AttackPoison");
}

void EffectAbilities::ApplyEnergyShots(const AbilityResource& a, Hero& h) {
    const int32_t damage = AbilityDamage(a, *h.heroParams);
    // A ranged weapon holds a single bolt damage, which a second pick replaces. A melee weapon
    // collects components, so there a second pick adds another bolt.
    if (auto* weapon = h.RangedWeapon()) weapon->chainBoltDamage = damage;
    if (auto* weapon = h.MeleeWeapon())
        weapon->onHitComponents.push_back(std::make_shared<Missiles::ChainBolt>(damage));
    ShowOnWeapon(h, "HitShock", "ElectricHit", "AttackShock");
}

void EffectAbilities::ApplyFrostShots(const AbilityResource& a, Hero& h) {
    // The value goes to the effect as it stands, not through AbilityDamage as with fire and
    // poison.
    h.effectsOnHit.push_back(std::make_shared<FreezeEffect>(a.value));
    ShowOnWeapon(h, "", "IceHit", "AttackIce");
}

void EffectAbilities::ApplyExplodeOnKill(const AbilityResource& a, Hero& h) {
    const int32_t damage = AbilityDamage(a, *h.heroParams);
    // The damage is copied but the hero is held by reference. The action is stored with that same
    // hero, so it must not be moved to a list that outlives him.
    h.actionsOnKill.push_back([damage, &h](auto& hero, auto& killed) {
        // The killed one's creature may already be gone, and without its position there is no
        // centre for the blast.
        if (!killed.creature) return;
        Damage::DamagePatterns::Area(&h, killed.creature->pos, damage, EXPLOSION_RADIUS, DamageElement::Fire, nullptr,
                                     false);
        if (hero.skillEffects) hero.skillEffects->Explosion(killed.object(), EXPLOSION_RADIUS);
    });
}

void EffectAbilities::ApplyShields(const AbilityResource&, Hero& h) {
    const auto& effects = h.HeroBehaviour()->heroEffects;
    if (effects && effects->shields) effects->shields->setActive(true);
}

void EffectAbilities::ApplyEnergySpheres(const AbilityResource& a, Hero& h) {
    Runtime::SceneObject* root = SphereOf(h, &Game::Scene::Effects::HeroEffects::energySphere);
    if (!root) return;
    // These balls are of another type than those LightSpheres looks for: they carry chain damage
    // instead of an effect and an element, hence the separate loop.
    for (auto* ball : root->allBelow<ShockOnCollision>(true)) {
        ball->baseDamage = SphereDamage(*h.heroParams);
        // Two separate figures: the touch itself uses the sphere formula, the chain the ability's
        // own damage.
        ball->chainDamage = AbilityDamage(a, *h.heroParams);
        ball->source = &h;
    }
    root->setActive(true);
}

void EffectAbilities::ApplyFireSpheres(const AbilityResource& a, Hero& h) {
    // The burn is made even when the hero has no such sphere; LightSpheres then drops it unused.
    LightSpheres(h, &Game::Scene::Effects::HeroEffects::fireSphere, Burn(a, h), DamageElement::Fire);
}

void EffectAbilities::ApplyFrostSpheres(const AbilityResource& a, Hero& h) {
    LightSpheres(h, &Game::Scene::Effects::HeroEffects::iceSphere, std::make_shared<FreezeEffect>(a.value),
                 DamageElement::Frost);
}

void EffectAbilities::ApplyPoisonSpheres(const AbilityResource& a, Hero& h) {
    LightSpheres(h, &Game::Scene::Effects::HeroEffects::poisonSphere, Poison(a, h), DamageElement::Poison);
}

void EffectAbilities::ApplyInvulnerability(const AbilityResource& a, Hero& h) {
    // Added once to the hero's own effects, which from then on keep it; nothing here switches it
    // off.
    h.effects->Add(std::make_shared<Effects::PeriodicImmunityEffect>(a.value));
}

}  // namespace Korvath::Model::Agents::Abilities
