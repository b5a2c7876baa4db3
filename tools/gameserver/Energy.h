#pragma once

#include "gameserver/Awards.h"
#include "gameserver/Players.h"
#include "protocol/Session.h"

// Runs cost energy and time brings it back: both happen on the device, and its check-ins tell of them. Everything else
// changes here.
namespace GameServer {

// What the device changed since the profile on which it built, however often it tells. The profile that it gets
// afterwards bears a check-in time of its own.
void CountEnergy(Player& player, const Generated::Korvath::Messages::Client::CheckInRequest& request);
// What there is now, with the points that came back since the last check-in.
int32_t RestoreEnergy(Player& player);
void TakeEnergy(Player& player, int32_t cost);

}  // namespace GameServer
