#pragma once

#include <string_view>

#include "gameserver/Awards.h"
#include "gameserver/Players.h"
#include "protocol/Shop.h"

// The special offers of assets/design/offers.tsv, each once a day; the next starter bundle; and a reward for whoever
// has ever paid.
namespace GameServer {

Shared<Generated::Korvath::Messages::Server::OffersNotification> OffersOf(const Player& player);
// OK, and taken from the shelf, when it lies there today.
ErrorEnum TakeOffer(Player& player, std::string_view paymentKey);

}  // namespace GameServer
