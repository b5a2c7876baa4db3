#pragma once

#include <cstdint>

#include "protocol/AwardsNames.h"
#include "protocol/BattlePassNames.h"
#include "protocol/Enums.h"
#include "protocol/Values.h"

// What a player's pass opens to him in a season. The game server goes by the same rules.
namespace Korvath::Rewards {

using Generated::Korvath::Battlepass::Model::BattlePassGrade;
using Generated::Korvath::Battlepass::Model::BattlePassStructure;
using Generated::Korvath::Battlepass::Model::BattleSeason;

inline constexpr BattlePassGrade PASS_GRADES[] = {BattlePassGrade::BASE, BattlePassGrade::SILVER,
                                                  BattlePassGrade::GOLD};

int32_t FinishedTiers(const BattleSeason& season, int32_t taskProgress);
// Its tier isn't finished, or it takes a better pass.
bool IsAwardLocked(const BattleSeason& season, const BattlePassStructure& pass, int32_t tierIx, BattlePassGrade grade);

// All awards as one list, with equal ones added up. Items stay single.
List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>> StackAwards(
    const List<Shared<Generated::Korvath::Battlepass::Model::BattlePassReward>>& rewards);

}  // namespace Korvath::Rewards
