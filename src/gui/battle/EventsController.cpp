/*
 * Decides which characters come to the exit during a run and leads the hero's meetings with them.
 * Init connects it to the start of a run, the loading of a scene and the winning of a stage. A
 * loaded scene may begin with the first choice of an ability, and a won stage may bring a fortune
 * wheel or a merchant. A meeting calls one of the Start methods, which keeps the character and
 * opens its popup, and FinishEvent disposes of him. There is room for one character in
 * `interaction`, so events follow one another.
 */
#include "gui/battle/EventsController.h"

#include <algorithm>
#include <utility>

#include "data/Enums.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/run/MerchantController.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/IChapterDef.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/EventInteraction.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneLoader.h"
#include "gui/battle/AngelEventPopup.h"
#include "gui/battle/BattleUI.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/MerchantEventPopup.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "network/NetworkMonitor.h"
#include "protocol/Profile.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/SceneObject.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

namespace Korvath::Game::Player {

using Config::Chapter::StageType;
using Settings::GameSettings;

namespace {

// When the trainer comes: GameSettings::WhenToSpawnTrainerNPC.
constexpr int AFTER_FIRST_PICK = 0, AFTER_ANGEL = 1;

constexpr auto AngelDefaultAbility = Model::Abilities::AbilityType::Heal;

bool IsServerReachable() { return GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable(); }

}  // namespace

EventsController::EventsController()
    : abilitiesController(GameRegister::Get<AdventureAbilitiesController>()),
      resManager(GameRegister::Get<Resources::ResourceManager>()),
      gameContext(GameRegister::Get<GameContext>()),
      profile(GameRegister::Get<Model::UserProfile>()),
      merchantController(GameRegister::Get<Network::Controllers::MerchantController>()) {}

void EventsController::Init(GUI::Scene::SceneMenu& menu) {
    sceneMenu = menu;
    auto& loader = *GameRegister::Get<Korvath::Scene::SceneLoader>();
    loader.OnGameStarted.add([this](bool isResume) { OnNewGameStart(isResume); });
    loader.OnLoadFinished.add([this] { OnSceneLoaded(); });
    GameRegister::Get<Utils::ChapterPassManager>()->AddListener(this);
    GameRegister::Get<RunEvents>()->OnStageWon.add({this, &EventsController::SpawnNpcOnWin});
}

void EventsController::OnNewGameStart(bool isResume) {
    Reset();
    // A resumed run never gets the first pick from here, even on a start stage.
    isFirstPickDue = !isResume && gameContext->levelRunner->currentChapterStagesDef()->IsMatchType(StageType::Start);
    // Kept in the run's data besides the flag, so a choice still owed can be found by
    // CheckAbilitiesToPick when the run goes on.
    if (isFirstPickDue) profile->GetSceneData()->choicesOwed = 1;
}

void EventsController::Reset() {
    currentMerchantIx = 0;
    // No stage has this number, so the first wheel of a run passes the check in SpawnFortuneWheel.
    lastWheelSpawnStage = -1;
}

void EventsController::OnSceneLoaded() {
    if (!gameContext->levelRunner) return;  // it's the menu
    auto& levels = *GameRegister::Get<AdventureLevelUpController>();
    if (!isFirstPickDue) return levels.CheckAbilitiesToPick();  // a run that goes on may owe some
    sceneMenu->newAbilityWindow->Show(
        -1,
        [this](AbilityType ability) {
            // Both callbacks settle the pick, whichever comes first; the flag keeps the second
            // from lowering the count again.
            SettleFirstPick();
            sceneMenu->battleUI->ShowAbility(ability);
        },
        [this, &levels] {
            SettleFirstPick();  // who closes it without a choice has none
            if (GameSettings::WhenToSpawnTrainerNPC == AFTER_FIRST_PICK) SpawnTrainer(0);
            // Comes after the settling, or the first pick would still count as owed here.
            levels.CheckAbilitiesToPick();
        });
}

void EventsController::SettleFirstPick() {
    // The exchange clears the flag and tells whether it was set, so choicesOwed goes down once at
    // most.
    if (std::exchange(isFirstPickDue, false)) --profile->GetSceneData()->choicesOwed;
}

void EventsController::OnChapterStarted(Model::SceneData& sceneData, const Config::IChapterDef& chapterDef,
                                        const Korvath::Scene::ChapterStartParams&) {
    // A new chapter gets its merchants made here, while a resumed one prepares them from the data
    // it already has.
    merchantController->GenerateMerchantsOnChapter(sceneData, chapterDef);
}

void EventsController::OnChapterResumed(int32_t, const Config::IChapterDef&) {
    merchantController->PrepareAvailableMerchants(*profile->GetSceneData());
}

void EventsController::SpawnNpcOnWin() {
    const auto& run = *profile->GetSceneData();
    const int32_t stages = resManager->GetSceneById(run.sceneId).stages;
    if (IsWheelDue(run.stageProgress, stages)) SpawnFortuneWheel(run.stageProgress);

    // stageTypes counts from 0, so the progress itself is the index: at 3 the fourth entry
    // decides. Behind the last stage there is no merchant, and a list shorter than the chapter
    // brings none either.
    const auto next = static_cast<size_t>(run.stageProgress);
    const bool isPlanned =
        run.stageProgress < stages && next < run.stageTypes.size() && run.stageTypes[next] == StageType::Merchant;
    if (isPlanned && IsServerReachable()) SpawnMerchant(run);
}

void EventsController::SpawnFortuneWheel(int32_t stage) {
    // A stage reported as won twice still gets a single wheel.
    if (stage == lastWheelSpawnStage) return;
    lastWheelSpawnStage = stage;
    SpawnNpc(AdventureEventType::FortuneWheel, 0);
}

void EventsController::SpawnMerchant(const Model::SceneData& run) {
    const auto& merchants = run.availableMerchants;
    if (merchants.empty()) return;
    // Kept in the field, since StartMerchantEvent has to open the popup for the same merchant that
    // was picked here.
    currentMerchantIx = Runtime::Random::whole(0, static_cast<int32_t>(merchants.size()));
    const auto& merchant = merchants[static_cast<size_t>(currentMerchantIx)];
    // An empty entry or a merchant without a slot for this chapter and hero means that nobody
    // comes; no other one is tried.
    if (merchant && merchantController->GetSlotByChapterAndHero(*merchant, run))
        SpawnNpc(AdventureEventType::Merchant, 0);
}

// Behind the stages that the chapter names, or else behind each boss but the last.
bool EventsController::IsWheelDue(int32_t progress, int32_t stages) const {
    const auto& name = resManager->GetSceneById(profile->GetSceneData()->sceneId).sceneName;
    const auto& chapters = Korvath::Config::Chapter::ChaptersConfig::Instance().AllChapters;
    const auto chapter = std::ranges::find(chapters, name, &Korvath::Config::Chapter::ChapterTemplatesRegistry::name);
    // A chapter's own list replaces the rule for bosses altogether: with 5 and 10 in it, a boss
    // beaten at 7 brings no wheel. An unknown chapter or an empty list falls through to that rule.
    if (chapter != chapters.end() && !chapter->fortuneWheelStages.empty())
        return std::ranges::find(chapter->fortuneWheelStages, progress) != chapter->fortuneWheelStages.end();
    return progress < stages && gameContext->levelRunner->currentChapterStagesDef()->IsMatchType(StageType::Boss);
}

void EventsController::SpawnNpc(AdventureEventType type, float shift) {
    auto& exit = *gameContext->levelRunner->ExitCollider();
    const Runtime::Bounds door = exit.bounds();
    // shift divides the depth of the door, so a larger one moves the character less. With the
    // door's centre at z 10 and a depth of 4, shift 0 puts him on the edge at 8, shift 4 at 9 and
    // shift 2 at 10. Zero is taken apart because it can't divide.
    const float back = shift == 0 ? 0 : door.size.z / shift;
    auto* character = gameContext->maker->CreateNeutral(std::string(Runtime::nameOf(type)), door.center.x,
                                                        door.center.z - door.size.z * 0.5f + back);
    // Not every call yields a character with an Interaction; without one there is nobody to tell
    // about the exit.
    if (auto* met = character ? character->get<Interaction>() : nullptr) met->OnSpawned(exit);
}

void EventsController::SpawnTrainer(float shift) {
    if (profile->GetLevel() < GameSettings::MinProfileLevelToSpawnTrainerNPC) return;
    auto* videos = GameRegister::Get<GUI::AppMenu>()->advertising();
    // One way is enough: a video that is ready, a reachable server, or a player who is spared the
    // videos.
    const bool payable =
        (videos && videos->IsRewardedVideoAvailable(false)) || IsServerReachable() || Advertising::AreVideosSpared();
    if (!payable) return;
    // Set after both checks, so a trainer who was turned away doesn't count as spawned for
    // OnAngelAbilitySelected.
    trainerSpawned = true;
    SpawnNpc(AdventureEventType::Trainer, shift);
}

void EventsController::StartAngelEvent(Interaction& character) {
    interaction = character;
    std::vector offered{AngelDefaultAbility};
    // If the draw gives the default ability as well, the angel offers one card instead of the same
    // one twice.
    if (const AbilityType other = abilitiesController->GetRandomAngelAbility(); other != AngelDefaultAbility)
        offered.push_back(other);
    sceneMenu->angelEventPopup->Show(offered, [this](AbilityType ability) { OnAngelAbilitySelected(ability); });
}

void EventsController::StartTrainerEvent(Interaction& character) {
    interaction = character;
    sceneMenu->trainerEventPopup->Show(abilitiesController->GetRandomTrainerAbility(),
                                       [this](AbilityType ability) { OnAbilitySelected(ability); });
}

void EventsController::StartFortuneWheelEvent(Interaction& character) {
    interaction = character;
    // The wheel and the merchant report just their end, so unlike the angel and the trainer they
    // don't pass through OnAbilitySelected.
    sceneMenu->fortuneWheelPopup->Show([this] { FinishEvent(); });
}

void EventsController::StartMerchantEvent(Interaction& character) {
    interaction = character;
    sceneMenu->merchantEventPopup->Show(currentMerchantIx, [this] { FinishEvent(); });
}

void EventsController::OnAngelAbilitySelected(AbilityType ability) {
    // The angel is disposed of in here, before the trainer is put at the same exit.
    OnAbilitySelected(ability);
    if (!trainerSpawned && GameSettings::WhenToSpawnTrainerNPC == AFTER_ANGEL) SpawnTrainer(TrainerShiftPortionY);
}

void EventsController::OnAbilitySelected(AbilityType ability) {
    // The ability is handed over before the event ends and before the battle UI shows it.
    abilitiesController->OnAbilitySelected(ability, true);
    FinishEvent();
    sceneMenu->battleUI->ShowAbility(ability);
}

void EventsController::FinishEvent() {
    // A second call finds no character and does nothing.
    if (interaction) interaction->Dispose();
    interaction = nullptr;
}

}  // namespace Korvath::Game::Player
