/*
 * Tells from the profile whether the tutorial is over and sends an event for a cleared tutorial
 * stage. It registers itself as a listener when constructed.
 */
#include "features/economy/TutorialController.h"

#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/IChapterDef.h"
#include "network/AbstractPlatformDependent.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Numbers.h"

namespace Korvath::Network::Controllers {

TutorialController::TutorialController() { Get<Game::Utils::ChapterPassManager>()->AddListener(this); }

bool TutorialController::IsTutorialSessionComplete() const {
    // Either sign is enough: level 2 with 0 experience counts as complete, and so does level 1
    // with 5.
    return profile->GetLevel() > 1 || profile->GetExperience() > 0;
}

std::string TutorialController::UserIdForPref() { return GameRegister::platformDependent->GetLogin(); }

void TutorialController::OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t, const std::string&,
                                        float duration) {
    // The listener leaves at the first cleared stage of a run that isn't a tutorial; nothing in
    // this class adds it again.
    if (!profile->GetSceneData()->isTutorialRun) return Get<Game::Utils::ChapterPassManager>()->RemoveListener(this);
    using Services::ProfileEventService;
    if (stagesDef.IsMatchType(Game::Config::Chapter::StageType::Tutorial))
        Get<ProfileEventService>()->FireProfileEventAsync(ProfileEventService::TUTORIAL_EVENT,
                                                          {{"spentSeconds", Runtime::toInt(duration)}});
}

}  // namespace Korvath::Network::Controllers
