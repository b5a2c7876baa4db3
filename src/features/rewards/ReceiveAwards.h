#pragma once

#include "protocol/Awards.h"

namespace Korvath::Rewards {

using AwardList = List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

// They enter the player's profile.
void GrantAwards(const AwardList& awards);
// The same, and he is shown what he got.
void ReceiveAwards(const AwardList& awards);

}  // namespace Korvath::Rewards
