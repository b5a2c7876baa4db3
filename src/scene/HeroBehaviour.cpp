/*
 * Drives the hero on top of the common creature view: chooses his target, runs his weapon and
 * skills, and adds his own rules for damage, healing, death and revival. Each frame the base goes
 * first with effects and death, then comes the target and then the skills. SetAgent must run
 * before InitOnStart, which reads the weapon from the hero; Clear empties these shared pointers
 * again.
 */
#include "scene/HeroBehaviour.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/damage/DamageController.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/hero/ChargingPassiveHeroSkill.h"
#include "battle/hero/IWeaponFeature.h"
#include "battle/hero/PassiveHeroSkill.h"
#include "battle/skills/WeaponSkill.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Routine.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "scene/HealthBar.h"
#include "scene/Navigation.h"
#include "scene/animation/HeroAnimationController.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/visuals/HeroEffects.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Client::Engine {

using Behaviours::AiCreatureBehaviour;
using ::Korvath::GameRegister;
using ::Korvath::Model::Common::SoundGroupEx;
using ::Korvath::Model::Common::SoundKey;
using ::Korvath::Model::Skills::Heroic::ChargingPassiveHeroSkill;
using ::Korvath::Model::Skills::Heroic::PassiveHeroSkill;

void HeroBehaviour::SetAgent(Drund::Agent& value) {
    CreatureBehaviour::SetAgent(value);
    hero = &dynamic_cast<Drund::Agents::Hero&>(value);
    heroEffects = object().below<::Korvath::Game::Scene::Effects::HeroEffects>();
    skillEffects = object().below<::Korvath::Game::Scene::Effects::HeroSkillEffects>();
}

void HeroBehaviour::InitOnStart() {
    CreatureBehaviour::InitOnStart();
    enemyScanner = object().get<::Korvath::Controls::Scan::EnemyScanner>();
    heroAnimController = object().get<::Client::Animation::HeroAnimationController>();
    weapon = hero->weapon.get();
    // A weapon without a missile counts as melee. Both fields are read once here, so a weapon
    // given to the hero later isn't noticed until the next InitOnStart.
    isMeleeWeapon = weapon && !weapon->Def().missileDef;
    gm = GameRegister::Get<::Korvath::Game::GameContext>()->gameMaster;
    UpdateAttackRadius();
}

bool HeroBehaviour::CanUpdate() const { return CreatureBehaviour::CanUpdate() && hero; }

void HeroBehaviour::UpdateState() {
    CreatureBehaviour::UpdateState();
    // The base may just have carried out his death, so the question is asked again before anything
    // else acts for him.
    if (!CanUpdate()) return;
    UpdateTarget();
    UpdateSkills();
}

void HeroBehaviour::UpdateTarget() {
    // A dead or hidden target is dropped first, so that it can't hold the lock below.
    if (hero->target && (!hero->target->active || hero->target->hidden)) hero->target = nullptr;
    if (!enemyScanner) return;
    // The lock lasts from the start of an attack until the weapon has attacked, so the target
    // doesn't change in between. Moving frees it, as UpdateSkills halts the attack then.
    enemyScanner->targetLocked = hero->target && IsWeaponActive() && !weapon->HasAttacked() && !IsMoving();
    if (enemyScanner->targetLocked) return;
    const auto* selected = enemyScanner->GetSelected();
    auto* view = selected ? selected->target->get<AiCreatureBehaviour>() : nullptr;
    if (!view || !view->creature || view->creature->hidden) return;
    // The scanner usually repeats its choice, and the same target needs no new assignment.
    if (hero->target && hero->target->id == view->creature->id) return;
    hero->target = view->creature;
    targetObject = view;
}

void HeroBehaviour::UpdateSkills() {
    const float dTime = Runtime::Time::delta();
    const bool moving = IsMoving();
    if (hero->activeSkill) hero->activeSkill->Update(dTime);
    UpdatePassiveSkills(dTime, moving);
    if (!weapon) return;
    // Moving cancels an attack only before it has struck; afterwards the weapon runs on to its
    // end.
    if (weapon->IsActive() && moving && !weapon->HasAttacked()) {
        weapon->Halt();
        ShowWeapon(true);
    }
    float weaponTime = dTime;
    // A new attack needs a weapon that is ready, a hero who stands still and no passive skill at
    // work.
    if (!weapon->IsActive() && weapon->CanStart() && !IsPassiveSkillActive() && !moving) {
        weaponTime += weapon->Overrun();  // or small gains in speed would vanish between frames
        weapon->Start();
        if (enemyScanner) enemyScanner->targetLocked = true;  // else the circle may still go to another
        if (heroAnimController) heroAnimController->HandleAttackSeq();
    }
    weapon->Update(weaponTime);
    // The cooldown gets the plain frame time. With a frame of 0.016 and an overrun of 0.004, the
    // weapon moves on by 0.020 and its cooldown by 0.016.
    weapon->UpdateCooldown(dTime);
    if (hero->weaponFeature) hero->weaponFeature->Update(dTime);
    // A melee weapon stays in view, while one with a missile is hidden at its action frame and
    // shown again at its deactivation frame.
    if (isMeleeWeapon) return;
    if (weapon->IsDeactivationFrame())
        ShowWeapon(true);
    else if (weapon->IsActionFrame())
        ShowWeapon(false);
}

