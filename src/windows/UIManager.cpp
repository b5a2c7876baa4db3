/*
 * Keeps a list of registered windows and one of open ones, and tells listeners about showing and
 * hiding. The open list also answers whether a window that pauses the game is among them. Windows
 * have to report through WindowShown and WindowHidden, as nothing here looks at their state.
 */
#include "windows/UIManager.h"

#include <algorithm>

#include "windows/GamePausingUIWindow.h"

namespace Korvath::GUI::Common {

void UIManager::RegisterWindow(BaseUIWindow& window) {
    // Windows that are gone leave null references behind; they are swept out here.
    std::erase(windows, nullptr);
    if (std::ranges::find(windows, &window) == windows.end()) windows.emplace_back(window);
}

void UIManager::WindowShown(BaseUIWindow& window) {
    // Showing an open window again adds no second entry, but listeners still hear of it.
    if (!IsOpen(window)) openedWindows.emplace_back(window);
    OnWindowToggle.raise(window, true);
}

void UIManager::WindowHidden(BaseUIWindow& window) {
    std::erase(openedWindows, &window);
    OnWindowToggle.raise(window, false);
}

bool UIManager::IsOpen(const BaseUIWindow& window) const {
    return std::ranges::any_of(openedWindows, [&](const auto& open) { return open.get() == &window; });
}

bool UIManager::IsGamePausingMenuActive(const GamePausingUIWindow* exception) const {
    return std::ranges::any_of(openedWindows, [&](const auto& window) {
        const auto* pausing = dynamic_cast<const GamePausingUIWindow*>(window.get());
        return pausing && pausing != exception;
    });
}

void UIManager::CloseAll() {
    // A copy, because hiding a window may come back to WindowHidden, which erases from the list
    // being walked.
    const auto opened = openedWindows;
    for (const auto& window : opened)
        if (window) window->Hide();
    openedWindows.clear();
}

}  // namespace Korvath::GUI::Common
