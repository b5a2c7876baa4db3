#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::GUI::Common {

// Decides what the back key does: it closes the dialog that opened last. With none open, it's up to who listens.
class DisplayWindowManager {
public:
    Runtime::Signal<> OnNothingToClose;

    void AddExitCallback(Runtime::Action<> exitCallback);
    void RemoveExitCallback(const Runtime::Action<>& exitCallback);
    void OnExit();

private:
    std::vector<Runtime::Action<>> exitActions;  // the newest last
};

}  // namespace Korvath::GUI::Common
