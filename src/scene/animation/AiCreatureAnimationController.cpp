/*
 * Drives a creature's animator from its fight and movement, and carries its body off after death.
 * Bind ties the controller to the creature that the behaviour holds; until there is one, onFrame
 * keeps asking and does nothing else. A frame then handles freezing, walking speed, the end of an
 * attack and the turn towards target or path. HandleDispose starts delayed tweens on the model,
 * and OnReset ends them before the object is used again.
 */
#include "scene/animation/AiCreatureAnimationController.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/skills/WeaponSkill.h"
#include "common/GraphicsHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Animator.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"
#include "scene/Vfx.h"
#include "scene/animation/Parameters.h"

namespace Client::Animation {

using Runtime::Animator;

namespace {

constexpr float FLIGHT_HEIGHT = 1;

}  // namespace

void AiCreatureAnimationController::Init(Runtime::SceneObject& unit) {
    AbstractAnimationController::Init(unit);
    navigation = unit.get<::Korvath::Game::Movement::Navigation>();
    bhvr = unit.get<Engine::Behaviours::AiCreatureBehaviour>();
    // Triggers still pending from an earlier use would otherwise play on the new creature.
    ResetTriggers({DEATH, GET_HIT, ATTACK, STOP_ATTACK});
    Bind();
}

Runtime::SceneObject* AiCreatureAnimationController::Model() const { return animator ? &animator->object() : nullptr; }

float AiCreatureAnimationController::GetSpeed() const { return navigation ? navigation->GetCurrentSpeedValue() : 0; }

float AiCreatureAnimationController::GetAttackSpeed() const {
    return aiCreature ? aiCreature->combatParams.GetAttackSpeed() : origAttackAnimationSpeed;
}

AiCreatureAnimationController::Vector3 AiCreatureAnimationController::GetDirection() {
    return DirectionOf(navigation.get());
}

AiCreatureAnimationController::Vector3 AiCreatureAnimationController::GetDirectionToTarget() {
    auto* weapon = aiCreature ? dynamic_cast<Drund::Skills::WeaponSkill*>(aiCreature->currentSkill) : nullptr;
    if (!weapon) return direction;
    const Vector3 way = Vector3(weapon->GetTargetPosition()) - Vector3(aiCreature->pos);
    // The height difference is dropped to keep the look level: from (1, 0, 1) to (4, 2, 5) gives
    // (3, 0, 4).
    return direction = way.withY(0);
}

void AiCreatureAnimationController::HandleAttack(uint8_t animationTypeId) {
    if (aiCreature && aiCreature->currentSkill) StrikeWith(aiCreature->currentSkill->Def());
    AbstractAnimationController::HandleAttack(animationTypeId);
}

// Each success lifts a flying model by FLIGHT_HEIGHT, so OnReset has to come between two of them,
// or it would hang twice as high.
void AiCreatureAnimationController::Bind() {
    aiCreature = bhvr ? bhvr->aiCreature : nullptr;
    if (aiCreature) AdjustFlyingCreature(FLIGHT_HEIGHT);
}

// Needs a bound creature, which onFrame checks first. Speed 0 halts the clip in mid-pose, and true
// makes onFrame skip walking, attacking and turning.
bool AiCreatureAnimationController::CheckFreeze() {
    if (animator)
        animator->speed = aiCreature->frozen ? 0 : startedAttack ? GetAttackSpeed() : origAttackAnimationSpeed;
    return aiCreature->frozen;
}

void AiCreatureAnimationController::AdjustFlyingCreature(float deltaY) {
    Runtime::SceneObject* model = Model();
    if (model && aiCreature && aiCreature->def->flying) model->setPosition(model->position() + Vector3{0, deltaY, 0});
}

void AiCreatureAnimationController::onFrame() {
    if (disposing) return;
    if (!aiCreature) Bind();
    if (!aiCreature || CheckFreeze()) return;
    if (animator) animator->setFloat(SPEED, GetSpeed(), speedDampTime, Runtime::Time::delta());

    const auto* skill = aiCreature->currentSkill;
    const bool active = skill && skill->IsActive();
    if (startedAttack && !active) StopAttack();
    const auto* weapon = active ? dynamic_cast<const Drund::Skills::WeaponSkill*>(skill) : nullptr;
    // It faces the target only until the weapon strikes; after that it turns along its path, with
    // 0.5 instead of 2, unless it is immobile.
    if (weapon && !weapon->HasAttacked())
        TurnAgent(GetDirectionToTarget(), 2);
    else if (!bhvr->IsImmobile())
        TurnAgent(GetDirection(), 0.5f);
}

void AiCreatureAnimationController::KillTweens() const {
    if (bhvr) Runtime::killTweens(bhvr->object());
    if (const auto* model = Model()) Runtime::killTweens(*model);
}

// Both timers are tweens of the model: they end with OnReset, so that none of them reaches the monster that the object
// becomes next.
void AiCreatureAnimationController::HandleDispose() {
    constexpr float UNTIL_PUFF = 1;
    AbstractAnimationController::HandleDispose();
    Runtime::SceneObject* model = Model();
    if (!model) return;
    // A creature that died frozen would keep speed 0 and never play its death, as onFrame no
    // longer sets it.
    animator->speed = 1;
    // Takes back the lift from Bind, which works only while aiCreature is still set.
    AdjustFlyingCreature(-FLIGHT_HEIGHT);
    // Has to precede Sink and the delay below, or it would end them as well.
    KillTweens();
    Sink();
    Runtime::tweenDelay(*model, UNTIL_PUFF).onComplete([this] { PlayDeathEffect(); }).play();
}

// Sinking starts after 1.5 and takes 2, so the removal comes at 3.5, well after the puff at 1.
void AiCreatureAnimationController::Sink() {
    constexpr float LYING = 1.5f, SINKING = 2, DEPTH = 0.8f;
    Runtime::SceneObject& model = *Model();
    Runtime::moveLocalAxis(model, 1, model.position().y - DEPTH, SINKING)
        .delay(LYING)
        .onComplete([view = bhvr] {
            if (view) view->RemoveFromScene();
        })
        .play();
}

void AiCreatureAnimationController::PlayDeathEffect() const {
    ::Korvath::Game::Scene::Vfx::PlayFromPool("HitDeath", object().position(), object().parent(), 0);
}

void AiCreatureAnimationController::OnReset() {
    KillTweens();
    // Undoes the sinking as well as a lift, so that Bind starts from 0 again.
    Quorvane::Utils::GraphicsHelper::SetLocalPositionY(Model(), 0);
    aiCreature = nullptr;
    direction = {};  // the next one looks at the hero until it walks
}

}  // namespace Client::Animation

template struct Runtime::Registered<Client::Animation::AiCreatureAnimationController>;
