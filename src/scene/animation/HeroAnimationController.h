/*
 * Declares the hero's controller, which adds a view, a weapon in hand, effects and alternating
 * attacks to the common base. Callers use the Init with two arguments, then start attacks through
 * the Handle methods, while onFrame keeps look and speed up to date. Several references may stay
 * empty, and the methods that use them check for that.
 */
#pragma once

#include "scene/animation/AbstractAnimationController.h"

namespace Client::Engine {
class CreatureBehaviour;
class HeroBehaviour;
}  // namespace Client::Engine
namespace Drund::Agents {
class Hero;
}
namespace Korvath::Animation {
class HeroEffectController;
}

namespace Client::Animation {

class HeroWeaponKeeper;

class HeroAnimationController : public AbstractAnimationController {
public:
    static constexpr uint8_t AttackAnimationCount = 2;

    using AbstractAnimationController::Init;
    void Init(Runtime::SceneObject& unit, Engine::HeroBehaviour& view);
    float GetSpeed() const override;
    float GetAttackSpeed() const override;
    Vector3 GetDirection() override;
    Vector3 GetDirectionToTarget() override;
    void HandleAttack(uint8_t animationTypeId) override;
    void StopAttack() override;
    void Revive() override;

    void HandleSpecialAttack(uint8_t animationTypeId);
    void HandleAttackSeq();  // attacks alternate between their animations
    // Swaps 1 and 2: 2 + 1 - 1 = 2, then 2 + 1 - 2 = 1. With another count it would no longer run
    // through all types.
    uint8_t GetNextAttackAnimationType() const {
        return static_cast<uint8_t>(AttackAnimationCount + 1 - attackAnimationType);
    }
    void HideWeapon();
    void ShowWeapon();

    void onStarted() override;
    void onFrame() override;
    void onDestroyed() override;

private:
    const Drund::Agents::Hero* GetHero() const;  // null between stages
    void AimOrRun(float speed);
    bool UpdateAttack(float speed);  // whether he runs

    Runtime::Ref<Engine::HeroBehaviour> bhvr;
    Runtime::Ref<::Korvath::Game::Movement::Navigation> navigation;
    Runtime::Ref<HeroWeaponKeeper> weaponKeeper;
    Runtime::Ref<::Korvath::Animation::HeroEffectController> effectController;
    // Set for the length of an ordinary attack only.
    Runtime::Ref<Engine::CreatureBehaviour> curTarget;
    // The last way to curTarget, still used when that is no longer active.
    Vector3 dirToTarget;
    uint8_t attackAnimationType = 1;
};

}  // namespace Client::Animation
