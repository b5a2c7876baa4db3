/*
 * Sets up a stage: LoadFromCurrentScene places hero and pet, gathers monsters from the scene and
 * the level's config into one list, deals the drop out among them and installs a wave spawner.
 * What no monster can carry goes to the runner's pendingLevelDrop, and SetWaveSpawner offers that
 * to the waves, so drops must be dealt before the spawner is made. Maker and player object are
 * taken from the context once, in the constructor, and must be there by then.
 */
#include "battle/levels/LevelLoader.h"

#include <array>

#include "battle/CreatureDef.h"
#include "battle/levels/WaveSpawners.h"
#include "common/Metric.h"
#include "data/HeroStructureEx.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/EventInteraction.h"
#include "game/run/GameContext.h"
#include "game/run/GameRandomizer.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Console.h"
#include "runtime/base/Guard.h"
#include "runtime/physics/Collider.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Levels {

using ::Client::Engine::Behaviours::AiCreatureBehaviour;
using Game::GameContext;
using Game::Config::ConfigRepository;
using Game::Config::Chapter::CreatureInfo;
using Game::Config::Chapter::StageType;
using Game::Config::Chapter::Json::JsonChapterStageLevel;
using Runtime::SceneObject;
using Runtime::Vector3;
using Runtime::Console::error;

namespace {

GameContext& context() { return *GameRegister::Get<GameContext>(); }
const Scene::SceneObjects& scene() { return *GameRegister::Get<Scene::SceneObjects>(); }
const SceneData& run() { return *GameRegister::Get<UserProfile>()->GetSceneData(); }

// The level that is being built; null after an error when there is none.
const Game::Config::Chapter::IChapterStageLevel* stageLevel() {
    const auto* runner = context().levelRunner;
    const auto* level = runner ? runner->currentChapterStageLevel() : nullptr;
    if (!runner) error("Building level without levelRunner");
    if (runner && !level) error("Building level without stageLevel");
    return level;
}

// Where nothing lies ready for the monsters to drop.
bool isStartingStage() {
    constexpr std::array STARTING{StageType::Start, StageType::Tutorial};
    const auto* runner = context().levelRunner;
    const auto* range = runner ? runner->currentChapterStagesDef() : nullptr;
    // Without a runner or a stage range, the stage counts as a starting one.
    return !range || range->IsMatchAnyType(STARTING);
}

}  // namespace

LevelLoader::LevelLoader(const Scene::SceneObjectContainer& sceneObjectContainer, GameMaster& gm,
                         Game::Local::GameRandomizer* gameRandomizer)
    : sceneObjectContainer(sceneObjectContainer),
      maker(*context().maker),
      playerObject(context().playerObject),
      gm(gm),
      gameRandomizer(gameRandomizer) {}

void LevelLoader::LoadFromCurrentScene(bool emptyLevel) {
    // On an empty stage the hero stands at the high z end of the walk area, otherwise at the low
    // end.
    CreatePlayer(emptyLevel ? PlayerAlignment::Top : PlayerAlignment::Bottom);
    if (emptyLevel) return DeactivateMonsters();

    const auto metric = Utils::Metric::Start("create monsters");
    Monsters monsters;
    CreateMonstersFromScene(monsters);
    CreateMonstersFromConfig(monsters);
    metric.Stop();
    DistributeDrops(monsters);
    InitializeWaveSpawner();
}

void LevelLoader::CreatePlayer(PlayerAlignment alignment) {
    const Vector3 place = GetPlayerPosition(alignment);
    // The hero is placed first, because CreatePet reads his position.
    maker.InitPlayer(*playerObject, place.x, place.z);
    CreatePet();
}

Vector3 LevelLoader::GetPlayerPosition(PlayerAlignment alignment) const {
    if (alignment == PlayerAlignment::None) return playerObject->position();
    const auto& walkArea = scene().walkArea;
    if (!walkArea) {
        Runtime::Console::warning("Couldn't align player: walkArea is missing!");
        return playerObject->position();
    }
    // A walk area 20 deep with its middle at z 5 gives a reach of 10 - 0.8 = 9.2, so Bottom is z
    // -4.2, Top is 14.2 and Center is 5.
    const Vector3 middle = walkArea->object().position() + walkArea->center;
    const float reach = walkArea->bounds().size.z / 2 - HeroSpawnPointOffset;
    const float side = alignment == PlayerAlignment::Top ? 1.0f : alignment == PlayerAlignment::Bottom ? -1.0f : 0.0f;
    return {middle.x, 0, middle.z + side * reach};
}

void LevelLoader::CreatePet() {
    const int32_t id = HeroStructureEx::GetPetId(run().hero);
    // A negative id means that the hero has no pet; zero is still looked up.
    if (id < 0) return;
    const Vector3 hero = playerObject->position();
    if (const auto* def = GameRegister::Get<ConfigRepository>()->GetCreatureDef(id))
        Runtime::guarded([&] { maker.CreatePet(*def, hero.x + 0.5f, hero.z + 0.5f); });
    else
        error("Couldn't get pet definition with id " + std::to_string(id));
}

