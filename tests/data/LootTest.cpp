/*
 * Follows loot from its text form to items lying on stages. A ProbabilisticValue turns a text such
 * as "1:1, 2:3" into weighted values to roll, a drop slot joins an amount with weighted kinds, and
 * a DropLayout keeps the items by stage. The slot's adjusting methods return another slot, or the
 * same pointer when there is nothing to change, so a parsed slot can be shared.
 */
#include <map>

#include "GameData.h"
#include "data/DropLayout.h"
#include "data/DropSlotParams.h"
#include "protocol/Items.h"

using namespace Korvath::Common;
using namespace Korvath::Resources::Loot;
using Amounts = ProbabilisticValue<int32_t>;
using Texts = std::vector<std::string>;

namespace {

Amounts::Pointer amounts(std::string_view text) {
    return std::make_shared<const Amounts>(text, DropSlotParams::ParseIntRange);
}

}  // namespace

TEST(ProbabilisticValue, SharesTheWeightOfARange) {
    const auto value = amounts("3-4:0.5, 6-9:0.5");
    ASSERT_EQ(value->Values().size(), 6u);
    // The weight of a range is split evenly over its numbers: 0.5 over 3 and 4 is 0.25 each, over
    // 6 to 9 it is 0.125.
    EXPECT_EQ(value->Values()[0].second, 0.25f);
    EXPECT_EQ(value->Values()[5].second, 0.125f);
    EXPECT_EQ(amounts("0:0.5,1:0.5")->ToString(), "ProbabilisticValue{values='0:0.5,1:0.5', varietySum=1}");
    EXPECT_EQ(amounts("2-1:nonsense")->Values().size(), 0u) << "an empty range needs no weight";
    EXPECT_THROW(amounts("1:x"), Runtime::FormatError);
    EXPECT_THROW(amounts("1,"), Runtime::IndexRangeError);
}

TEST(ProbabilisticValue, RollsByWeight) {
    const auto value = amounts("0:0, 1:1, 2:3");
    std::map<int, int> rolled;
    for (int i = 0; i < 4000; ++i) ++rolled[value->Dice()];
    EXPECT_EQ(rolled[0], 0);
    // Three of four parts fall to 2, so 3000 of 4000 rolls are expected with a standard deviation
    // of about 27; 200 leaves ample room.
    EXPECT_NEAR(rolled[2], 3000, 200);
    EXPECT_TRUE(Amounts::IsEmpty(amounts("1:0.00000005")));
    // With no weight to roll by, Dice() gives 0 and not the 7.
    EXPECT_EQ(amounts("7:0")->Dice(), 0);
}

TEST(ProbabilisticValue, TwoMadeAtOnceRollApart) {
    const auto first = amounts("0-999:1"), second = amounts("0-999:1");
    int same = 0;
    for (int i = 0; i < 100; ++i) same += first->Dice() == second->Dice();
    // Independent rolls agree about once in 1000, here 0.1 times on average; a common seed would
    // make all 100 agree.
    EXPECT_LT(same, 5);
}

class LootTextTest : public GameData {
protected:
    LootTextTest() { initialize(); }
    DropSlotParams::Pointer slot(std::string_view text) { return LootConfigParser::ParseDropSlot(text, manager); }
};

TEST_F(LootTextTest, ReadsSlots) {
    EXPECT_EQ(slot(" ")->ToString(), "{VOID}");
    const auto scrolls = slot("Amount:2;PossibleDrop:WEAPON_SCROLL:1");
    EXPECT_EQ(scrolls->DiceDropAmount(), 2);
    EXPECT_EQ(scrolls->dropChances->Dice(), CurrencyType::WEAPON_SCROLL);

    const std::string key = data.PossibleDropResources.front().dropKey;
    data.PossibleDropResources.front().dropString = "EPIC:1";
    const auto kinds = slot("PossibleDrop:EPIC:2,RARE:1;ExcludeKeys:" + key)->dropChances->Values();
    for (const auto& [kind, weight] : kinds)
        EXPECT_EQ(manager.GetCurrencyResource(kind).rarity, ResourceRarity::RARE) << "the epic ones are excluded";
    // A rarity shares its weight among its kinds. Leaving out the epic ones doesn't rescale the
    // rest: n rare kinds keep 1/n each.
    EXPECT_NEAR(kinds.front().second * static_cast<float>(kinds.size()), 1, 1e-4);

    // An unknown parameter name, here one in the wrong case, is logged and skipped instead of
    // throwing.
    slot("amount:3");
    EXPECT_EQ(problems(), Texts{"Invalid loot param amount"});
}

