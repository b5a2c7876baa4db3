/*
 * Counts and times the waves and brings their monsters in after a delay, while subclasses decide
 * in SpawnWave who comes. Update first finishes the monsters that are due, then may call
 * SpawnWave, which can use BeginWave, PlaySpawnFx and EndWave in that order. pendingSpawns ties
 * the parts together: PlaySpawnFx raises it, CreateMonster lowers it, and no wave starts while it
 * is above zero.
 */
#include "battle/levels/BaseWaveSpawner.h"

#include "battle/AiCreature.h"
#include "battle/KorvathGame.h"
#include "common/ObjectPoolContainer.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/sound/Audio.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Vfx.h"
#include "scene/ai/BotFsmController.h"
#include "scene/controls/EnemyScanner.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Levels {

using Game::GameContext;
using Game::Scene::EffectCallback;
using Runtime::SceneObject;
using Runtime::Time::gameTime;

BaseWaveSpawner::BaseWaveSpawner(SceneObjectMaker& maker, EnemyScanner* enemyScanner, int32_t waveCooldownSec,
                                 int32_t totalWaves)
    : maker(maker),
      game(*GameRegister::Get<GameContext>()->currentGame),
      playerEnemyScanner(enemyScanner),
      waveCooldownSec(waveCooldownSec),
      totalWaves(totalWaves),
      nextWaveTime(gameTime()) {
    const auto& effects = GameRegister::Get<Scene::SceneObjects>()->vfxPoolContainer;
    if (effects) spawnEffectPool = effects->GetPool(SpawnEffect);
}

BaseWaveSpawner::~BaseWaveSpawner() = default;

float BaseWaveSpawner::SecondsToNextWave() const { return nextWaveTime - gameTime(); }
void BaseWaveSpawner::PutOff(float seconds) { nextWaveTime += seconds; }

void BaseWaveSpawner::Update() {
    CreateLateMonsters();
    if (curWave < totalWaves && CanSpawnWave()) SpawnWave();
}

bool BaseWaveSpawner::CanSpawnWave() const {
    // A monster on its way may not count as active yet, so without this check the next wave could
    // start on top of it.
    if (pendingSpawns > 0) return false;
    return game.activeCreaturesCount() == 0 || (IsWaveTimeLimited() && SecondsToNextWave() <= 0);
}

bool BaseWaveSpawner::DistributeDrop(const Drops& pendingDrop) {
    // Drops are keyed by wave number from 1, which is what curWave reads after BeginWave. Without
    // waves nothing is taken and the caller keeps the drop.
    if (totalWaves < 1) return false;
    for (const auto& item : pendingDrop) dropByWave[Runtime::Random::whole(1, totalWaves + 1)].push_back(item);
    return true;
}

void BaseWaveSpawner::BeginWave() {
    ++curWave;
    // With three waves, the first two start a cooldown and the third doesn't, as nothing follows
    // it.
    if (curWave < totalWaves) StartCooldown();
}

void BaseWaveSpawner::StartCooldown() { nextWaveTime = gameTime() + static_cast<float>(waveCooldownSec); }

void BaseWaveSpawner::EndWave(Monsters& monsters) {
    Runtime::Audio::play("Spawn");
    const Drops& drop = dropByWave[curWave];
    if (SpawnUtils::DistributeDrop(drop, monsters)) return;
    // With nobody to carry it, it falls at the hero when the stage is won.
    if (auto* runner = GameRegister::Get<GameContext>()->levelRunner)
        runner->pendingLevelDrop.insert(runner->pendingLevelDrop.end(), drop.begin(), drop.end());
}

void BaseWaveSpawner::PlaySpawnFx(SceneObject& monster) {
    ++pendingSpawns;
    const Runtime::Ref<SceneObject> coming(monster);
    if (SceneObject* portal = spawnEffectPool ? spawnEffectPool->GetObject() : nullptr) {
        portal->setPosition(monster.position().withY(portal->position().y));
        auto* effect = portal->get<EffectCallback>();
        if (effect && effect->Play({this, [this, coming] { CreateMonster(coming); }}, SpawnFxDelay, SpawnFxDuration))
            return;
        spawnEffectPool->ReturnObject(portal);
    }
    // No pool, no portal object or a refused Play ends here: the monster still comes after the
    // same delay, driven by Update.
    withoutPortal.push_back({coming, gameTime() + SpawnFxDelay});
}

void BaseWaveSpawner::CreateLateMonsters() {
    // Entries are appended with one fixed delay, so they stand in order of time: with entries at
    // 12.0 and 12.5, only the first is due at 12.2. They leave the list before they are created,
    // so the loop doesn't depend on what creation does to it.
    const auto due = std::ranges::find_if(withoutPortal, [](const Late& late) { return late.time > gameTime(); });
    const std::vector<Late> coming(withoutPortal.begin(), due);
    withoutPortal.erase(withoutPortal.begin(), due);
    for (const Late& late : coming) CreateMonster(late.monster);
}

void BaseWaveSpawner::CreateMonster(const Runtime::Ref<SceneObject>& monster) {
    Runtime::guarded([&] {
        if (!monster) return;
        monster->setActive(true);
        Enliven(*monster);
        auto& view = *monster->get<::Client::Engine::Behaviours::AiCreatureBehaviour>();
        AddScanTarget(view);
        if (view.aiCreature && view.aiCreature->fsm) view.aiCreature->fsm->ForceInitialWait();
    });
    // Outside the guarded part, so a monster that vanished on its way is counted off too;
    // otherwise no further wave could start and AllWavesSpawned would stay false.
    --pendingSpawns;
}

void BaseWaveSpawner::AddScanTarget(::Client::Engine::Behaviours::AiCreatureBehaviour& monster) {
    if (playerEnemyScanner) playerEnemyScanner->AddScanTarget(monster);
}

}  // namespace Korvath::Model::Levels
