/*
 * Declares the functions that carry out picked abilities, grouped by what they concern. All share
 * one signature, a design record and the hero to change, so AbilityResolver can keep them as plain
 * function pointers in a table and call any of them alike. The structs serve only as namespaces
 * for that table: they hold no state, and no object of them is needed.
 */
#pragma once

#include "data/ProgressNames.h"

namespace Drund::Agents {
class Hero;
}

// What the abilities of a run do to the hero, each by its design record.
namespace Korvath::Model::Agents::Abilities {

using Hero = Drund::Agents::Hero;
using AbilityResource = Resources::AbilityResource;

// Some functions here serve two ability types. The minor and major forms of damage, attack speed,
// crit chance and crit damage each share one, and only the record passed in tells them apart.
struct BasicAbilities {
    static void ApplyDamageBoost(const AbilityResource& a, Hero& h);
    static void ApplyAttackSpeed(const AbilityResource& a, Hero& h);
    static void ApplyMaxHealth(const AbilityResource& a, Hero& h);
    static void ApplyHeal(const AbilityResource& a, Hero& h);
    static void ApplyHealBoost(const AbilityResource& a, Hero& h);
    static void ApplyBloodthirst(const AbilityResource& a, Hero& h);
    static void ApplyCritChance(const AbilityResource& a, Hero& h);
    static void ApplyCritDamage(const AbilityResource& a, Hero& h);
    static void ApplyHeadshot(const AbilityResource& a, Hero& h);
    static void ApplyRage(const AbilityResource& a, Hero& h);
    static void ApplyXpBonus(const AbilityResource& a, Hero& h);
    static void ApplyDamageDecrease(const AbilityResource& a, Hero& h);
    // Its row in the resolver's table stands among the melee ones, because that table follows the
    // numbers of the types and not these groups.
    static void ApplyRunSpeedBoost(const AbilityResource& a, Hero& h);
};

struct EffectAbilities {
    static void ApplyFireShots(const AbilityResource& a, Hero& h);
    static void ApplyPoisonShots(const AbilityResource& a, Hero& h);
    static void ApplyEnergyShots(const AbilityResource& a, Hero& h);
    static void ApplyFrostShots(const AbilityResource& a, Hero& h);
    static void ApplyExplodeOnKill(const AbilityResource& a, Hero& h);
    static void ApplyShields(const AbilityResource& a, Hero& h);
    static void ApplyEnergySpheres(const AbilityResource& a, Hero& h);
    static void ApplyFireSpheres(const AbilityResource& a, Hero& h);
    static void ApplyFrostSpheres(const AbilityResource& a, Hero& h);
    static void ApplyPoisonSpheres(const AbilityResource& a, Hero& h);
    static void ApplyInvulnerability(const AbilityResource& a, Hero& h);
};

// The resolver finds a function by ability type alone and does not compare the hero's kind with
// the group, so the choice of fitting abilities has to be made before it is called.
struct RangedHeroAbilities {
    static void ApplyDiagonalShot(const AbilityResource& a, Hero& h);
    static void ApplySideShot(const AbilityResource& a, Hero& h);
    static void ApplyBackShot(const AbilityResource& a, Hero& h);
    static void ApplyFrontShot(const AbilityResource& a, Hero& h);
    static void ApplyMultishot(const AbilityResource& a, Hero& h);
    static void ApplyBounce(const AbilityResource& a, Hero& h);
    static void ApplyRicochet(const AbilityResource& a, Hero& h);
    static void ApplyPierce(const AbilityResource& a, Hero& h);
};

struct MeleeHeroAbilities {
    static void ApplyShieldOnRush(const AbilityResource& a, Hero& h);
    static void ApplyStunOnRush(const AbilityResource& a, Hero& h);
    static void ApplyRushDamageBoost(const AbilityResource& a, Hero& h);
    static void ApplyAttackAngleBoost(const AbilityResource& a, Hero& h);
    static void ApplyAttackRadiusBoost(const AbilityResource& a, Hero& h);
    static void ApplyShockWaveOnDodge(const AbilityResource& a, Hero& h);
    static void ApplyShockWaveOnRush(const AbilityResource& a, Hero& h);
    static void ApplyIncreasedReach(const AbilityResource& a, Hero& h);
    static void ApplyPhantomWeapon(const AbilityResource& a, Hero& h);
};

// These too receive the hero and not a pet, since a different parameter would no longer match the
// resolver's Applicator type.
struct PetAbilities {
    static void ApplyPetDamageBoost(const AbilityResource& a, Hero& h);
    static void ApplyPetAttackSpeed(const AbilityResource& a, Hero& h);
    static void ApplyPetCritChance(const AbilityResource& a, Hero& h);
    static void ApplyPetProjectilesBlock(const AbilityResource& a, Hero& h);
};

}  // namespace Korvath::Model::Agents::Abilities
