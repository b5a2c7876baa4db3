/*
 * Drives a missile from its launch until its object goes back to the pool. UpdateState ends a
 * missile that has outlived its time, or else moves it, turns it and updates its components.
 * Touches and strikes meet in HandleCollision: a hit clears the active flag, components may set it
 * again, and what stays inactive flies back to the hero or is destroyed. DestroyMissile sets off
 * skills, blast and zone before ReturnObject gives up the object, and Reset clears it for its next
 * use. While the missile pointer is null, updates and collisions do nothing.
 */
#include "scene/missiles/MissileBehaviour.h"

#include <cmath>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/Missile.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/hero/WeaponFeatures.h"
#include "battle/missiles/MissileComponent.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/SkillDef.h"
#include "common/ObjectPool.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Fields.h"
#include "scene/Extenders.h"
#include "scene/HeroBehaviour.h"
#include "scene/Vfx.h"
#include "scene/animation/MissileTrailKeeper.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileMovement.h"
#include "scene/missiles/VerticalMissileMovement.h"
#include "services/GameRegister.h"

namespace Client::Engine {

using Drund::Agents::AiCreature;
using Drund::Agents::Creature;
using Drund::Agents::Hero;
using Drund::Agents::Missile;
using ::Korvath::GameRegister;
using ::Korvath::Game::GameContext;
using ::Korvath::Game::Movement::HomingMovement;
using ::Korvath::Game::Movement::VerticalMissileMovement;
using ::Korvath::Game::Scene::Vfx;
using ::Korvath::Model::Common::SoundGroupEx;
using ::Korvath::Model::Common::SoundKey;
using Runtime::SceneObject;
using Runtime::Vector3;
using Utils::Extenders;
namespace Damage = ::Korvath::Model::Damage;

namespace {

// Seconds of grace: with a maxLifetime of 2 the missile is ended once its lifetime exceeds 2.1.
constexpr float LifetimeAllowance = 0.1f;
// Squared, to compare without a root: 2.25 stands for a distance of 1.5.
constexpr float SqrCaughtDistance = 2.25f;  // a returning missile this near to the hero is back

}  // namespace

MissileBehaviour::MissileBehaviour() = default;
// Defined here because the header knows VerticalMissileMovement by declaration alone, and
// unique_ptr needs the full type to delete it.
MissileBehaviour::~MissileBehaviour() = default;

void MissileBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("missileTransform", missileTransform);
    fields.value("collisionFx", collisionFx);
    fields.value("explosionFx", explosionFx);
    fields.value("spinSpeed", spinSpeed);
    fields.value("spinAxis", spinAxis);
}

void MissileBehaviour::SetAgent(Drund::Agent& value) {
    AgentBehaviour::SetAgent(value);
    // Null if the agent is no Missile. The pointer is a typed view of the same agent, so both are
    // cleared together.
    missile = dynamic_cast<Missile*>(&value);
}

SceneObject& MissileBehaviour::Model() const { return missileTransform ? *missileTransform : object(); }

// Needs a missile with its definition set. It records the state that Reset restores, so it has to
// run before anything moves the model or makes the body kinematic.
void MissileBehaviour::ReInitMissile() {
    originalMissilePos = Model().localPosition();
    vertMovement = std::make_unique<VerticalMissileMovement>(*missile, Model());
    rig = object().get<Runtime::Body>();
    // ReturnToPlayer may switch the body to kinematic, and the next user of a pooled object must
    // not inherit that.
    originalKinematic = rig && rig->kinematic;
    if (auto* pooled = object().get<::Korvath::Utils::PooledObject>())
        returning = pooled->OnReturn.connect({this, &MissileBehaviour::Reset});
    moveStarted = false;
    timeToMoveStart = missile->def->moveStartDelay;
    UpdateRotation(0);  // it may be seen before its first frame
}

void MissileBehaviour::UpdateMaxLifetime(float lifetime) {
    missile->maxLifetime = lifetime;
    vertMovement->UpdateLifetime(lifetime);
}

