/*
 * Builds a stage, steps it and ends it, then makes room for the next. StartLevelLoad sets up the
 * level geometry, a fresh Stage and the shared GameContext at once, but leaves a pending flag;
 * LoadLevel later brings in the hero and the controls. From then on Update steps the game master
 * until a win opens the gateway. The hero's entry marks the stage, and a posted task shuts it down
 * and raises onStageFinished, from which the next StartLevelLoad may come. The player object, the
 * pools and the scene objects are shared by the stages, so Shutdown has to give them back before
 * another stage uses them.
 */
#include "game/run/LocalLevelRunner.h"

#include <algorithm>

#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/ObjectLocator.h"
#include "battle/levels/LevelLoader.h"
#include "common/EngineUtils.h"
#include "common/Metric.h"
#include "common/ObjectPoolContainerEx.h"
#include "common/Wait.h"
#include "game/config/ConfigRepository.h"
#include "game/config/IChapterDef.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/EventInteraction.h"
#include "game/run/GameContext.h"
#include "game/run/GameRandomizer.h"
#include "game/run/LevelScript.h"
#include "game/run/PickupMaker.h"
#include "game/run/PickupResolver.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "game/run/TerrainBaker.h"
#include "runtime/base/Console.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Graphic.h"
#include "scene/BorderAligner.h"
#include "scene/GameMaster.h"
#include "scene/Gateway.h"
#include "scene/HeroBehaviour.h"
#include "scene/controls/GuiControls.h"
#include "scene/controls/KeyboardControls.h"
#include "scene/controls/NavMeshInputHandler.h"
#include "scene/controls/PlayerCamera.h"
#include "scene/makers/CreatureData.h"
#include "scene/makers/MeshMaker.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/UIManager.h"

namespace Korvath::Game::Local {

using Config::Chapter::MeshInfo;
using Config::Chapter::Json::JsonChapterDef;
using Runtime::SceneObject;

namespace {

constexpr float TILE_SIZE = 1;
constexpr float PAUSED = 0.00001f;  // frames below it don't step the world
constexpr int32_t PLAYER = 1;

// As it is seen by who comes in below, also when he goes on with a run and begins at the door.
void ShowRoom(float entrance) {
    const auto* camera = Runtime::Camera::main();
    auto* follower = camera ? camera->object().get<Controls::PlayerCamera>() : nullptr;
    if (follower) follower->ShowFrom(entrance);
}

}  // namespace

// All of one stage. It is freed as a whole, one stage later: until the next hero stands, the old one is asked for.
struct LocalLevelRunner::Stage {
    // The fields are built in the order of their declaration, not of this list: game and
    // eventKeeper must stand before gameMaster, and levelParams and worldScene before maker. The
    // argument is called params so that levelParams below means the stage's own copy, which lasts
    // as long as the maker and the resolver that get it.
    Stage(const LevelParams& params, ::Korvath::Utils::IObjectPoolContainer& creatures, SceneObject& playerObject)
        : levelParams(params),
          gameMaster(game, eventKeeper, GameFps),
          interpolator(GameFps),
          locator(game),
          maker(game, worldScene, levelParams, creatures),
          pickupResolver(playerObject, levelParams) {}

