/*
 * Maps ability types to the functions that carry them out and runs those on a hero. A table built
 * at compile time pairs each type with its function, and a static check ties it to the enum's list
 * of values. For each ability the resolver looks up the function, makes sure the hero has a
 * behaviour, fetches the design record by the type's number and calls the function. A failure is
 * logged and ends only that one ability.
 */
#include "battle/hero/AbilityResolver.h"

#include <algorithm>

#include "battle/Hero.h"
#include "battle/hero/Abilities.h"
#include "common/Compatibility.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "runtime/base/Console.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Agents {

namespace {

using namespace Abilities;

struct Binding {
    AbilityResolver::AbilityType ability;
    AbilityResolver::Applicator apply;
};

// The lambda keeps the short names and the enum's bare values out of the rest of the file, and
// runs at compile time so that the check below can read the table.
constexpr auto BINDINGS = [] {
    using enum Model::Abilities::AbilityType;
    using B = BasicAbilities;
    using E = EffectAbilities;
    using R = RangedHeroAbilities;
    using M = MeleeHeroAbilities;
    using P = PetAbilities;
    // The length is deduced, so a new row needs no count. It must stand at the place its type has
    // in the enum, or the build stops.
    return std::to_array<Binding>({
        {DamageBoostMinor, B::ApplyDamageBoost},
        {DamageBoostMajor, B::ApplyDamageBoost},
        {AttackSpeedMinor, B::ApplyAttackSpeed},
        {AttackSpeedMajor, B::ApplyAttackSpeed},
        {MaxHealthBoost, B::ApplyMaxHealth},
        {Heal, B::ApplyHeal},
        {HealBoost, B::ApplyHealBoost},
        {Bloodthirst, B::ApplyBloodthirst},
        {DiagonalShot, R::ApplyDiagonalShot},
        {SideShot, R::ApplySideShot},
        {BackShot, R::ApplyBackShot},
        {FrontShot, R::ApplyFrontShot},
        {Multishot, R::ApplyMultishot},
        {Bounce, R::ApplyBounce},
        {Ricochet, R::ApplyRicochet},
        {Pierce, R::ApplyPierce},
        {FireShots, E::ApplyFireShots},
        {PoisonShots, E::ApplyPoisonShots},
        {EnergyShots, E::ApplyEnergyShots},
        {FrostShots, E::ApplyFrostShots},
        {ExplodeOnKill, E::ApplyExplodeOnKill},
        {Shields, E::ApplyShields},
        {EnergySpheres, E::ApplyEnergySpheres},
        {FireSpheres, E::ApplyFireSpheres},
        {FrostSpheres, E::ApplyFrostSpheres},
        {PoisonSpheres, E::ApplyPoisonSpheres},
        {Invulnerability, E::ApplyInvulnerability},
        {CritChanceMinor, B::ApplyCritChance},
        {CritChanceMajor, B::ApplyCritChance},
        {CritDamageMinor, B::ApplyCritDamage},
        {CritDamageMajor, B::ApplyCritDamage},
        {Headshot, B::ApplyHeadshot},
        {Rage, B::ApplyRage},
        {XpBonus, B::ApplyXpBonus},
        {DamageDecrease, B::ApplyDamageDecrease},
        {ShieldOnRush, M::ApplyShieldOnRush},
        {StunOnRush, M::ApplyStunOnRush},
        {RushDamageBoost, M::ApplyRushDamageBoost},
        {AttackAngleBoost, M::ApplyAttackAngleBoost},
        {AttackRadiusBoost, M::ApplyAttackRadiusBoost},
        {ShockWaveOnDodge, M::ApplyShockWaveOnDodge},
        {ShockWaveOnRush, M::ApplyShockWaveOnRush},
        {RunSpeedBoost, B::ApplyRunSpeedBoost},
        {PetDamageBoost, P::ApplyPetDamageBoost},
        {PetAttackSpeed, P::ApplyPetAttackSpeed},
        {PetCritChance, P::ApplyPetCritChance},
        {PetProjectilesBlock, P::ApplyPetProjectilesBlock},
        {IncreasedReach, M::ApplyIncreasedReach},
        {PhantomWeapon, M::ApplyPhantomWeapon},
    });
}();

// Each type stands there once, in the order of its numbers.
static_assert([] {
    for (size_t i = 0; i < BINDINGS.size(); ++i)
        if (BINDINGS[i].ability != Runtime::valuesOf<AbilityResolver::AbilityType>()[i].value) return false;
    // The loop alone would accept a table that merely lacks its last rows, as it runs only over
    // the rows present. Comparing the sizes catches that.
    return BINDINGS.size() == Runtime::valuesOf<AbilityResolver::AbilityType>().size();
}());

}  // namespace

// The pointer is fetched once and kept, so a manager registered later is not picked up.
AbilityResolver::AbilityResolver() : resManager(GameRegister::Get<Resources::ResourceManager>()) {}

AbilityResolver::Applicator AbilityResolver::FindApplicator(AbilityType ability) {
    const auto found = std::ranges::find(BINDINGS, ability, &Binding::ability);
    // As the table covers the listed types, null is left for a value outside them, such as a stray
    // number cast to the type.
    return found == BINDINGS.end() ? nullptr : found->apply;
}

// Order and repeats are kept: a type listed twice is applied twice.
void AbilityResolver::ApplyAbilities(Hero& hero, const std::vector<AbilityType>& abilities) const {
    for (const AbilityType ability : abilities) ApplyAbility(hero, ability);
}

void AbilityResolver::ApplyAbility(Hero& hero, AbilityType ability) const {
    const Applicator apply = FindApplicator(ability);
    if (!apply)
        return Runtime::Console::error("Ability applicator for {0} is missing!",
                                       Quorvane::Common::Compatibility::name(ability));
    if (!hero.HeroBehaviour()) return Runtime::Console::error("HeroBehaviour is null when applying the ability!");
    try {
        // The enum's number is the key of the record, so renumbering a type makes it read another
        // record.
        const auto* resource = resManager->GetAbility(static_cast<int32_t>(ability));
        if (!resource) throw Runtime::KeyNotFoundError("It has no design record.");
        apply(*resource, hero);
    } catch (const std::exception& error) {
        // Catching here, inside the call for one ability, is what lets the loop in ApplyAbilities
        // go on. Nothing is rolled back: what a function changed before it threw stays changed.
        Runtime::Console::error("The ability {0} does nothing: {1}", Runtime::nameOf(ability), error.what());
    }
}

}  // namespace Korvath::Model::Agents
