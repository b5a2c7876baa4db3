#pragma once

#include "protocol/Awards.h"
#include "protocol/Profile.h"

namespace GameServer {

using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;

void AddScroll(UserProfileStructure& profile, Korvath::Common::CurrencyType kind, int32_t count);
void AddBonus(UserProfileStructure& profile, Korvath::Common::BonusType kind, int32_t count);
// The same as the client does with it.
void Grant(UserProfileStructure& profile, const GenericAwardStructure& award);

}  // namespace GameServer
