#pragma once

#include <cstdint>

#include "data/ItemsNames.h"
#include "data/ProgressNames.h"
#include "protocol/Enums.h"
#include "protocol/ItemsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/Values.h"

// What a hero wears, with its design data. Where a slot is asked for, no hero gives null, as an empty slot does.
namespace Korvath::Model::HeroStructureEx {

using Hero = Shared<Generated::Korvath::Messages::Structures::HeroStructure>;
using Item = Shared<Generated::Korvath::Model::EquipmentItem>;

Item GetEquipmentItem(const Hero& hero, ::Korvath::Common::EquipmentType slot);
inline Item GetWeapon(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::WEAPON); }
inline Item GetRing(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::RING); }
inline Item GetPet(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::PET); }
inline Item GetArmor(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::ARMOR); }
inline Item GetRing2(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::RING2); }
inline Item GetAmulet(const Hero& hero) { return GetEquipmentItem(hero, ::Korvath::Common::EquipmentType::AMULET); }

const Resources::Items::Currency::CurrencyResource* GetEquipmentResource(const Hero& hero,
                                                                         ::Korvath::Common::EquipmentType slot);
// The record if it is of that class.
template <class T>
const T* GetEquipmentResource(const Hero& hero, ::Korvath::Common::EquipmentType slot) {
    return dynamic_cast<const T*>(GetEquipmentResource(hero, slot));
}
const Resources::Items::Currency::WeaponResource* GetWeaponResource(const Hero& hero);
const Resources::HeroResource* GetHeroResource(const Hero& hero);
// The six rarities of a weapon share one skill; without a weapon it is the hero's bare hands.
int32_t GetWeaponSkillId(const Hero& hero);
int32_t GetPetId(const Hero& hero);          // −1 without a pet
int16_t GetArmorSetIndex(const Hero& hero);  // −1 without armour

}  // namespace Korvath::Model::HeroStructureEx
