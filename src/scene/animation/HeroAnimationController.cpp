/*
 * Turns the hero's state into animation: each frame it decides whether he aims or runs, where he
 * looks and whether an attack still holds him. Init has to hand over the view before onStarted,
 * which finds navigation and weapons through it. HandleAttack remembers the target in curTarget
 * and StopAttack forgets it, so the look stays on one enemy for the length of an attack. Frames
 * without a hero are skipped.
 */
#include "scene/animation/HeroAnimationController.h"

#include "battle/Hero.h"
#include "battle/skills/WeaponSkill.h"
#include "data/HeroParams.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/Navigation.h"
#include "scene/animation/HeroEffectController.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/animation/Parameters.h"

namespace Client::Animation {

void HeroAnimationController::Init(Runtime::SceneObject& unit, Engine::HeroBehaviour& view) {
    Init(unit);
    bhvr = view;
    effectController = view.object().below<::Korvath::Animation::HeroEffectController>();
}

// Without a view from Init nothing is looked up here, and the hero would show speed 0 for good.
void HeroAnimationController::onStarted() {
    if (!bhvr) return;
    navigation = bhvr->object().get<::Korvath::Game::Movement::Navigation>();
    weaponKeeper = bhvr->object().get<HeroWeaponKeeper>();
    // By now he is dressed, and one mesh stands for all that he wears.
    const auto* body = animator ? animator->object().get<Runtime::MeshCombiner>() : nullptr;
    if (body && body->result()) renderer = body->result()->get<Runtime::Renderer>();
}

void HeroAnimationController::onDestroyed() {
    if (animator) animator->setFloat(SPEED, 0);
}

const Drund::Agents::Hero* HeroAnimationController::GetHero() const { return bhvr ? bhvr->GetHero() : nullptr; }

float HeroAnimationController::GetSpeed() const {
    const auto* hero = GetHero();
    // The hero's own speed counts only while navigation has a direction; standing still gives 0,
    // which is what lets him aim.
    return hero && navigation && navigation->GetDirection() ? hero->speed : 0;
}

float HeroAnimationController::GetAttackSpeed() const {
    const auto* hero = GetHero();
    return hero ? hero->heroParams->GetAttackSpeed() : origAttackAnimationSpeed;
}

HeroAnimationController::Vector3 HeroAnimationController::GetDirection() { return DirectionOf(navigation.get()); }

// In a leap he looks where it leads, at rest at his next target. Without one he stays as he is.
HeroAnimationController::Vector3 HeroAnimationController::GetDirectionToTarget() {
    const auto wayTo = [this](const Engine::CreatureBehaviour& view) {
        return view.object().position() - bhvr->object().position();
    };
    if (curTarget) {
        // Once the target is no longer active its last known way is kept, so he finishes the blow
        // facing where it stood.
        if (curTarget->agent && curTarget->agent->active) dirToTarget = wayTo(*curTarget);
        return dirToTarget;
    }
    const auto* hero = GetHero();
    if (!hero) return {};
    if (bhvr->IsPassiveSkillActive()) return Vector3(hero->direction);
    return hero->target && hero->target->behaviour ? wayTo(*hero->target->behaviour) : Vector3{};
}

void HeroAnimationController::HandleAttack(uint8_t animationTypeId) {
    const auto* hero = GetHero();
    // Has to come before curTarget is set below, because StopAttack clears it.
    if (startedAttack) StopAttack();
    if (hero && hero->weapon) StrikeWith(hero->weapon->Def());
    AbstractAnimationController::HandleAttack(animationTypeId);
    curTarget = hero && hero->target ? hero->target->behaviour : nullptr;
}

// Sets no curTarget, so that GetDirectionToTarget can follow the hero's own direction while the
// passive skill runs.
void HeroAnimationController::HandleSpecialAttack(uint8_t animationTypeId) {
    if (startedAttack) StopAttack();
    AbstractAnimationController::HandleAttack(animationTypeId);
    if (!animator) return;
    animator->setFloat("AttackTime", 0);  // a leap takes its own time
    // Set after the base call, so that this speed is the one that stays.
    animator->speed = 1;
}

void HeroAnimationController::HandleAttackSeq() {
    HandleAttack(attackAnimationType);
    attackAnimationType = GetNextAttackAnimationType();
}

void HeroAnimationController::StopAttack() {
    AbstractAnimationController::StopAttack();
    curTarget = nullptr;
}

void HeroAnimationController::Revive() {
    AbstractAnimationController::Revive();
    if (effectController) effectController->OnRevive();
}

void HeroAnimationController::HideWeapon() {
    if (weaponKeeper) weaponKeeper->HideWeapon();
}

void HeroAnimationController::ShowWeapon() {
    if (weaponKeeper) weaponKeeper->ShowWeapon();
}

// Needs a hero, which onFrame checks. Once he aims, only moving ends it, even if the target is
// lost meanwhile.
void HeroAnimationController::AimOrRun(float speed) {
    const auto* hero = GetHero();
    if (isAiming && speed > 0) {
        isAiming = false;
        // An attack still waiting in the animator would otherwise start while he runs.
        ResetTriggers({ATTACK});
    } else if (!isAiming && speed < STANDING && hero->target) {
        isAiming = true;
    }
}

// An attack that hasn't struck yet holds him in its pose; afterwards his first step ends it.
bool HeroAnimationController::UpdateAttack(float speed) {
    const auto* hero = GetHero();
    const bool fighting = bhvr->IsWeaponActive() || bhvr->IsPassiveSkillActive();
    // Without a weapon nothing counts as struck, so a passive skill then holds him until it is
    // over.
    if (fighting && !(hero->weapon && hero->weapon->HasAttacked())) return false;
    // After the blow, speed 3 stops the attack at once, while speed 0 lets it play on until the
    // fighting ends.
    if (startedAttack && (!fighting || speed > 0)) StopAttack();
    return true;
}

void HeroAnimationController::onFrame() {
    if (disposing || !GetHero()) return;
    const float speed = GetSpeed();
    AimOrRun(speed);
    // Follows AimOrRun, which sets isAiming, and precedes UpdateAttack, which may clear curTarget:
    // the frame that ends an attack still looks at its target.
    const Vector3 lookDirection = isAiming ? GetDirectionToTarget() : GetDirection();
    const bool running = UpdateAttack(speed);
    // While an attack holds him he shows speed 0, even if navigation already has a direction.
    if (animator) animator->setFloat(SPEED, running ? speed : 0);
    TurnAgent(lookDirection, 3);
}

}  // namespace Client::Animation

template struct Runtime::Registered<Client::Animation::HeroAnimationController>;
