#pragma once

#include <limits>

#include "battle/damage/DamageElement.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"
#include "scene/hazards/IDamageZone.h"

namespace Client::Engine {
class HeroBehaviour;
}

// Ground that hurts. A skill lays it from a pool, or a level holds it. Times are seconds.
namespace Korvath::Game::Behaviours::Obstacles {

// Hurts the hero again and again as long as he stands in it.
class DamageZone : public Runtime::Component, public IDamageZone {
public:
    static constexpr float DefaultPeriod = 0.7f, DefaultDuration = 5, TweenDuration = 0.4f;

    Runtime::SceneObject& Transform() override { return object(); }
    bool IsDelayed() const override { return false; }
    void SetSound(const std::string& soundKey) override { sound = soundKey; }
    void ReturnObject() override;
    void SetTriggerCallback(Callback) override {}
    void SetEffectOnDamage(Effect effect) override { effectOnDamage = std::move(effect); }

    virtual void ApplyDamage();
    virtual void PlayDamagedSound();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onFrame() override;
    void onTouch(Runtime::SceneObject& other) override;
    void onLeave(Runtime::SceneObject& other) override;

    float damageFactor = 1;
    float damageDelay = 0;
    float damagePeriod = DefaultPeriod;
    float duration = DefaultDuration;  // endless unless above 0
    float safePeriod = 0;              // harmless at the end
    bool tweened = false;              // grows in and shrinks out
    std::string sound;                 // of each hit, beside the hero's cry

protected:
    Runtime::Ref<::Client::Engine::HeroBehaviour> heroBhvr;  // stands in it

private:
    static constexpr float Never = std::numeric_limits<float>::infinity();

    void Expire();

    float expireTime = Never;
    float nextDamageTime = 0;
    bool shrinking = false;
    Runtime::Vector3 origScale;
    Effect effectOnDamage;
};

// Slows besides.
class SlowingDamageZone : public DamageZone {
public:
    static constexpr float SlowdownDuration = 0.8f, SlowFactor = 0.5f;

    void ApplyDamage() override;
};

// Shows where it will strike, strikes once and goes.
class DelayedDamageZone : public Runtime::Component, public IDamageZone {
public:
    static constexpr float DefaultRadius = 1, DefaultTriggerDelay = 2, DefaultReturnDelay = 1;

    Runtime::SceneObject& Transform() override { return object(); }
    bool IsDelayed() const override { return true; }
    void SetSound(const std::string& soundKey) override { sound = soundKey; }
    void ReturnObject() override;
    void SetTriggerCallback(Callback callback) override { triggerCallback = std::move(callback); }
    void SetEffectOnDamage(Effect effect) override { effectOnDamage = std::move(effect); }

    void ApplyDamage();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onFrame() override;

    float damageFactor = 1;
    Model::Damage::DamageElement element = Model::Damage::DamageElement::Physical;  // of the hero's zone
    Runtime::Ref<Runtime::SceneObject> preTriggeredGraphics;
    Runtime::Ref<Runtime::SceneObject> filling;  // grows among them until it strikes
    float radius = DefaultRadius;                // 0 hurts nobody
    float returnDelay = DefaultReturnDelay;
    std::string sound;
    float triggerDelay = DefaultTriggerDelay;
    Runtime::Ref<Runtime::SceneObject> triggeredGraphics;
    bool isHeroZone = false;  // hurts monsters in place of the hero

private:
    void Trigger();
    void ShowGraphics();
    void FillUp();

    Runtime::Vector3 fullScale;  // of the filling
    float returnTime = 0;
    float triggerTime = 0;
    bool triggered = false;
    Callback triggerCallback;
    Effect effectOnDamage;
};

}  // namespace Korvath::Game::Behaviours::Obstacles
