/*
 * Covers heroes and profiles: their binary size, empty equipment slots, and what copies share with
 * their source. profile() builds a new sample for each call, so a test can change its own freely.
 * DeepClone() and deepCopy() make new objects all the way down, whereas SimpleProfileStructure
 * takes over the same heroes. sameValues() compares by content and is the measure for copies.
 */
#include "protocol/Profile.h"

#include <gtest/gtest.h>

#include "common/ChannelBuffer.h"
#include "protocol/Compare.h"

namespace Generated::Korvath::Messages::Structures {
namespace {

using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::EquipmentType;
using Model::EquipmentItem;
using Quorvane::Serialization::deepCopy;
using Quorvane::Serialization::sameValues;

UserProfileStructure profile() {
    UserProfileStructure full;
    full.coins = 5;
    full.abGroup = "test.A";
    auto hero = makeShared<HeroStructure>();
    hero->id = 2;
    // The null in second place lets the tests see what becomes of an empty slot.
    hero->equipment = {makeShared<EquipmentItem>(CurrencyType::AXE, 1), nullptr};
    full.heroes = {hero};
    full.talents = {Model::TalentItem(::Korvath::Common::TalentType::ATTACK, 3)};
    return full;
}

TEST(HeroStructure, TakesTwoBytesForAnEmptySlot) {
    HeroStructure hero;
    hero.equipment = std::vector<Shared<EquipmentItem>>(6);
    ::Quorvane::Ported::Buffers::DynamicChannelBufferBE buffer(0);
    hero.writeFields(buffer);
    // Six empty slots at two bytes take 12 of the 19; the remaining 7 belong to the rest of the
    // record.
    EXPECT_EQ(buffer.writerIndex(), 19);
}

TEST(HeroStructure, ReadsMissingSlotsAsEmpty) {
    // Copies the shared pointer, which keeps the hero alive after the temporary profile is gone.
    const auto hero = profile().heroes[0];
    EXPECT_EQ(hero->GetEquipmentItem(EquipmentType::WEAPON)->currency, CurrencyType::AXE);
    // The list has only two places, and a lookup that finds nothing must give null instead of
    // failing.
    EXPECT_EQ(hero->GetEquipmentItem(EquipmentType::RING), nullptr);
    EXPECT_EQ(hero->GetEquipmentItem(EquipmentType::AMULET), nullptr);
}

TEST(HeroStructure, CopiesItsEquipment) {
    const auto heroes = profile().heroes;
    const auto copies = HeroStructure::DeepClone(heroes);
    EXPECT_NE(copies[0]->equipment[0], heroes[0]->equipment[0]);
    EXPECT_TRUE(sameValues(*copies[0], *heroes[0]));
    const auto worn = HeroStructure::AsHeroEquipmentStructs(heroes);
    EXPECT_EQ(worn[0]->id, 2);
    // The empty slot is carried over too, so the size stays 2.
    EXPECT_EQ(worn[0]->equipment.size(), 2u);
    EXPECT_EQ(HeroStructure::DeepClone(List<Shared<HeroStructure>>()), nullptr);
}

TEST(SimpleProfileStructure, SharesTheHeroes) {
    const auto full = profile();
    SimpleProfileStructure simple(full);
    EXPECT_EQ(simple.coins, 5);
    EXPECT_EQ(simple.abGroup, "test.A");
    EXPECT_EQ(simple.heroes[0], full.heroes[0]);
    // Each profile has its own list of the same heroes. Replacing an entry here leaves full alone,
    // but a change within a hero would be seen in both.
    simple.heroes[0] = nullptr;
    EXPECT_NE(full.heroes[0], nullptr);
}

TEST(RecordValues, ADeepCopySharesNothing) {
    const auto full = profile();
    const auto copy = deepCopy(full);
    EXPECT_TRUE(sameValues(*copy, full));
    // Writes two levels down, where a copy of the lists alone would still share the item with
    // full.
    copy->heroes[0]->equipment[0]->level = 9;
    EXPECT_FALSE(sameValues(*copy, full));
    EXPECT_EQ(full.heroes[0]->equipment[0]->level, 1);
}

TEST(RecordValues, MissingAndEmptyDiffer) {
    UserProfileStructure missing, empty;
    empty.backpack = Empty{};
    // Stricter than EquipmentItem::Equals(), which takes a missing list and an empty one as equal.
    EXPECT_FALSE(sameValues(missing, empty));
    empty.backpack = nullptr;
    EXPECT_TRUE(sameValues(missing, empty));
    empty.abGroup = "";
    EXPECT_FALSE(sameValues(missing, empty));
}

}  // namespace
}  // namespace Generated::Korvath::Messages::Structures
