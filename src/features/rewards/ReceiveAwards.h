#pragma once

#include "protocol/Awards.h"

namespace Korvath::Rewards {

using AwardList = List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

// They enter the player's profile.
void GrantAwards(const AwardList& awards);
void ShowAwards(const AwardList& awards);
void ReceiveAwards(const AwardList& awards);  // both

}  // namespace Korvath::Rewards
