/*
 * Turns an ability's number into a lasting change of the hero's parameters. Most values are
 * percentages, scaled by 0.01 and added, so taking an ability twice adds up. Where something else
 * holds a figure of its own, such as the health bar, the weapon or the level-up controller, it is
 * told after the parameter has changed.
 */
#include "battle/Hero.h"
#include "battle/hero/Abilities.h"
#include "battle/hero/AttackSpeed.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "game/run/AdventureLevelUpController.h"
#include "runtime/base/Numbers.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Agents::Abilities {

using Runtime::roundEven;
using Runtime::toInt;
using Skills::Heroic::AddAttackSpeedBonus;

void BasicAbilities::ApplyDamageBoost(const AbilityResource& a, Hero& h) {
    // Thousandths here, not hundredths: 150 adds 0.15.
    h.heroParams->damageModifier += a.value * 0.001f;
}

void BasicAbilities::ApplyAttackSpeed(const AbilityResource& a, Hero& h) { AddAttackSpeedBonus(h, a.value * 0.01f); }

void BasicAbilities::ApplyMaxHealth(const AbilityResource& a, Hero& h) {
    const int32_t more = toInt(a.value);
    h.heroParams->maxHp += more;
    // The new maximum is in place before the heal, which is as large as the increase.
    h.hp.SetMaxValue(h.heroParams->maxHp, false, false);
    auto& view = *h.HeroBehaviour();
    view.ReInitHealthBar(more);
    view.Heal(more);
}

void BasicAbilities::ApplyHeal(const AbilityResource& a, Hero& h) {
    // Halves go to the even neighbour: 25 percent of 130 is 32.5 and heals 32.
    h.HeroBehaviour()->Heal(toInt(roundEven(a.value * 0.01f * static_cast<float>(h.heroParams->maxHp))));
}

void BasicAbilities::ApplyHealBoost(const AbilityResource& a, Hero& h) { h.heroParams->healBonus += a.value * 0.01f; }

void BasicAbilities::ApplyBloodthirst(const AbilityResource& a, Hero& h) {
    // Fixed when the ability is taken: 4 percent of 512 gives 20 for each kill, even if maximum
    // health grows later. A second pick adds a second heal.
    const int32_t heal = toInt(a.value * 0.01f * static_cast<float>(h.heroParams->maxHp));
    h.actionsOnKill.push_back([heal](auto& hero, auto&) { hero.Heal(heal); });
}

void BasicAbilities::ApplyCritChance(const AbilityResource& a, Hero& h) { h.heroParams->critChance += a.value * 0.01f; }
void BasicAbilities::ApplyCritDamage(const AbilityResource& a, Hero& h) { h.heroParams->critBonus += a.value * 0.01f; }

void BasicAbilities::ApplyHeadshot(const AbilityResource& a, Hero& h) {
    h.heroParams->headshotChance += a.value * 0.01f;
}

void BasicAbilities::ApplyRage(const AbilityResource& a, Hero& h) { h.heroParams->rageBonus += a.value * 0.01f; }

void BasicAbilities::ApplyXpBonus(const AbilityResource& a, Hero& h) {
    const float xpBonus = a.values.at("xpBonus"), maxLevelBonus = a.values.at("maxLevelBonus");  // both, or nothing
    h.heroParams->xpBonus += xpBonus * 0.01f;
    h.heroParams->maxLevel += toInt(maxLevelBonus);
    GameRegister::Get<Game::Player::AdventureLevelUpController>()->OnMaxLevelIncreased();
}

void BasicAbilities::ApplyDamageDecrease(const AbilityResource& a, Hero& h) {
    h.heroParams->generalDamageReduction += a.value / 100;
}

void BasicAbilities::ApplyRunSpeedBoost(const AbilityResource& a, Hero& h) {
    // Run speed multiplies while attack speed adds: two boosts of 10 make 1.21 times the speed,
    // but a bonus of 0.2.
    h.speed *= 1 + a.value * 0.01f;
    AddAttackSpeedBonus(h, a.value * 0.01f);
}

}  // namespace Korvath::Model::Agents::Abilities
