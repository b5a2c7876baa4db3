/*
 * Deals drop items out to monsters in turn after a shuffle.
 */
#include "battle/levels/SpawnUtils.h"

#include "common/ArrayUtils.h"
#include "scene/AiCreatureBehaviour.h"

namespace Korvath::Model::Levels {

bool SpawnUtils::DistributeDrop(const Drops& items, Monsters& monsters) {
    if (items.empty() || monsters.empty()) return false;
    Quorvane::Collections::ArrayUtils::shuffle(monsters);
    // Five items for three monsters go to 0, 1, 2, 0, 1, so the counts differ by one at most.
    for (size_t i = 0; i < items.size(); ++i) monsters[i % monsters.size()]->AddDrop(items[i]);
    return true;
}

}  // namespace Korvath::Model::Levels
