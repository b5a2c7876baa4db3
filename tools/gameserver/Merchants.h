#pragma once

#include "gameserver/Players.h"
#include "protocol/Shop.h"

// The merchants that a player can meet in his runs.
namespace GameServer {

// In place of those whom he has met: one of each kind, with a shelf for each hero. Scrolls wait for his first gear.
void SendMerchants(Player& player);
void BuyFromMerchant(Player& player, const Generated::Korvath::Messages::Client::MerchantPurchaseRequest& request,
                     Generated::Korvath::Messages::Server::MerchantPurchaseResponse& response);

}  // namespace GameServer
