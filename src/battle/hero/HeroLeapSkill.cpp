/*
 * Carries a charged leap from the stop to the landing. The stop is held back briefly, then Start
 * picks the target, works out a landing place within the weapon's reach and hands the flight to a
 * tween. The tween's end calls Strike, which deals damage, pushes and stuns, and gives the
 * controls back. The flag isLeaping ties these steps together: it is set on take-off, and
 * LeaveLeap undoes the take-off only while it is set, whether the leap landed or was halted.
 */
#include "battle/hero/HeroLeapSkill.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/ObjectLocator.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/IHeroSkill.h"
#include "battle/skills/WeaponSkill.h"
#include "common/GeomUtils.h"
#include "data/Cfg.h"
#include "data/Enums.h"
#include "data/HeroParams.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/MovementUtils.h"
#include "scene/Navigation.h"
#include "scene/ai/AiTypes.h"
#include "scene/animation/HeroAnimationController.h"
#include "scene/controls/TargetMarker.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Skills::Heroic {

using Common::SoundKey;
using Controls::Scan::TargetMarker;
using Damage::DamageElement;
using Damage::DamageInstance;
using Damage::DamageModifiers;
using Damage::DamageType;
using Drund::Agents::AiCreature;
using Game::Movement::NavMeshNavigation;

namespace {

constexpr uint8_t LEAP_ANIMATION = 200;
constexpr float JUMP_HEIGHT = 0.5f;

// Where the way comes within reach of its end. Each piece counts as an endless line.
Runtime::Vector3 PointInReach(const Runtime::Navigation::Path& path, Runtime::Vector3 end, float reach) {
    const auto& corners = path.corners;
    const Runtime::Vector3 start = corners.front();
    for (size_t i = 0; i < corners.size(); ++i) {
        // The last corner is paired with the end itself, so a path that stops short of it still
        // has a closing piece.
        const Runtime::Vector3 next = i + 1 < corners.size() ? corners[i + 1] : end;
        const auto met = Quorvane::Common::Math::GeomUtils::LineSphereIntersections(corners[i], next, end, reach);
        if (met.empty()) continue;
        // A line usually meets the sphere twice. From 0 towards an end at 10 with a reach of 2 it
        // does so at 8 and 12; 8 is nearer the start and lies on this side of the enemy.
        return *std::ranges::min_element(met, {},
                                         [start](Runtime::Vector3 point) { return Runtime::distance(point, start); });
    }
    return end;
}

// A single corner gives no way to follow, even if the path counts as complete.
bool LeadsThere(const Runtime::Navigation::Path& path) { return path.complete && path.corners.size() > 1; }

}  // namespace

HeroLeapSkill::HeroLeapSkill(const SkillDef& def, Creature& owner) : ChargingPassiveHeroSkill(def, owner) {}

// Needs a weapon; CanCharge tests for one before it asks.
float HeroLeapSkill::WeaponReach(const Creature& creature) const { return hero.weapon->Range() + creature.radius; }

// Beyond the weapon's reach, within the leap's.
bool HeroLeapSkill::CanCharge() {
    if (!hero.target || !hero.weapon) return false;
    const double sqrDistance = hero.pos.SqrDistance(hero.target->pos);
    // The quarter tile lets charging begin slightly inside the reach. With a range of 2 and a
    // radius of 0.5 the reach is 2.5, and the enemy must be farther than 2.25. Squares are
    // compared, so no root is needed.
    const float nearest = WeaponReach(*hero.target) - 0.25f;
    return nearest * nearest < sqrDistance && sqrDistance < sqrRange;
}

HeroLeapSkill::View* HeroLeapSkill::GetTarget() const {
    View* view = hero.target ? hero.target->behaviour.get() : nullptr;
    // Null also when the hero cannot walk to the enemy, so there is neither a marker nor a leap
    // towards him.
    return view && hero.navigation && hero.navigation->CanReachPoint(view->object().position()) ? view : nullptr;
}

void HeroLeapSkill::ShowMarker() const {
    if (const View* view = GetTarget()) GameRegister::Get<TargetMarker>()->ShowMarker(view->object());
}

void HeroLeapSkill::OnChargeFaded() { GameRegister::Get<TargetMarker>()->HideMarker(); }

void HeroLeapSkill::Update(float dTime) {
    ChargingPassiveHeroSkill::Update(dTime);
    // Taken away on an update after the landing, not in Strike, so that no gap opens between the
    // leap's immunity and the evasion that follows it.
    if (!isLeaping) hero.SetImmune(Creature::Immunity::Leap, false);  // the evasion has begun by now
    // Repeated on each update, so the marker moves along when the hero's target changes.
    if (charged) ShowMarker();
}

