#pragma once

#include <string>
#include <vector>

#include "battle/DVector3.h"
#include "battle/levels/BaseWaveSpawner.h"
#include "battle/levels/WavesQueue.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Config {
class ConfigRepository;
namespace Chapter {
struct CreatureInfo;
namespace Json {
struct JsonChapterStageLevel;
struct JsonChapterStageLevelWave;
}  // namespace Json
}  // namespace Chapter
}  // namespace Korvath::Game::Config
namespace Korvath::Model::Agents {
struct CreatureDef;
}
namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Korvath::Model::Levels {

using JsonWavesQueue = WavesQueue<const Game::Config::Chapter::Json::JsonChapterStageLevelWave*>;

// The waves of a level from a chapter file. Their monsters can be hurt before they show.
class JsonWaveSpawner : public BaseWaveSpawner {
public:
    using Level = Game::Config::Chapter::Json::JsonChapterStageLevel;
    using Wave = Game::Config::Chapter::Json::JsonChapterStageLevelWave;

    JsonWaveSpawner(const Korvath::Scene::SceneObjectContainer& sceneObjectContainer, SceneObjectMaker& maker,
                    EnemyScanner* enemyScanner, const Level& level);

protected:
    void SpawnWave() override;

private:
    void Place(const Game::Config::Chapter::CreatureInfo& placement, Monsters& monsters);

    JsonWavesQueue wavesQueue;
    const Game::Config::ConfigRepository& configRepository;
    const Korvath::Scene::SceneObjectContainer& sceneObjectContainer;
};

struct FixedWavePosition {
    int32_t number = 0;  // the first wave is 1
    Runtime::Ref<Runtime::SceneObject> waveObject;

    void describe(Runtime::Fields& fields);
};

// The waves that a level object holds: each child is a wave, and its children are the monsters, which wait inactive.
// Fixed waves keep their place, the others come at random.
class WavePlanner : public Runtime::Component {
public:
    using SceneObject = Runtime::SceneObject;
    static constexpr int32_t DefaultWaveCooldownSec = 15;

    void Init();
    SceneObject& GetWave(int32_t index);

    void describe(Runtime::Fields& fields) override;

    int32_t totalWaves = 1;
    int32_t waveCooldownSec = DefaultWaveCooldownSec;
    std::vector<FixedWavePosition> fixedWaves;

private:
    bool IsFixed(const SceneObject& wave) const;
    bool HasCreatures(const SceneObject& wave, const std::string& levelName) const;

    WavesQueue<SceneObject*> randomWaves;
};

class SceneWaveSpawner : public BaseWaveSpawner {
public:
    SceneWaveSpawner(WavePlanner& wavePlanner, SceneObjectMaker& maker, EnemyScanner* enemyScanner);

protected:
    void SpawnWave() override;
    void Enliven(SceneObject& monster) override;

private:
    void BringIn(SceneObject& wave, Monsters& monsters);

    Runtime::Ref<WavePlanner> wavePlanner;
};

// Waves without a level: the monster i of each stands at position i, at once.
struct WaveDef {
    std::vector<::Engine::Physics::DVector3> positions;
    std::vector<std::vector<const Agents::CreatureDef*>> waves;
    int32_t waveCooldownSec = 15;
};

class ConfigWaveSpawner : public BaseWaveSpawner {
public:
    ConfigWaveSpawner(WaveDef def, SceneObjectMaker& maker, EnemyScanner* enemyScanner);

    bool DistributeDrop(const Drops&) override { return false; }

protected:
    void SpawnWave() override;

private:
    WaveDef def;
};

}  // namespace Korvath::Model::Levels
