/*
 * Carries one stage's difficulty from the chapter's curves to whoever runs the level.
 */
#pragma once

#include <cstdint>
#include <string>

namespace Korvath::Game::Config::Chapter {
struct ChapterParams;
}

namespace Korvath::Game::Local {

// How hard one stage is: factors, 1 changes nothing.
struct LevelParams {
    static LevelParams FromProgress(int32_t progress, const Config::Chapter::ChapterParams& chapterParams);
    std::string ToString() const;

    float enemyDamageModifier = 1;
    float enemyHpModifier = 1;
    float enemyAttackSpeedModifier = 1;
    float missileSpeedModifier = 1;
    float coinModifier = 1;
    // Set for a stage that was already won and is entered again from a save point.
    bool resumeFromSavePoint = false;
    int32_t progress = 0;
};

}  // namespace Korvath::Game::Local