// Whoever turns with keys stands for a moment between them.
void HeroLeapSkill::OnStopMoving() {
    constexpr float TURN = 0.07f;
    // Does not pass the stop on to the base; it only notes when the stop will count. A stop at
    // 5.00 counts from 5.07, and UpdateMoving passes it on.
    restTime = Runtime::Time::gameTime() + TURN;
}

void HeroLeapSkill::UpdateMoving(bool moving) {
    ChargingPassiveHeroSkill::UpdateMoving(moving);
    if (moving || Runtime::Time::gameTime() < restTime) return;
    // Infinity means that no stop is waiting. Set before the call, so one stop fires at most once.
    restTime = std::numeric_limits<float>::infinity();
    ChargingPassiveHeroSkill::OnStopMoving();
}

// His weapon waits for a leap that is due.
bool HeroLeapSkill::IsActive() const { return active || (charged && !isMoving); }

// The way is known before the hero gives up his controls.
void HeroLeapSkill::Start() {
    ChargingPassiveHeroSkill::Start();
    target = GetTarget();
    // No leap has begun at this point, so Halt only ends the base skill and leaves controls and
    // tweens alone.
    if (!target || !hero.behaviour) return Halt();
    EnterLeap(GetTargetPosition(*target));
}

HeroLeapSkill::Vector3 HeroLeapSkill::GetTargetPosition(View& leapTarget) const {
    const Runtime::SceneObject& figure = hero.behaviour->object();
    const Vector3 from = figure.position();
    Vector3 end = leapTarget.object().position();
    // Aims well inside the reach: a range of 2 and a radius of 0.5 give 1.7, which leaves room for
    // an enemy who moves during the flight.
    const float reach = WeaponReach(*leapTarget.creature) - 0.8f;
    // Height is left out. Whoever is close enough already leaps on the spot.
    if (Runtime::Vector3{end.x - from.x, 0, end.z - from.z}.length() < reach) return from;

    const auto* navigation = dynamic_cast<const NavMeshNavigation*>(hero.navigation.get());
    // Without a usable path the enemy's own position is the landing place.
    if (!navigation || !navigation->agent) return end;
    auto path = navigation->agent->pathTo(end);
    if (!LeadsThere(path)) return end;
    const auto* monster = dynamic_cast<const AiCreature*>(leapTarget.creature);
    // Only a chaser is met half a step ahead in the direction he walks; for others the place where
    // they stand is used.
    const bool chases = monster && dynamic_cast<const Game::Ai::FsmChaser*>(monster->fsm.get());
    const auto direction = chases && monster->navigation ? monster->navigation->GetDirection() : std::nullopt;
    if (direction) {
        const Vector3 ahead = end + Vector3{direction->x, 0, direction->z} * 0.5f;
        const auto pathAhead = navigation->agent->pathTo(ahead);
        // The point ahead counts only if it can be reached. End and path change together, since
        // PointInReach needs them to match.
        if (LeadsThere(pathAhead)) {
            end = ahead;
            path = pathAhead;
        }
    }
    const Vector3 landing = PointInReach(path, end, reach);  // maybe in a stone
    // Moves the landing to the nearest walkable point within range, or keeps it if there is none.
    return Runtime::Navigation::nearest(landing, range).value_or(landing);
}

void HeroLeapSkill::EnterLeap(Vector3 landing) {
    auto& view = *hero.HeroBehaviour();
    // Set before controls and avoidance are switched off, so that LeaveLeap will switch them on
    // again.
    isLeaping = true;
    Stage().levelRunner->DeactivateControls();
    hero.direction.Set(landing.x - hero.pos.x, 0, landing.z - hero.pos.z);
    view.SetObstacleAvoidance(false);
    hero.SetImmune(Creature::Immunity::Leap, true);
    if (view.heroAnimController) view.heroAnimController->HandleSpecialAttack(LEAP_ANIMATION);
    PlaySound(SoundKey::AttackStart);
    // The callback holds this skill by its bare pointer; Halt kills the tween when the leap is
    // broken off.
    Game::Utils::MovementUtils::Jump(view.object(), landing, JUMP_HEIGHT, JumpDuration, Runtime::Ease::Linear,
                                     [this] { Strike(); });
}

void HeroLeapSkill::Strike() {
    // A callback that comes after the leap has ended must not strike.
    if (!isLeaping) return;
    // The target may have vanished during the flight; the hero then keeps his direction and the
    // landing still takes place.
    if (target && target->creature) {
        const auto& there = target->creature->pos;
        hero.direction.Set(there.x - hero.pos.x, there.y - hero.pos.y, there.z - hero.pos.z);
    }
    const int32_t damage = Runtime::toInt(leapDamageModifier * static_cast<float>(hero.heroParams->GetTotalDamage()));
    if (shockWave)
        DamageArea(damage);
    else
        DamageMainTarget(damage);
    // Damage comes first, while the enemies stand where the hero landed among them; the push could
    // carry them out of reach.
    KnockOthersBack();
    StunTarget();
    PlayStrikeSound();
    // Clears isLeaping before Halt runs. Halt would otherwise take the break-off path and remove
    // the immunity before the evasion has begun.
    LeaveLeap();
    AddLandingEffects();
    Halt();
}

