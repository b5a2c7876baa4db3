#pragma once

#include "protocol/Awards.h"

namespace Korvath::Rewards {

using AwardList = List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

// Whatever the player took: it enters his profile.
void ReceiveAwards(const AwardList& awards);

}  // namespace Korvath::Rewards
