#pragma once

#include "gameserver/Players.h"
#include "protocol/Rewards.h"

namespace GameServer {

using Generated::Korvath::Messages::Server::InboxNotification;
using Generated::Korvath::Messages::Structures::InboxMessageStructure;

// All letters that haven't expired, in the player's language. Everybody begins with those of
// assets/Server/Letters.json.
Shared<InboxNotification> InboxOf(Player& player);
// Raises what is wrong with its gifts.
void Deliver(Player& player, const InboxMessageStructure& letter);
// Brings what the player reached in past seasons, but didn't take.
void SendSeasonLetter(Player& player);
void ChangeInbox(Player& player, const Generated::Korvath::Messages::Client::ModifyInboxRequest& request,
                 Generated::Korvath::Messages::Server::ModifyInboxResponse& response);

}  // namespace GameServer