void MissileBehaviour::UpdateState() {
    if (!missile) return;
    if (missile->lifetime > missile->maxLifetime + LifetimeAllowance) {
        // No hit precedes this end, so the sound is played here. After a collision PlayHitVfx has
        // already done it.
        PlayExploded();
        DestroyMissile();
        return;
    }
    const float dTime = Runtime::Time::delta();
    if (vertMovement) vertMovement->Update(dTime);
    Move(dTime);
    UpdateRotation(dTime);
    for (const auto& [name, component] : missile->components.GetAll()) component->OnUpdate(*missile);
}

void MissileBehaviour::Move(float dTime) {
    // The frame in which the delay runs out still waits. A delay of 0.05 with frames of 0.02
    // leaves 0.03, 0.01 and then -0.01, so the fourth call is the first to move.
    if (timeToMoveStart > 0) {
        timeToMoveStart -= dTime;
        return;
    }
    if (!moveStarted) {
        // Raised before the velocity is taken, so a direction changed by a listener still counts
        // for the launch.
        OnStartMove.raise(*this);
        missile->movement->UpdateVelocity();
        moveStarted = true;
    }
    missile->movement->Update(dTime);
}

void MissileBehaviour::UpdateRotation(float dTime) {
    // Before the start the object faces its direction whatever the movement says. Later a movement
    // that turns the object itself, such as the wave, is left alone.
    if (!moveStarted || !missile->movement->IsUpdatingRotation()) object().setForward(Vector3(missile->direction));
    if (spinSpeed == 0 || !missileTransform) return;
    // The turn is added to the present rotation, so it depends on the frame time: at spinSpeed 2 a
    // frame of 0.02 seconds adds 14.4 degrees.
    const auto turn = Runtime::Rotation::about(spinAxis, dTime * 360 * spinSpeed);
    missileTransform->setLocalRotation(missileTransform->localRotation() * turn);
}

void MissileBehaviour::onTouch(SceneObject& other) {
    // A touch brings no contact point, so a hit effect falls back to the model's position.
    if (missile && missile->active) HandleCollision(other, {});
}

void MissileBehaviour::onStrike(SceneObject& other, const Runtime::Strike& strike) {
    if (missile && missile->active) HandleCollision(other, strike.point);
}

void MissileBehaviour::HandleCollision(SceneObject& other, std::optional<Vector3> contact) {
    if (auto* creature = other.get<CreatureBehaviour>())
        HandleCreatureCollision(*creature);
    else
        HandleObstacleCollision(other, contact);
    // Handling the hit may already have ended the missile, and ReturnObject and Reset both null
    // the pointer.
    if (!missile) return;
    // The target is still null on the way out. ReturnToPlayer sets it to the hero, so a later hit
    // cannot start a second return, and it reactivates the missile unless it is already close to
    // him; then the next line destroys it.
    if (!missile->active && missile->def->returning && !missile->target) ReturnToPlayer();
    if (!missile->active) DestroyMissile();
}

void MissileBehaviour::HandleCreatureCollision(CreatureBehaviour& target) {
    // Comes before CanCollideWithAgent, which would turn down a hero as the target of his own
    // missile. The null test matters because target and owner could both be null and so equal a
    // missing creature.
    if (target.creature && missile->target == target.creature && missile->owner == target.creature) {
        missile->active = false;  // back in the hero's hand
        return;
    }
    if (!CanCollideWithAgent(target)) return;
    DamageCreature(target);
    ++missile->hitCount;
    // The hit ends the missile unless one of the components sets the flag again, so the test must
    // follow the loop.
    missile->active = false;
    for (const auto& [name, component] : missile->components.GetAll()) component->OnCreatureCollision(this, target);
    if (!missile->active) return PlayHitVfx();
    if (moveStarted) missile->movement->UpdateVelocity();
    // Lowered after the damage is dealt, so it counts from the next creature on. From a factor of
    // 1, a damage of 100 becomes 100, 70 and 49 in turn.
    missile->damageFactor *= CreatureCollisionDamageFactor;
}

