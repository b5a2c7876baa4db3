/*
 * Translates movement, aiming, attacks and death into animator parameters and turns the model
 * smoothly. Init looks up the parts below the unit and any may be absent, so the methods test for
 * them before use. An attack runs from HandleAttack to StopAttack, which share the animator's
 * speed; HandleDispose ends the work with the death animation, and Revive makes the controller
 * usable again.
 */
#include "scene/animation/AbstractAnimationController.h"

#include <algorithm>

#include "battle/skills/SkillDef.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/SceneObject.h"
#include "scene/Navigation.h"
#include "scene/animation/Parameters.h"

namespace Client::Animation {

using Runtime::Animator;
using Runtime::Rotation;

namespace {

const int ATTACK_TYPE = Animator::parameter("AttackType"), ATTACK_STAGE = Animator::parameter("AttackStage");
const int MOVE_FORTH = Animator::parameter("MoveForth"), MOVE_STRAFE = Animator::parameter("MoveStrafe");
const int START_AIMING = Animator::parameter("StartAiming"), STOP_AIMING = Animator::parameter("StopAiming");
const int ATTACK_TIME = Animator::parameter("AttackTime");

// Quicker at first than an even turn.
Rotation turned(Rotation from, Rotation to, float part) {
    // A quaternion and its negative are the same rotation. A negative dot product means that the
    // blend would take the long way round, so the target's share is negated: part 0.25 becomes
    // -0.25.
    const float way = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0 ? -part : part;
    const float rest = 1 - part;
    // A weighted sum of two unit quaternions is shorter than one, so it must be normalized to be a
    // rotation.
    return Rotation{from.x * rest + to.x * way, from.y * rest + to.y * way, from.z * rest + to.z * way,
                    from.w * rest + to.w * way}
        .normalized();
}

}  // namespace

void AbstractAnimationController::Init(Runtime::SceneObject& unit) {
    animator = unit.below<Animator>();
    renderer = animator ? animator->object().below<Runtime::Renderer>() : nullptr;
    unitTransform = unit.children().empty() ? nullptr : unit.children().front();
}

AbstractAnimationController::Vector3 AbstractAnimationController::DirectionOf(
    const ::Korvath::Game::Movement::Navigation* navigation) {
    const auto way = navigation ? navigation->GetDirection() : std::nullopt;
    // Without a new direction the last one stays, so a halted creature has one to face.
    if (way) direction = {way->x, 0, way->z};
    return direction;
}

void AbstractAnimationController::TurnAgent(Vector3 lookDirection, float smoothRate) {
    const Vector3 flat = lookDirection.withY(0);
    // A look straight up or down leaves nothing on the ground to turn to.
    if (!flat.isZero()) TurnAgent(Rotation::look(flat), smoothRate);
}

void AbstractAnimationController::TurnAgent(Rotation wanted, float smoothRate) {
    if (!unitTransform || unitTransform->rotation() == wanted) return;
    // At rate 1 and a frame of 0.02 seconds the part is 0.15. The upper limit keeps a long frame
    // from turning past the goal.
    const float part = std::clamp(turnSmoothing * smoothRate * Runtime::Time::delta(), 0.0f, 1.0f);
    unitTransform->setRotation(smoothRate > 0 ? turned(unitTransform->rotation(), wanted, part) : wanted);
}

void AbstractAnimationController::ToggleAiming(bool aiming, Vector3 targetDirection) {
    if (aiming)
        UpdateAiming(targetDirection, GetDirection(), GetSpeed());
    else if (GetSpeed() > 0)
        StopAiming();
}

void AbstractAnimationController::UpdateAiming(Vector3 targetDirection, Vector3 moveDirection, float speed) {
    constexpr float SHARE = 0.8f;
    if (!animator) return;
    // Expresses the movement as seen from the look direction: z is ahead, x is sideways. Walking
    // exactly where it looks gives (0, 0, 1).
    const Vector3 way = Rotation::look(targetDirection).inverse() * moveDirection.normalized();
    // Sent once per spell of aiming, though this method runs again and again.
    if (!isAiming) animator->setTrigger(START_AIMING);
    isAiming = true;
    // The lower bound keeps the legs moving at tiny speeds: 0.1 is raised to 0.2 and gives 0.16,
    // while 3 gives 2.4.
    const float pace = std::max(speed, strafeSpeedThreshold) * SHARE;
    animator->setFloat(MOVE_FORTH, way.z * pace, speedDampTime, Runtime::Time::delta());
    animator->setFloat(MOVE_STRAFE, -way.x * pace, speedDampTime, Runtime::Time::delta());
}

void AbstractAnimationController::StopAiming() {
    if (animator && isAiming) animator->setTrigger(STOP_AIMING);
    isAiming = false;
}

void AbstractAnimationController::HandleAttack(uint8_t animationTypeId) {
    if (disposing) return;
    // Noted even when there is no animator to show the attack.
    startedAttack = true;
    if (!animator) return;
    animator->setWhole(ATTACK_TYPE, animationTypeId);
    animator->setTrigger(ATTACK);
    // A stop left over from the last attack could end this one at once.
    animator->resetTrigger(STOP_ATTACK);
    // Affects all that the animator plays until StopAttack puts the usual speed back.
    animator->speed = GetAttackSpeed();
    if (auto* swing = animator->object().below<Runtime::Particles>()) swing->play();
}

void AbstractAnimationController::HandleAttackStage(int32_t stageId) {
    if (animator) animator->setWhole(ATTACK_STAGE, stageId);
}

void AbstractAnimationController::FlashWhite() {
    constexpr float FLASH = 0.08f;
    constexpr float STRENGTH = 0.7f;  // who is hit all the time keeps his colours
    if (!renderer) return;
    // Full strength at once, then a fade to nothing.
    renderer->tint = {1, 1, 1, STRENGTH};
    tintTo(*renderer, {1, 1, 1, 0}, FLASH).play();
}

void AbstractAnimationController::StopAttack() {
    startedAttack = false;
    if (!animator) return;
    animator->setTrigger(STOP_ATTACK);
    animator->speed = origAttackAnimationSpeed;
}

void AbstractAnimationController::HandleDispose() {
    // Cleared first, so that a waiting attack can't compete with the death animation.
    ResetTriggers({ATTACK, STOP_ATTACK});
    if (animator && animator->hasController() && animator->object().active()) {
        animator->setTrigger(DEATH);
        // Set just when the death animation starts; from then on HandleAttack does nothing until
        // Revive.
        disposing = true;
    }
    setEnabled(false);
}

void AbstractAnimationController::Revive() {
    disposing = false;
    setEnabled(true);
    // A death or hit trigger still waiting would otherwise play on the revived creature.
    ResetTriggers({DEATH, GET_HIT});
}

void AbstractAnimationController::StrikeWith(const Drund::Skills::SkillDef& skill) const {
    const auto& stamps = skill.attackTimeStamps;
    // The first stamp is the moment of the strike: stamps 0.3 and 0.6 give 0.3. A skill without
    // stamps strikes at its end.
    if (animator) animator->setFloat(ATTACK_TIME, stamps.empty() ? skill.totalTime : stamps.front());
}

void AbstractAnimationController::ResetTriggers(std::initializer_list<int> triggers) const {
    if (!animator) return;
    for (const int trigger : triggers) animator->resetTrigger(trigger);
}

}  // namespace Client::Animation
