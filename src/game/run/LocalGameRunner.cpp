/*
 * Drives a run from the chapter's start to its last stage. StartGame finds the chapter, fills the
 * shared scene objects, makes the hero and loads the first level; these steps lean on fields set
 * by the ones before, so their order matters. From then on the level runner's signals lead: a
 * completed stage is written into the scene data, a finished one brings the next level or
 * announces the chapter's end. The scene data belongs to the profile and holds progress and chosen
 * layouts, from which a saved run is resumed.
 */
#include "game/run/LocalGameRunner.h"

#include <algorithm>
#include <numeric>

#include "battle/damage/DamageNotifier.h"
#include "battle/skills/SkillDef.h"
#include "common/ArrayUtils.h"
#include "common/MobileLogger.h"
#include "common/ObjectPoolContainer.h"
#include "data/Cfg.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/ChapterDef.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/ChapterPassManager.h"
#include "game/run/ChapterPreloader.h"
#include "game/run/CinematicMode.h"
#include "game/run/GameContext.h"
#include "game/run/LocalGamePool.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneObjectContainer.h"
#include "protocol/Profile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Template.h"
#include "runtime/widgets/Localisation.h"
#include "scene/Vfx.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Client::Engine {

using namespace ::Korvath;
using Game::Config::ConfigRepository;
using Game::Config::Chapter::StageType;
using Game::Local::LocalLevelRunner;
using Game::Utils::IsCounted;
using Quorvane::Collections::ArrayUtils::toShortString;
using Quorvane::Logging::MobileLogger;
namespace Console = Runtime::Console;

// Defined here, where LocalGamePool and LocalLevelRunner are complete types, as their owning
// pointers need that to delete them.
LocalGameRunner::LocalGameRunner() = default;
LocalGameRunner::~LocalGameRunner() = default;

void LocalGameRunner::describe(Runtime::Fields& fields) { fields.ref("sceneObjectContainer", sceneObjectContainer); }

void LocalGameRunner::StartGame(const ::Korvath::Scene::ChapterStartParams& startParams) {
    Game::Local::ChapterPreloader::CheckLevels(*sceneObjectContainer->rootSceneObject);
    auto& resources = *GameRegister::Get<Resources::ResourceManager>();
    auto& profile = *GameRegister::Get<Model::UserProfile>();
    sceneData = profile.GetSceneData();
    InitChapterDef();
    sceneResource = &resources.GetSceneById(sceneData->sceneId);
    chapterParams = Game::Config::Chapter::ChapterParams::FromSceneResource(*sceneResource);
    // Has to happen before LoadFirstLevel, since each level's factors are worked out from
    // chapterParams.
    chapterParams.ApplySettings(
        resources.GetSandboxSettings(profile.GetCurrentChapter(), profile.GetChapterProgress()).get());
    chapterStartParams = startParams;
    InitSceneObjects();
    CreatePlayerObject();
    // Listeners get the scene data by mutable reference. What they change in it still counts for
    // the weapon and the first level, which are dealt with after them.
    GameRegister::Get<Game::Utils::ChapterPassManager>()->OnChapterStartOrRestore(*sceneData, *chapterDef,
                                                                                  chapterStartParams);
    InitHeroWeapon();
    LoadFirstLevel();
    sceneData->RememberStageTime(Runtime::Time::realTime(), true);
    // Comes last, so that onFrame leaves the level runner alone until the start has gone through.
    // An exception on the way leaves it unset.
    started = true;
}

void LocalGameRunner::InitChapterDef() {
    chapterDef = nullptr;
    const auto& chapterId = sceneObjectContainer->chapterId;
    // Success has set chapterDef and made localGamePool. Otherwise no pool of the chapter is made
    // here, and InitSceneObjects falls back on the scene's own.
    if (chapterId && LoadChapterDef(chapterId->id)) return;
    chapterDef = sceneObjectContainer->chapterDef.get();
    Console::warning("No json chapter id!!! Using stages from scene");
    if (chapterId) Console::warning("Loaded dynamic json chapter by string Id: " + chapterId->id);
    if (!chapterDef) throw Runtime::NullReferenceError("The scene has no chapter: neither a file nor one of its own.");
}

