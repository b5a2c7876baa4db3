#pragma once

#include <vector>

#include "battle/levels/SpawnUtils.h"
#include "battle/levels/WaveSpawner.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Ref.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Drund {
class KorvathGame;
}
namespace Korvath::Controls::Scan {
class EnemyScanner;
}
namespace Korvath::Game::Scene {
class SceneObjectMaker;
}
namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::Model::Levels {

// Calls the next wave when the last one is dead or its time is up. Monsters step out of portals, two seconds after
// their call. All times are game time.
class BaseWaveSpawner : public WaveSpawner, public Runtime::Tracked {
public:
    using SceneObject = Runtime::SceneObject;
    using SceneObjectMaker = Game::Scene::SceneObjectMaker;
    using EnemyScanner = Controls::Scan::EnemyScanner;
    using Monsters = SpawnUtils::Monsters;

    static constexpr const char* SpawnEffect = "SpawnPortal";
    static constexpr float SpawnFxDelay = 2.0f;
    static constexpr float SpawnFxDuration = 2.0f;

    ~BaseWaveSpawner() override;

    int32_t CurWave() const override { return curWave; }
    int32_t WavesCount() const override { return totalWaves; }
    bool IsWaveTimeLimited() const override { return waveCooldownSec > 0; }
    float SecondsToNextWave() const override;
    void Update() override;
    bool AllWavesSpawned() const override { return curWave >= totalWaves && pendingSpawns == 0; }
    bool DistributeDrop(const Drops& pendingDrop) override;
    void PutOff(float seconds) override;

protected:
    BaseWaveSpawner(SceneObjectMaker& maker, EnemyScanner* enemyScanner, int32_t waveCooldownSec, int32_t totalWaves);

    virtual void SpawnWave() = 0;
    // The monster's own part of entering the stage, after its object was activated.
    virtual void Enliven(SceneObject&) {}

    void BeginWave();
    void StartCooldown();
    void EndWave(Monsters& monsters);  // of those who will come
    void PlaySpawnFx(SceneObject& monster);
    void AddScanTarget(::Client::Engine::Behaviours::AiCreatureBehaviour& monster);

    SceneObjectMaker& maker;

private:
    struct Late {
        Runtime::Ref<SceneObject> monster;
        float time;
    };

    bool CanSpawnWave() const;
    void CreateMonster(const Runtime::Ref<SceneObject>& monster);
    void CreateLateMonsters();

    Drund::KorvathGame& game;
    Runtime::Ref<EnemyScanner> playerEnemyScanner;
    Runtime::Ref<::Korvath::Utils::ObjectPool> spawnEffectPool;
    Runtime::OrderedMap<int32_t, Drops> dropByWave;
    std::vector<Late> withoutPortal;
    int32_t waveCooldownSec;
    int32_t totalWaves;
    float nextWaveTime;
    int32_t curWave = 0;
    int32_t pendingSpawns = 0;  // monsters on their way
};

}  // namespace Korvath::Model::Levels
