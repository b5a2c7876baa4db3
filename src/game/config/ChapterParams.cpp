/*
 * Turns a scene's enemy and coin settings into growth curves and works out a curve's value at a
 * given progress. FromSceneResource sends each settings text through ParseRec, ApplySettings may
 * then shift the starting values, and GetValue reads the result.
 */
#include "game/config/ChapterParams.h"

#include "data/Cfg.h"
#include "data/JsonConfigLoader.h"
#include "data/Progress.h"
#include "services/GameSettings.h"

namespace Korvath::Game::Config::Chapter {

using Settings::GameSettings;

// The loop stops at the first level above the progress, so growthLevels must ascend. With initial
// 100, growth 10 and levels 5, 10, 20, a progress of 10 or 12 gives 120.
int32_t ChapterParamsRec::GetValue(int32_t progress) const {
    int32_t value = initial;
    for (const int32_t level : growthLevels) {
        if (progress < level) break;
        value += growth;
    }
    return value;
}

ChapterParams ChapterParams::FromSceneResource(const Resources::SceneResource& scene) {
    const JsonConfigLoader loader;
    const auto curve = [&](const std::string& id, const Text& text) {
        try {
            return ParseRec(id, loader, text);
        } catch (const std::exception&) {
            throw Runtime::FormatError(Runtime::format("The curve \"{0}\" of {1} can't be read: ", id, scene.sceneName),
                                       std::current_exception());
        }
    };
    return {
        curve("enemyHp", scene.enemyHpSettings), curve("enemyDamage", scene.enemyDamageSettings),
        curve("enemyAttackSpeed", scene.enemyAttackSpeedSettings),
        curve("enemyMissileSpeed", scene.enemyMissileSpeedSettings),
        curve("coinDrop", GameSettings::ChapterLootBoosted ? scene.coinDropSettingsBGroup : scene.coinDropSettings)};
}

ChapterParamsRec ChapterParams::ParseRec(const std::string& id, const JsonConfigLoader& loader, const Text& text) {
    ChapterParamsRec curve{.id = id};
    // An empty text is no error: the curve keeps its id and stays 0 at any progress.
    if (text.empty()) return curve;
    const Runtime::Value record = loader.LoadRecFromString(text);
    curve.initial = Cfg::GetIntOrThrow(record, "initial");
    curve.growth = Cfg::GetIntOrThrow(record, "growth");
    const std::string levels = Cfg::GetStringOrThrow(record, "growthLevels");
    for (const std::string_view level : Runtime::split(levels, ','))
        curve.growthLevels.push_back(Cfg::ParseInt(std::string(level), "growthLevels"));
    return curve;
}

// The deltas add to what is there, so a second call would shift the curves again. Growth and
// coinDrop stay as read.
void ChapterParams::ApplySettings(const Resources::SandboxSettingsResource* sandbox) {
    if (!sandbox) return;
    enemyDamage.initial += sandbox->enemyInitialDamageDelta;
    enemyHp.initial += sandbox->enemyInitialHpDelta;
    enemyAttackSpeed.initial += sandbox->enemyInitialAttackSpeedDelta;
    enemyMissileSpeed.initial += sandbox->enemyInitialMissileSpeedDelta;
}

}  // namespace Korvath::Game::Config::Chapter