// Objects are only switched off and stay in the level. The event character goes too, even where
// there is no creatures root.
void LevelLoader::DeactivateMonsters() {
    const SceneObject& level = *scene().levelRoot;
    if (auto* character = level.below<Game::Scene::Interactions::EventInteraction>())
        character->object().setActive(false);
    const SceneObject* creatures = level.child(CreaturesRootName);
    if (!creatures) return;
    for (SceneObject* monster : creatures->children()) monster->setActive(false);
}

void LevelLoader::CreateMonstersFromScene(Monsters& monsters) {
    const SceneObject* creatures = scene().levelRoot->child(CreaturesRootName);
    if (!creatures) return;
    for (SceneObject* monster : creatures->children()) {
        // Children that were switched off themselves are left out: they are neither initialised
        // here nor given a drop.
        if (!monster->activeSelf()) continue;
        Runtime::guarded([&] {
            maker.InitMonsterSceneObject(*monster);
            monsters.push_back(monster->get<AiCreatureBehaviour>());
        });
    }
}

void LevelLoader::CreateMonstersFromConfig(Monsters& monsters) {
    const auto* level = stageLevel();
    if (!level) return;
    level->IterateCreatures(
        [&](const CreatureInfo& placement) { Runtime::guarded([&] { PlaceCreature(placement, monsters); }); });
}

void LevelLoader::PlaceCreature(const CreatureInfo& placement, Monsters& monsters) {
    const Vector3 place =
        Game::Config::Chapter::RelativeVector2Extensions::ToVector3(placement.position, sceneObjectContainer);
    // An id above zero, or tags other than the default, makes a monster picked by the randomizer,
    // which must therefore be set. With id 0 and default tags the placement is a neutral object
    // made from its template name; it doesn't join the list, so it carries no drop.
    if (placement.monsterId > 0 || placement.tags != Agents::CreatureTag()) {
        const auto& def = gameRandomizer->RandomizeCreature(placement);
        const SceneObject& monster = maker.CreateMonsterAndAddToCreatures(def, place.x, place.z, true);
        monsters.push_back(monster.get<AiCreatureBehaviour>());
    } else {
        maker.CreateNeutralNoPool(placement.templateName, place).setAngles(placement.rotation);
    }
}

void LevelLoader::DistributeDrops(Monsters& monsters) {
    const auto& drop = run().GetPredefinedDropForCurStage(isStartingStage());
    auto* runner = context().levelRunner;
    // The result is also false when the drop is empty, and then the insert adds nothing.
    if (!SpawnUtils::DistributeDrop(drop, monsters) && runner)
        runner->pendingLevelDrop.insert(runner->pendingLevelDrop.end(), drop.begin(), drop.end());
}

void LevelLoader::InitializeWaveSpawner() {
    const auto* level = stageLevel();
    if (!level) return;
    auto* scanner = playerObject->get<Controls::Scan::EnemyScanner>();
    const auto* json = dynamic_cast<const JsonChapterStageLevel*>(level);
    // Waves of the chapter file win. A level of another type, or one with an empty wave list,
    // falls through to the waves in the scene, and without a planner there the stage gets no
    // spawner from here.
    if (json && !json->waves.empty())
        return SetWaveSpawner(std::make_unique<JsonWaveSpawner>(sceneObjectContainer, maker, scanner, *json));

    const SceneObject* waves = scene().levelRoot->child(WaveRootName);
    auto* planner = waves ? waves->get<WavePlanner>() : nullptr;
    if (!planner) return;
    // Init has to run before the spawner asks for a wave, as it fills the pool that the random
    // ones are drawn from.
    planner->Init();
    SetWaveSpawner(std::make_unique<SceneWaveSpawner>(*planner, maker, scanner));
}

void LevelLoader::AddWaveSpawner(WaveDef def) {
    auto* scanner = playerObject->get<Controls::Scan::EnemyScanner>();
    SetWaveSpawner(std::make_unique<ConfigWaveSpawner>(std::move(def), maker, scanner));
}

void LevelLoader::SetWaveSpawner(std::unique_ptr<WaveSpawner> waveSpawner) {
    auto* runner = context().levelRunner;
    // The drop is cleared only once a spawner has accepted it, or it would be lost:
    // ConfigWaveSpawner refuses it, and so does a BaseWaveSpawner without waves. The spawner is
    // asked before the move below, which leaves waveSpawner null.
    if (runner && waveSpawner->DistributeDrop(runner->pendingLevelDrop)) runner->pendingLevelDrop.clear();
    gm.SetWaveSpawner(std::move(waveSpawner));
}

}  // namespace Korvath::Model::Levels
