#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/DropLayout.h"
#include "game/run/LevelParams.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"

namespace Client::Controls {
class NavMeshInputHandler;
}
namespace Korvath::GUI::Common {
class BaseUIWindow;
}
namespace Korvath::GUI::Scene {
class BorderAligner;
}
namespace Korvath::Game {
enum class GameStatus : int32_t;
}
namespace Korvath::Game::Config {
class IChapterDef;
class IChapterStagesDef;
namespace Chapter {
class IChapterStageLevel;
}
}  // namespace Korvath::Game::Config
namespace Korvath::Model::Agents {
struct CreatureDef;
}
namespace Korvath::Scene {
class SceneObjectContainer;
class SceneObjects;
}  // namespace Korvath::Scene

namespace Korvath::Game::Local {

class GameRandomizer;

// Plays the stages of one run, one after the other: builds each, steps it, and opens its door.
class LocalLevelRunner {
public:
    using Tiles = std::vector<Runtime::Vector3>;
    static constexpr int32_t GameFps = 15;
    static constexpr float CollectionDelay = 1.0f;

    explicit LocalLevelRunner(Korvath::Scene::SceneObjectContainer& container);
    ~LocalLevelRunner();

    // The stage stands when this returns; whoever lives in it follows before the next frame steps it.
    void StartLevelLoad(Runtime::SceneObject& level, const Config::IChapterDef& chapterDef,
                        const Config::Chapter::IChapterStageLevel& stageLevel, const std::string& label,
                        bool isNextLevelBoss, const LevelParams& levelParams,
                        const Config::IChapterStagesDef& stagesDef);
    void Update();
    void Revive();    // the lost stage goes on
    void Shutdown();  // ends the stage; a second time does nothing
    void SetPaused(bool paused);
    void ActivateControls() { SetControlsActive(true); }
    void DeactivateControls() { SetControlsActive(false); }

    // Those that carry their id: of its waves, or else those that stand in it.
    std::vector<const Model::Agents::CreatureDef*> GetAllCreaturesOnLevel() const;
    bool LevelExists(int32_t number) const;               // among those that stand in the scene
    const Tiles& FreeTiles() const { return freeTiles; }  // from the largest x and z to the smallest
    Tiles& FreeTiles() { return freeTiles; }              // for whoever occupies one for a while
    const Tiles& AllTiles() const { return allTiles; }
    Tiles GetAllTiles(int32_t borderOffset) const;
    Runtime::BoxCollider* ExitCollider() const;
    Runtime::BoxCollider* WalkSurface() const;
    ::Client::Controls::NavMeshInputHandler* GetInputHandler() const;
    const LevelParams& levelParams() const;
    const Config::IChapterDef* currentChapterDef() const { return chapterDef; }
    const Config::IChapterStagesDef* currentChapterStagesDef() const { return stagesDef; }
    const Config::Chapter::IChapterStageLevel* currentChapterStageLevel() const { return stageLevel; }

    Runtime::Signal<> onStageLoaded;
    Runtime::Signal<> onStageCompleted;
    Runtime::Signal<> onStageFinished;

    Resources::Loot::DropLayout::Drops pendingLevelDrop;  // what no monster and no wave took

private:
    struct Stage;

    void InitLevelObjects(Runtime::SceneObject& level, const std::string& label, bool isNextLevelBoss);
    void SpawnMeshes(Runtime::SceneObject& surface);
    void FindTiles(const Runtime::SceneObject& surface, const Runtime::BoxCollider& walkSurface);
    void InitGameSystems(Runtime::SceneObject& level, const LevelParams& levelParams);
    void InitGameContext();
    void LoadLevel();
    void SetControlsActive(bool active);
    void OnWindowToggle(GUI::Common::BaseUIWindow& window, bool shown);

    void OnGameStatusChanged(GameStatus status);
    void OnGameWon();
    void CreatePendingLoot();
    bool IsDetained() const;
    void LeaveSoon();
    void LeaveStage();

    Korvath::Scene::SceneObjectContainer& sceneObjectContainer;
    Korvath::Scene::SceneObjects& sceneObjects;
    std::unique_ptr<GUI::Scene::BorderAligner> borderAligner;
    std::unique_ptr<GameRandomizer> gameRandomizer;
    const Config::IChapterDef* chapterDef = nullptr;
    const Config::IChapterStagesDef* stagesDef = nullptr;
    const Config::Chapter::IChapterStageLevel* stageLevel = nullptr;
    Tiles freeTiles;
    Tiles allTiles;
    std::shared_ptr<Stage> stage;
    std::shared_ptr<Stage> previous;  // its hero is still asked for until the new one stands
    Runtime::Subscription entered;
    Runtime::Subscription windows;
    bool pendingLoading = false;
};

}  // namespace Korvath::Game::Local
