#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/DropLayout.h"
#include "game/run/LevelParams.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"

namespace Runtime {
class BoxCollider;
class SceneObject;
}  // namespace Runtime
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
namespace Korvath::Model::Agents {
struct CreatureDef;
}
namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Korvath::Game::Local {

// Plays the stages of one run, one after the other: builds each, steps it, opens its door or asks for a life.
class LocalLevelRunner {
public:
    using Tiles = std::vector<Runtime::Vector3>;
    static constexpr int32_t GameFps = 15;
    static constexpr float CollectionDelay = 1.0f;

    explicit LocalLevelRunner(Korvath::Scene::SceneObjectContainer& container);
    ~LocalLevelRunner();

    void StartLevelLoad(Runtime::SceneObject& level, const Config::IChapterDef& chapterDef,
                        const Config::Chapter::IChapterStageLevel& stageLevel, const std::string& label,
                        bool isNextLevelBoss, const LevelParams& levelParams,
                        const Config::IChapterStagesDef& stagesDef);
    void Update();
    void Shutdown();
    void SetPaused(bool paused);
    void ActivateControls();
    void DeactivateControls();
    std::vector<const Model::Agents::CreatureDef*> GetAllCreaturesOnLevel() const;

    const Tiles& FreeTiles() const;  // from the largest x and z to the smallest
    const Tiles& AllTiles() const;
    Tiles GetAllTiles(int32_t borderOffset) const;
    Runtime::BoxCollider* ExitCollider() const;
    Runtime::BoxCollider* WalkSurface() const;
    ::Client::Controls::NavMeshInputHandler* GetInputHandler() const;
    const LevelParams& levelParams() const;

    Runtime::Signal<> onStageLoaded;
    Runtime::Signal<> onStageCompleted;
    Runtime::Signal<> onStageFinished;

    Resources::Loot::DropLayout::Drops pendingLevelDrop;  // what no monster and no wave took

private:
    struct Stage;  // world, game master, maker and all that goes with them
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace Korvath::Game::Local