TEST_F(LootTextTest, NamesTheSlotThatCannotBeRead) {
    for (const char* text : {"Amount:1;", "Amount", "Amount:1;Amount:2", "Amount:x", "Keys:nobody",
                             "PossibleDrop:Bread:1", "AmountChance:1-2-3:1"}) {
        try {
            slot(text);
            ADD_FAILURE() << text;
        } catch (const Runtime::ArgumentError& error) {
            // Whatever went wrong inside, the caller gets one error type that quotes the slot,
            // with the first error as its cause.
            EXPECT_EQ(error.message(), "Failed to parse drop slot '" + std::string(text) + "'");
            EXPECT_TRUE(error.cause());
        }
    }
}

TEST_F(LootTextTest, CapsAmounts) {
    const auto some = slot("AmountChance:1:1,2:1,3:2");
    EXPECT_EQ(some->CapAmount(3), some);
    EXPECT_EQ(some->CapAmount(2)->GetMaxPossibleAmount(), 2);
    EXPECT_EQ(some->CapAmount(0)->ToString(), "{VOID}");
    EXPECT_EQ(some->GetMaxPossibleAmount(), 3) << "the slot itself never changes";
}

TEST_F(LootTextTest, WeighsTwoGroupsAgainstEachOther) {
    const auto isScroll = [](CurrencyType kind) { return kind <= CurrencyType::AMULET_SCROLL; };
    const auto mixed = slot("Amount:1;PossibleDrop:ARMOR_SCROLL:1,SPEAR:4,RING_SCROLL:3");
    const auto adjusted = mixed->AdjustChancesByPartition(isScroll, 30, 70)->dropChances->Values();
    ASSERT_EQ(adjusted.size(), 3u);
    // Weights within a group keep their proportion: 1 and 3 share 30 as 7.5 and 22.5, and the
    // spear takes the 70. The matching group comes first in the result, so RING_SCROLL moves ahead
    // of SPEAR.
    EXPECT_FLOAT_EQ(adjusted[0].second, 7.5f);
    EXPECT_FLOAT_EQ(adjusted[1].second, 22.5f);
    EXPECT_FLOAT_EQ(adjusted[2].second, 70);
    // A group with no weight is left out instead of staying with zero.
    EXPECT_EQ(mixed->AdjustChancesByPartition(isScroll, 0, 1)->dropChances->Values().size(), 1u);

    const auto scrolls = slot("Amount:1;PossibleDrop:ARMOR_SCROLL:1");
    EXPECT_EQ(scrolls->AdjustChancesByPartition(isScroll, 0, 1), scrolls) << "nothing to choose from";
}

TEST_F(LootTextTest, LaysItemsOnStages) {
    DropLayout layout;
    layout.PreDistributeItem(CurrencyType::SPEAR, 3);
    layout.PreDistributeItem(CurrencyType::ARMOR_SCROLL, 3);
    layout.PreDistributeItem(static_cast<CurrencyType>(0), 3);
    layout.PreDistributeItem(static_cast<CurrencyType>(29999), 3);
    layout.PreDistributeItems(2, BonusType::LIFE, *amounts("5:1"));
    EXPECT_EQ(layout.GetDropByStage(3).size(), 2u) << "nobody knows the other kinds";
    EXPECT_EQ(problems().back(), "PreDistributeItem error: resource Undefined#29999 doesn't exist!");
    EXPECT_EQ(layout.GetDropByStage(5).size(), 2u);
    EXPECT_TRUE(layout.GetDropByStage(4).empty());

    using Generated::Korvath::Model::EquipmentItem;
    DropLayout restored;
    // Asking for EquipmentItem leaves the scroll behind, so one of the two drops on stage 3 comes
    // back.
    restored.AddDrops(layout.GetDrops<EquipmentItem>(), true);
    ASSERT_EQ(restored.GetDropByStage(3).size(), 1u);
    EXPECT_EQ(restored.GetDropByStage(3)[0].as<EquipmentItem>()->currency, CurrencyType::SPEAR);
}
