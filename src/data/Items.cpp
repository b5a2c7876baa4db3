/*
 * Prepares item records after they are read from design data and answers questions about them.
 * PreInit turns the textual keys of a record into enum values, and the later checks and formulas
 * rely on those values. The Serialize methods write the shared fields first and then those of the
 * subclass, so the order of the calls fixes the layout. Ids without a record get a placeholder
 * built from the id alone, and item properties parse their lists of slots and heroes in Init.
 */
#include "data/Items.h"

#include <algorithm>

#include "data/DesignText.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"

using namespace Korvath::Common;

namespace Korvath::Resources::Items::Currency {

namespace {

// Both ring slots fall into one category; a slot that is not listed gives UNDEFINED.
CurrencyCategory categoryOf(EquipmentType slot) {
    switch (slot) {
        case EquipmentType::WEAPON:
            return CurrencyCategory::WEAPON;
        case EquipmentType::RING:
        case EquipmentType::RING2:
            return CurrencyCategory::RING;
        case EquipmentType::PET:
            return CurrencyCategory::PET;
        case EquipmentType::ARMOR:
            return CurrencyCategory::ARMOR;
        case EquipmentType::AMULET:
            return CurrencyCategory::AMULET;
        default:
            return CurrencyCategory::UNDEFINED;
    }
}

// An empty key is allowed and gives the fallback, while a key that is present has to be read as a
// name. Item and column only tell an error message where the text stands.
template <class E>
E nameOr(const Text& key, E missing, std::string_view item, std::string_view column) {
    return key.empty() ? missing : readName<E>(key, Runtime::format("{0}, {1}", item, column));
}

}  // namespace

// Has to run before anything relies on type, rarity, inventoryType or category, as these are
// derived here from the keys.
void CurrencyResource::PreInit() {
    const std::string item = currencyTypeKey.empty() ? Runtime::format("item {0}", id) : std::string(currencyTypeKey);
    // An empty roll gives item 0, whose placeholder has its type already.
    const bool typed = type != CurrencyType{} || !IsKnown();
    // A type that is set already is kept, so its key is not read again.
    if (!typed) type = readName<CurrencyType>(currencyTypeKey, item + ", currencyTypeKey");
    resourceToUpgrade = nameOr(resourceToUpgradeKey, CurrencyType::INDEFINITE, item, "resourceToUpgradeKey");
    inventoryType = nameOr(inventoryTypeKey, EquipmentType::NONE, item, "inventoryTypeKey");
    rarity = nameOr(rarityKey, ResourceRarity::COMMON, item, "rarityKey");
    // Needs inventoryType from above. A category set beforehand wins, such as SCROLL on a
    // placeholder, which has no slot to derive it from.
    if (category == CurrencyCategory::UNDEFINED) category = categoryOf(inventoryType);
}

void CurrencyResource::Serialize(DesignWriter& writer) const {
    writer.write(id);
    for (const Text* text :
         {&currencyTypeKey, &family, &iconKey, &nameKey, &descriptionKey, &inventoryTypeKey, &rarityKey})
        writer.write(*text);
}

// A heroId of 0 leaves the item open to every hero; otherwise the ids must be equal. Scrolls can't
// be worn at all.
bool CurrencyResource::CanEquip(int32_t targetHeroId) const {
    return !IsScroll() && (heroId == 0 || heroId == targetHeroId);
}

Text CurrencyResource::RarityNameKey() const { return rarityKey.empty() ? Text() : Text(Runtime::toLower(rarityKey)); }

// Grows linearly by a tenth of the base for each level above the first. With a base of 100, level
// 1 gives 100 and level 5 gives 100 + 400 * 0.1 = 140.
float CurrencyResource::GetUpgradedParam(int32_t level, float base) {
    const float steps = static_cast<float>(level - 1) * base;
    return static_cast<float>(base + steps * 0.1);
}

int32_t ArmorResource::GetMaxHp(int32_t level) const {
    return Runtime::toInt(GetUpgradedParam(level, static_cast<float>(maxHp)));
}

void ArmorResource::Serialize(DesignWriter& writer) const {
    CurrencyResource::Serialize(writer);
    writer.write(maxHp);
    for (const float value : {projectilesProtection, collisionsProtection, damageProtection, healBonus, dodgeBonus})
        writer.write(value);
}

void WeaponResource::Serialize(DesignWriter& writer) const {
    CurrencyResource::Serialize(writer);
    writer.write(attack);
    writer.write(attackSpeed);
    writer.write(armorDebuff);
}

void PetResource::Serialize(DesignWriter& writer) const {
    CurrencyResource::Serialize(writer);
    writer.write(attack);
    writer.write(attackSpeed);
    writer.write(attackPerLevel);
}

// Fills in by hand what a design record would hold, so that an id without one can still be shown.
// Ids from 6000 to 6999 count as scrolls, and the category has to be set before EvalRarityKey,
// which treats scrolls differently.
UnknownCurrencyResource::UnknownCurrencyResource(int16_t id) {
    this->id = id;
    type = static_cast<CurrencyType>(id);
    const bool scroll = id >= 6000 && id <= 6999;
    category = scroll ? CurrencyCategory::SCROLL : CurrencyCategory::UNDEFINED;
    family = Empty{};
    iconKey = scroll ? "unknownScroll" : "unknownCurrency";
    nameKey = "UnknownCurrencyName";
    descriptionKey = "UnknownCurrencyDesc";
    inventoryTypeKey = "NONE";
    EvalRarityKey();
}

// Takes the rarity from the last digit of the id plus one: id 1234 asks for the rarity with the
// value 5. Scrolls, and values that have no name, become COMMON.
void UnknownCurrencyResource::EvalRarityKey() {
    const auto rarity = static_cast<ResourceRarity>(id % 10 + 1);
    const std::string_view name = IsScroll() ? std::string_view() : Runtime::nameOf(rarity);
    rarityKey = std::string(name.empty() ? "COMMON" : name);
}

}  // namespace Korvath::Resources::Items::Currency

namespace Korvath::Resources::Items {

// Slots are matched without regard to case.
void ItemPropertyResource::Init() {
    property = static_cast<Common::ItemProperty>(id);
    const std::string place = Runtime::format("item property {0}", id);
    slotCategories.clear();
    for (const std::string_view piece : Runtime::split(Runtime::trim(targetItemSlot), ','))
        slotCategories.push_back(readName<EquipmentType>(piece, place + ", targetItemSlot", {.caseBlind = true}));
    // With no heroes named, heroIds is not touched; while it is null, IsMatchHero accepts every
    // hero.
    if (targetItemHeroId.empty()) return;
    heroIds.clear();
    for (const std::string_view piece : Runtime::split(Runtime::trim(targetItemHeroId), ','))
        heroIds.push_back(readWhole(piece, place + ", targetItemHeroId"));
}

// Rarities without a range of their own give an empty text. It is static because the result is a
// reference that must outlive the call.
const Text& ItemPropertyResource::GetRangeByRarity(ResourceRarity rarity) const {
    static const Text none;
    switch (rarity) {
        case ResourceRarity::RARE:
            return rareRange;
        case ResourceRarity::EPIC:
            return epicRange;
        case ResourceRarity::ANCIENT:
            return ancientRange;
        case ResourceRarity::LEGENDARY:
            return legendaryRange;
        default:
            return none;
    }
}

bool ItemPropertyResource::IsMatchHero(int32_t heroId) const {
    return heroIds == nullptr || std::ranges::find(heroIds, heroId) != heroIds.end();
}

}  // namespace Korvath::Resources::Items
