/*
 * Declares the scene component that runs a chapter: it takes the start parameters, loads or
 * resumes one stage at a time and keeps what outlives a single stage. Building and stepping a
 * stage is the work of the LocalLevelRunner it owns, whose three stage signals have handlers of
 * matching names here. The chapter, stages and level definitions are held as plain pointers, while
 * the pool and the level runner are owned.
 */
#pragma once

#include <memory>
#include <string>

#include "data/ProgressNames.h"
#include "game/config/ChapterParams.h"
#include "game/run/AbstractGameRunner.h"

namespace Client::Controls {
class NavMeshInputHandler;
}
namespace Korvath::Game::Config {
class IChapterDef;
class IChapterStagesDef;
namespace Chapter {
class IChapterStageLevel;
}
}  // namespace Korvath::Game::Config
namespace Korvath::Game::Local {
class LocalGamePool;
class LocalLevelRunner;
// Declared only, though StartLevel takes it by value: a declaration allows that, but whoever
// defines or calls StartLevel needs the complete type.
struct LevelParams;
}  // namespace Korvath::Game::Local
namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Client::Engine {

// Plays one chapter: stage after stage, each from a level drawn for it, until the last door or the hero's end.
class LocalGameRunner : public ::Korvath::Game::Local::AbstractGameRunner {
public:
    LocalGameRunner();
    // Needs a body where LocalGamePool and LocalLevelRunner are complete, since their unique_ptr
    // members can't delete a type that is only declared.
    ~LocalGameRunner() override;

    void StartGame(const ::Korvath::Scene::ChapterStartParams& startParams) override;
    ::Client::Controls::NavMeshInputHandler* GetInputHandler() const;

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onDestroyed() override;

private:
    using IChapterStageLevel = ::Korvath::Game::Config::Chapter::IChapterStageLevel;
    using IChapterStagesDef = ::Korvath::Game::Config::IChapterStagesDef;
    using LevelParams = ::Korvath::Game::Local::LevelParams;

    void InitChapterDef();
    bool LoadChapterDef(const std::string& id);
    void InitSceneObjects();
    void CreatePlayerObject();
    void InitHeroWeapon();
    void LoadFirstLevel();

    void LoadLevel(int32_t stage, bool isTutorial);
    void ResumeLevel(int32_t stage);
    void StartLevel(int32_t stage, LevelParams levelParams);
    void UnloadLevel();
    void ChooseStagesDef(int32_t stage, bool isTutorial);
    int32_t ChooseLayout(int32_t stage);
    int32_t SavedLayout(int32_t stage) const;
    std::string GetLevelNameplate(int32_t next) const;
    void AdjustLevelParamsForBoostedStart(LevelParams& levelParams) const;

    void OnStageLoaded();
    void OnStageCompleted();
    void OnStageFinished();

    Runtime::Ref<::Korvath::Scene::SceneObjectContainer> sceneObjectContainer;
    std::shared_ptr<::Korvath::Model::SceneData> sceneData;
    ::Korvath::Scene::SceneObjects* sceneObjects = nullptr;
    const ::Korvath::Resources::SceneResource* sceneResource = nullptr;
    ::Korvath::Scene::ChapterStartParams chapterStartParams;
    // Not owned. LocalLevelRunner::StartLevelLoad keeps the addresses of the definitions it gets,
    // so those handed to it must outlive its use of them.
    const ::Korvath::Game::Config::IChapterDef* chapterDef = nullptr;
    const IChapterStagesDef* curChapterStagesDef = nullptr;
    const IChapterStageLevel* curCharacterStageLevel = nullptr;
    ::Korvath::Game::Config::Chapter::ChapterParams chapterParams;
    std::unique_ptr<::Korvath::Game::Local::LocalGamePool> localGamePool;
    // Declared behind the pool and the container, so by default it is destroyed before them; it
    // holds a reference to its container.
    std::unique_ptr<::Korvath::Game::Local::LocalLevelRunner> levelRunner;
    int32_t curStage = 0;
    int32_t nextStage = -1;  // none behind the last one
    Runtime::Ref<Runtime::SceneObject> prevLevelObject;
    bool started = false;
    bool resumeFromSavePoint = false;
};

}  // namespace Client::Engine
