/*
 * Keeps the exit callbacks in order of their adding and calls the newest one that is alive.
 */
#include "windows/DisplayWindowManager.h"

#include <utility>

namespace Korvath::GUI::Common {

void DisplayWindowManager::AddExitCallback(Runtime::Action<> exitCallback) {
    // Adding a callback again moves it to the end.
    RemoveExitCallback(exitCallback);
    exitActions.push_back(std::move(exitCallback));
}

void DisplayWindowManager::RemoveExitCallback(const Runtime::Action<>& exitCallback) {
    std::erase(exitActions, exitCallback);
}

void DisplayWindowManager::OnExit() {
    std::erase_if(exitActions, [](const auto& action) { return !action.alive(); });
    if (exitActions.empty()) return OnNothingToClose.raise();
    // It stays in the list, so until it is removed or dies the next OnExit calls it again.
    exitActions.back()();
}

}  // namespace Korvath::GUI::Common
