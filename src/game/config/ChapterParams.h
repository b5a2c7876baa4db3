#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/ProgressNames.h"
#include "protocol/Values.h"

namespace Korvath::Game::Config {
class JsonConfigLoader;
}

namespace Korvath::Game::Config::Chapter {

// A value in per cent that grows within a run: once more at each of the levels that the progress has reached.
struct ChapterParamsRec {
    int32_t initial = 0;
    int32_t growth = 0;
    std::vector<int32_t> growthLevels;
    std::string id;

    int32_t GetValue(int32_t progress) const;
    void AddInitialValue(int32_t delta) { initial += delta; }
    const std::string& ToString() const { return id; }
};

// How strong a chapter's enemies are, and how much they drop.
struct ChapterParams {
    ChapterParamsRec enemyHp;
    ChapterParamsRec enemyDamage;
    ChapterParamsRec enemyAttackSpeed;
    ChapterParamsRec enemyMissileSpeed;
    ChapterParamsRec coinDrop;

    // A curve that can't be read is an error that names the scene and the curve.
    static ChapterParams FromSceneResource(const Resources::SceneResource& scene);
    static ChapterParamsRec ParseRec(const std::string& id, const JsonConfigLoader& loader, const Text& text);
    // Other enemies for newcomers; without settings nothing changes.
    void ApplySettings(const Resources::SandboxSettingsResource* sandbox);
};

}  // namespace Korvath::Game::Config::Chapter
