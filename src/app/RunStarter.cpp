#include "app/RunStarter.h"

#include "common/MobileLogger.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "game/run/SceneLoader.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "runtime/base/Time.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

namespace Korvath {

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
    const bool newcomer = profile.GetLevel() <= 1 && profile.GetExperience() <= 0;
    GameRegister::Get<Scene::SceneLoader>()->LoadScene(*chapter, OnEntered, {.startFromTutorial = newcomer});
}

}  // namespace Korvath
