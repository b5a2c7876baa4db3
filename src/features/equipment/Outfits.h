#pragma once

#include <vector>

#include "protocol/Profile.h"

namespace Korvath::Rewards {

using Generated::Korvath::Messages::Structures::HeroEquipment;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Model::EquipmentItem;

// The heroes wear what is wanted, as far as the player has it. Where he hasn't, an item stays in its slot.
void Dress(const std::vector<Shared<HeroStructure>>& heroes, std::vector<Shared<EquipmentItem>>& backpack,
           const std::vector<Shared<HeroEquipment>>& wanted);

}  // namespace Korvath::Rewards
