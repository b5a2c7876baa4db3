#pragma once

#include <string>

#include "game/run/ChapterPassManager.h"
#include "runtime/base/Json.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Services {

// The number of the chapter that is being played; 0 when its scene is unknown.
int32_t CurrentChapterNumber();

// Tells the statistics server how the game is played. Nobody waits for it, and what is lost stays lost.
class ProfileEventService : public Game::Utils::IChapterPassListener {
public:
    using Parameters = Runtime::Value::Map;  // those without a value aren't sent

    static constexpr const char *APP_LAUNCH = "appLaunch", *TUTORIAL_EVENT = "tutorial", *ENTER_BATTLE = "enterBattle",
                                *STAGE_CLEARED = "stageCleared", *SHOW_GDPR = "showGdpr",
                                *GDPR_USER_DECISION = "gdprUserDecision", *IDFA_USER_DECISION = "idfaUserDecision";
    static constexpr int SC_STAT_PROCESSING_FAILED = 422;  // it has come, and that is enough

    ProfileEventService();

    Runtime::RoutineHandle FireProfileEventAsync(const std::string& eventType, const Parameters& parameters);

    static std::string AddSlash(std::string urlPart);

    void OnChapterStarted(Model::SceneData& sceneData, const Game::Config::IChapterDef& chapterDef,
                          const ::Korvath::Scene::ChapterStartParams& startParams) override;
    void OnChapterResumed(int32_t stage, const Game::Config::IChapterDef& chapterDef) override;
    void OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t stage,
                        const std::string& stageLevelName, float duration) override;

private:
    std::string deviceId;
};

}  // namespace Korvath::Services
