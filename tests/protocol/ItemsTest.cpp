/*
 * Pins how equipment items hash, compare, copy and print, and how references and scroll stacks
 * relate to them. Most tests build their items with item(), which fixes kind and level, so that
 * only roll count and properties make a difference. A reference finds its item through the
 * property hash, so a change to the hash breaks matching as well.
 */
#include "protocol/Items.h"

#include <gtest/gtest.h>

#include "protocol/Json.h"

namespace Generated::Korvath::Model {
namespace {

using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::EquipmentType;

Shared<EquipmentItem> item(int16_t rollCount, List<Slot<ItemProperty>> props) {
    auto made = makeShared<EquipmentItem>(CurrencyType::BULL_RING_RARE, 3);
    made->rollCount = rollCount;
    made->props = std::move(props);
    return made;
}

// The expected numbers start from the roll count, then for each property multiply by 31 and add
// the id, multiply by 31 and add the value. For roll count 1 and property (2, 150): 1 * 31 + 2 =
// 33, then 33 * 31 + 150 = 1173. Hence the order of properties changes the hash, and a missing
// list counts like an empty one.
TEST(EquipmentItem, PropertyHashIsTheServers) {
    EXPECT_EQ(item(5, nullptr)->GetPropsHash(), 5);
    EXPECT_EQ(item(5, Empty{})->GetPropsHash(), 5);
    EXPECT_EQ(item(1, {ItemProperty(2, 150)})->GetPropsHash(), 1173);
    EXPECT_EQ(item(0, {ItemProperty(1, 200), ItemProperty(17, -50)})->GetPropsHash(), 222468);
    EXPECT_EQ(item(0, {ItemProperty(17, -50), ItemProperty(1, 200)})->GetPropsHash(), 458628);
    // A null property is an error here, not something to skip.
    EXPECT_THROW(item(0, {nullptr})->GetPropsHash(), Runtime::NullReferenceError);
}

TEST(EquipmentItem, EqualsByValueAndOrderOfProperties) {
    const auto first = item(0, {ItemProperty(1, 200), ItemProperty(17, -50)});
    EXPECT_TRUE(first->Equals(*first->Clone()));
    EXPECT_EQ(first->GetHashCode(), first->Clone()->GetHashCode());
    EXPECT_FALSE(first->Equals(*item(0, {ItemProperty(17, -50), ItemProperty(1, 200)})));
    // Equality doesn't tell an empty list from a missing one. Clone() relies on that, as it turns
    // the first into the second.
    EXPECT_TRUE(item(0, Empty{})->Equals(*item(0, nullptr)));
}

TEST(EquipmentItem, CopiesKeepEmptySlotsAndDropEmptyProperties) {
    EXPECT_EQ(item(0, Empty{})->Clone()->props, nullptr);
    EXPECT_EQ(EquipmentItem::DeepClone(List<Shared<EquipmentItem>>()), nullptr);
    EXPECT_NE(EquipmentItem::DeepClone(EquipmentItem::NO_ITEMS), nullptr);
    const List<Shared<EquipmentItem>> slots = {item(1, nullptr), nullptr};
    const auto copies = EquipmentItem::DeepClone(slots);
    ASSERT_EQ(copies.size(), 2u);
    // Compares pointers: the copy must be another object with equal values.
    EXPECT_NE(copies[0], slots[0]);
    EXPECT_TRUE(copies[0]->Equals(*slots[0]));
    // An empty slot keeps its place, so that indexes still agree between original and copy.
    EXPECT_EQ(copies[1], nullptr);
    EXPECT_EQ(EquipmentItem::GetId(nullptr), CurrencyType::INDEFINITE);
}

TEST(EquipmentRef, MatchesByKindLevelAndHash) {
    EquipmentRef ref;
    ref.currency = CurrencyType::BULL_RING_RARE;
    ref.level = 3;
    // 5 is the hash of an item with roll count 5 and no properties.
    ref.propsHash = 5;
    EXPECT_TRUE(ref.Matches(item(5, nullptr)));
    EXPECT_FALSE(ref.Matches(item(6, nullptr)));
    EXPECT_FALSE(ref.Matches(nullptr));
    // NewWithLevel() hands back another reference and leaves ref at level 3, the level of item().
    EXPECT_FALSE(ref.NewWithLevel(4)->Matches(item(5, nullptr)));
    EXPECT_FALSE(ref.IsEquipped());
    ref.isEquipped = true;
    EXPECT_TRUE(ref.IsEquipped());
}

TEST(ItemStacks, ComeInTheOrderOfTheCounters) {
    const Runtime::OrderedMap<CurrencyType, int32_t> counts = {{CurrencyType::RING_SCROLL, 4},
                                                               {CurrencyType::ARMOR_SCROLL, 1}};
    const auto scrolls = ScrollItem::Serialize(counts);
    ASSERT_EQ(scrolls.size(), 2u);
    EXPECT_EQ(scrolls[0]->currency, CurrencyType::RING_SCROLL);
    EXPECT_EQ(scrolls[0]->count, 4);
}

TEST(EquipmentItem, LogTextNamesItsKind) {
    EXPECT_EQ(item(1, {ItemProperty(2, 150)})->ToString(),
              R"({"currency": BULL_RING_RARE, "level": 3, "props": [{"id": 2, "value": 150}], "rollCount": 1})");
    // A kind without a name is printed as its number, and the missing list as [], where toJson()
    // would write null.
    EXPECT_EQ(EquipmentItem().ToString(), R"({"currency": 0, "level": 0, "props": [], "rollCount": 0})");
}

}  // namespace
}  // namespace Generated::Korvath::Model
