/*
 * Keeps a list of exit callbacks and hands each press of the back key to a single receiver. A
 * callback stays listed after its call until it is removed or its target is gone.
 */
#include "gui/framework/DisplayWindowManager.h"

#include <utility>

#include "game/run/GameContext.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "gui/framework/ExitApplicationUtils.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Common {

void DisplayWindowManager::AddExitCallback(Runtime::Action<> exitCallback) {
    // Adding a callback again moves it to the newest place instead of listing it twice.
    RemoveExitCallback(exitCallback);
    exitActions.push_back(std::move(exitCallback));
}

void DisplayWindowManager::RemoveExitCallback(const Runtime::Action<>& exitCallback) {
    std::erase(exitActions, exitCallback);
}

void DisplayWindowManager::OnExit() {
    // Dead callbacks go first, so that none of them swallows the key.
    std::erase_if(exitActions, [](const auto& action) { return !action.alive(); });
    if (!exitActions.empty()) {
        const auto newest = exitActions.back();  // it may remove itself
        return newest();
    }
    const auto* gameMaster = GameRegister::Get<Game::GameContext>()->gameMaster;
    if (gameMaster && gameMaster->status() != Game::GameStatus::Inactive)
        GameRegister::Get<AppMenu>()->sceneMenu()->OnExit();
    else
        Utils::ExitApplicationUtils::OnExit();
}

}  // namespace Korvath::GUI::Common
