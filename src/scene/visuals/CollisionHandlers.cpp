/*
 * Reacts to touches and strikes in the scene: shields destroy missiles, and the other handlers
 * hurt monsters. AiCreatureCollisionHandler finds the monster behind the touched object, plays
 * picture and sound, and then passes the monster to the HandleCollision of the derived class. That
 * one deals the direct damage first and adds its timed effect or its chain afterwards. Damage,
 * source and effect are plain fields that must be filled before the first touch.
 */
#include "scene/visuals/CollisionHandlers.h"

#include "battle/AiCreature.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/Effects.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/sound/Audio.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Vfx.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Game::Scene::Effects {

using ::Client::Engine::MissileBehaviour;
using Model::Damage::DamageController;
using Model::Damage::DamageElement;
using Model::Damage::DamagePatterns;
using Model::Damage::DamageType;

namespace {

void hit(Drund::Agents::AiCreature& creature, int32_t damage, DamageElement element, Drund::Agents::Creature* source) {
    // A handler whose damage was left at 0 still plays its effects, but deals no direct damage.
    if (damage <= 0) return;
    DamageController::CreatureDamage(
        {.damageType = DamageType::Ranged, .element = element, .source = source, .target = &creature, .value = damage},
        false);
}

}  // namespace

void MissileShield::Handle(Runtime::SceneObject& other) {
    const auto* parent = other.parent();
    auto* missile = other.get<MissileBehaviour>();
    // The object that was touched may be a child of the missile, so its parent is asked second.
    // Nothing further up is searched.
    if (!missile && parent) missile = parent->get<MissileBehaviour>();
    if (missile) return missile->DestroyMissile();
    Runtime::Console::warning("MissileShield couldn't find MissileBehaviour on " + other.name() + " or on its parent " +
                              (parent ? parent->name() : "") + "!");
}

void AiCreatureCollisionHandler::describe(Runtime::Fields& fields) {
    fields.value("collisionFx", collisionFx);
    fields.value("soundFx", soundFx);
}

void AiCreatureCollisionHandler::Handle(Runtime::SceneObject& other) {
    const auto* view = other.get<::Client::Engine::Behaviours::AiCreatureBehaviour>();
    // Whatever is no monster, or has no creature attached yet, passes without picture, sound or
    // damage.
    if (!view || !view->aiCreature) return;
    if (collisionFx) Vfx::PlayFromPool(Runtime::templateName(*collisionFx), other.position(), other.parent(), 0);
    Runtime::Audio::playAt(soundFx, other);
    HandleCollision(*view->aiCreature);
}

void EffectOnCollision::HandleCollision(Drund::Agents::AiCreature& creature) {
    hit(creature, baseDamage, damageElement, source);
    // A missing effect is reported only after the hit, so the damage counts either way.
    if (effect)
        creature.effects->AddClone(*effect);
    else
        Runtime::Console::error("Effect is not set on EffectOnCollision before activation!");
}

void ShockOnCollision::HandleCollision(Drund::Agents::AiCreature& creature) {
    constexpr int32_t JUMPS = 3;
    constexpr float JUMP_DISTANCE = 4;
    hit(creature, baseDamage, DamageElement::Energy, source);
    DamagePatterns::Creatures shocked = DamagePatterns::Chain(creature, chainDamage, JUMPS, JUMP_DISTANCE, false);
    // The creature that was touched goes to the front, so the drawn chain starts at it and runs on
    // to the others in the order of the list.
    shocked.insert(shocked.begin(), &creature);
    std::vector<Runtime::SceneObject*> places;
    // Creatures without a behaviour have no place in the scene; the chain is drawn past them,
    // though Chain was not told to leave them out.
    for (const auto* each : shocked)
        if (each->behaviour) places.push_back(&each->behaviour->object());
    Vfx::PlayChainVfx("HitShockConnect", places);
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::MissileShield>;
template struct Runtime::Registered<Korvath::Game::Scene::Effects::EffectOnCollision>;
template struct Runtime::Registered<Korvath::Game::Scene::Effects::ShockOnCollision>;
