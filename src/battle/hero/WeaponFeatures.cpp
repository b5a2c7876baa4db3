/*
 * Implements the extra powers of high-grade weapons. A feature takes its strength from the
 * weapon's rarity when it is made, and Start subscribes it to the signals it needs. BeforeHit then
 * writes bonuses into the modifiers of the coming hit, and AfterDamage updates the counters that
 * the next hit will read. The attack speed features work from Update instead, and some features
 * grant the run an ability.
 */
#include "battle/hero/WeaponFeatures.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/ClassesByName.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/damage/DamageInstance.h"
#include "battle/hero/AttackSpeed.h"
#include "data/Cfg.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/AdventureAbilitiesController.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Skills::Heroic::Features {

using Abilities::AbilityType;
using Drund::Agents::Hero;

namespace {

// EPIC takes the first one; a short list repeats its last.
float ValueFor(::Korvath::Common::ResourceRarity rarity, const std::vector<float>& values) {
    if (values.empty()) throw Runtime::IndexRangeError("A weapon feature needs values.");
    // With values 0.1 and 0.2, EPIC takes 0.1, the next grade 0.2, and grades above that 0.2
    // again. Grades below EPIC are clamped to the first value.
    const int32_t index = static_cast<int32_t>(rarity) - static_cast<int32_t>(::Korvath::Common::ResourceRarity::EPIC);
    return values[static_cast<size_t>(Runtime::clamp(index, 0, static_cast<int32_t>(values.size()) - 1))];
}

}  // namespace

WeaponFeature::WeaponFeature(const WeaponFeatureDef& def, Drund::Skills::CreatureSkill& relatedWeapon, Creature& owner,
                             ::Korvath::Common::ResourceRarity rarity)
    : def(def), owner(owner), relatedWeapon(relatedWeapon), featureValue(ValueFor(rarity, def.values)) {}

float WeaponFeature::Param(std::string_view key, float missing) const {
    return Game::Config::Cfg::GetFloat(def.customParams, key, missing);
}

void WeaponFeature::ListenToHits() {
    // For an owner that is not a Hero nothing is connected, and BeforeHit is not called.
    if (auto* hero = dynamic_cast<Hero*>(&owner))
        hits = hero->OnHit.connect([this](Hero&, Creature& target, const DamageInstance& instance,
                                          DamageModifiers& dm) { BeforeHit(target, instance, dm); });
}

void WeaponFeature::ListenToDamages() {
    damages = owner.OnDamage.connect([this](const DamageInstance& instance) { AfterDamage(instance); });
}

bool WeaponFeature::StandsStill() {
    const bool still = owner.pos.Equals(lastPos);
    // Each call moves the reference point, so a second call at the same spot answers true even if
    // the first one saw a move.
    lastPos = owner.pos;
    return still;
}

void WeaponFeature::Grant(AbilityType ability) {
    auto& abilities = GameRegister::Get<UserProfile>()->GetSceneData()->abilities;
    // An ability the run already has is left alone, so starting the feature again does not grant
    // it twice.
    if (std::ranges::find(abilities, ability) != abilities.end()) return;
    GameRegister::Get<Game::Player::AdventureAbilitiesController>()->OnAbilitySelected(ability, false);
    abilities.push_back(ability);
}

void AttackDamageWhileStationaryFeature::Start() {
    lastPos = {};
    ListenToDamages();
    ListenToHits();
}

void AttackDamageWhileStationaryFeature::BeforeHit(Creature&, const DamageInstance&, DamageModifiers& dm) {
    // A move since the last check costs the bonus before this hit can use it.
    if (!StandsStill()) currentBonusValue = 0;
    dm.damageBonusIncrease = currentBonusValue;
}

void AttackDamageWhileStationaryFeature::AfterDamage(const DamageInstance&) {
    // A bonus of 0 may grow even after a move, so that the first hit from a new place starts the
    // series. With a featureValue of 0.1 and a cap of 0.5, hits from one spot get 0, 0.1, 0.2 and
    // so on up to 0.5.
    const bool grows = StandsStill() || currentBonusValue == 0;
    currentBonusValue = grows ? std::min(currentBonusValue + featureValue, maxBonusValue) : 0;
}

void AttackSpeedFeature::SetActive(bool active) {
    // Update calls this over and over; without the check the bonus would be added each time. It
    // also makes sure that only a bonus really given is taken back.
    if (active == isActive) return;
    isActive = active;
    AddAttackSpeedBonus(dynamic_cast<Hero&>(owner), active ? featureValue : -featureValue);
}

// Checked anew on each update, so healing above the threshold ends the bonus. Exactly at the
// threshold it is on.
void AttackSpeedOnLowHpFeature::Update(float) { SetActive(owner.hp.GetRate() <= hpTriggerThreshold); }

void AttackSpeedWhileStationaryFeature::Update(float dTime) {
    if (!StandsStill()) {
        // Any move restarts the full wait, even one just before the bonus was due.
        timeToActivate = stationaryTimeRequired;
        return SetActive(false);
    }
    timeToActivate -= dTime;
    if (timeToActivate <= 0) SetActive(true);
}

void CritChanceFeature::Start() {
    hitsToCrit = Runtime::toInt(featureValue);
    ListenToDamages();
    ListenToHits();
}

void CritChanceFeature::BeforeHit(Creature&, const DamageInstance&, DamageModifiers& dm) {
    // With a featureValue of 3 the count goes 3, 2, 1 over two plain physical hits; the third
    // finds 1, is made critical and sets the count back to 3.
    if (hitsToCrit > 1) return;
    hitsToCrit = Runtime::toInt(featureValue);
    dm.critChanceIncrease = 1;
}

void CritChanceFeature::AfterDamage(const DamageInstance& instance) {
    // Damage of other elements neither counts toward the critical hit nor resets the count.
    if (instance.element != Damage::DamageElement::Physical) return;
    // A critical hit that came by chance restarts the count as well.
    if (instance.isCrit)
        hitsToCrit = Runtime::toInt(featureValue);
    else
        --hitsToCrit;
}

void CritDamageFeature::BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) {
    if (target.hp.GetRate() >= hpTriggerThreshold) dm.critBonusIncrease = featureValue;
}

void DamageBonusFeature::BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) {
    // Here featureValue is the share of hit points the target must still have, and the bonus
    // itself comes from the parameters.
    if (target.hp.GetRate() >= featureValue) dm.damageBonusIncrease = bonusValue;
}

void HeadshotFeature::Start() {
    Grant(AbilityType::Headshot);
    ListenToHits();
}

void HeadshotFeature::BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) {
    if (target.hp.GetRate() > hpTriggerThreshold) return;
    const auto* monster = dynamic_cast<const Drund::Agents::AiCreature*>(&target);
    // Bosses are exempt. A target that is not an AiCreature passes this check.
    if (monster && monster->def->isBoss) return;
    // Rolled for each hit on a weakened target: a featureValue of 0.1 means about one in ten. The
    // result overwrites whatever isHeadshot held.
    dm.isHeadshot = Runtime::Random::unit() < featureValue;
}

}  // namespace Korvath::Model::Skills::Heroic::Features

// Explicit instantiations: they make the compiler emit Registered's members for these classes,
// though no code here uses them by name.
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::AttackDamageWhileStationaryFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::AttackSpeedOnLowHpFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::AttackSpeedWhileStationaryFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::CritChanceFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::CritDamageFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::DamageBonusFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::HeadshotFeature>;
template struct Runtime::Registered<Korvath::Model::Skills::Heroic::Features::PierceFeature>;
