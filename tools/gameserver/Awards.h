#pragma once

#include "protocol/Awards.h"
#include "protocol/Profile.h"

namespace GameServer {

using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Quorvane::Shared;
using Awards = Quorvane::List<Shared<GenericAwardStructure>>;

void Add(int32_t& balance, int32_t count);  // up to the highest number
void AddScroll(UserProfileStructure& profile, Korvath::Common::CurrencyType kind, int32_t count);
void AddBonus(UserProfileStructure& profile, Korvath::Common::BonusType kind, int32_t count);
void AddItem(UserProfileStructure& profile, const Shared<Generated::Korvath::Model::EquipmentItem>& item);
// With the awards of the levels that it reaches.
void AddExperience(UserProfileStructure& profile, int32_t gained);
// The same as the client does with it.
void Grant(UserProfileStructure& profile, const GenericAwardStructure& award);
void Grant(UserProfileStructure& profile, const Awards& awards);

int32_t ScrollsOf(const UserProfileStructure& profile, Korvath::Common::CurrencyType kind);
int32_t BonusOf(const UserProfileStructure& profile, Korvath::Common::BonusType kind);
// Takes a price. Who can't pay it all pays nothing and learns what he lacks.
ErrorEnum Pay(UserProfileStructure& profile, Generated::Korvath::Common::WithdrawKindEnum kind, int32_t count);

Shared<GenericAwardStructure> Award(Generated::Korvath::Common::AwardKindEnum kind, int32_t count);
Shared<GenericAwardStructure> ItemAward(Korvath::Common::CurrencyType kind, int32_t count);  // scrolls, or an item

}  // namespace GameServer