bool MissileBehaviour::CanCollideWithAgent(const CreatureBehaviour& target) const {
    if (missile->def->ignoresCreatures) return false;
    // Heroes' missiles hit AiCreatures, all others hit heroes. A null creature fails either cast
    // and is not hit.
    return missile->ownerIsHero ? dynamic_cast<AiCreature*>(target.creature) != nullptr
                                : dynamic_cast<Hero*>(target.creature) != nullptr;
}

void MissileBehaviour::DamageCreature(CreatureBehaviour& target) {
    const float damage = missile->damageFactor * static_cast<float>(missile->damage);
    Damage::DamageController::DamageAfterOnHit({.damageType = Damage::DamageType::Ranged,
                                                .element = missile->element,
                                                .source = dynamic_cast<Creature*>(missile->owner),
                                                .sourceSkill = missile->ownerSkill,
                                                .target = target.creature,
                                                .value = Runtime::toInt(Runtime::roundEven(damage))},
                                               true);
}

void MissileBehaviour::HandleObstacleCollision(SceneObject& other, std::optional<Vector3> contact) {
    const bool border = other.tag() == BorderTag;
    // Borders follow the definition, other obstacles the missile's own flag. ReturnToPlayer sets
    // that flag, so a returning missile passes walls but may still end at a border.
    if (border ? missile->def->ignoresBorders : missile->ignoresWalls) return;
    const bool kinematic = rig && rig->kinematic;
    if (kinematic && missile->lifetime < CollisionIgnoreDelay) return;  // whatever stands where it starts
    if (!moveStarted && StartInTarget()) return;
    missile->active = false;
    if (moveStarted)  // what begins inside an obstacle ends there
        for (const auto& [name, component] : missile->components.GetAll()) component->OnObstacleCollision(*missile);
    if (!missile->active)
        return PlayHitVfx(contact, SoundGroupEx::GetSound(missile->OwnerSkillDef(), SoundKey::HitWall));
    if (!rig || kinematic) return;
    // A body that is not kinematic has its course from physics, so after a rebound the agent's
    // direction is read back from it. Otherwise the object would go on facing the old way.
    missile->direction = rig->velocity;
    missile->direction.SafeNormalize();
}

// Who stands in a foe throws from beyond him: out of the wall at which that foe leans. Such a throw starts in him
// instead, or stones side by side would throw it off its way. False for all others.
bool MissileBehaviour::StartInTarget() {
    constexpr double ASIDE = 0.1;  // what is thrown sideways ends in the wall
    const auto* hero = dynamic_cast<const Hero*>(missile->owner);
    if (!hero || !hero->target || timeToMoveStart > 0) return false;
    const auto& target = hero->target->pos;
    const Vector3 place = object().position();
    const Missile::DVector3 start = place.withY(0), way = target - start;
    if (way.Length() < 0.001) return true;  // another wall has sent it there
    // With the hero at x 0, his target at 1 and the start at 1.5, the squares are 2.25 and 1, so
    // the start lies beyond. Flying towards negative x, the missile gives a product of 0.5 against
    // a limit of 0.05 and is moved to 1. Flying the other way it gives -0.5 and stays.
    const bool beyond = hero->pos.SqrDistance(start) > hero->pos.SqrDistance(target);
    if (!beyond || missile->direction.Dot(way) <= ASIDE * way.Length()) return false;
    object().setPosition(Vector3(target).withY(place.y));
    return true;
}

