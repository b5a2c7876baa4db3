#pragma once

#include "protocol/AwardsNames.h"
#include "protocol/Values.h"

namespace Korvath::GUI::Equipment {

// Shows what came back of items that were consumed, if anything did. The player has it already.
void ShowRefund(const List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>& refund);

}  // namespace Korvath::GUI::Equipment
