#pragma once

#include "gameserver/Players.h"
#include "protocol/Rewards.h"

// What waits for a player: milestones, and the coins of his absence.
namespace GameServer {

inline constexpr int32_t LONGEST_IDLE_TIME = 43200;  // seconds

void TakeMilestone(Player& player, const Generated::Korvath::Messages::Client::StageRewardRequest& request,
                   Generated::Korvath::Messages::Server::StageRewardResponse& response);
int32_t IdleTime(Player& player, int32_t until);  // since the last claim, in seconds
void TellIdleReward(Player& player, const Generated::Korvath::Messages::Client::TimeRewardStateRequest& request,
                    Generated::Korvath::Messages::Server::TimeRewardStateResponse& response);
// What was last told, for the price that was told.
void TakeIdleReward(Player& player, const Generated::Korvath::Messages::Client::TakeTimeRewardRequest& request,
                    Generated::Korvath::Messages::Server::TakeTimeRewardResponse& response);

}  // namespace GameServer
