/*
 * Runs a computer-driven creature in the scene. Once SetAgent() has supplied the agent and
 * InitOnStart() has found the hero, each frame advances the state machine, the current skill, the
 * cooldowns and the passive and collision skills. Damage and death are turned into sounds, a
 * camera shake and drops, and a reset cuts the links to agent and hero so that the object can be
 * used again. The pet variant differs mainly in taking over the hero's target.
 */
#include "scene/AiCreatureBehaviour.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/damage/DamageInstance.h"
#include "battle/hero/IHeroSkill.h"
#include "battle/skills/PetWeaponSkill.h"
#include "battle/skills/SkillDef.h"
#include "common/ObjectPool.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "game/run/PickupMaker.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/motion/Tween.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Fields.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/Navigation.h"
#include "scene/ai/BotFsmController.h"
#include "scene/animation/AbstractAnimationController.h"
#include "scene/controls/EnemyScanner.h"
#include "services/GameRegister.h"

namespace Client::Engine::Behaviours {

using ::Korvath::Model::Common::SoundGroupEx;
using ::Korvath::Model::Common::SoundKey;

void AiCreatureBehaviour::SetAgent(Drund::Agent& value) {
    CreatureBehaviour::SetAgent(value);
    // A cast to a reference throws std::bad_cast for an agent of another kind, so aiCreature is
    // never null after this.
    aiCreature = &dynamic_cast<Drund::Agents::AiCreature&>(value);
}

void AiCreatureBehaviour::InitOnStart() {
    CreatureBehaviour::InitOnStart();
    const auto& player = ::Korvath::GameRegister::Get<::Korvath::Game::GameContext>()->playerObject;
    heroBhvr = player ? player->get<HeroBehaviour>() : nullptr;
    hero = heroBhvr ? heroBhvr->hero : nullptr;
    // Without a hero the creature gets no target, skill or idle sound from here.
    if (!hero) return;
    if (heroBhvr->enemyScanner) heroBhvr->enemyScanner->AddScanTarget(*this);
    aiCreature->target = hero;
    aiCreature->SelectSkill(0);
    aiCreature->StartPassiveSkills();
    if (animController) animController->TurnAgent(heroBhvr->object().position() - object().position(), 0);
    idleSound = SoundGroupEx::PlaySoundFollowTransform(aiCreature->def, SoundKey::Idle, &object());
    if (navMeshAgent) {
        // SetObstacleAvoidance() overwrites both values and needs the original ones to restore
        // them.
        defaultObstacleAvoidance = navMeshAgent->avoidance;
        navMeshAgentRadius = navMeshAgent->radius;
    }
    for (const auto& skill : aiCreature->skills)
        if (skill->Def().cooldownOnStart) skill->SetOnCooldown();
}

// Those that no pool takes back stand in the room until the next one.
static bool isStageOver() {
    const auto* master = ::Korvath::GameRegister::Get<::Korvath::Game::GameContext>()->gameMaster;
    return master && master->status() == ::Korvath::Game::GameStatus::Inactive;
}

void AiCreatureBehaviour::UpdateState() {
    if (isStageOver()) {
        if (navigation) navigation->ClearTarget();
        return;
    }
    CreatureBehaviour::UpdateState();
    // The base class has had its update by now, even in a pause; only what the creature does by
    // itself is held back.
    if (!CanUpdate() || aiCreature->frozen || aiCreature->stunned || !heroBhvr) return;
    const float dTime = Runtime::Time::delta();
    Drund::Agents::AiCreature& self = *aiCreature;
    if (self.fsm) self.fsm->Update();
    // Read after the state machine has run, so that a skill chosen there is already advanced in
    // this frame.
    if (self.currentSkill) self.currentSkill->Update(dTime);
    self.UpdateSkillsCooldown(dTime);
    self.UpdatePassiveSkills(dTime);
    self.UpdateCollisionSkills(dTime);
}

void AiCreatureBehaviour::OnDamaged(const DamageInstance& instance) {
    CreatureBehaviour::OnDamaged(instance);
    Runtime::Camera* camera = instance.isCrit ? Runtime::Camera::main() : nullptr;
    if (!camera) return;
    // Ends a shake that is still running, so that critical hits in quick succession do not pile up
    // on the camera.
    killTweens(camera->object());
    shakeRotation(camera->object(), 0.25f, {.strength = {0.2f, 0.2f, 0.2f}, .vibrato = 20, .fading = false}).play();
}

// What hit it is heard, or else its own cry.
void AiCreatureBehaviour::PlayTakeDamageSound(const DamageInstance& instance) {
    std::string sound;
    if (const auto* weapon = dynamic_cast<::Korvath::Model::Skills::Heroic::IHeroSkill*>(instance.sourceSkill))
        sound = weapon->HitSfx();
    else if (const auto* pet = dynamic_cast<::Korvath::Model::Skills::PetWeaponSkill*>(instance.sourceSkill))
        sound = pet->HitSfx();
    // Damage without a source skill passes both casts as null and stays silent; the creature's own
    // sound needs a skill as its cause.
    if (!sound.empty())
        SoundGroupEx::PlaySoundByName(&object(), sound);
    else if (instance.sourceSkill)
        SoundGroupEx::PlaySound(aiCreature->def, SoundKey::Damaged, &object());
}

void AiCreatureBehaviour::OnDisposed() {
    CreatureBehaviour::OnDisposed();
    aiCreature->HandleSkillsOnDeath();
    ::Korvath::GameRegister::Get<::Korvath::Game::Behaviours::CreatureDropController>()->CreateDrop(*this);
    if (heroBhvr && heroBhvr->hero) heroBhvr->OnKill(*this);
    // The object may remain in the scene after death, so from here on its collider, navigation and
    // health bar are switched off.
    EnableCollider(false);
    if (navMeshAgent) navMeshAgent->setEnabled(false);
    EnableHealthBar(false);
    idleSound.stop();
    SoundGroupEx::PlaySound(aiCreature->def, SoundKey::Death, &object());
}

bool AiCreatureBehaviour::IsWeaponActive() const { return aiCreature && aiCreature->IsCurrentSkillActive(); }

int32_t AiCreatureBehaviour::RunningSkillId() const {
    // Relies on an active skill implying that currentSkill is set; 0 means that none is running.
    return IsWeaponActive() ? aiCreature->currentSkill->Def().id : 0;
}

void AiCreatureBehaviour::SetObstacleAvoidance(bool enabled) {
    constexpr float SLIM = 0.01f;
    if (!navMeshAgent) return;
    navMeshAgent->radius = enabled ? navMeshAgentRadius : SLIM;
    // Switching on restores the initial state only: an agent that began without avoidance stays
    // without it.
    navMeshAgent->avoidance = enabled && defaultObstacleAvoidance;
}

void AiCreatureBehaviour::Stun() {
    // A second stun during the first changes nothing and does not stop the skill again.
    if (aiCreature->stunned) return;
    CreatureBehaviour::Stun();
    aiCreature->StopCurrentSkill();
}

void AiCreatureBehaviour::SelectSkill(int32_t index) { aiCreature->SelectSkill(index); }

Drund::Skills::CreatureSkill* AiCreatureBehaviour::GetCurrentSkill() const { return aiCreature->currentSkill; }

// A speed below the small limit counts as standing still; CanBePushed() uses this too, so such a
// creature cannot be pushed.
bool AiCreatureBehaviour::IsImmobile() const { return aiCreature->def->maxSpeed < 0.00001f; }

void AiCreatureBehaviour::StartCurrentSkill() {
    if (!aiCreature->active) return;
    Drund::Skills::CreatureSkill* skill = aiCreature->currentSkill;
    if (!skill) return Runtime::Console::error("No current skill selected for AiCreature!");
    HandleAttackAnimation(skill->AnimationTypeId());
    skill->Start();
    // Comes last, so that a walking target set while the skill starts is dropped as well.
    if (navigation) navigation->ClearTarget();
}

void AiCreatureBehaviour::HandleSkillStage(int32_t stageId) {
    if (animController) animController->HandleAttackStage(stageId);
}

void AiCreatureBehaviour::RemoveFromScene() {
    if (pooledObj)
        pooledObj->Return();
    else
        object().destroy();
}

void AiCreatureBehaviour::ResetToPreInitialState(Runtime::SceneObject& returned) {
    drops.clear();
    idleSound.stop();
    CreatureBehaviour::ResetToPreInitialState(returned);
    // With this null, IsWeaponActive() answers false and RunningSkillId() 0 until SetAgent() is
    // called again.
    aiCreature = nullptr;
    hero = nullptr;
}

// Covers an object that is destroyed without going through the reset, whose idle sound would
// otherwise not be stopped here.
void AiCreatureBehaviour::onDestroyed() { idleSound.stop(); }

}  // namespace Client::Engine::Behaviours

namespace Korvath::Game::Behaviours {

void PetCreatureBehaviour::describe(Runtime::Fields& fields) {
    AiCreatureBehaviour::describe(fields);
    fields.optional("shieldCollider", shieldCollider);
}

void PetCreatureBehaviour::InitOnStart() {
    AiCreatureBehaviour::InitOnStart();
    // The base class has just made the hero itself the target, so this has to follow it.
    if (hero) aiCreature->target = hero->target;
}

void PetCreatureBehaviour::UpdateState() {
    AiCreatureBehaviour::UpdateState();
    // Copied after the base update, so the skills work with a new target from the next frame on.
    if (CanUpdate() && hero) aiCreature->target = hero->target;
}

}  // namespace Korvath::Game::Behaviours

template struct Runtime::Registered<Client::Engine::Behaviours::AiCreatureBehaviour>;
template struct Runtime::Registered<Korvath::Game::Behaviours::PetCreatureBehaviour>;