void HeroLeapSkill::DamageMainTarget(int32_t damage) {
    Creature* victim = target ? target->creature : nullptr;
    if (!victim) return;
    const float reach = WeaponReach(*victim);
    // The enemy may have moved since take-off, so the reach is stretched: 2.5 squared is 6.25,
    // times 1.44 is 9, which allows a distance of 3.
    if (hero.pos.SqrDistance(victim->pos) > reach * reach * SqrMainTargetRangeAdjust) return;
    DamageModifiers dm;
    const DamageInstance hit{.damageType = DamageType::Melee,
                             .element = DamageElement::Physical,
                             .source = &hero,
                             .sourceSkill = this,
                             .target = victim,
                             .value = damage};
    // Listeners run before the damage is dealt and get the same modifiers object that is then
    // passed to CreatureDamage.
    hero.OnHit.raise(hero, *victim, hit, dm);
    Damage::DamageController::CreatureDamage(hit, true, &dm);
    if (auto* weapon = hero.HeroWeapon()) weapon->PlaceOnHitEffects(*victim);
}

void HeroLeapSkill::DamageArea(int32_t damage) {
    const auto struck = Damage::DamagePatterns::Area(&hero, hero.pos, damage, hero.weapon->Range(),
                                                     DamageElement::Physical, this, true);
    if (auto* weapon = hero.HeroWeapon())
        for (Creature* victim : struck) weapon->PlaceOnHitEffects(*victim);
    const Creature* main = target ? target->creature : nullptr;
    // The main target is struck singly only if the area missed him, so he is not hit twice.
    // Without a target this call does nothing.
    if (std::ranges::find(struck, main) == struck.end()) DamageMainTarget(damage);
    if (auto* view = hero.HeroBehaviour()) view->AnimateCircleWave();
}

void HeroLeapSkill::KnockOthersBack() const {
    const Creature* main = target ? target->creature : nullptr;
    for (Creature* near : Stage().objectLocator->GetCreaturesInRadius(hero.pos, KnockbackRange, true))
        Damage::DamageEffects::KnockbackFromSource(*near, hero, near == main ? ApproachFactor : KnockbackPower);
}

void HeroLeapSkill::StunTarget() const {
    const auto* monster = target ? dynamic_cast<const AiCreature*>(target->creature) : nullptr;
    // Bosses are not stunned, and a duration of practically zero adds no effect.
    if (stunDuration < 0.00001f || !monster || monster->def->isBoss) return;
    monster->effects->Add(std::make_shared<Effects::StunEffect>(stunDuration));
}

void HeroLeapSkill::PlayStrikeSound() const {
    const bool unarmed = Game::Config::Cfg::GetBool(hero.weapon->Def().customParams, "unarmed");
    const SoundKey key = unarmed ? SoundKey::AttackAlt : SoundKey::Attack;
    // Falls back to the ordinary attack sound when the skill has none for the unarmed blow.
    PlaySound(Common::SoundGroupEx::GetSound(&def, key).empty() ? SoundKey::Attack : key);
}

// Every end of a leap gives the controls back.
void HeroLeapSkill::LeaveLeap() {
    // Makes a second call harmless: Strike leaves the leap itself and then calls Halt, which comes
    // here again.
    if (!isLeaping) return;
    isLeaping = false;
    if (auto* view = hero.HeroBehaviour()) view->SetObstacleAvoidance(true);
    if (auto* runner = Stage().levelRunner) runner->ActivateControls();
    if (hero.navigation) hero.navigation->ClearTarget();
    GameRegister::Get<TargetMarker>()->HideMarker();
}

void HeroLeapSkill::AddLandingEffects() {
    hero.effects->Add(std::make_shared<Effects::LeapEvasionEffect>(evasionDuration));
    const float now = Runtime::Time::gameTime();
    // The cooldown starts only when immunity is really given: given at 10, it can come again from
    // 13.
    if (immunityDuration <= 0 || now < nextImmunityTime) return;
    nextImmunityTime = now + ImmunityCooldown;
    hero.effects->Add(std::make_shared<Effects::ImmunityEffect>(immunityDuration));
}

// From outside in mid-air: nobody lands, nobody is struck.
void HeroLeapSkill::Halt() {
    // Only for a leap broken off in the air. Killing the tween also keeps its callback from
    // striking later.
    if (isLeaping) {
        hero.SetImmune(Creature::Immunity::Leap, false);
        if (hero.behaviour) Runtime::killTweens(hero.behaviour->object());
    }
    LeaveLeap();
    ChargingPassiveHeroSkill::Halt();
}

}  // namespace Korvath::Model::Skills::Heroic

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::HeroLeapSkill>;
