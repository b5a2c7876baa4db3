#pragma once

#include "data/ProgressNames.h"
#include "data/Run.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Routine.h"

namespace Drund::Agents {
class Hero;
}
namespace Korvath::Dao {
class SavePointDao;
}
namespace Korvath::Model {
struct SceneData;
class UserProfile;
}  // namespace Korvath::Model

namespace Korvath::Services {

// Keeps the run in progress on the disk, so that it goes on after the program was closed or killed.
class SavePointService {
public:
    using SavePoint = Shared<Model::SavePoint>;
    using SceneData = std::shared_ptr<Model::SceneData>;
    static constexpr float updateInterval = 2.0f;

    SavePointService& OnAppInit();

    bool IsEmpty() const;
    SavePoint GetSavePoint() const;
    SceneData GetSceneData() const;

    void Init();  // a run's first stage stands
    void Persist(bool createSavePoint);
    void InitUpdater();
    void OnStageCompleted();
    void OnStageFinished(bool resumeFromSavePoint);
    void OnRevive(SavePoint savePoint);  // null: a fresh one
    SavePoint OnDeath();                 // gives back what a revival goes on with
    SavePoint Reset();                   // gives back what was saved

    // The program ended between the hero's death and the results. The menu's data are the profile's before and after.
    // Gives back the chapter that it unlocked, if any: the hero may fall behind the last boss.
    const Resources::SceneResource* CompleteLostRun();

    void ResumeFromSavePoint();  // asks the player
    SceneData RestoreScene();    // null when there is nothing that could go on
    void OnResumeSuccess(const SceneData& sceneData);
    void OnResumeCanceled(const SceneData& sceneData);
    void OnSceneLoaded(bool success);
    Runtime::Signal<bool> OnResumeDecided;  // true: the run goes on; false: the player is at home

    SavePoint CreateSavePoint();
    void UpdateSavePoint();
    bool NeedUpdate() const;
    int32_t GetCurrentHp() const;
    int32_t GetCurrentCharge() const;
    Drund::Agents::Hero* GetHero() const;

private:
    bool IsRunOver() const;
    void OnProgramEnd();
    void StopUpdater();
    static Runtime::Routine KeepUpdating(SavePointService* service);

    Dao::SavePointDao* dao = nullptr;
    Model::UserProfile* userProfile = nullptr;
    Runtime::RoutineHandle updater;
    bool stageCompleted = false;  // and the hero hasn't left it
};

}  // namespace Korvath::Services