bool LocalGameRunner::LoadChapterDef(const std::string& id) {
    auto& repository = *GameRegister::Get<ConfigRepository>();
    const auto* def = repository.GetChapterDef(id);
    if (!def) {
        auto loaded = Game::Config::JsonChapterHelper::LoadChapterDef(id);
        if (!loaded) return false;
        repository.AddChapterDef(id, loaded);
        // Asked for again after adding, so that chapterDef points to the repository's entry and
        // not to the local one. The next run finds it there without loading.
        def = repository.GetChapterDef(id);
    }
    chapterDef = def;
    Console::warning("Loaded dynamic json chapter by string Id: " + id);
    localGamePool =
        std::make_unique<Game::Local::LocalGamePool>(*sceneObjectContainer->rootSceneObject, *def, repository);
    return true;
}

void LocalGameRunner::InitSceneObjects() {
    auto& container = *sceneObjectContainer;
    sceneObjects = GameRegister::Get<::Korvath::Scene::SceneObjects>();
    sceneObjects->rootSceneObject = container.rootSceneObject;
    sceneObjects->vfxPoolContainer = container.vfxPoolContainer;
    // The effects' pool is set up before Vfx is told of it.
    container.vfxPoolContainer->Init();
    Game::Scene::Vfx::SetPoolContainer(container.vfxPoolContainer.get());
    sceneObjects->objectPoolContainer = container.objectPoolContainer;
    container.objectPoolContainer->Init();
    // A chapter from a file gets pools made to its measure. A scene's own chapter uses the scene's
    // creature pool and has no mesh pool, so users of meshesPoolContainer must expect null.
    if (localGamePool) {
        localGamePool->Init(container.creaturesPoolContainer.get());
        sceneObjects->creaturesPoolContainer = &localGamePool->GetCreaturePool();
        sceneObjects->meshesPoolContainer = &localGamePool->GetMeshPool();
    } else {
        container.creaturesPoolContainer->Init();
        sceneObjects->creaturesPoolContainer = container.creaturesPoolContainer.get();
        sceneObjects->meshesPoolContainer = nullptr;
    }
    sceneObjects->cinematicModeSettings =
        container.rootSceneObject->get<Game::Config::Chapter::CinematicModeSettings>();
    // Called for usual scenes too, with null, which clears what the previous run had set.
    GameRegister::Get<Game::Scene::CinematicModeController>()->Init(sceneObjects->cinematicModeSettings.get());
}

// Needs sceneObjects, so InitSceneObjects must have run. A run without a hero record or template
// can't go on, hence the exceptions.
void LocalGameRunner::CreatePlayerObject() {
    const auto* hero = Model::HeroStructureEx::GetHeroResource(sceneData->hero);
    if (!hero) throw Runtime::NullReferenceError("The run has no hero with a design record.");
    const std::string path = "Prefabs/Hero/" + hero->template_;
    const Runtime::Template* figure = Runtime::Resources::objectTemplate(path);
    if (!figure) throw Runtime::NullReferenceError("The hero's template " + path + " is missing.");
    sceneObjects->playerObject = copy(*figure);
}

void LocalGameRunner::InitHeroWeapon() {
    const int32_t skillId = Model::HeroStructureEx::GetWeaponSkillId(sceneData->hero);
    const auto* def = GameRegister::Get<ConfigRepository>()->GetSkillDef(skillId);
    // Unlike a missing hero, a missing skill is only logged; the run goes on without the missile
    // pool.
    if (!def) {
        MobileLogger::logError(Runtime::format("There's no skill def for id {0}!", skillId), true);
        return;
    }
    if (def->missileDef) {
        const std::string& name = def->missileDef->templateName;
        auto& pools = *sceneObjectContainer->objectPoolContainer;
        // The pool goes by the bare name and its template by the path: "Arrow" is made from
        // "Prefabs/Missiles/Arrow". A pool that the scene already has is kept as it is.
        if (!pools.HasPool(name)) pools.CreatePool("Prefabs/Missiles/" + name, 32);
    }
    if (Game::Config::Cfg::GetBool(def->customParams, "addPierce"))
        sceneData->equipAbilities.push_back(Model::Abilities::AbilityType::Pierce);
}

