#pragma once

#include "gameserver/Awards.h"
#include "gameserver/Players.h"
#include "protocol/Rewards.h"

// What was earned can be had a second time: the last run's coins, and the awards of each level.
namespace GameServer {

// Before it counts: what its coins cost goes by the chapter that the player had reached then.
void RememberLastRun(Player& player, const ChapterRun& run);

// What doubling the last run's coins costs in credits. 0 when there are none, or they were repeated already.
int32_t PriceOfRunAgain(const Player& player);
Awards RunCoinsAgain(const Player& player, bool forVideo);  // a video brings no more than so many credits would
void ForgetLastRun(Player& player);

void RepeatLevelAwards(Player& player, const Generated::Korvath::Messages::Client::RepeatLevelUpAwardRequest& request,
                       Generated::Korvath::Messages::Server::RepeatAwardResponse& response);

}  // namespace GameServer