void HeroBehaviour::UpdatePassiveSkills(float dTime, bool moving) {
    for (const auto& skill : hero->passiveSkills) {
        skill->Update(dTime);
        // Only the hero's own kind of passive skill wants to know whether he moves; the others
        // just get the time.
        if (auto* heroSkill = dynamic_cast<PassiveHeroSkill*>(skill.get())) heroSkill->UpdateMoving(moving);
    }
}

bool HeroBehaviour::IsPassiveSkillActive() const {
    return std::any_of(hero->passiveSkills.begin(), hero->passiveSkills.end(),
                       [](const auto& skill) { return skill->IsActive(); });
}

void HeroBehaviour::ShowWeapon(bool shown) {
    if (!heroAnimController) return;
    if (shown)
        heroAnimController->ShowWeapon();
    else
        heroAnimController->HideWeapon();
}

bool HeroBehaviour::IsMoving() const { return navigation && navigation->GetDirection(); }

bool HeroBehaviour::IsWeaponActive() const { return weapon && weapon->IsActive(); }

int32_t HeroBehaviour::RunningSkillId() const { return IsWeaponActive() ? weapon->Def().id : 0; }

// Measured on the hero's own lifetime: a hit at 10.0 protects him until 10.8.
bool HeroBehaviour::IsImmuneAfterHit() const {
    constexpr float HIT_PROTECTION = 0.8f;
    return hero->lifetime < hero->lastHitTime + HIT_PROTECTION;
}

bool HeroBehaviour::IsImmuneAfterWinning() const {
    // Needs the setting as well as a won stage. Without a game master, as before InitOnStart, the
    // answer is no.
    return ::Korvath::Settings::GameSettings::ImmuneAfterWinning && gm && gm->IsGameWon();
}

void HeroBehaviour::Damage(const DamageInstance& instance) {
    if (!hero || IsImmuneAfterHit() || IsImmuneAfterWinning()) return;
    const int32_t hpBefore = hero->hp.value;
    // Set before the base weighs the hit, so a miss, or a hit that immunity stops, starts the
    // protection too.
    hero->lastHitTime = hero->lifetime;
    CreatureBehaviour::Damage(instance);
    // A fatal hit is undone once, if he had more than MaxLastChanceHp before it. This has to
    // happen within the same call, since UpdateState would carry out the death when it next finds
    // his hp at 0.
    if (hpBefore > MaxLastChanceHp && hero->hp.value < 1 && !hero->lastChanceUsed) GiveLastChance();
    if (hero->activeSkill) hero->activeSkill->IncreaseCharge();
    hero->actionsOnDamaged.raise(*this, instance);
}

void HeroBehaviour::GiveLastChance() {
    hero->lastChanceUsed = true;
    hero->hp.ChangeTo(Runtime::Random::whole(MinLastChanceHp, MaxLastChanceHp), false);
    // The fatal hit left the bar at 0, so the change equals the new hp.
    if (healthBar) healthBar->Change(hero->hp.value, false);
}

void HeroBehaviour::Heal(int32_t value) {
    if (!hero->active) return;  // a heart may still be on its way to him
    const int32_t before = hero->hp.value;
    hero->hp.Change(value);
    // Taken from the hp before and after, so the number and the statistics show what was really
    // added and not what was asked for.
    const int32_t gain = hero->hp.value - before;
    if (gain == 0 || !gm) return;  // abilities that he brings along fill him up before he stands in his stage
    OnHeal(gain);
    hero->stats.OnHeal(gain);
}

void HeroBehaviour::OnDamaged(const DamageInstance& instance) {
    CreatureBehaviour::OnDamaged(instance);
    // Misses are passed to the statistics too, since the base calls this for them as well.
    hero->stats.OnReceivedDamage(instance);
}

void HeroBehaviour::PlayTakeDamageSound(const DamageInstance& instance) {
    SoundGroupEx::PlaySound(instance.SourceSkillDef(), SoundKey::HitTarget, &object(), nullptr,
                            SoundGroupEx::GetSound(hero, SoundKey::Damaged));
}

void HeroBehaviour::OnDisposed() {
    CreatureBehaviour::OnDisposed();
    for (const auto& skill : hero->passiveSkills)  // or he would leap when he rises
        if (auto* charging = dynamic_cast<ChargingPassiveHeroSkill*>(skill.get())) charging->SetChargedStatus(false);
    start(*this, FallSilent());
}

