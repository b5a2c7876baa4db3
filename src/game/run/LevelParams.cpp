/*
 * Works out a stage's factors from the chapter's curves and the progress of the run.
 */
#include "game/run/LevelParams.h"

#include "game/config/ChapterParams.h"
#include "runtime/base/Text.h"

namespace Korvath::Game::Local {

// The curve gives percent on top of the base: 25 becomes 25 * 0.01 + 1 = 1.25, 0 leaves 1, and -20
// becomes 0.8.
static float factor(const Config::Chapter::ChapterParamsRec& curve, int32_t progress) {
    return static_cast<float>(curve.GetValue(progress)) * 0.01f + 1;
}

LevelParams LevelParams::FromProgress(int32_t progress, const Config::Chapter::ChapterParams& chapterParams) {
    // resumeFromSavePoint isn't set and stays false; ResumeLevel turns it on afterwards.
    return {.enemyDamageModifier = factor(chapterParams.enemyDamage, progress),
            .enemyHpModifier = factor(chapterParams.enemyHp, progress),
            .enemyAttackSpeedModifier = factor(chapterParams.enemyAttackSpeed, progress),
            .missileSpeedModifier = factor(chapterParams.enemyMissileSpeed, progress),
            .coinModifier = factor(chapterParams.coinDrop, progress),
            .progress = progress};
}

// The missile speed factor isn't part of the text.
std::string LevelParams::ToString() const {
    return Runtime::format("Progress: {0}, hp: {1}, dmg: {2}, as: {3}, coins: {4}", progress, enemyHpModifier,
                           enemyDamageModifier, enemyAttackSpeedModifier, coinModifier);
}

}  // namespace Korvath::Game::Local
