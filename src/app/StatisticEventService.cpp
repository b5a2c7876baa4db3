/*
 * Turns callbacks about a chapter's course into statistic events. The constructor subscribes to
 * the chapter pass manager and to the tutorial's completion signal, so both must be in the
 * register before this object is built. After that the handlers work independently, keep no state
 * of their own and send at most one event per call.
 */
#include "app/StatisticEventService.h"

#include "game/run/SceneObjects.h"
#include "gui/menu/GuiInstructorController.h"
#include "platform/ProfileEventService.h"
#include "platform/StatisticEventsUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Services {

namespace Events = Utils::StatisticEventsUtils;

StatisticEventService::StatisticEventService() {
    GameRegister::Get<Game::Utils::ChapterPassManager>()->AddListener(this);
    GameRegister::Get<GUI::Helpers::GuiInstructorController>()->GuiTutorialComplete.add(
        {this, &StatisticEventService::onGuiTutorialComplete});
}

void StatisticEventService::OnChapterStarted(Model::SceneData&, const Game::Config::IChapterDef&,
                                             const ::Korvath::Scene::ChapterStartParams& startParams) {
    // A run that opens with the tutorial reports the tutorial's beginning instead of a battle
    // start, never both.
    if (startParams.startFromTutorial)
        Events::SendTutorialBeginEvent();
    else
        Events::SendStartBattleEvent(CurrentChapterNumber());
}

void StatisticEventService::OnChapterResumed(int32_t stage, const Game::Config::IChapterDef&) {
    Events::SendResumeBattleEvent(CurrentChapterNumber(), stage);
}

void StatisticEventService::OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t stage,
                                           const std::string&, float duration) {
    // A stage that IsCounted rejects sends nothing.
    if (Game::Utils::IsCounted(stagesDef)) Events::SendClearStageEvent(CurrentChapterNumber(), stage, duration);
}

void StatisticEventService::onGuiTutorialComplete() { Events::SendTutorialCompleteEvent(); }

}  // namespace Korvath::Services
