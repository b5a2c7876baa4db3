/*
 * Tells registered listeners when a chapter starts or resumes and when a stage is cleared. Both
 * events go through ForEachListener, which keeps a listener's exception from the others and from
 * the caller.
 */
#include "game/run/ChapterPassManager.h"

#include <algorithm>
#include <exception>

#include "common/MobileLogger.h"
#include "data/SceneData.h"
#include "game/config/IChapterDef.h"
#include "game/run/SceneObjects.h"
#include "services/DebugUtils.h"

namespace Korvath::Game::Utils {

bool IsCounted(const Config::IChapterStagesDef& range) {
    using enum Config::Chapter::StageType;
    return !range.IsMatchType(Start) && !range.IsMatchType(Tutorial);
}

// Takes out the first entry that matches; an unknown listener is ignored.
void ChapterPassManager::RemoveListener(IChapterPassListener* listener) {
    const auto found = std::find(listeners.begin(), listeners.end(), listener);
    if (found != listeners.end()) listeners.erase(found);
}

void ChapterPassManager::OnChapterStartOrRestore(Model::SceneData& sceneData, const Config::IChapterDef& chapterDef,
                                                 const ::Korvath::Scene::ChapterStartParams& chapterStartParams) {
    // A resumed chapter hands over just the saved stage progress, a new one the whole scene data
    // and the start parameters.
    ForEachListener([&](IChapterPassListener& listener) {
        if (chapterStartParams.resumeFromSavePoint)
            listener.OnChapterResumed(sceneData.stageProgress, chapterDef);
        else
            listener.OnChapterStarted(sceneData, chapterDef, chapterStartParams);
    });
}

void ChapterPassManager::OnStageCleared(const Config::IChapterStagesDef& stagesDef, int32_t stage,
                                        const std::string& stageLevelName, float duration) {
    ForEachListener(
        [&](IChapterPassListener& listener) { listener.OnStageCleared(stagesDef, stage, stageLevelName, duration); });
}

// Listeners may leave while they are told.
void ChapterPassManager::ForEachListener(const std::function<void(IChapterPassListener&)>& call) const {
    // The copy keeps the loop valid when the list changes. A listener removed during the round is
    // still called if its turn hasn't come, so it must live until the round ends.
    const auto told = listeners;
    for (IChapterPassListener* listener : told) {
        // Caught inside the loop, so the next listener still gets its call. Exceptions not derived
        // from std::exception do end the round.
        try {
            call(*listener);
        } catch (const std::exception& error) {
            using Quorvane::Logging::MobileLogger;
            MobileLogger::logError(std::string("Chapter pass listener failed: ") + error.what(), error, true);
            ::Korvath::Utils::DebugUtils::reportBug(error, false);
        }
    }
}

}  // namespace Korvath::Game::Utils
