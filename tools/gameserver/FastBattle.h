#pragma once

#include "gameserver/Players.h"
#include "protocol/Rewards.h"

namespace GameServer {

// A finished chapter's loot without playing it, once for each battle that is paid for. The client books price and loot
// by itself, so the answer bears no profile.
void FightFast(Player& player, const Generated::Korvath::Messages::Client::FastBattleRequest& request,
               Generated::Korvath::Messages::Server::FastBattleResponse& response);

}  // namespace GameServer
