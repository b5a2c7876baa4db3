/*
 * Checks how item rows turn their text fields into typed ones, what they derive from level, hero
 * and id, and how they are written for the digest. The key fields hold names as text, and
 * PreInit() or Init() has to run before typed fields such as rarity or slotCategories mean
 * anything. After a text has changed, the same call must be made again.
 */
#include "data/Items.h"

#include <gtest/gtest.h>

using namespace Korvath;
using namespace Korvath::Common;
using namespace Korvath::Resources::Items;
using namespace Korvath::Resources::Items::Currency;

TEST(CurrencyResource, CompletesItselfFromItsKeys) {
    WeaponResource spear;
    spear.id = 8303;
    spear.currencyTypeKey = "SPEAR_EPIC";
    spear.inventoryTypeKey = "WEAPON";
    spear.rarityKey = "EPIC";
    spear.resourceToUpgradeKey = "WEAPON_SCROLL";
    spear.PreInit();
    EXPECT_EQ(spear.type, CurrencyType::SPEAR_EPIC);
    EXPECT_EQ(spear.category, CurrencyCategory::WEAPON);
    EXPECT_EQ(spear.rarity, ResourceRarity::EPIC);
    EXPECT_EQ(spear.resourceToUpgrade, CurrencyType::WEAPON_SCROLL);
    EXPECT_EQ(spear.RarityNameKey(), "epic");

    CurrencyResource scroll;
    scroll.currencyTypeKey = "ARMOR_SCROLL";
    scroll.category = CurrencyCategory::SCROLL;
    scroll.PreInit();
    // Keys left out fall back to defaults, and this COMMON row has no rarity name at all: null,
    // not an empty text.
    EXPECT_EQ(scroll.rarity, ResourceRarity::COMMON);
    EXPECT_EQ(scroll.inventoryType, EquipmentType::NONE);
    EXPECT_EQ(scroll.resourceToUpgrade, CurrencyType::INDEFINITE);
    EXPECT_TRUE(scroll.IsScroll());
    EXPECT_TRUE(scroll.RarityNameKey() == nullptr);

    EXPECT_THROW(CurrencyResource().PreInit(), Runtime::ArgumentError) << "a blank row";
    // Names must match in case too. The message begins with the row's currency key, so the faulty
    // row can be found in the sheet.
    spear.rarityKey = "Epic";
    try {
        spear.PreInit();
        FAIL() << "a wrong name went unnoticed";
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "SPEAR_EPIC, rarityKey: expected a name of ResourceRarity, found \"Epic\".");
    }
}

TEST(CurrencyResource, GrowsByATenthOfItsBaseALevel) {
    EXPECT_EQ(CurrencyResource::GetUpgradedParam(1, 50), 50);
    EXPECT_EQ(CurrencyResource::GetUpgradedParam(3, 50), 60);
    // Level 0 isn't clamped: 50 less one tenth is 45.
    EXPECT_EQ(CurrencyResource::GetUpgradedParam(0, 50), 45);
    ArmorResource armor;
    armor.maxHp = 105;
    // The result is cut, not rounded: 115.5 gives 115, while two levels up 105 + 21 is 126
    // exactly.
    EXPECT_EQ(armor.GetMaxHp(2), 115);
    EXPECT_EQ(armor.GetMaxHp(3), 126);
}

TEST(CurrencyResource, IsWornByItsOwnHeroOnly) {
    CurrencyResource item;
    EXPECT_TRUE(item.CanEquip(1));
    item.heroId = 2;
    EXPECT_TRUE(item.CanEquip(2));
    EXPECT_FALSE(item.CanEquip(1));
    item.heroId = 0;
    item.category = CurrencyCategory::SCROLL;
    EXPECT_FALSE(item.CanEquip(1));
}

TEST(UnknownCurrencyResource, GuessesFromTheId) {
    // 8123 and 8127 differ just in the last digit: the 3 makes one EPIC, while the 7 leaves the
    // other at COMMON.
    const UnknownCurrencyResource item(8123), scroll(6042), odd(8127);
    EXPECT_EQ(item.rarityKey, "EPIC");
    EXPECT_EQ(item.category, CurrencyCategory::UNDEFINED);
    EXPECT_EQ(item.iconKey, "unknownCurrency");
    EXPECT_FALSE(item.CanEquip(1));
    EXPECT_EQ(scroll.category, CurrencyCategory::SCROLL);
    EXPECT_EQ(scroll.rarityKey, "COMMON");
    EXPECT_EQ(scroll.iconKey, "unknownScroll");
    EXPECT_EQ(odd.rarityKey, "COMMON");
}

TEST(CurrencyResource, WritesItsDigestFormLowByteFirst) {
    PetResource pet;
    pet.id = 0x0102;
    pet.currencyTypeKey = std::string(130, 'x');
    pet.family = pet.iconKey = pet.nameKey = pet.descriptionKey = pet.inventoryTypeKey = pet.rarityKey = "";
    pet.attack = 3;
    pet.attackSpeed = 1;
    pet.attackPerLevel = -1;
    Resources::DesignWriter writer;
    pet.Serialize(writer);
    std::string expected = "\x02\x01";
    // Lengths are written seven bits at a time, low part first, with the top bit set while more
    // follow: 130 is 2 + 128, so 0x82 and then 0x01. The six empty texts are one zero length byte
    // apiece.
    expected += "\x82\x01" + std::string(130, 'x') + std::string(6, '\0');
    // The length 12 is given because the literal holds zero bytes and would otherwise end at the
    // first. It covers 3 as an integer, 1 as a float and -1 as an integer, four bytes each.
    expected += std::string("\x03\0\0\0\0\0\x80\x3f\xff\xff\xff\xff", 12);
    EXPECT_EQ(Runtime::asText(writer.bytes()), expected);

    pet.rarityKey = nullptr;
    EXPECT_THROW(pet.Serialize(writer), Runtime::ArgumentError);
}

TEST(ItemPropertyResource, KnowsItsSlotsHeroesAndRanges) {
    ItemPropertyResource property;
    property.id = 17;
    property.targetItemSlot = "RING, ring2";
    property.rareRange = "10-30";
    property.Init();
    EXPECT_EQ(property.property, ItemProperty::MoveSpeed);
    EXPECT_EQ(property.slotCategories, (std::vector{EquipmentType::RING, EquipmentType::RING2}));
    // Without a list of heroes the property isn't tied to one.
    EXPECT_TRUE(property.IsMatchHero(2));
    EXPECT_EQ(property.GetRangeByRarity(ResourceRarity::RARE), "10-30");
    EXPECT_TRUE(property.GetRangeByRarity(ResourceRarity::GREAT) == nullptr);

    property.targetItemHeroId = "1, 3";
    property.Init();
    EXPECT_TRUE(property.IsMatchHero(3));
    EXPECT_FALSE(property.IsMatchHero(2));

    property.targetItemSlot = "RING,";
    // The comma promises another slot, and an empty name isn't one.
    EXPECT_THROW(property.Init(), Runtime::ArgumentError);
}
