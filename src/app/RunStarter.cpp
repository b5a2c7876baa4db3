#include "app/RunStarter.h"

#include "common/MobileLogger.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "game/run/SceneLoader.h"
#include "gui/framework/Intro.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

namespace Korvath {

void RunStarter::Start() {
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    const auto* chapter =
        GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(profile.GetCurrentChapter());
    const auto entered = [](bool success) {
        if (success) return GameRegister::Get<GUI::Intro::Intro>()->Hide();
        Quorvane::Logging::MobileLogger::logError("The chapter can't start; the log tells why.", true);
        Runtime::Application::quit(1);
    };
    if (!chapter) return entered(false);
    GameRegister::Get<Scene::SceneLoader>()->LoadScene(*chapter, entered);
}

}  // namespace Korvath
