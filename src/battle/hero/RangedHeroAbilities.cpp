/*
 * Applies the picks that suit a throwing hero, by setting fields on the ranged weapon that later
 * throws read. Switches such as sideShots gain nothing from a second pick, while counts such as
 * ricochets add up. Without a ranged weapon a pick changes nothing.
 */
#include "battle/Hero.h"
#include "battle/hero/Abilities.h"
#include "battle/hero/AttackSpeed.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "data/Progress.h"
#include "runtime/base/Numbers.h"

// They change what one throw lets fly, and do nothing for a blade.
namespace Korvath::Model::Agents::Abilities {

void RangedHeroAbilities::ApplyDiagonalShot(const AbilityResource& a, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->diagonalShots += Runtime::toInt(a.value);
}

void RangedHeroAbilities::ApplySideShot(const AbilityResource&, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->sideShots = true;
}

void RangedHeroAbilities::ApplyBackShot(const AbilityResource&, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->backShot = true;
}

void RangedHeroAbilities::ApplyFrontShot(const AbilityResource&, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->frontShot = true;
}

void RangedHeroAbilities::ApplyMultishot(const AbilityResource&, Hero& h) {
    auto* weapon = h.RangedWeapon();
    if (!weapon) return;
    // Must be on before the speed changes: HeroWeaponSkill lengthens its attack for the repeat
    // only if it finds multishot set when its speed is modified.
    weapon->multishot = true;
    // The price of the second throw; it is not paid when there is no ranged weapon.
    Skills::Heroic::AddAttackSpeedBonus(h, -0.15f);
}

void RangedHeroAbilities::ApplyBounce(const AbilityResource& a, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->bounces += Runtime::toInt(a.value);
}

void RangedHeroAbilities::ApplyRicochet(const AbilityResource& a, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->ricochets += Runtime::toInt(a.value);
}

void RangedHeroAbilities::ApplyPierce(const AbilityResource&, Hero& h) {
    if (auto* weapon = h.RangedWeapon()) weapon->pierce = true;
}

}  // namespace Korvath::Model::Agents::Abilities
