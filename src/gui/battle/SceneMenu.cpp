/*
 * Leads a run from its start to its end and decides which of its windows may come when. The member
 * end is the thread: Step moves it on only from the expected state, so late or repeated calls fall
 * away. A fall leads to the offer of a life or straight to the results, a finished chapter to the
 * results, and these wait for owed ability choices. Closing the results or quitting hands over to
 * ReturnFromRun. Delayed calls are tweens of this object, so that quitting can kill them.
 */
#include "gui/battle/SceneMenu.h"

#include <utility>

#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneLoader.h"
#include "gui/Shortcuts.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/battle/AngelEventPopup.h"
#include "gui/battle/BattleUI.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/GameOverMenu.h"
#include "gui/battle/MerchantEventPopup.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/PauseMenu.h"
#include "gui/battle/ReturnFromRun.h"
#include "gui/battle/TrainerEventPopup.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/offers/BuyItemPopup.h"
#include "network/NetworkMonitor.h"
#include "platform/StatisticEventsUtils.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"
#include "windows/UIManager.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Scene {

using Game::GameContext;
using Game::Player::AdventureLevelUpController;
using Korvath::Scene::SceneLoader;
using Network::Controllers::UserProgressController;

constexpr float CHOICE_CHECK_PERIOD = 0.1f;

static void EndStage() {
    // Between stages there may be no runner, and then there is nothing to shut down.
    if (auto* runner = GameRegister::Get<GameContext>()->levelRunner) runner->Shutdown();
}

// Has to come before the results are asked for: ShowResults reads lost to strike off the owed
// choices, and MustChoiceWait holds new ones back by it.
void SceneMenu::EndLostRun() {
    EndStage();
    lost = true;
}

void SceneMenu::describe(Runtime::Fields& fields) {
    fields.ref("trainerEventPopup", trainerEventPopup);
    fields.ref("merchantEventPopup", merchantEventPopup);
    fields.ref("fortuneWheelPopup", fortuneWheelPopup);
    fields.ref("angelEventPopup", angelEventPopup);
    fields.ref("newAbilityWindow", newAbilityWindow);
    fields.ref("pauseMenu", pauseMenu);
    fields.ref("gameOverMenu", gameOverMenu);
    fields.ref("victoryMenu", victoryMenu);
    fields.ref("battleUI", battleUI);
    fields.ref("fight", fight);
    fields.ref("fpsCounter", fpsCounter);
}

void SceneMenu::Init() {
    angelEventPopup->Init();
    trainerEventPopup->Init();
    newAbilityWindow->Init();
    pauseMenu->Init();
    fortuneWheelPopup->Init();
    merchantEventPopup->Init();
    battleUI->Init();
    GameRegister::Get<GameContext>()->OnReinitialized.add({this, &SceneMenu::OnGameContextReinitialized});
    GameRegister::Get<SceneLoader>()->OnGameStarted.add({this, &SceneMenu::OnGameStarted});
    auto& run = *GameRegister::Get<Game::RunEvents>();
    run.OnHeroLost.add({this, &SceneMenu::OnHeroLost});
    run.OnChapterDone.add({this, &SceneMenu::OnChapterDone});
    fpsCounter->setActive(Settings::GameSettings::SHOW_GAME_SCENE_FPS);
}

void SceneMenu::SetEnabled(bool enabled) {
    object().get<Runtime::Canvas>()->setEnabled(enabled);
    // Done when enabling as well as when disabling, so a wheel left open never outlasts the
    // switch.
    fortuneWheelPopup->ReturnTopMenu();
    Utils::WindowTweenHelper::Drop(*fortuneWheelPopup);
}

void SceneMenu::OnGameContextReinitialized() { battleUI->ReInit(*GameRegister::Get<GameContext>()); }

void SceneMenu::OnGameStarted(bool) {
    // Until a run has started, end is Left, and neither a revival nor the results can be asked
    // for.
    end = End::Running;
    lost = false;
    fight->setActive(true);
    gameOverMenu->OnStartGame(player().GetSceneData()->purchasedLives);
    ReturnFromRun::LoadInterstitial();
}

// A revival goes on with what was saved before his death.
void SceneMenu::OnHeroLost() {
    auto& saved = *GameRegister::Get<Services::SavePointService>();
    auto& progress = *GameRegister::Get<UserProgressController>();
    const auto savePoint = saved.OnDeath();
    if (!progress.IsAvailableRevivalByWastedLife() && !progress.IsAvailableRevivalByPurchasedLife()) {
        EndLostRun();
        return ShowVictoryMenu();
    }
    const auto reviveBy = [&](void (UserProgressController::*count)()) {
        // Runs long after OnHeroLost has returned, so the save point and the counter are held by
        // value. The life is counted first, then the hero revives, and last the save point is
        // handed back.
        return [&saved, &progress, savePoint, count] {
            (progress.*count)();
            GameRegister::Get<GameContext>()->levelRunner->Revive();
            saved.OnRevive(savePoint);
        };
    };
    ShowReviveMenu(reviveBy(&UserProgressController::OnRevivedByWastedLife),
                   reviveBy(&UserProgressController::OnRevivedByPurchasedLife), {this, &SceneMenu::EndLostRun});
}

void SceneMenu::OnChapterDone(int32_t number) {
    ShowVictoryMenu();
    Korvath::Utils::StatisticEventsUtils::SendChapterCompleteEvent(number);
}

bool SceneMenu::Step(End from, End to) {
    if (end != from) return false;
    end = to;
    return true;
}

// Dropped when the run is left.
void SceneMenu::After(float seconds, std::function<void()> call) {
    // Tied to this object, which is how killTweens in QuitToMainMenu finds it.
    Runtime::tweenDelay(this, seconds).onComplete(std::move(call)).play();
}

