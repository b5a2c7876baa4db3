/*
 * Compile-time base values for the player and the monsters; `inline constexpr` gives each a single
 * definition across the sources that include the header, and a changed number takes effect only
 * once those sources are built again.
 */
#pragma once

namespace Korvath::Settings::DefaultPlayerSettings {

inline constexpr int BaseHp = 500;
inline constexpr int BaseCombatHeal = 125;
inline constexpr int BaseAttack = 125;
inline constexpr int BaseDefense = 0;
inline constexpr float BaseMovementSpeed = 6.0f;
inline constexpr float BaseAttackSpeed = 1.6f;
inline constexpr float BaseCritChance = 0.2f;
inline constexpr float BaseCritBonus = 2.0f;
inline constexpr float HealDrop = 0.05f;
inline constexpr int MonsterCollisionDamage = 125;
inline constexpr int MonsterDamage = 125;
inline constexpr int MonsterHpPerLevel = 165;
inline constexpr int MaxLevel = 11;
inline constexpr float OnHitImmunityDuration = 0.8f;
inline constexpr float ReviveImmunityDuration = 2.0f;

}  // namespace Korvath::Settings::DefaultPlayerSettings
