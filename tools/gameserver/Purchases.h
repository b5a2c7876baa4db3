#pragma once

#include "gameserver/Players.h"
#include "protocol/HandshakeNames.h"
#include "protocol/Shop.h"

namespace GameServer {

// Products of the table, offers of the day, and what the client makes up keys for: coins for credits, a chapter's
// wheel, the last run's coins once more.
void BuyProduct(Player& player, const Generated::Korvath::Messages::Client::PurchaseRequest& request,
                Generated::Korvath::Messages::Server::PurchaseResponse& response);

// What a player waits for is never longer than the table says today. A clock that was wrong once may have noted that a
// free product comes back in years: whatever lies further ahead than its rest is due now. A chest that surely holds
// something epic comes no later than for a newcomer, who is told when.
void MendWaits(Player& player);

// The missing coins alone cost what they cost in the smallest pack, which grows from chapter to chapter.
Shared<Generated::Korvath::Messages::Structures::PaymentStructure> CoinExchange(const Player& player);

// Products that would cost money, if there were a store.
bool CostsMoney(const std::string& paymentKey);

}  // namespace GameServer
