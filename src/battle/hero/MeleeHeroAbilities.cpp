/*
 * Applies the picks that suit a blade-wielding hero. Some change the melee weapon's angle and
 * range, others look up the leap skill among the hero's passive skills and strengthen it, and one
 * adds a passive skill of its own. A pick whose weapon or skill is absent mostly does nothing, so
 * the helpers check for null before they touch it.
 */
#include <cmath>

#include "battle/Hero.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/Abilities.h"
#include "battle/hero/HeroLeapSkill.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/PhantomWeaponSkill.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Numbers.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Agents::Abilities {

using Runtime::toInt;
using Skills::PeriodicSkill;
using Skills::Heroic::HeroLeapSkill;
using Skills::Heroic::PhantomWeaponSkill;

namespace {

template <class T>
T* PassiveSkill(const Hero& h) {
    // Gives the first match in list order; the hero keeps ownership, so the pointer is for use on
    // the spot.
    for (const auto& skill : h.passiveSkills)
        if (auto* found = dynamic_cast<T*>(skill.get())) return found;
    return nullptr;
}

void WidenBlow(Hero& h, float angle) {
    auto* weapon = h.MeleeWeapon();
    // NaN stands for an angle not set yet, and adding to NaN would stay NaN. So a first boost of
    // 30 sets 30, and a second one makes it 60.
    if (weapon) weapon->cleaveAngle = std::isnan(weapon->cleaveAngle) ? angle : weapon->cleaveAngle + angle;
}

void LengthenBlow(Hero& h, float radius) {
    auto* weapon = h.MeleeWeapon();
    if (!weapon) return;
    weapon->SetRange(weapon->Range() + radius);
    // Comes after SetRange, so that the figure's radius is refreshed with the new range in place.
    h.HeroBehaviour()->UpdateAttackRadius();
}

}  // namespace

void MeleeHeroAbilities::ApplyShieldOnRush(const AbilityResource& a, Hero& h) {
    if (auto* leap = PassiveSkill<HeroLeapSkill>(h)) leap->AddImmunityDuration(a.value);
}

void MeleeHeroAbilities::ApplyStunOnRush(const AbilityResource& a, Hero& h) {
    if (auto* leap = PassiveSkill<HeroLeapSkill>(h)) leap->AddStunDuration(a.value);
}

void MeleeHeroAbilities::ApplyRushDamageBoost(const AbilityResource& a, Hero& h) {
    // The value is in percent: 25 adds 0.25.
    if (auto* leap = PassiveSkill<HeroLeapSkill>(h)) leap->AddLeapDamageModifier(a.value * 0.01f);
}

void MeleeHeroAbilities::ApplyAttackAngleBoost(const AbilityResource& a, Hero& h) {
    WidenBlow(h, a.value);
    // Applies even if there was no melee weapon to widen.
    h.heroParams->damageModifier += 0.2f;
}

void MeleeHeroAbilities::ApplyAttackRadiusBoost(const AbilityResource& a, Hero& h) { LengthenBlow(h, a.value); }

void MeleeHeroAbilities::ApplyShockWaveOnDodge(const AbilityResource& a, Hero& h) {
    h.effects->Add(std::make_shared<Effects::ShockWaveOnDodgeEffect>(a.value));
}

void MeleeHeroAbilities::ApplyShockWaveOnRush(const AbilityResource&, Hero& h) {
    if (auto* leap = PassiveSkill<HeroLeapSkill>(h)) leap->shockWave = true;
}

void MeleeHeroAbilities::ApplyIncreasedReach(const AbilityResource& a, Hero& h) {
    const float angle = a.values.at("angle"), radius = a.values.at("radius");  // both, or nothing
    WidenBlow(h, angle);
    LengthenBlow(h, radius);
}

void MeleeHeroAbilities::ApplyPhantomWeapon(const AbilityResource& a, Hero& h) {
    // A repeated pick raises the limit of the skill already there instead of adding a second one.
    if (auto* blades = PassiveSkill<PhantomWeaponSkill>(h))
        return blades->AddMaximumWeapons(toInt(a.values.at("weaponsPerLevel")));
    auto made =
        GameRegister::Get<Game::Config::ConfigRepository>()->MakeSkillInstance(toInt(a.values.at("passiveSkillId")), h);
    // Ownership is given up only once the cast has succeeded. A skill of another kind stays with
    // made, which destroys it, and the hero gets nothing.
    if (auto* skill = dynamic_cast<PeriodicSkill*>(made.get())) {
        made.release();
        h.passiveSkills.emplace_back(skill);
    }
}

}  // namespace Korvath::Model::Agents::Abilities
