/*
 * Starts a run of the player's current chapter each time the shared menu reports that it is due.
 * Init connects the two signals: OnMenuDue leads to Start, which disables the battle menu and
 * loads the scene, and OnGameStarted enables that menu again.
 */
#include "app/RunStarter.h"

#include "common/MobileLogger.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyController.h"
#include "features/economy/TutorialController.h"
#include "game/run/SceneLoader.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "runtime/base/Time.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

namespace Korvath {

static constexpr int32_t ENERGY_OF_RUN = 5;

// Start also calls this itself when the chapter has no scene, so both kinds of failure end the
// application with exit code 1.
static void OnEntered(bool success) {
    if (success) return;
    Quorvane::Logging::MobileLogger::logError("The chapter can't start; the log tells why.", true);
    Runtime::Application::quit(1);
}

void RunStarter::Init() {
    auto& shared = *GameRegister::Get<GUI::AppMenu>();
    shared.OnMenuDue.add(Start);
    GameRegister::Get<Scene::SceneLoader>()->OnGameStarted.add(
        [&shared](bool) { shared.sceneMenu()->SetEnabled(true); });
}

void RunStarter::Start() {
    Runtime::Time::setScale(1);
    GameRegister::Get<GUI::AppMenu>()->sceneMenu()->SetEnabled(false);
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    const auto* chapter =
        GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(profile.GetCurrentChapter());
    if (!chapter) return OnEntered(false);
    // Spent only once the chapter is found, so a missing scene costs no energy.
    GameRegister::Get<Network::Controllers::EnergyController>()->SpendEnergy(ENERGY_OF_RUN);
    const bool newcomer = !GameRegister::Get<Network::Controllers::TutorialController>()->IsTutorialSessionComplete();
    GameRegister::Get<Scene::SceneLoader>()->LoadScene(*chapter, OnEntered, {.startFromTutorial = newcomer});
}

}  // namespace Korvath
