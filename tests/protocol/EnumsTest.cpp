/*
 * Pins the numbers behind withdraw kinds and error codes, and the text that collections become in
 * logs. The helpers are called directly with fixed values, and the tests share no state, so they
 * can run in any order. Expected strings are compared whole, so a change to a log format has to be
 * made here too.
 */
#include "protocol/Enums.h"

#include <gtest/gtest.h>

#include "protocol/BinarySerializeUtils.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/WithdrawKindEnumX.h"

namespace {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Korvath::Common::BonusType;
namespace WithdrawKindEnumX = Generated::Korvath::Common::WithdrawKindEnumX;
namespace ErrorEnumX = Korvath::Network::Transport::Generated::ErrorEnumX;
namespace BinarySerializeUtils = Quorvane::Serialization::BinarySerializeUtils;

TEST(WithdrawKinds, KnowTheirBonusAndAward) {
    const auto rune = WithdrawKindEnum::EQUIP_REROLL_RUNE;
    EXPECT_EQ(WithdrawKindEnumX::AsAwardKind(rune), AwardKindEnum::EQUIP_REROLL_RUNE);
    // Numbers are checked beside names, so that renumbering an enum fails even while its names
    // still match.
    EXPECT_EQ(static_cast<int>(WithdrawKindEnumX::AsAwardKind(rune)), 17);
    EXPECT_EQ(static_cast<int>(WithdrawKindEnumX::AsBonusType(rune)), 6);
    // Kinds without a mapping must fall back to NONE and INDEFINITE instead of throwing.
    for (const int unknown : {-1, 0, 9, 10, 11, 15}) {
        const auto kind = static_cast<WithdrawKindEnum>(unknown);
        EXPECT_EQ(WithdrawKindEnumX::AsAwardKind(kind), AwardKindEnum::NONE);
        EXPECT_EQ(WithdrawKindEnumX::AsBonusType(kind), BonusType::INDEFINITE);
        EXPECT_FALSE(WithdrawKindEnumX::IsChestKey(kind));
    }
    EXPECT_TRUE(WithdrawKindEnumX::IsChestKey(WithdrawKindEnum::EPIC_CHEST_KEY));
}

TEST(ErrorCodes, FallIntoGroups) {
    EXPECT_TRUE(ErrorEnumX::IsNotEnoughError(ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY));
    // A NOT_ENOUGH name alone doesn't put an error into the group: level and reroll runes stay
    // outside.
    EXPECT_FALSE(ErrorEnumX::IsNotEnoughError(ErrorEnum::NOT_ENOUGH_LEVEL));
    EXPECT_FALSE(ErrorEnumX::IsNotEnoughError(ErrorEnum::NOT_ENOUGH_EQUIP_REROLL_RUNE));
    EXPECT_TRUE(ErrorEnumX::IsNetworkError(ErrorEnum::NET_CANCELED));
    EXPECT_FALSE(ErrorEnumX::IsNetworkError(ErrorEnum::ONLY_ONCE_PAYMENT_ERROR));
}

TEST(LogTexts, CountLongCollections) {
    EXPECT_EQ(BinarySerializeUtils::arrayToString(Quorvane::List<int32_t>(std::vector<int32_t>(101)), false),
              "101 items");
    EXPECT_EQ(BinarySerializeUtils::arrayToString(Quorvane::List<Quorvane::Text>{nullptr, "ring", nullptr}, false),
              "[, ring, ]");
    EXPECT_EQ(BinarySerializeUtils::toString(Quorvane::Map<std::string, Quorvane::Text>{{"a", "b"}, {"c", nullptr}}),
              "{a=b, c=}");
    EXPECT_EQ(BinarySerializeUtils::arrayToString(Quorvane::Bytes(Quorvane::Empty{}), false), "0x<none>");
    // 128 bytes are still written in full: 2 characters for 0x and 2 for each byte make 258. One
    // byte more gives the length and only 128 digits, which stand for 64 bytes.
    EXPECT_EQ(BinarySerializeUtils::arrayToString(Quorvane::Bytes(std::vector<uint8_t>(128)), false).size(), 258u);
    EXPECT_EQ(BinarySerializeUtils::arrayToString(Quorvane::Bytes(std::vector<uint8_t>(129)), false),
              "129 bytes (0x" + std::string(128, '0') + "...)");
}

}  // namespace
