#pragma once

#include <vector>

#include "data/DropLayout.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}

namespace Korvath::Model::Levels {

class SpawnUtils {
public:
    using Drops = Resources::Loot::DropLayout::Drops;
    using Monsters = std::vector<::Client::Engine::Behaviours::AiCreatureBehaviour*>;

    // Spreads the items evenly over the monsters, whom it shuffles. False when there is nobody or nothing.
    static bool DistributeDrop(const Drops& items, Monsters& monsters);
};

}  // namespace Korvath::Model::Levels
