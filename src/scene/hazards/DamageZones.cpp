/*
 * Runs two sorts of harmful ground on game time: one hits the hero repeatedly while he is inside,
 * the other warns, strikes an area once and goes. The repeating zone learns from touch and leave
 * events who stands in it, and onFrame decides whether a hit is due. The delayed one needs no
 * touches and looks for its victims at the moment it strikes. Objects can come from a pool, so
 * onEnabled starts each use and onDisabled clears what the last one left. Both end through
 * giveBack.
 */
#include "scene/hazards/DamageZones.h"

#include "battle/Hero.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/TemporalEffects.h"
#include "common/ObjectPool.h"
#include "data/HeroParams.h"
#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Behaviours::Obstacles {

using Client::Engine::HeroBehaviour;
using Drund::Agents::Hero;
using Model::Common::SoundGroupEx;
using Model::Damage::DamageElement;
using Runtime::SceneObject;
using Runtime::Time::gameTime;

namespace {

constexpr int32_t BaseDamage = 125;

// Halves go to the even number: 0.5 * 125 = 62.5 gives 62, 1.5 * 125 = 187.5 gives 188.
int32_t damageOf(float factor, int32_t base = BaseDamage) {
    return Runtime::toInt(Runtime::roundEven(factor * static_cast<float>(base)));
}

// One that a level holds leaves its object there, harmless.
void giveBack(Runtime::Component& zone) {
    if (auto* pooled = zone.object().get<::Korvath::Utils::PooledObject>())
        pooled->Return();
    else
        zone.object().destroy(zone);
}

}  // namespace

void DamageZone::describe(Runtime::Fields& fields) {
    fields.value("damageFactor", damageFactor);
    fields.value("damageDelay", damageDelay);
    fields.value("damagePeriod", damagePeriod);
    fields.value("duration", duration);
    fields.value("safePeriod", safePeriod);
    fields.value("tweened", tweened);
    fields.value("sound", sound);
}

void DamageZone::onEnabled() {
    expireTime = duration > 0 ? gameTime() + duration : Never;
    nextDamageTime = gameTime() + damageDelay;
    // Remembered only once: a tweened zone comes back from the pool shrunk to nothing, and reading
    // its scale again would make it grow to zero.
    if (origScale == Runtime::Vector3::ZERO) origScale = object().localScale();
    if (!tweened) return;
    object().setLocalScale({});
    Runtime::scaleTo(object(), origScale, TweenDuration).play();
}

// Leaves nothing for the next user of a pooled zone. The effect has to be set anew for each use,
// and a shrink still running is stopped before it can end the next one.
void DamageZone::onDisabled() {
    expireTime = Never;
    nextDamageTime = 0;
    heroBhvr = nullptr;
    shrinking = false;
    effectOnDamage = nullptr;
    Runtime::killTweens(object());
}

void DamageZone::onTouch(SceneObject& other) {
    if (auto* hero = other.get<HeroBehaviour>()) heroBhvr = hero;
}

void DamageZone::onLeave(SceneObject& other) {
    if (heroBhvr && &heroBhvr->object() == &other) heroBhvr = nullptr;
}

void DamageZone::onFrame() {
    const float now = gameTime();
    if (now > expireTime) return Expire();
    if (heroBhvr && heroBhvr->collider && !heroBhvr->collider->enabled()) heroBhvr = nullptr;
    // With a duration of 5 and a safePeriod of 1, hits stop after 4 seconds. An endless zone has
    // an infinite expireTime, so this limit never applies to it.
    if (heroBhvr && heroBhvr->hero && now <= expireTime - safePeriod && now >= nextDamageTime) ApplyDamage();
}

void DamageZone::ApplyDamage() {
    Hero& hero = *heroBhvr->hero;
    Model::Damage::DamageController::CreatureDamage(
        {.damageType = Model::Damage::DamageType::Area, .target = &hero, .value = damageOf(damageFactor)}, false);
    // Counted from this hit rather than from when it was due, so a slow frame never brings a burst
    // of hits to catch up.
    nextDamageTime = gameTime() + damagePeriod;
    PlayDamagedSound();
    if (effectOnDamage && hero.active) hero.effects->AddClone(*effectOnDamage);
}

void DamageZone::PlayDamagedSound() {
    if (heroBhvr) SoundGroupEx::PlaySoundByName(&object(), sound);
}