void LocalGameRunner::LoadFirstLevel() {
    levelRunner = std::make_unique<LocalLevelRunner>(*sceneObjectContainer);
    // Connected before any level is loaded, so that no signal of the first one is missed.
    levelRunner->onStageLoaded.add({this, &LocalGameRunner::OnStageLoaded});
    levelRunner->onStageCompleted.add({this, &LocalGameRunner::OnStageCompleted});
    levelRunner->onStageFinished.add({this, &LocalGameRunner::OnStageFinished});
    resumeFromSavePoint = chapterStartParams.resumeFromSavePoint;
    // Progress counts completed stages, so a save with progress 4 brings back stage 4, already
    // won, and not stage 5.
    if (resumeFromSavePoint) {
        ResumeLevel(sceneData->stageProgress);
        return;
    }
    sceneData->isTutorialRun = chapterStartParams.startFromTutorial;
    LoadLevel(sceneData->stageProgress, chapterStartParams.startFromTutorial);
}

// The old level goes first. The range has to be chosen before the layout, because ChooseLayout
// reads the range's levels.
void LocalGameRunner::LoadLevel(int32_t stage, bool isTutorial) {
    UnloadLevel();
    ChooseStagesDef(stage, isTutorial);
    const int32_t layout = ChooseLayout(stage);
    curCharacterStageLevel = curChapterStagesDef->Levels()[layout].get();
    // ChooseLayout has just cut the list to stage - 1 entries, so this one lands at the index that
    // belongs to the stage.
    sceneData->passedLayouts.push_back(layout);
    // The factors go by progress, not by the stage's number: going on to stage 5 with progress 4
    // uses the curves' values for 4.
    StartLevel(stage, LevelParams::FromProgress(sceneData->stageProgress, chapterParams));
}

// The stage that was won last: empty, with its door open.
void LocalGameRunner::ResumeLevel(int32_t stage) {
    // The range is looked up in the chapter directly; a tutorial's range isn't considered. No
    // layout is added either, as the stage already has its entry.
    curChapterStagesDef = chapterDef->GetChapterStagesDef(stage);
    if (!curChapterStagesDef) throw Runtime::KeyNotFoundError(Runtime::format("The chapter has no stage {0}.", stage));
    curCharacterStageLevel = curChapterStagesDef->Levels()[SavedLayout(stage)].get();
    auto levelParams = LevelParams::FromProgress(sceneData->stageProgress, chapterParams);
    levelParams.resumeFromSavePoint = true;
    StartLevel(stage, levelParams);
}

void LocalGameRunner::StartLevel(int32_t stage, LevelParams levelParams) {
    // In spite of its name, prevLevelObject is the level now being entered. UnloadLevel removes it
    // when the next one is due.
    prevLevelObject = curCharacterStageLevel->CreateLevelObject(*sceneObjects->rootSceneObject);
    curStage = stage;
    // -1 stands for no further stage; the nameplate and OnStageFinished both go by it.
    nextStage = chapterDef->StageExists(stage + 1) ? stage + 1 : -1;
    const auto* nextRange = chapterDef->GetChapterStagesDef(nextStage);
    const bool isNextLevelBoss = nextRange && nextRange->StageType() == StageType::Boss;
    // Comes before the log line, so that the log shows the factors the level really gets.
    AdjustLevelParamsForBoostedStart(levelParams);
    Console::warning(levelParams.ToString());
    levelRunner->StartLevelLoad(*prevLevelObject, *chapterDef, *curCharacterStageLevel, GetLevelNameplate(nextStage),
                                isNextLevelBoss, levelParams, *curChapterStagesDef);
}

