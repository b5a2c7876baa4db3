#pragma once

#include "protocol/Enums.h"

// What pays a price, seen as the counter that it lowers or as the award of the same kind.
namespace Generated::Korvath::Common::WithdrawKindEnumX {

bool IsChestKey(WithdrawKindEnum kind);
::Korvath::Common::BonusType AsBonusType(WithdrawKindEnum kind);  // INDEFINITE for none
AwardKindEnum AsAwardKind(WithdrawKindEnum kind);                 // NONE for none

}  // namespace Generated::Korvath::Common::WithdrawKindEnumX