void SceneMenu::ShowReviveMenu(Runtime::Action<> onRevivedByWastedLife, Runtime::Action<> onRevivedByPurchasedLife,
                               Runtime::Action<> rejected) {
    // The state changes at once, though the menu opens a second later; MustChoiceWait relies on
    // that to cover the gap.
    if (!Step(End::Running, End::RevivalOffered)) return;
    onRejected = std::move(rejected);
    // Without the server no life is offered. The answer must be stored and the state be
    // RevivalOffered by now, as OnReviveRejected needs both.
    if (!GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable()) return OnReviveRejected();
    After(SHOW_MENU_DELAY, [=, this] {
        gameOverMenu->Show({this, &SceneMenu::OnReviveRejected},
                           {this, [=, this] { OnRevived(onRevivedByWastedLife); }},
                           {this, [=, this] { OnRevived(onRevivedByPurchasedLife); }});
    });
}

void SceneMenu::OnRevived(const Runtime::Action<>& revive) {
    // Two quick taps revive once: the first moves RevivalOffered to Running, the second finds
    // Running and does nothing.
    if (Step(End::RevivalOffered, End::Running)) revive();
}

void SceneMenu::OnReviveRejected() {
    if (end != End::RevivalOffered) return;
    Runtime::Console::warning("SceneMenu.ShowReviveMenu: revive rejected");
    // Emptied as it is called, so the answer can't be given twice. It runs before ShowVictoryMenu,
    // so that the run is marked lost by the time the results look.
    std::exchange(onRejected, {})();
    ShowVictoryMenu();
}

void SceneMenu::ShowVictoryMenu() {
    // From Running when the chapter is done or no life is left, from RevivalOffered when the offer
    // was refused. A second call finds ResultsDue and stops here.
    if (!Step(End::Running, End::ResultsDue) && !Step(End::RevivalOffered, End::ResultsDue)) return;
    After(SHOW_MENU_DELAY, [this] { ShowResults(); });
}

// Levels may have been gained at the last door: first the player chooses for each of them.
void SceneMenu::ShowResults() {
    // Repeated at each check, since coins still in flight may bring another level after the fall.
    if (lost) player().GetSceneData()->choicesOwed = 0;
    // Asks again every 0.1 s rather than waiting for a signal: if the last choice closes 0.25 s
    // after the first check, the results come at about 0.3 s.
    if (newAbilityWindow->object().active() || GameRegister::Get<AdventureLevelUpController>()->IsChoiceDue())
        return After(CHOICE_CHECK_PERIOD, [this] { ShowResults(); });
    end = End::ResultsShown;
    fight->setActive(false);
    victoryMenu->Show({this, &SceneMenu::OnVictoryMenuClosed});
}

void SceneMenu::OnVictoryMenuClosed(const Resources::SceneResource* unlocked, const VictoryMenu::EarnedThings& earned) {
    if (!Step(End::ResultsShown, End::Left)) return;
    DropQuestions();
    ReturnFromRun::FromResults(unlocked, earned);
}

// Without the answers that they would give, or the next run would wait for them.
void SceneMenu::DropQuestions() {
    const auto& shared = *GameRegister::Get<AppMenu>();
    // A window that can ask something during a run belongs in this list, the two shared ones
    // included. The revival offer and the results are dropped by QuitToMainMenu itself.
    for (Common::ITweenableWindow* window : std::initializer_list<Common::ITweenableWindow*>{
             angelEventPopup.get(), trainerEventPopup.get(), merchantEventPopup.get(), fortuneWheelPopup.get(),
             newAbilityWindow.get(), pauseMenu.get(), shared.buyItemPopup.get(), shared.coinsPurchaseBox.get()})
        Utils::WindowTweenHelper::Drop(*window);
    menu().simpleBankMenu->object().setActive(false);
    GameRegister::Get<Popup::MessageBox>()->DropQuestions();
}

// A run whose results are on the screen counts already.
void SceneMenu::QuitToMainMenu(Runtime::Action<> beforeMainMenu) {
    // First of all, or a delayed offer or the results could still open over the menu.
    Runtime::killTweens(*this);
    gameOverMenu->Drop();
    victoryMenu->Drop();
    DropQuestions();
    EndStage();
    // Tested before end becomes Left. Results that are due but not yet shown still make it an
    // aborted run, and quitting again after Left doesn't report a second one.
    if (end != End::ResultsShown && end != End::Left) GameRegister::Get<UserProgressController>()->ChapterRunAborted();
    end = End::Left;
    ReturnFromRun::Quit(std::move(beforeMainMenu));
}

void SceneMenu::Pause() {
    const auto* gameMaster = GameRegister::Get<GameContext>()->gameMaster;
    if (!gameMaster || gameMaster->status() == Game::GameStatus::Inactive) return;
    if (gameOverMenu->object().active()) return;  // the offer would cover a menu that holds time still
    if (!GameRegister::Get<Common::UIManager>()->IsGamePausingMenuActive()) pauseMenu->Show();
}

bool SceneMenu::MustChoiceWait() const {
    // The state covers the second before the offer opens; the window's own activity covers the
    // time after an answer, when the state has moved on but the menu is still closing.
    return angelEventPopup->object().active() || trainerEventPopup->object().active() ||
           merchantEventPopup->object().active() || fortuneWheelPopup->object().active() || lost ||
           end == End::RevivalOffered || gameOverMenu->object().active();
}

void SceneMenu::OnExit() {
    // Back closes the pause menu just as its own button does, message box included.
    if (pauseMenu->object().active())
        pauseMenu->OnResumeClick();
    else
        Pause();
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::SceneMenu>;
