#include "features/economy/TutorialController.h"

#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "platform/AbstractPlatformDependent.h"

namespace Korvath::Network::Controllers {

TutorialController::TutorialController() { Get<Game::Utils::ChapterPassManager>()->AddListener(this); }

bool TutorialController::IsTutorialSessionComplete() const {
    return profile->GetLevel() > 1 || profile->GetExperience() > 0;
}

std::string TutorialController::UserIdForPref() { return GameRegister::platformDependent->GetLogin(); }

void TutorialController::OnStageCleared(const Game::Config::IChapterStagesDef&, int32_t, const std::string&, float) {
    if (!profile->GetSceneData()->isTutorialRun) Get<Game::Utils::ChapterPassManager>()->RemoveListener(this);
}

}  // namespace Korvath::Network::Controllers
