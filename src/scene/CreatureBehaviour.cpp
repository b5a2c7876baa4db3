/*
 * Ties a creature of the battle to its object in the scene. SetAgent links the two, InitOnStart
 * collects the components that the object has, and UpdateState runs the effects and notices death.
 * Damage and Heal change the hit points first and then call OnDamaged and OnHeal, which bring the
 * health bar and the floating numbers up to date. Death ends effects and movement but keeps the
 * object; ResetToPreInitialState cuts the links when the pool takes it back.
 */
#include "scene/CreatureBehaviour.h"

#include "battle/Creature.h"
#include "battle/damage/DamageInstance.h"
#include "battle/effects/Effects.h"
#include "common/ObjectPool.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "runtime/motion/Tween.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Fields.h"
#include "scene/FloatingText.h"
#include "scene/HealthBar.h"
#include "scene/Navigation.h"
#include "scene/Vfx.h"
#include "scene/animation/AbstractAnimationController.h"
#include "scene/visuals/CreatureEffects.h"

namespace Client::Engine {

using ::Korvath::Game::Movement::AbstractNavigation;
using ::Korvath::Game::Scene::Vfx;

// Constructor and destructor stand here because the header only declares FloatingText, and
// unique_ptr needs the whole type to destroy it.
CreatureBehaviour::CreatureBehaviour() = default;
CreatureBehaviour::~CreatureBehaviour() = default;

void CreatureBehaviour::describe(Runtime::Fields& fields) {
    fields.optional("effectOnHit", effectOnHit);
    fields.optional("barrelPoint", barrelPoint);
    // For whoever watches a run; files can't set these.
    int32_t hp = creature ? creature->hp.value : 0, maxHp = creature ? creature->hp.maxValue : 0;
    std::string target = creature && creature->target ? creature->target->name : "";
    // This runs without a creature too, so an override of RunningSkillId must cope with a missing
    // one.
    int32_t skill = RunningSkillId();
    fields.value("hp", hp);
    fields.value("maxHp", maxHp);
    fields.value("target", target);
    fields.value("skill", skill);
}

void CreatureBehaviour::SetAgent(Drund::Agent& value) {
    AgentBehaviour::SetAgent(value);
    // A cast to a reference throws std::bad_cast if the agent is no creature, so a wrong agent
    // never gets linked.
    creature = &dynamic_cast<Drund::Agents::Creature&>(value);
    creature->effects->SetOwnerObject(this);
    creature->behaviour = this;
    floatingText = std::make_unique<FloatingText>(object());
}

void CreatureBehaviour::InitOnStart() {
    AgentBehaviour::InitOnStart();
    navigation = object().get<::Korvath::Game::Movement::Navigation>();
    animController = object().get<::Client::Animation::AbstractAnimationController>();
    effects = object().get<::Korvath::Game::Scene::Effects::CreatureEffects>();
    collider = object().get<Runtime::Collider>();
    navMeshAgent = object().get<Runtime::Walker>();
    healthBar = object().below<::Korvath::GUI::Scene::HealthBar>(true);
    if (healthBar) {
        // Init leaves the width alone when hp is full, so a bar that was used before has to be
        // drawn full first. Both values come from the creature, which means SetAgent must have run
        // by now.
        healthBar->Reset();
        healthBar->Init(creature->hp.maxValue, creature->hp.value);
    }
    pooledObj = object().get<::Korvath::Utils::PooledObject>();
    if (pooledObj) returning = pooledObj->OnReturn.connect({this, &CreatureBehaviour::ResetToPreInitialState});
}

bool CreatureBehaviour::CanUpdate() const { return AgentBehaviour::CanUpdate() && creature && creature->active; }

void CreatureBehaviour::UpdateState() {
    if (!CanUpdate()) return;
    creature->effects->Update(Runtime::Time::delta());
    // The effects go first, so damage they deal can end the creature in this same frame. The
    // pointer is tested again in case the update has cleared it.
    if (!creature || creature->hp.value > 0) return;
    // OnDisposed is virtual and may clear the member, so the creature is held apart from it until
    // its link is cut.
    Drund::Agents::Creature& dead = *creature;
    dead.active = false;
    OnDisposed();
    dead.behaviour = nullptr;
}

void CreatureBehaviour::Damage(const DamageInstance& instance) {
    // At 0 hp further hits are ignored, even before UpdateState has marked the creature as
    // inactive. A miss still goes on to OnDamaged, which shows it.
    if (creature->immune() || creature->hp.value == 0) return;
    if (!instance.missed) creature->hp.Change(-instance.value);
    OnDamaged(instance);
}

void CreatureBehaviour::OnDamaged(const DamageInstance& instance) {
    if (instance.missed) return floatingText->ShowMiss();
    if (healthBar) healthBar->Change(-instance.value, false);
    floatingText->ShowDamageNumber(instance);
    BreakFreeze(instance.damageType);
    // Damage over time ends here: it moves the bar and shows its number, but brings no particles,
    // flash or sound.
    if (instance.damageType == DamageType::Dot) return;
    if (effectOnHit) effectOnHit->play();
    if (animController) animController->FlashWhite();
    PlayTakeDamageSound(instance);
}

// Goes past Damage, so immunity isn't asked about. The death itself follows in UpdateState, which
// finds the hp at 0.
void CreatureBehaviour::Headstrike() {
    creature->hp.ChangeTo(0, true);
    floatingText->ShowHeadstrike();
}

void CreatureBehaviour::Heal(int32_t value) {
    if (creature->hp.value == 0) return;
    // With 90 of 100 hp a heal of 25 becomes 10, so the bar and the number show what was really
    // gained. At full hp nothing is left and nothing is shown.
    value = std::min(value, creature->hp.maxValue - creature->hp.value);
    if (value <= 0) return;
    creature->hp.Change(value);
    OnHeal(value);
}

void CreatureBehaviour::OnHeal(int32_t value) {
    if (healthBar) healthBar->Change(value, false);
    floatingText->ShowHealNumber(value);
}

void CreatureBehaviour::OnDisposed() {
    creature->effects->RemoveAll();
    if (navigation) {
        navigation->StopDirectedMovement();
        navigation->ClearTarget();
    }
    if (animController) animController->HandleDispose();
    setEnabled(false);
}

void CreatureBehaviour::Push(Runtime::Vector3 offset) {
    if (CanBePushed() && navigation) navigation->InstantMove(offset);
}

void CreatureBehaviour::Stun() {
    if (creature->stunned) return;
    creature->stunned = true;
    PauseWhileHeld();
}

void CreatureBehaviour::RemoveStun() {
    if (!creature->stunned) return;
    creature->stunned = false;
    PauseWhileHeld();
}

void CreatureBehaviour::Freeze() {
    if (creature->frozen) return;
    // The effect is borrowed from a pool and goes back in BreakFreeze. The test above keeps a
    // second freeze from replacing it, but also from renewing lastFreezeTime.
    freezeVfx = ::Korvath::Utils::Borrowed(Vfx::GetForBody("Freeze", *this));
    creature->frozen = true;
    creature->lastFreezeTime = Runtime::Time::gameTime();
    PauseWhileHeld();
}

// A direct hit thaws the creature, while damage over time leaves it frozen.
void CreatureBehaviour::BreakFreeze(DamageType type) {
    if (type == DamageType::Dot || !creature->frozen) return;
    freezeVfx.Return();
    creature->frozen = false;
    PauseWhileHeld();
}

// Stun and freeze may overlap. The pause is worked out from both flags, so the end of one doesn't
// release a creature that the other still holds.
void CreatureBehaviour::PauseWhileHeld() {
    if (navigation) navigation->SetPaused(creature->frozen || creature->stunned);
}

void CreatureBehaviour::ToggleEffect(CreatureEffectType type, bool on) {
    if (type != CreatureEffectType::None && effects) effects->ToggleEffect(type, on);
}

void CreatureBehaviour::EnableHealthBar(bool enabled) {
    if (healthBar) healthBar->object().setActive(enabled);
}

void CreatureBehaviour::EnableCollider(bool enabled) {
    if (collider) collider->setEnabled(enabled);
}

void CreatureBehaviour::SetObstacleAvoidance(bool enabled) { EnableCollider(enabled); }

void CreatureBehaviour::HandleAttackAnimation(uint8_t animationType) {
    if (animController) animController->HandleAttack(animationType);
}

// The object waits in its pool longer than its agent lives.
void CreatureBehaviour::ResetToPreInitialState(Runtime::SceneObject&) {
    if (creature) {
        creature->effects->RemoveAll();
        creature->behaviour = nullptr;
    }
    killTweens(object());
    object().setActive(false);
    if (navMeshAgent) navMeshAgent->setEnabled(false);
    // Movement is destroyed and not just disabled like the walker, so a reused object starts
    // without it.
    if (auto* movement = object().get<AbstractNavigation>()) object().destroy(*movement);
    setEnabled(false);
    if (animController) {
        animController->OnReset();
        animController->setEnabled(false);
    }
    agent = nullptr;
    creature = nullptr;
    // InitOnStart connects again when the object gets its next creature.
    returning.end();
}

}  // namespace Client::Engine
