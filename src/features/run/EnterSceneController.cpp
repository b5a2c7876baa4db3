#include "features/run/EnterSceneController.h"

#include <memory>

#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/ChapterRunDao.h"
#include "protocol/Profile.h"

namespace Korvath::Network::Controllers {

EnterSceneController::EnterSceneController() = default;

void EnterSceneController::EnterToScene(int32_t id, bool resumeFromSavePoint,
                                        const std::function<void(bool)>& callback) {
    sceneId = static_cast<int16_t>(id);
    if (!resumeFromSavePoint) OnSceneStarted();
    if (callback) callback(true);
}

void EnterSceneController::OnSceneStarted() {
    auto sceneData = std::make_shared<Model::SceneData>(sceneId);
    sceneData->startTimePoint = Get<Dao::ChapterRunDao>()->TimePointNow();
    sceneData->hero = profile->GetCurrentHeroStructure()->DeepClone();
    profile->SetSceneData(sceneData);
}

}  // namespace Korvath::Network::Controllers