// Everything that was taken goes back to its pool before the level goes.
void LocalGameRunner::UnloadLevel() {
    GameRegister::Get<Damage::DamageNotifier>()->HideAll();
    // Before the first level there is nothing to give back or destroy.
    if (!prevLevelObject) return;
    sceneObjects->vfxPoolContainer->ReturnAll();
    sceneObjects->objectPoolContainer->ReturnAll();
    if (localGamePool) localGamePool->GetMeshPool().ReturnAll();
    prevLevelObject->setActive(false);
    prevLevelObject->destroy();
}

void LocalGameRunner::ChooseStagesDef(int32_t stage, bool isTutorial) {
    // The current range stays as long as it has the stage. A tutorial thus plays its own stages to
    // the end, and the chapter's range takes over at the first stage the tutorial lacks.
    if (curChapterStagesDef && curChapterStagesDef->StageExists(stage)) return;
    // A tutorial can only be picked while no range is set, which means for the run's first level.
    // If the hero has none, or it is empty or lacks the stage, the chapter's range is used.
    if (isTutorial && !curChapterStagesDef) {
        const auto* tutorial =
            chapterDef->GetTutorialDef(GameRegister::Get<Model::UserProfile>()->GetHeroResource()->id);
        if (tutorial && !tutorial->Levels().empty() && tutorial->StageExists(stage)) {
            curChapterStagesDef = tutorial;
            return;
        }
    }
    curChapterStagesDef = chapterDef->GetChapterStagesDef(stage);
    if (!curChapterStagesDef) throw Runtime::KeyNotFoundError(Runtime::format("The chapter has no stage {0}.", stage));
}

// A range gives each of its levels once before any comes again. Entry k of the passed layouts belongs to stage k + 1.
int32_t LocalGameRunner::ChooseLayout(int32_t stage) {
    const int32_t count = static_cast<int32_t>(curChapterStagesDef->Levels().size());
    // Checked first, because the choice below would have nothing to fall back on.
    if (count == 0) throw Runtime::IndexRangeError(Runtime::format("Stage {0} has no levels.", stage));
    auto& passed = sceneData->passedLayouts;
    // Cuts or pads the list to the stages before this one. At stage 3, [2] becomes [2, -1]; -1
    // matches no level and so rules none out. At stage 1 the list is emptied, which drops the
    // layout of an opening stage 0.
    passed.resize(static_cast<size_t>(std::max(stage - 1, 0)), -1);

    std::vector<int32_t> all(static_cast<size_t>(count));
    std::iota(all.begin(), all.end(), 0);
    auto available = all;
    // Say a range has stages 5 to 8 and three levels, and stages 5 and 6 used 1 and 0. Stage 7 is
    // left with 2. Stages outside the range don't matter, since their indices refer to other
    // levels.
    for (int32_t earlier = 1; earlier < stage; ++earlier)
        if (curChapterStagesDef->StageExists(earlier)) std::erase(available, passed[static_cast<size_t>(earlier - 1)]);
    // Stage 8 in that example finds nothing left and chooses from all three again. So does each
    // later stage of the range, which means that levels may then repeat in any order.
    if (available.empty()) available = all;
    // Without random order the first one left is taken, the lowest index: with 0 used out of
    // three, that is level 1.
    const int32_t pick =
        curChapterStagesDef->IsRandomOrder() ? Runtime::Random::whole(0, static_cast<int32_t>(available.size())) : 0;
    return available[static_cast<size_t>(pick)];
}

int32_t LocalGameRunner::SavedLayout(int32_t stage) const {
    const auto& passed = sceneData->passedLayouts;
    const int32_t count = static_cast<int32_t>(curChapterStagesDef->Levels().size());
    // The last entry is the resumed stage's own, because LoadLevel adds one for each level it
    // starts. An empty list gives -1 and is treated like any other index out of range.
    const int32_t index = passed.empty() ? -1 : passed.back();
    if (index >= 0 && index < count) return index;
    const std::string text =
        Runtime::format(
            "Invalid prefab index {0} in save point, while def for stage {1} has only {2} prefabs. "
            "Using last index of this array\n",
            index, stage, count) +
        "passedLevelIds=" + toShortString(sceneData->passedLevelsId, 100) +
        "\npassedLayouts=" + toShortString(passed, 100);
    Korvath::Utils::DebugUtils::reportBug("LocalGameRunner.ResumeLevel index corrected", text, true);
    MobileLogger::logError(text, true);
    // A saved index of 5 in a range of three levels becomes 2, so the player can go on with the
    // run even though the level differs.
    return count - 1;
}

