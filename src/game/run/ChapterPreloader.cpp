/*
 * Gathers the scene root's direct children whose names begin with "Level", puts those still active
 * to sleep and logs what the creatures of each are worth in coins. The list is made once and
 * serves both steps, so levels that were already asleep count in the log too.
 */
#include "game/run/ChapterPreloader.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "battle/CreatureDef.h"
#include "common/MobileLogger.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Text.h"
#include "runtime/scene/SceneObject.h"
#include "scene/makers/CreatureData.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Local {

using Quorvane::Logging::MobileLogger;

namespace {

// Looks at direct children alone. A child without CreatureData is logged as an error and an id
// without a def adds 0; neither stops the sum.
int CoinsOf(const Runtime::SceneObject& creatures) {
    int coins = 0;
    for (const Runtime::SceneObject* creature : creatures.children()) {
        if (const auto* data = creature->get<Behaviours::CreatureData>()) {
            const auto* def = GameRegister::Get<Config::ConfigRepository>()->GetCreatureDef(data->id);
            coins += def ? def->coins : 0;
        } else {
            MobileLogger::logError("CreatureData component is missing on creature " + creature->name(), true);
        }
    }
    return coins;
}

void LogCoins(const std::vector<Runtime::SceneObject*>& levels) {
    MobileLogger::log("Coins breakdown: ", true);
    int total = 0, most = 0, counted = 0;
    for (const Runtime::SceneObject* level : levels) {
        const auto* creatures = level->child("Creatures");
        // Such a level stays out of the divisor as well: 30 and 50 coins beside one without
        // creatures average 40, not 27.
        if (!creatures) continue;
        const int coins = CoinsOf(*creatures);
        MobileLogger::log(Runtime::format("{0}: {1}", level->name(), coins), true);
        total += coins;
        most = std::max(most, coins);
        ++counted;
    }
    // The cast keeps integer division from cutting the fraction before it is rounded. Halves go to
    // the even number in the default rounding mode: 5 coins over 2 levels are 2.5 and give 2.
    // Without counted levels the average is 0.
    const int average = counted ? static_cast<int>(std::nearbyint(static_cast<float>(total) / counted)) : 0;
    MobileLogger::log(Runtime::format("Total: {0}, Avg: {1}, Max: {2}", total, average, most), true);
}

}  // namespace

void ChapterPreloader::CheckLevels(Runtime::SceneObject& root) {
    std::vector<Runtime::SceneObject*> levels;
    std::ranges::copy_if(root.children(), std::back_inserter(levels),
                         [](const Runtime::SceneObject* child) { return child->name().starts_with("Level"); });
    for (Runtime::SceneObject* level : levels) {
        if (!level->activeSelf()) continue;
        level->setActive(false);
        MobileLogger::logWarning(level->name() + " object is active! Check the scene and disable it.", true);
    }
    LogCoins(levels);
}

}  // namespace Korvath::Game::Local
