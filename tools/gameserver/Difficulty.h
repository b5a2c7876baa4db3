#pragma once

#include "gameserver/Players.h"
#include "protocol/Handshake.h"

namespace GameServer {

// Whoever keeps falling in his chapter meets weaker creatures there, until he wins.
bool IsEased(const Player& player);
// All chapters each time, as he shall meet them: the game keeps what it was told until it hears otherwise.
std::vector<Shared<Generated::Korvath::Messages::Structures::SceneStructure>> ChaptersFor(const Player& player);

}  // namespace GameServer
