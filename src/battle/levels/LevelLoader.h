#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Client::Engine::Core {
class GameMaster;
}
namespace Korvath::Game::Config::Chapter {
struct CreatureInfo;
}
namespace Korvath::Game::Local {
class GameRandomizer;
}
namespace Korvath::Game::Scene {
class SceneObjectMaker;
}
namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Korvath::Model::Levels {

class WaveSpawner;
struct WaveDef;

// Fills a stage once its level object stands: hero, pet, monsters, what they drop, and who calls the waves.
class LevelLoader {
public:
    using SceneObject = Runtime::SceneObject;
    using GameMaster = ::Client::Engine::Core::GameMaster;
    using Monsters = std::vector<::Client::Engine::Behaviours::AiCreatureBehaviour*>;
    enum class PlayerAlignment : int32_t { Center, Bottom, Top, None };

    static constexpr const char* WaveRootName = "Waves";
    static constexpr const char* CreaturesRootName = "Creatures";
    static constexpr float HeroSpawnPointOffset = 0.8f;

    // Only levels from a chapter file need the randomizer.
    LevelLoader(const Korvath::Scene::SceneObjectContainer& sceneObjectContainer, GameMaster& gm,
                Game::Local::GameRandomizer* gameRandomizer);

    void LoadFromCurrentScene(bool emptyLevel);  // empty: a stage that was cleared before the run was resumed
    Runtime::Vector3 GetPlayerPosition(PlayerAlignment alignment) const;
    void SetWaveSpawner(std::unique_ptr<WaveSpawner> waveSpawner);
    void AddWaveSpawner(WaveDef def);  // for waves that no level holds

private:
    void CreatePlayer(PlayerAlignment alignment);
    void CreatePet();
    void DeactivateMonsters();
    void CreateMonstersFromScene(Monsters& monsters);
    void CreateMonstersFromConfig(Monsters& monsters);
    void PlaceCreature(const Game::Config::Chapter::CreatureInfo& placement, Monsters& monsters);
    void DistributeDrops(Monsters& monsters);
    void InitializeWaveSpawner();

    const Korvath::Scene::SceneObjectContainer& sceneObjectContainer;
    Game::Scene::SceneObjectMaker& maker;
    Runtime::Ref<SceneObject> playerObject;
    GameMaster& gm;
    Game::Local::GameRandomizer* gameRandomizer;
};

}  // namespace Korvath::Model::Levels