void MissileBehaviour::ReturnToPlayer() {
    Hero* hero = GameRegister::Get<GameContext>()->playerHero;
    // Set even if the return fails below, in which case the missile stays inactive and
    // HandleCollision destroys it.
    missile->target = hero;
    if (!hero || !hero->behaviour) return;
    const Vector3 way = hero->behaviour->object().position() - object().position();
    if (way.lengthSquared() < SqrCaughtDistance) return;
    missile->ignoresWalls = true;
    missile->active = true;
    // Homing sets the position itself, so physics must no longer move the body.
    if (rig) rig->kinematic = true;
    missile->movement = std::make_unique<HomingMovement>(*this);
    using ::Korvath::Model::Skills::Heroic::Features::PierceFeature;
    if (const auto* feature = dynamic_cast<const PierceFeature*>(hero->weaponFeature.get()))
        missile->damageFactor *= feature->GetDamageFactorOnReturn();
}

void MissileBehaviour::PlayHitVfx(std::optional<Vector3> position, const std::string& defaultSound) {
    // A name set through SetHitVfx wins over the template. With neither there is no effect, but
    // the sound is still tried.
    const std::string name = !hitVfx.empty() ? hitVfx : collisionFx ? Runtime::templateName(*collisionFx) : "";
    if (!name.empty()) Vfx::PlayFromPool(name, position.value_or(Model().position()), object().parent(), 0);
    PlayExploded(defaultSound);
}

void MissileBehaviour::PlayExploded(const std::string& defaultSound) const {
    SoundGroupEx::PlaySound(missile->OwnerSkillDef(), SoundKey::Exploded, &Model(), nullptr, defaultSound);
}

void MissileBehaviour::DestroyMissile() {
    if (!missile) return;
    TransferPositions();  // it may end before its first frame is over
    // Skills, blast and zone all read the missile, so they must come before ReturnObject, which
    // clears the pointer.
    for (const auto& skill : missile->skillsOnDestroy) skill->Start();
    Explode();
    Runtime::guarded([this] { LeaveZone(); });  // without its zone it ends, too
    missile->active = false;
    ReturnObject();
}

void MissileBehaviour::Explode() {
    const float radius = missile->def->damageRadius;
    // NaN marks a missile without a blast. The blast takes the plain damage, not scaled by
    // damageFactor, so creatures pierced earlier do not weaken it.
    if (std::isnan(radius)) return;
    Damage::DamagePatterns::Area(dynamic_cast<Creature*>(missile->owner), missile->pos, missile->damage, radius,
                                 missile->element, nullptr, false);
    const std::string name = explosionFx ? Runtime::templateName(*explosionFx) : DefaultExplosionVfx;
    Vfx::PlayFromPool(name, Extenders::WithZeroY(Model().position()), object().parent(), radius);
}

void MissileBehaviour::LeaveZone() {
    const std::string& name = missile->def->templateOnDestroy;
    // An empty name means that no zone is left.
    if (name.empty()) return;
    const Vector3 place = Extenders::WithZeroY(object().position());
    auto* zone = GameRegister::Get<GameContext>()->maker->CreateZone(name, place);
    const auto* skill = missile->OwnerSkillDef();
    if (zone && skill) zone->SetSound(SoundGroupEx::GetSound(skill, SoundKey::ZoneHit));
}

void MissileBehaviour::ReturnObject() {
    // Cleared before the object is given up, so a call that arrives meanwhile finds no missile.
    agent = missile = nullptr;
    if (auto* pooled = object().get<::Korvath::Utils::PooledObject>())
        pooled->Return();
    else
        object().destroy();
}

// Runs when the pool takes the object back. Tweens are killed before the position is restored, or
// they could move the model again.
void MissileBehaviour::Reset(SceneObject&) {
    if (missileTransform) {
        Runtime::killTweens(*missileTransform);
        missileTransform->setLocalPosition(originalMissilePos);
    }
    if (rig) {
        rig->velocity = {};
        rig->kinematic = originalKinematic;
    }
    object().setRotation({});
    if (auto* trails = object().get<::Korvath::Animation::MissileTrailKeeper>()) trails->Reset();
    hitVfx.clear();
    // Listeners belong to one flight. Left connected, they would also be called for the next
    // missile that uses this object.
    OnStartMove.clear();
    agent = missile = nullptr;
}

}  // namespace Client::Engine

template struct Runtime::Registered<Client::Engine::MissileBehaviour>;