Runtime::Routine HeroBehaviour::FallSilent() {
    const Runtime::RoutineHandle dying = start(*this, SoundGroupEx::PlaySoundAndWait(hero, SoundKey::Death, &object()));
    // Stopping the sounds at once would cut off the death sound, so the routine waits for its end.
    co_await Runtime::ended(dying);
    SoundGroupEx::StopAllSounds(object());
}

void HeroBehaviour::SetObstacleAvoidance(bool enabled) {
    CreatureBehaviour::SetObstacleAvoidance(enabled);
    // The base switches only the collider; the hero's walker has to go on and off with it.
    if (navMeshAgent) navMeshAgent->setEnabled(enabled);
}

void HeroBehaviour::ReInitHealthBar(int32_t) {
    if (healthBar) healthBar->Init(hero->hp.maxValue, hero->hp.value);
}

void HeroBehaviour::OnKill(AiCreatureBehaviour& killed) {
    // Removed from the scanner first, so the actions below run when the dead creature can no
    // longer be selected.
    if (enemyScanner) enemyScanner->RemoveScanTarget(killed.object());
    if (hero->activeSkill) hero->activeSkill->IncreaseCharge();
    // The size is read anew each round, so an action that is added during the loop still gets its
    // turn.
    for (size_t i = 0; i < hero->actionsOnKill.size(); ++i) hero->actionsOnKill[i](*this, killed);
}

void HeroBehaviour::CheckCreatureCollision(Runtime::SceneObject& other) {
    auto* view = hero ? other.get<AiCreatureBehaviour>() : nullptr;
    Drund::Agents::AiCreature* monster = view ? view->aiCreature : nullptr;
    // A monster that is being knocked back neither hurts him nor starts its collision skills.
    if (!monster || monster->effects->HasEffect("Knockback")) return;
    // Protection after a hit is tested here for the skills alone; the collision damage below is
    // left to Damage, which tests it itself.
    if (!IsImmuneAfterHit()) monster->StartCollisionSkills();
    if (monster->def->collisionDamage <= 0) return;
    ::Korvath::Model::Damage::DamageController::CreatureDamage(
        {.source = monster, .target = hero, .value = monster->def->collisionDamage}, false);
}

void HeroBehaviour::UpdateAttackRadius() {
    if (!weapon) return;  // while he is made for a stage
    if (heroEffects) heroEffects->SetAttackRadius(weapon->Range());
    ShowReach();
}

// The light of a blow ends where the blow does.
void HeroBehaviour::ShowReach() {
    constexpr float DRAWN_REACH = 1.6f;
    const auto* model = object().child("Model");
    auto* trails = model ? model->child("Trails") : nullptr;
    // A melee range of 2.4 gives 2.4 / 1.6, so the trails are drawn at 1.5 times their size. Other
    // weapons keep a scale of 1.
    if (trails) trails->setLocalScale(Runtime::Vector3::ONE * (isMeleeWeapon ? weapon->Range() / DRAWN_REACH : 1));
}

void HeroBehaviour::AnimateCircleWave() {
    if (heroEffects) heroEffects->PlayCircleWave();
}

void HeroBehaviour::HandleSpecialAttackAnimation(uint8_t type) {
    if (heroAnimController) heroAnimController->HandleSpecialAttack(type);
}

void HeroBehaviour::Revive() {
    constexpr float IMMUNITY = 2;
    SoundGroupEx::StopAllSounds(object());
    // UpdateState cleared this flag and the link below at his death, and CanUpdate stays false
    // until he is active again.
    hero->active = true;
    hero->behaviour = this;
    hero->effects->Add(std::make_shared<::Korvath::Model::Effects::ImmunityEffect>(IMMUNITY));
    hero->hp.ChangeTo(hero->hp.maxValue, false);
    if (healthBar) healthBar->RestoreHp();
    if (heroAnimController) heroAnimController->Revive();
    // OnDisposed disabled the component, so it is switched on again once hp, bar and animation are
    // restored.
    setEnabled(true);
    hero->stats.OnRevival();
}

void HeroBehaviour::Clear() {
    // The feature is reached through the hero, so it must be stopped before the pointers are
    // emptied. After that CanUpdate is false, and UpdateState does nothing until a new agent is
    // set.
    if (hero && hero->weaponFeature) hero->weaponFeature->Stop();
    agent = nullptr;
    creature = nullptr;
    hero = nullptr;
    weapon = nullptr;
    gm = nullptr;
    if (heroEffects) heroEffects->Reset();
}

}  // namespace Client::Engine

template struct Runtime::Registered<Client::Engine::HeroBehaviour>;
