/*
 * Supplies the monsters for three kinds of wave: made from chapter data, woken from objects in the
 * scene, or made from a WaveDef. The first two count the wave with BeginWave, send monsters
 * through PlaySpawnFx and close with EndWave, which hands out the drop; the third makes its
 * monsters at once and takes no drop. WavePlanner sorts the scene's waves into fixed and random
 * ones, and its Init must run before a random one is drawn.
 */
#include "battle/levels/WaveSpawners.h"

#include "battle/CreatureDef.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/scene/Fields.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Levels {

using ::Client::Engine::Behaviours::AiCreatureBehaviour;
using Game::Config::Chapter::CreatureInfo;
using Runtime::SceneObject;

namespace {

std::vector<const JsonWaveSpawner::Wave*> wavesOf(const JsonWaveSpawner::Level& level) {
    std::vector<const JsonWaveSpawner::Wave*> waves;
    // The reference matters: the queue keeps pointers into level.waves, so the level must outlive
    // the spawner and its wave list must not change.
    for (const auto& wave : level.waves) waves.push_back(&wave);
    return waves;
}

}  // namespace

JsonWaveSpawner::JsonWaveSpawner(const Korvath::Scene::SceneObjectContainer& sceneObjectContainer,
                                 SceneObjectMaker& maker, EnemyScanner* enemyScanner, const Level& level)
    : BaseWaveSpawner(maker, enemyScanner, level.WaveCooldownSec, level.TotalWaves),
      wavesQueue(level.name, wavesOf(level), level.TotalWaves),
      configRepository(*GameRegister::Get<Game::Config::ConfigRepository>()),
      sceneObjectContainer(sceneObjectContainer) {}

void JsonWaveSpawner::SpawnWave() {
    BeginWave();
    Monsters monsters;
    for (const CreatureInfo& placement : wavesQueue.GetWave()->creatures)
        Runtime::guarded([&] { Place(placement, monsters); });
    EndWave(monsters);
}

void JsonWaveSpawner::Place(const CreatureInfo& placement, Monsters& monsters) {
    const auto* def = configRepository.GetCreatureDef(placement.monsterId);
    // The throw ends only this placement, since SpawnWave guards each one separately.
    if (!def) throw Runtime::ArgumentError("A wave places a creature that doesn't exist: " + placement.ToString());
    const auto place =
        Game::Config::Chapter::RelativeVector2Extensions::ToVector3(placement.position, sceneObjectContainer);
    SceneObject& monster = maker.CreateMonsterAndAddToCreatures(*def, place.x, place.z, false);
    PlaySpawnFx(monster);
    monsters.push_back(monster.get<AiCreatureBehaviour>());
}

void FixedWavePosition::describe(Runtime::Fields& fields) {
    fields.value("number", number);
    fields.optional("waveObject", waveObject);
}

void WavePlanner::describe(Runtime::Fields& fields) {
    fields.value("totalWaves", totalWaves);
    fields.value("waveCooldownSec", waveCooldownSec);
    fields.record("fixedWaves", fixedWaves);
}

void WavePlanner::Init() {
    const std::string levelName = object().parent()->name();
    std::vector<SceneObject*> pool;
    // HasCreatures stands first so that its messages are logged for fixed waves too.
    for (SceneObject* wave : object().children())
        if (HasCreatures(*wave, levelName) && !IsFixed(*wave)) pool.push_back(wave);
    // Entries without an object don't count. With totalWaves 5 and two fixed objects, the queue
    // checks its pool against 3 random waves.
    const auto fixed = std::ranges::count_if(fixedWaves, [](const auto& each) { return bool(each.waveObject); });
    randomWaves = {levelName, pool, totalWaves - static_cast<int32_t>(fixed)};
}

bool WavePlanner::IsFixed(const SceneObject& wave) const {
    return std::ranges::any_of(fixedWaves, [&](const auto& fixed) { return fixed.waveObject == &wave; });
}

bool WavePlanner::HasCreatures(const SceneObject& wave, const std::string& levelName) const {
    bool found = false;
    for (const SceneObject* child : wave.children()) {
        const bool isCreature = child->get<AiCreatureBehaviour>();
        // The loop doesn't stop at the first creature, so that every other child still gets its
        // warning.
        found = found || isCreature;
        if (!isCreature)
            Runtime::Console::warning(levelName + ": wave object " + wave.name() + " has a child " + child->name() +
                                      " which is not AiCreatureBehaviour!");
    }
    if (!found)
        Runtime::Console::error(levelName + ": wave object " + wave.name() + " doesn't have any creature objects!");
    return found;
}

SceneObject& WavePlanner::GetWave(int32_t index) {
    // The index counts from 1. If two entries share a number, the first that has an object wins; a
    // number without one draws from the random pool, which throws when it is empty.
    for (const FixedWavePosition& fixed : fixedWaves)
        if (fixed.number == index && fixed.waveObject) return *fixed.waveObject;
    return *randomWaves.GetWave();
}

SceneWaveSpawner::SceneWaveSpawner(WavePlanner& wavePlanner, SceneObjectMaker& maker, EnemyScanner* enemyScanner)
    : BaseWaveSpawner(maker, enemyScanner, wavePlanner.waveCooldownSec, wavePlanner.totalWaves),
      wavePlanner(wavePlanner) {}

void SceneWaveSpawner::SpawnWave() {
    BeginWave();
    Monsters monsters;
    Runtime::guarded([&] { BringIn(wavePlanner->GetWave(CurWave()), monsters); });
    EndWave(monsters);
}

void SceneWaveSpawner::BringIn(SceneObject& wave, Monsters& monsters) {
    for (SceneObject* monster : wave.children()) {
        auto* view = monster->get<AiCreatureBehaviour>();
        if (view && view->agent) continue;  // it came with this wave before, and lives
        // Each monster goes off before the wave object goes on below, or the wave could show at
        // once without waiting for its portals.
        monster->setActive(false);
        PlaySpawnFx(*monster);
        if (view) monsters.push_back(view);
    }
    wave.setActive(true);
}

void SceneWaveSpawner::Enliven(SceneObject& monster) { maker.InitMonsterSceneObject(monster); }

// The base is built first and reads the cooldown and the wave count before def is moved away.
ConfigWaveSpawner::ConfigWaveSpawner(WaveDef def, SceneObjectMaker& maker, EnemyScanner* enemyScanner)
    : BaseWaveSpawner(maker, enemyScanner, def.waveCooldownSec, static_cast<int32_t>(def.waves.size())),
      def(std::move(def)) {}

void ConfigWaveSpawner::SpawnWave() {
    // Taken before BeginWave, while CurWave is still the zero-based index: 0 for the first wave.
    // Afterwards it would be one too far.
    const auto& wave = def.waves[static_cast<size_t>(CurWave())];
    BeginWave();
    StartCooldown();  // also behind the last one
    // The positions set the number of monsters. Where a wave is shorter, at(i) throws and only
    // that position stays empty; surplus creatures are not made.
    for (size_t i = 0; i < def.positions.size(); ++i)
        Runtime::guarded([&] {
            SceneObject& monster = maker.CreateMonster(*wave.at(i), def.positions[i].x, def.positions[i].z);
            AddScanTarget(*monster.get<AiCreatureBehaviour>());
        });
}

}  // namespace Korvath::Model::Levels

template struct Runtime::Registered<Korvath::Model::Levels::WavePlanner>;
