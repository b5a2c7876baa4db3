#pragma once

#include "gameserver/Players.h"
#include "protocol/Equipment.h"
#include "protocol/Handshake.h"

// What players do with their items, and their talents. A refusal tells what the player really has.
namespace GameServer {

void UpgradeTalent(Player& player, const Generated::Korvath::Messages::Client::UpgradeTalentRequest& request,
                   Generated::Korvath::Messages::Server::UpgradeTalentResponse& response);
void UpgradeItem(Player& player, const Generated::Korvath::Messages::Client::UpgradeEquipRequest& request,
                 Generated::Korvath::Messages::Server::UpgradeEquipResponse& response);
void FuseItems(Player& player, const Generated::Korvath::Messages::Client::FuseEquipRequest& request,
               Generated::Korvath::Messages::Server::FuseEquipResponse& response);
void DisassembleItem(Player& player, const Generated::Korvath::Messages::Client::DisassembleEquipRequest& request,
                     Generated::Korvath::Messages::Server::DisassembleEquipResponse& response);
void RerollProperty(Player& player, const Generated::Korvath::Messages::Client::RerollItemPropertiesRequest& request,
                    Generated::Korvath::Messages::Server::RerollItemPropertiesResponse& response);

// What a disassembled item brings on top of what its levels cost, by rarity.
using Disassembling = Quorvane::List<Quorvane::Slot<Generated::Korvath::Resources::DisassemblingResource>>;
Disassembling DisassembleConfig();

}  // namespace GameServer
