#pragma once

#include <vector>

#include "protocol/Profile.h"

namespace Korvath::Rewards {

using Generated::Korvath::Messages::Structures::HeroEquipment;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Model::EquipmentItem;

// The heroes wear what is wanted, as far as the player has it. Where he hasn't, an item stays in its slot. An older
// game that found something doesn't know its properties: such an item may be one of `finds`.
void Dress(const std::vector<Shared<HeroStructure>>& heroes, std::vector<Shared<EquipmentItem>>& backpack,
           const std::vector<Shared<HeroEquipment>>& wanted, const std::vector<Shared<EquipmentItem>>& finds = {});

}  // namespace Korvath::Rewards