    const LevelParams levelParams;
    Drund::KorvathGame game;
    ::Client::Engine::Local::LocalClientEventKeeper eventKeeper{PLAYER};
    ::Client::Engine::Core::GameMaster gameMaster;
    ::Client::Engine::WorldScene worldScene;
    ::Client::Engine::GameInterpolator interpolator;
    Model::Levels::ObjectLocator locator;
    Scene::SceneObjectMaker maker;
    PickupResolver pickupResolver;
    Runtime::Ref<LevelScript::AbstractLevelScript> levelScript;
    std::unique_ptr<::Client::Controls::NavMeshInputHandler> inputHandler;
    Runtime::Subscription statusChanged;
    bool atExit = false;  // the hero stands in the open door
    // Set once by Shutdown. It turns a second Shutdown into nothing and keeps the delayed loot
    // collection off a stage that has ended but isn't freed yet.
    bool over = false;
};

// SceneObjects and the UIManager must be registered before this runs, as both are dereferenced
// here. The window subscription belongs to the runner, not to a stage, so pausing works across
// stages.
LocalLevelRunner::LocalLevelRunner(Korvath::Scene::SceneObjectContainer& container)
    : sceneObjectContainer(container),
      sceneObjects(*GameRegister::Get<Korvath::Scene::SceneObjects>()),
      borderAligner(std::make_unique<GUI::Scene::BorderAligner>(container)),
      windows(GameRegister::Get<GUI::Common::UIManager>()->OnWindowToggle.connect(
          {this, &LocalLevelRunner::OnWindowToggle})) {}

// Stands here because the header only declares BorderAligner and GameRandomizer, and their
// unique_ptrs need the complete types.
LocalLevelRunner::~LocalLevelRunner() = default;

// The order matters: InitLevelObjects reads the definitions and the randomizer, InitGameSystems
// hands the new level's scene objects to its script, and InitGameContext publishes the stage just
// made.
void LocalLevelRunner::StartLevelLoad(SceneObject& level, const Config::IChapterDef& chapter,
                                      const Config::Chapter::IChapterStageLevel& theLevel, const std::string& label,
                                      bool isNextLevelBoss, const LevelParams& levelParams,
                                      const Config::IChapterStagesDef& range) {
    chapterDef = &chapter;
    stagesDef = &range;
    stageLevel = &theLevel;
    if (const auto* json = dynamic_cast<const JsonChapterDef*>(&chapter))
        gameRandomizer = std::make_unique<GameRandomizer>(*GameRegister::Get<Config::ConfigRepository>(), *json);
    InitLevelObjects(level, label, isNextLevelBoss);
    InitGameSystems(level, levelParams);
    InitGameContext();
    // Loading waits for Update, so the caller gets control back before onStageLoaded is raised.
    // When the call comes out of LeaveStage, LeaveSoon loads right after it instead.
    pendingLoading = true;
}

void LocalLevelRunner::InitLevelObjects(SceneObject& level, const std::string& label, bool isNextLevelBoss) {
    sceneObjectContainer.gateway->Close();
    sceneObjects.levelRoot = level;
    level.setActive(true);

    const auto metric = ::Korvath::Utils::Metric::Start("mesh build");
    SceneObject* surface = level.child("NavMeshSurface");
    if (!surface) throw Runtime::NullReferenceError("The level " + level.name() + " has no child NavMeshSurface.");
    if (sceneObjects.meshesPoolContainer) SpawnMeshes(*surface);
    const SceneObject* ground = surface->child("walkSurface");
    auto* walkSurface = ground ? ground->get<Runtime::BoxCollider>() : nullptr;
    if (!walkSurface) throw Runtime::NullReferenceError("The level " + level.name() + " has no box walkSurface.");
    // Comes after the meshes are spawned and before navigation is built and the tiles are counted,
    // as both of these work on the final area.
    stageLevel->ResizeWalkArea(*chapterDef, *stagesDef, *walkSurface);
    Runtime::Navigation::build(*surface);
    metric.Stop();
    sceneObjects.walkArea = walkSurface;

    FindTiles(*surface, *walkSurface);
    if (auto* baker = sceneObjects.rootSceneObject->below<Korvath::Scene::TerrainBaker>()) baker->Bake(*surface);

    Runtime::Text& text = *sceneObjectContainer.levelText;
    // The sign speaks of the stage behind the door. With label "7" and no boss next it reads 7;
    // with a boss next the text is emptied, the text's grandparent is hidden and the arch, if
    // there is one, is shown instead.
    text.setText(isNextLevelBoss ? "" : label);
    text.object().parent()->parent()->setActive(!isNextLevelBoss);
    if (sceneObjectContainer.bossArch) sceneObjectContainer.bossArch->setActive(isNextLevelBoss);

    const SceneObject* points = level.child("SpawnPoints");
    if (points && !points->children().empty())
        sceneObjects.spawnPoints.assign(points->children().begin(), points->children().end());
}

// A piece that can't be placed is left out alone.
void LocalLevelRunner::SpawnMeshes(SceneObject& surface) {
    const Scene::MeshMaker maker(sceneObjectContainer, *gameRandomizer, *sceneObjects.meshesPoolContainer);
    const auto spawnBelow = [&](SceneObject* parent) {
        // The parent is captured by value because the returned callback outlives the argument of
        // spawnBelow; the maker outlives both iterations and can go by reference.
        return [&maker, parent](const MeshInfo& placed) {
            // The catch sits inside the callback, so the iteration goes on with the next piece
            // after a failure.
            try {
                maker.SpawnMesh(placed, *parent);
            } catch (const std::exception& error) {
                Runtime::Console::exception(error);
                ::Korvath::Utils::DebugUtils::reportBug(error, false);
            }
        };
    };
    stageLevel->IterateMeshes(spawnBelow(&surface));
    if (SceneObject* walkable = surface.child("WalkableMeshes"))
        stageLevel->IterateWalkableMeshes(spawnBelow(walkable));
}

void LocalLevelRunner::FindTiles(const SceneObject& surface, const Runtime::BoxCollider& walkSurface) {
    std::vector<const Runtime::BoxCollider*> obstacles;
    // The walk surface lies below this surface too and would block each of its own tiles. Its name
    // "walkSurface" contains "Surface", so it is passed over, while a box named "Rock" counts as
    // an obstacle. The match is case-sensitive.
    for (const auto* box : surface.allBelow<Runtime::BoxCollider>())
        if (box->object().name().find("Surface") == std::string::npos) obstacles.push_back(box);
    using Quorvane::Utils::EngineUtils::GetFreeTilesOnColliderSurface;
    freeTiles = GetFreeTilesOnColliderSurface(walkSurface, obstacles, TILE_SIZE);
    // The same grid without obstacles. GetAllTiles takes its first and last entries as opposite
    // corners, so the order must not be changed.
    allTiles = GetFreeTilesOnColliderSurface(walkSurface, {}, TILE_SIZE);
}

void LocalLevelRunner::InitGameSystems(SceneObject& level, const LevelParams& levelParams) {
    // Keeps the old stage alive, because the context's playerHero still points to its hero until
    // LoadLevel sets the new one.
    previous = std::move(stage);
    stage = std::make_shared<Stage>(levelParams, *sceneObjects.creaturesPoolContainer, *sceneObjects.playerObject);
    stage->levelScript = level.get<LevelScript::AbstractLevelScript>();
    if (stage->levelScript) stage->levelScript->Init(stage->game, sceneObjects, stage->maker);
    stage->statusChanged =
        stage->gameMaster.StatusChanged.connect([this](GameStatus status) { OnGameStatusChanged(status); });
}

// The context gets plain pointers into the current Stage, so they must be replaced before that
// Stage is freed. playerHero is left out here, as the new hero isn't loaded yet. The signal comes
// last, so its listeners see the whole new set.
void LocalLevelRunner::InitGameContext() {
    auto& context = *GameRegister::Get<GameContext>();
    context.currentGame = &stage->game;
    context.levelRunner = this;
    context.worldScene = &stage->worldScene;
    context.objectLocator = &stage->locator;
    context.gameMaster = &stage->gameMaster;
    context.playerObject = sceneObjects.playerObject;
    context.maker = &stage->maker;
    context.pickupResolver = &stage->pickupResolver;
    context.levelParams = &stage->levelParams;
    context.OnReinitialized.raise();
}

void LocalLevelRunner::Update() {
    if (!stage) return;
    // Asked before the pause check, so a stage begun while time stands still is loaded all the
    // same.
    if (pendingLoading) return LoadLevel();
    if (Runtime::Time::delta() < PAUSED) return;
    // While something detains the hero, the frame falls through and the world is stepped on, which
    // gives a heart or a waiting character the time to reach him.
    if (stage->atExit && !IsDetained()) return LeaveSoon();
    if (stage->levelScript) stage->levelScript->BeforeGameStep();
    stage->gameMaster.TryStep();
}

void LocalLevelRunner::LoadLevel() {
    // Cleared first, so that an exception below doesn't make Update try the load again each frame.
    pendingLoading = false;
    Model::Levels::LevelLoader loader(sceneObjectContainer, stage->gameMaster, gameRandomizer.get());
    loader.LoadFromCurrentScene(stage->levelParams.resumeFromSavePoint);
    borderAligner->Align(*sceneObjects.walkArea);
    ShowRoom(loader.GetPlayerPosition(Model::Levels::LevelLoader::PlayerAlignment::Bottom).z);

    SceneObject& player = *sceneObjects.playerObject;
    auto& view = *player.get<::Client::Engine::HeroBehaviour>();
    stage->inputHandler = std::make_unique<::Client::Controls::NavMeshInputHandler>(view);
    player.add<::Client::Controls::GuiControls>().Init(*stage->inputHandler);
    player.add<::Client::Controls::KeyboardControls>().Init(*stage->inputHandler);

    GameRegister::Get<GameContext>()->playerHero = view.GetHero();
    // Only now may the old stage go: the context names the new hero. Freed any earlier, it would
    // leave playerHero pointing to a dead one. Listeners of onStageLoaded then find the new hero
    // in place.
    previous.reset();
    onStageLoaded.raise();
}

// Other statuses need nothing here. A loss only raises the signal and doesn't shut the stage down,
// so that Revive can go on with it.
void LocalLevelRunner::OnGameStatusChanged(GameStatus status) {
    if (status == GameStatus::Win) OnGameWon();
    if (status == GameStatus::Lose) GameRegister::Get<RunEvents>()->OnHeroLost.raise();
}

void LocalLevelRunner::OnGameWon() {
    ::Korvath::Utils::Wait::ForSeconds(CollectionDelay, [won = std::weak_ptr(stage)] {
        // The hero may leave within the delay. The weak pointer doesn't keep the stage alive for
        // this, and the flag covers a stage that is shut down but still held as previous.
        const auto theStage = won.lock();
        if (theStage && !theStage->over) theStage->maker.pickupMaker()->CollectAll();
    });
    // Dropped before the door opens, so the loot exists by the time the hero can leave and
    // LeaveStage consumes what lies about.
    CreatePendingLoot();
    auto& gateway = *sceneObjectContainer.gateway;
    // A further win in the same stage finds the door open and neither connects nor announces it
    // twice.
    if (!gateway.isOpened()) {
        gateway.Open();
        entered = gateway.Entered.connect([this] { stage->atExit = true; });
        onStageCompleted.raise();
        Runtime::Audio::playAt("LevelDoor", gateway.object());
        // A stage resumed from a save point still completes and opens its door, but isn't
        // announced as won.
        if (!stage->levelParams.resumeFromSavePoint) GameRegister::Get<RunEvents>()->OnStageWon.raise();
    }
}

void LocalLevelRunner::CreatePendingLoot() {
    const auto* hero = GameRegister::Get<GameContext>()->playerHero;
    const Runtime::Vector3 place = hero ? Runtime::Vector3(hero->pos) : Runtime::Vector3::ZERO;
    for (const auto& item : pendingLevelDrop) stage->maker.pickupMaker()->CreateLoot(place, item);
    // Emptied, so a repeated win drops nothing twice and nothing is carried into the next stage.
    pendingLevelDrop.clear();
}

// Whoever leans on the door when it opens is through it at once. First he meets who waits there for him. Who falls in
// that moment has lost, unless a heart still reaches him.
bool LocalLevelRunner::IsDetained() const {
    if (const auto* hero = stage->game.mainPlayer; hero && (!hero->active || hero->hp.value < 1)) return true;
    // The task posted by LeaveSoon runs outside Update's pause check, so the menu has to be asked
    // for here too.
    if (GameRegister::Get<GUI::Common::UIManager>()->IsGamePausingMenuActive()) return true;
    return std::ranges::any_of(sceneObjects.levelRoot->allBelow<Scene::Interactions::EventInteraction>(),
                               [](const auto* character) { return character->IsDue(); });
}

// Ahead of the next frame's starts: whoever lives in the next room has begun to live when it is first seen.
void LocalLevelRunner::LeaveSoon() {
    Runtime::post([this, left = std::weak_ptr(stage)] {
        // Things may have changed since the post, so all is asked again. Several frames may also
        // post before the first task runs; once that one has left, atExit is false and the others
        // do nothing.
        if (left.expired() || !stage->atExit || IsDetained()) return;
        LeaveStage();
        // Set if a listener of onStageFinished has started the next stage, which is then loaded at
        // once and not in the next Update.
        if (pendingLoading) LoadLevel();
    });
}

void LocalLevelRunner::LeaveStage() {
    // Must come before Shutdown, which resets the player object and returns the pooled objects.
    // The signal comes after it, since a listener may replace the stage.
    stage->maker.pickupMaker()->ConsumeAll();
    Shutdown();
    onStageFinished.raise();
}

void LocalLevelRunner::Revive() {
    sceneObjects.playerObject->get<::Client::Engine::HeroBehaviour>()->Revive();
    stage->gameMaster.ChangeStatus(GameStatus::Active);
}

void LocalLevelRunner::Shutdown() {
    if (!stage || stage->over) return;
    stage->over = true;
    // Drops a load that hasn't run yet. In that case there is no input handler, hence the check
    // further down.
    pendingLoading = false;
    // The door's callback looks up the stage when it is called; left connected, it would mark the
    // next stage as left.
    entered.end();
    stage->atExit = false;
    // Ended before the change to Inactive, so the runner doesn't hear of its own shutdown.
    stage->statusChanged.end();
    stage->gameMaster.ChangeStatus(GameStatus::Inactive);
    if (stage->inputHandler) stage->inputHandler->OnStop();
    stage->maker.ResetPlayerObject(*sceneObjects.playerObject);
    stage->maker.ReturnPoolObjects();
}

void LocalLevelRunner::OnWindowToggle(GUI::Common::BaseUIWindow& window, bool) {
    // The manager is asked instead of the flag, so closing one such window doesn't resume time
    // while the manager still reports a pausing menu.
    if (dynamic_cast<GUI::Common::GamePausingUIWindow*>(&window))
        SetPaused(GameRegister::Get<GUI::Common::UIManager>()->IsGamePausingMenuActive());
}

void LocalLevelRunner::SetPaused(bool paused) { Runtime::Time::setScale(paused ? 0 : 1); }

void LocalLevelRunner::SetControlsActive(bool active) {
    if (stage && stage->inputHandler) stage->inputHandler->SetActive(active);
}

std::vector<const Model::Agents::CreatureDef*> LocalLevelRunner::GetAllCreaturesOnLevel() const {
    std::vector<const Model::Agents::CreatureDef*> found;
    // "Creatures" is read only if "Waves" is missing or yields nothing. Duplicates stay: three
    // entries, two with the same id, give three definitions.
    for (const char* group : {"Waves", "Creatures"}) {
        const SceneObject* root = sceneObjects.levelRoot ? sceneObjects.levelRoot->child(group) : nullptr;
        if (!root) continue;
        for (const auto* data : root->allBelow<Behaviours::CreatureData>(true))
            found.push_back(GameRegister::Get<Config::ConfigRepository>()->GetCreatureDef(data->id));
        if (!found.empty()) break;
    }
    return found;
}

bool LocalLevelRunner::LevelExists(int32_t number) const {
    // Number 3 looks for a direct child named "Level3" of the scene's root.
    return sceneObjects.rootSceneObject && sceneObjects.rootSceneObject->child("Level" + std::to_string(number));
}

LocalLevelRunner::Tiles LocalLevelRunner::GetAllTiles(int32_t borderOffset) const {
    if (allTiles.empty()) return {};
    const auto offset = static_cast<float>(borderOffset);
    // Relies on the order from the largest x and z to the smallest. With tiles from 0.5 to 9.5 on
    // both axes, an offset of 2 keeps 2.5 to 7.5, so 36 of 100; an offset of 5 keeps none. The
    // height plays no part.
    const Runtime::Vector3 most = allTiles.front(), least = allTiles.back();
    Tiles inner;
    std::ranges::copy_if(allTiles, std::back_inserter(inner), [&](Runtime::Vector3 tile) {
        return tile.x >= least.x + offset && tile.x <= most.x - offset && tile.z >= least.z + offset &&
               tile.z <= most.z - offset;
    });
    return inner;
}

Runtime::BoxCollider* LocalLevelRunner::ExitCollider() const { return sceneObjectContainer.gateway->ExitCollider(); }
Runtime::BoxCollider* LocalLevelRunner::WalkSurface() const { return sceneObjects.walkArea.get(); }
::Client::Controls::NavMeshInputHandler* LocalLevelRunner::GetInputHandler() const {
    // Null before the first stage, and also between StartLevelLoad and LoadLevel, which makes the
    // handler.
    return stage ? stage->inputHandler.get() : nullptr;
}

const LevelParams& LocalLevelRunner::levelParams() const {
    // Static, so the reference stays valid when there is no stage yet. A reference into a stage is
    // good only until that stage is freed, so don't keep it across stages.
    static const LevelParams unchanged;
    return stage ? stage->levelParams : unchanged;
}

}  // namespace Korvath::Game::Local
