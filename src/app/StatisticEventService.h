/*
 * Declares a listener that is driven entirely by callbacks from the chapter pass manager and the
 * tutorial.
 */
#pragma once

#include "game/run/ChapterPassManager.h"

namespace Korvath::Services {

// Turns the milestones of a run into marketing events.
class StatisticEventService : public Game::Utils::IChapterPassListener {
public:
    // Subscribes at once, so creating the object is enough to start the reporting.
    StatisticEventService();

    void OnChapterStarted(Model::SceneData& sceneData, const Game::Config::IChapterDef& chapterDef,
                          const ::Korvath::Scene::ChapterStartParams& startParams) override;
    void OnChapterResumed(int32_t stage, const Game::Config::IChapterDef& chapterDef) override;
    void OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t stage,
                        const std::string& stageLevelName, float duration) override;
    // Not part of the listener interface: it is reached through the GuiTutorialComplete signal
    // that the constructor connects.
    void onGuiTutorialComplete();
};

}  // namespace Korvath::Services
