#pragma once

#include "gameserver/Awards.h"
#include "gameserver/Players.h"
#include "protocol/BattlePass.h"

// A season lasts a month; the next one has another task, the same awards, and everybody at its start.
namespace GameServer {

using Generated::Korvath::Battlepass::Model::BattlePassStructure;
using Generated::Korvath::Battlepass::Model::BattleSeason;

Shared<BattleSeason> CurrentSeason(const Player& player);
Shared<BattlePassStructure> PassOf(const Player& player);

void CountForPass(Player& player, const ChapterRun& run);
// The progress up to the end of so many tiers, counted from the one that is under way. 0 when the season is done.
int32_t ProgressToFinish(const Player& player, int32_t tiers);
// What Awards.h grants, and better passes and progress too.
void Grant(Player& player, const Awards& awards);

// What was reached in seasons that are over, but not taken: the best first, and each only once.
Awards TakeLeftAwards(Player& player);

void TellPass(Player& player, const Generated::Korvath::Messages::Client::BattlePassInfoRequest& request,
              Generated::Korvath::Messages::Server::BattlePassInfoResponse& response);
void TakePassAwards(Player& player, const Generated::Korvath::Messages::Client::BattlePassRewardRequest& request,
                    Generated::Korvath::Messages::Server::BattlePassRewardResponse& response);

}  // namespace GameServer