void DamageZone::Expire() {
    if (!tweened) return ReturnObject();
    // onFrame comes here every frame once time is up; the flag lets the shrinking start only once.
    if (std::exchange(shrinking, true)) return;
    Runtime::scaleTo(object(), {}, TweenDuration).onComplete([this] { ReturnObject(); }).play();
}

void DamageZone::ReturnObject() { giveBack(*this); }

void SlowingDamageZone::ApplyDamage() {
    // Taken before the hit, so the slowdown does not depend on heroBhvr afterwards. Its 0.8
    // seconds outlast the default period of 0.7.
    Hero& hero = *heroBhvr->hero;
    DamageZone::ApplyDamage();
    if (hero.active) hero.effects->Add(std::make_shared<Model::Effects::SlowdownEffect>(SlowdownDuration, SlowFactor));
}

void DelayedDamageZone::describe(Runtime::Fields& fields) {
    fields.value("damageFactor", damageFactor);
    fields.value("element", element);
    fields.optional("preTriggeredGraphics", preTriggeredGraphics);
    fields.optional("filling", filling);
    fields.value("radius", radius);
    fields.value("returnDelay", returnDelay);
    fields.value("sound", sound);
    fields.value("triggerDelay", triggerDelay);
    fields.optional("triggeredGraphics", triggeredGraphics);
    fields.value("isHeroZone", isHeroZone);
}

void DelayedDamageZone::onEnabled() {
    triggered = false;
    triggerTime = gameTime() + triggerDelay;
    // Both times are fixed now: by default it strikes after 2 seconds and goes after 3, even if
    // the strike came a frame late.
    returnTime = triggerTime + returnDelay;
    ShowGraphics();
    if (filling) FillUp();
}

void DelayedDamageZone::FillUp() {
    if (fullScale == Runtime::Vector3::ZERO) fullScale = filling->localScale();
    Runtime::killTweens(*filling);
    // Only width and depth grow; the height is full from the start.
    filling->setLocalScale({0, fullScale.y, 0});
    Runtime::scaleTo(*filling, fullScale, triggerDelay).ease(Runtime::Ease::Linear).play();
}

void DelayedDamageZone::onDisabled() {
    triggered = false;
    triggerCallback = nullptr;
    effectOnDamage = nullptr;
}

void DelayedDamageZone::ShowGraphics() {
    if (preTriggeredGraphics) preTriggeredGraphics->setActive(!triggered);
    if (triggeredGraphics) triggeredGraphics->setActive(triggered);
}

void DelayedDamageZone::onFrame() {
    const float now = gameTime();
    if (!triggered && now > triggerTime)
        Trigger();
    else if (triggered && now > returnTime)
        ReturnObject();
}

void DelayedDamageZone::Trigger() {
    ApplyDamage();
    triggered = true;
    ShowGraphics();
    SoundGroupEx::PlaySoundByName(&object(), sound);
    // Taken out of the member first, so it runs once, and a callback that returns the zone can let
    // onDisabled empty the member without destroying the function being run.
    if (const Callback callback = std::exchange(triggerCallback, nullptr)) callback(*this);
}

void DelayedDamageZone::ApplyDamage() {
    const auto& stage = *GameRegister::Get<GameContext>();
    if (radius == 0 || !stage.objectLocator) return;  // a scene without a stage shows it, too
    Hero* hero = isHeroZone ? stage.playerHero : nullptr;
    if (isHeroZone && !hero) return;
    // The hero's zone scales his total damage, others the base: a factor of 2 gives 600 for a hero
    // with 300, else 250.
    const int32_t damage = hero ? damageOf(damageFactor, hero->heroParams->GetTotalDamage()) : damageOf(damageFactor);
    const auto struck = Model::Damage::DamagePatterns::Area(hero, object().position(), damage, radius,
                                                            hero ? element : DamageElement::Physical, nullptr, false);
    if (!effectOnDamage) return;
    for (auto* creature : struck)
        if (creature->active && !creature->hidden) creature->effects->AddClone(*effectOnDamage);
}

void DelayedDamageZone::ReturnObject() { giveBack(*this); }

}  // namespace Korvath::Game::Behaviours::Obstacles

template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::DamageZone>;
template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::SlowingDamageZone>;
template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::DelayedDamageZone>;