std::string LocalGameRunner::GetLevelNameplate(int32_t next) const {
    if (next == -1) return Runtime::Localisation::translate("LastDoor");
    // No number on the way out of an opening stage, nor on a door that leads to stage 1.
    if (!IsCounted(*curChapterStagesDef) || next == 1) return "";
    // Shows the stage being left: the door from stage 4 to stage 5 says "4".
    return std::to_string(next - 1);
}

void LocalGameRunner::AdjustLevelParamsForBoostedStart(LevelParams& levelParams) const {
    // Applies to the first chapter alone, and only with the boosted start switched on.
    if (sceneResource->chapterNumber != 1 || !Settings::GameSettings::GameStartBoosted) return;
    // A factor of 1.25 becomes (1.25 - 0.1) * 0.9 = 1.035, and 0.828 for a boss after the next
    // line.
    levelParams.enemyHpModifier = (levelParams.enemyHpModifier - 0.1f) * 0.9f;
    if (curChapterStagesDef->StageType() == StageType::Boss) levelParams.enemyHpModifier *= 0.8f;
}

void LocalGameRunner::OnStageLoaded() {
    // Raised for start and tutorial stages; a counted stage loads without this event.
    if (!IsCounted(*curChapterStagesDef)) GameRegister::Get<Game::RunEvents>()->OnOpeningLoaded.raise();
}

void LocalGameRunner::OnStageCompleted() {
    // A resumed stage was booked when it was first won. Going on here would raise the progress and
    // tell the listeners a second time.
    if (resumeFromSavePoint) return;
    // Opening stages leave progress and the list of passed levels alone, but their time is taken
    // and the listeners still hear of them.
    if (IsCounted(*curChapterStagesDef)) {
        ++sceneData->stageProgress;
        sceneData->passedLevelsId.push_back(static_cast<int16_t>(curStage));
    }
    const float duration = sceneData->RememberStageTime(Runtime::Time::realTime(), false);
    // The progress passed on is the new one, already raised for this stage.
    GameRegister::Get<Game::Utils::ChapterPassManager>()->OnStageCleared(
        *curChapterStagesDef, sceneData->stageProgress, prevLevelObject ? prevLevelObject->name() : "", duration);
    // Raised after the scene data and the listeners are up to date, so subscribers can rely on
    // both.
    GameRegister::Get<Game::RunEvents>()->OnStageCompleted.raise();
}

void LocalGameRunner::OnStageFinished() {
    const auto& events = *GameRegister::Get<Game::RunEvents>();
    // Subscribers are told whether this was a resumed stage, so the flag may only be cleared after
    // the event. It must be cleared before the next level, or OnStageCompleted would skip that one
    // too.
    events.OnStageFinished.raise(resumeFromSavePoint);
    resumeFromSavePoint = false;
    if (nextStage != -1) return LoadLevel(nextStage, false);
    // The save point stays until the results have stored the run.
    events.OnChapterDone.raise(sceneResource->chapterNumber);
}

Controls::NavMeshInputHandler* LocalGameRunner::GetInputHandler() const {
    // Null before the first level is loaded and after the runner is destroyed.
    return levelRunner ? levelRunner->GetInputHandler() : nullptr;
}

void LocalGameRunner::onFrame() {
    if (started && levelRunner) levelRunner->Update();
}

void LocalGameRunner::onDestroyed() {
    // The level runner ends first, while the context and the effects' pool are still in place.
    levelRunner.reset();
    GameRegister::Get<Game::GameContext>()->Clear();
    // Takes back the plain pointer that InitSceneObjects gave to Vfx, so that it doesn't outlast
    // the scene's container.
    Game::Scene::Vfx::SetPoolContainer(nullptr);
}

}  // namespace Client::Engine

template struct Runtime::Registered<Client::Engine::LocalGameRunner>;
