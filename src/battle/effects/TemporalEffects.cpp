/*
 * Gives the timed effects their behaviour. Damage over time strikes on Trigger, through
 * DamageController; most others change the creature, its view or a listener list in OnPlaced and
 * take the change back in OnRemoved, so the two must stay mirror images. Visual effects are
 * borrowed while the effect lasts and returned at its end.
 */
#include "battle/effects/TemporalEffects.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/skills/WeaponSkill.h"
#include "data/HeroParams.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "scene/HeroBehaviour.h"
#include "scene/Vfx.h"

namespace Korvath::Model::Effects {

using Client::Engine::HeroBehaviour;
using Drund::Agents::AiCreature;
using Drund::Agents::Creature;
using Drund::Agents::Hero;
using Game::Scene::Vfx;
using Utils::Borrowed;

namespace {

Borrowed playing(Runtime::SceneObject* vfx) {
    if (auto* particles = vfx ? vfx->get<Runtime::Particles>() : nullptr) particles->play();
    return Borrowed(vfx);
}

// Ice holds nobody who is immune: no blow would break it, and his own skill couldn't end what guards him.
void freeze(TemporalEffect::View& view) {
    const auto* monster = dynamic_cast<AiCreature*>(view.creature);
    const bool isBoss = monster && monster->def->isBoss;
    if (!isBoss && !view.creature->immune()) view.Freeze();
}

}  // namespace

// totalDamage is what a single tick deals; Trigger passes it on undivided.
DotEffect::DotEffect(Damage::DamageElement element, const char* vfxName, int32_t totalDamage, float period,
                     float duration)
    : TemporalEffect(period, duration), totalDamage(totalDamage), element(element), vfxName(vfxName) {}

// Spreads the bonus over the ticks and rounds that share before the modifier applies. Raw damage
// 10, bonus 27, 10 ticks and modifier 1.2 give a share of 3, then 13 times 1.2 or 15.6, so 16.
// tickCount must not be 0.
int32_t DotEffect::DamageOfTick(int32_t rawDamage, int32_t damageBonus, float damageModifier, int32_t tickCount) {
    const float share = Runtime::roundEven(static_cast<float>(damageBonus) / static_cast<float>(tickCount));
    const double raw = static_cast<double>(share) + rawDamage;
    return Runtime::toInt(Runtime::roundEven(raw * static_cast<double>(damageModifier)));
}

void DotEffect::OnPlaced(View& view) { vfx = playing(Vfx::GetForBody(vfxName, view)); }
void DotEffect::OnRemoved(View&) { vfx.Return(); }

// No source is set, so SourceHero gives null for a tick, even if the hero caused the effect.
void DotEffect::Trigger(View& view) {
    Damage::DamageController::CreatureDamage(
        {.damageType = Damage::DamageType::Dot, .element = element, .target = view.creature, .value = totalDamage},
        false);
}

BurnEffect::BurnEffect(int32_t totalDamage)
    : DotEffect(Damage::DamageElement::Fire, "FireCont", totalDamage, Period, Duration) {}
BurnEffect::BurnEffect(int32_t damage, int32_t damageBonus, float damageModifier)
    : BurnEffect(DamageOfTick(damage, damageBonus, damageModifier, TickCount)) {}

PoisonEffect::PoisonEffect(int32_t totalDamage)
    : DotEffect(Damage::DamageElement::Poison, "PoisonCont", totalDamage, Period, Endless) {}
// Poison doesn't run out by itself, so NominalTickCount merely sets how the bonus is divided.
PoisonEffect::PoisonEffect(int32_t damage, int32_t damageBonus, float damageModifier)
    : PoisonEffect(DamageOfTick(damage, damageBonus, damageModifier, NominalTickCount)) {}

// The slowdown applies even where freeze holds nobody, as with a boss.
void FreezeEffect::OnPlaced(View& view) {
    freeze(view);
    view.creature->speed *= SlowFactor;
}

void FreezeEffect::OnRemoved(View& view) {
    view.BreakFreeze(Damage::DamageType::Melee);
    view.creature->speed /= SlowFactor;
}

// The speed isn't multiplied again, as OnPlaced doesn't run for a merge. A new freeze needs more
// than period seconds since lastFreezeTime: with 10 and a period of 2, 12 is too early and 12.5 is
// enough.
void FreezeEffect::Merge(View& view, const TemporalEffect& other) {
    TemporalEffect::Merge(view, other);
    if (Runtime::Time::gameTime() > view.creature->lastFreezeTime + period) freeze(view);
}

void ImmunityEffect::OnPlaced(View& view) {
    view.creature->SetImmune(Creature::Immunity::Effect, true);
    vfx = playing(Vfx::GetFromPool("ImmortalShield", view.object()));
}

void ImmunityEffect::OnRemoved(View& view) {
    view.creature->SetImmune(Creature::Immunity::Effect, false);
    vfx.Return();
}

// Cuts the push into portions for the ticks: were Duration five Periods, each would carry a fifth.
KnockbackEffect::KnockbackEffect(const DVector3& push)
    : TemporalEffect(Period, Duration), direction(push * (Period / Duration)) {}

void KnockbackEffect::Trigger(View& view) { view.Push(Runtime::Vector3(direction)); }

void LeapEvasionEffect::OnPlaced(View& view) { view.EnableCollider(false); }
void LeapEvasionEffect::OnRemoved(View& view) { view.EnableCollider(true); }

// The first immunity comes early by its own length, and the next ones every period.
PeriodicImmunityEffect::PeriodicImmunityEffect(float period, float immunityDuration)
    : TemporalEffect(period, Endless), immunityDuration(immunityDuration) {
    // With a period of 10 and an immunity of 3, ticks come once 7 and then 17 seconds have passed.
    lifeTime = immunityDuration;
}

void PeriodicImmunityEffect::Trigger(View& view) {
    // Runs inside Effects::Update, so the immunity is queued and starts with the next update.
    view.creature->effects->Add(std::make_shared<ImmunityEffect>(immunityDuration));
}

void ShockWaveOnDodgeEffect::OnPlaced(View& view) {
    // The listener is tied to this very object, so OnRemoved must take it out, with the same pair,
    // before the effect dies.
    if (auto* hero = dynamic_cast<Hero*>(view.creature))
        hero->actionsOnDamaged.add({this, &ShockWaveOnDodgeEffect::OnDodge});
}

void ShockWaveOnDodgeEffect::OnRemoved(View& view) {
    if (auto* hero = dynamic_cast<Hero*>(view.creature))
        hero->actionsOnDamaged.remove({this, &ShockWaveOnDodgeEffect::OnDodge});
}

void ShockWaveOnDodgeEffect::AfterUpdate(View&, float dTime) {
    if (nextWaveTimeout > 0) nextWaveTimeout -= dTime;
}

void ShockWaveOnDodgeEffect::OnDodge(HeroBehaviour& view, const Damage::DamageInstance& instance) {
    Hero* hero = view.GetHero();
    if (nextWaveTimeout > 0 || !instance.missed || !hero || !hero->active || !hero->weapon) return;
    // Set before Area runs, so that a dodge in the midst of its hits already finds the pause.
    nextWaveTimeout = nextWavePeriod;
    // Half the total damage, rounded down: 25 gives 12.
    Damage::DamagePatterns::Area(hero, hero->pos, hero->heroParams->GetTotalDamage() >> 1, hero->weapon->Range(),
                                 Damage::DamageElement::Physical, nullptr, false);
    view.AnimateCircleWave();
}

// Factors multiply, so slowdowns can overlap and end in any order; a slowFactor of 0 couldn't be
// undone by the division.
void SlowdownEffect::OnPlaced(View& view) { view.creature->speed *= slowFactor; }
void SlowdownEffect::OnRemoved(View& view) { view.creature->speed /= slowFactor; }

void StunEffect::OnPlaced(View& view) {
    view.Stun();
    vfx = playing(Vfx::GetForBody("StunningHit", view));
}

void StunEffect::OnRemoved(View& view) {
    view.RemoveStun();
    vfx.Return();
}

}  // namespace Korvath::Model::Effects
