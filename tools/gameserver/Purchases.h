#pragma once

#include "gameserver/Players.h"
#include "protocol/Shop.h"

namespace GameServer {

// Products of the table, offers of the day, and what the client makes up keys for: coins for credits, a chapter's
// wheel, the last run's coins once more.
void BuyProduct(Player& player, const Generated::Korvath::Messages::Client::PurchaseRequest& request,
                Generated::Korvath::Messages::Server::PurchaseResponse& response);

// A clock that was wrong once may have noted that a free product comes back in years. Whatever lies further ahead than
// its rest is due now.
void MendVideoTimes(Player& player);

// Products that would cost money, if there were a store.
bool CostsMoney(const std::string& paymentKey);

}  // namespace GameServer
