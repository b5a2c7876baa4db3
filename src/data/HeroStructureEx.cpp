/*
 * Finds what a hero wears and the design record behind it. Each slot lookup goes through
 * GetEquipmentItem, which turns a missing hero into a null item, so an absent hero and an empty
 * slot look alike to the functions built on it. GetHeroResource reads the hero's id directly and
 * needs a real hero.
 */
#include "data/HeroStructureEx.h"

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "protocol/Profile.h"
#include "services/GameRegister.h"

namespace Korvath::Model::HeroStructureEx {

using ::Korvath::Common::EquipmentType;
using Resources::ResourceManager;
using Resources::Items::Currency::ArmorResource;
using Resources::Items::Currency::CurrencyResource;
using Resources::Items::Currency::WeaponResource;

Item GetEquipmentItem(const Hero& hero, EquipmentType slot) { return hero ? hero->GetEquipmentItem(slot) : nullptr; }

const CurrencyResource* GetEquipmentResource(const Hero& hero, EquipmentType slot) {
    const Item item = GetEquipmentItem(hero, slot);
    return item ? &GameRegister::Get<ResourceManager>()->GetCurrencyResource(item->currency) : nullptr;
}

const WeaponResource* GetWeaponResource(const Hero& hero) {
    return GetEquipmentResource<WeaponResource>(hero, EquipmentType::WEAPON);
}

const Resources::HeroResource* GetHeroResource(const Hero& hero) {
    return GameRegister::Get<ResourceManager>()->GetHeroResource(hero->id);
}

// Dividing and multiplying by 10 drops the last digit, which tells the rarities apart: weapon 1013
// gives skill 1010. Without a weapon record the hero is dereferenced, so it must not be null then.
int32_t GetWeaponSkillId(const Hero& hero) {
    if (const WeaponResource* weapon = GetWeaponResource(hero)) return weapon->id / 10 * 10;
    const Resources::HeroResource* resource = GetHeroResource(hero);
    if (!resource) throw Runtime::NullReferenceError("No hero has the id " + std::to_string(hero->id) + ".");
    return resource->unarmedWeaponId;
}

// Rounds down to a multiple of ten as for weapons, so 5023 gives 5020.
int32_t GetPetId(const Hero& hero) {
    const Item pet = GetPet(hero);
    return pet ? static_cast<int32_t>(pet->currency) / 10 * 10 : -1;
}

int16_t GetArmorSetIndex(const Hero& hero) {
    const auto* armor = GetEquipmentResource<ArmorResource>(hero, EquipmentType::ARMOR);
    return armor ? static_cast<int16_t>(armor->armorSetId) : int16_t{-1};
}

}  // namespace Korvath::Model::HeroStructureEx
