/*
 * Translates a withdraw kind into its bonus type and its award kind by looking it up in one
 * constant table. Both translations share that lookup, so a kind added to the table is known to
 * both at once, while IsChestKey names its two kinds itself and must be extended separately.
 */
#include "protocol/WithdrawKindEnumX.h"

namespace Generated::Korvath::Common::WithdrawKindEnumX {

using ::Korvath::Common::BonusType;

namespace {

struct Kinship {
    WithdrawKindEnum kind;
    BonusType bonus;
    AwardKindEnum award;
};

// INDEFINITE marks kinds that have an award but no bonus type: SCROLL gives INDEFINITE and
// AwardKindEnum::SCROLL, while LIFE gives LIFE for both.
constexpr Kinship KINSHIPS[] = {
    {WithdrawKindEnum::CREDITS, BonusType::INDEFINITE, AwardKindEnum::CREDITS},
    {WithdrawKindEnum::COINS, BonusType::INDEFINITE, AwardKindEnum::COINS},
    {WithdrawKindEnum::ENERGY, BonusType::INDEFINITE, AwardKindEnum::ENERGY},
    {WithdrawKindEnum::LIFE, BonusType::LIFE, AwardKindEnum::LIFE},
    {WithdrawKindEnum::GOLD_CHEST_KEY, BonusType::GOLD_CHEST_KEY, AwardKindEnum::GOLD_CHEST_KEY},
    {WithdrawKindEnum::EPIC_CHEST_KEY, BonusType::EPIC_CHEST_KEY, AwardKindEnum::EPIC_CHEST_KEY},
    {WithdrawKindEnum::SCROLL, BonusType::INDEFINITE, AwardKindEnum::SCROLL},
    {WithdrawKindEnum::EQUIPMENT, BonusType::INDEFINITE, AwardKindEnum::EQUIPMENT},
    {WithdrawKindEnum::ABILITY_TOKEN, BonusType::ABILITY_TOKEN, AwardKindEnum::ABILITY_TOKEN},
    {WithdrawKindEnum::FAST_BATTLE_TOKEN, BonusType::FAST_BATTLE_TOKEN, AwardKindEnum::FAST_BATTLE_TOKEN},
    {WithdrawKindEnum::EQUIP_REROLL_RUNE, BonusType::EQUIP_REROLL_RUNE, AwardKindEnum::EQUIP_REROLL_RUNE},
};

constexpr Kinship kinship(WithdrawKindEnum kind) {
    for (const auto& row : KINSHIPS)
        if (row.kind == kind) return row;
    // A kind without a row gets INDEFINITE and NONE instead of an error, so a forgotten row shows
    // up only in the results.
    return {kind, BonusType::INDEFINITE, AwardKindEnum::NONE};
}

}  // namespace

bool IsChestKey(WithdrawKindEnum kind) {
    return kind == WithdrawKindEnum::GOLD_CHEST_KEY || kind == WithdrawKindEnum::EPIC_CHEST_KEY;
}

BonusType AsBonusType(WithdrawKindEnum kind) { return kinship(kind).bonus; }

AwardKindEnum AsAwardKind(WithdrawKindEnum kind) { return kinship(kind).award; }

}  // namespace Generated::Korvath::Common::WithdrawKindEnumX
