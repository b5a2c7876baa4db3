#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::GUI::Common {

class BaseUIWindow;
class GamePausingUIWindow;

// Knows the tracked windows and which of them are open.
class UIManager {
public:
    Runtime::Signal<BaseUIWindow&, bool> OnWindowToggle;  // true when it was shown

    void RegisterWindow(BaseUIWindow& window);
    void WindowShown(BaseUIWindow& window);
    void WindowHidden(BaseUIWindow& window);
    bool IsOpen(const BaseUIWindow& window) const;
    bool IsGamePausingMenuActive(const GamePausingUIWindow* exception = nullptr) const;
    void CloseAll();

private:
    std::vector<Runtime::Ref<BaseUIWindow>> windows;
    std::vector<Runtime::Ref<BaseUIWindow>> openedWindows;  // in the order of showing
};

}  // namespace Korvath::GUI::Common
