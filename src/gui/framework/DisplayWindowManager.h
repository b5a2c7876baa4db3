#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::GUI::Common {

// Decides what the back key does: it closes the dialog that opened last, or pauses the stage, or asks whether to quit.
class DisplayWindowManager {
public:
    void AddExitCallback(Runtime::Action<> exitCallback);
    void RemoveExitCallback(const Runtime::Action<>& exitCallback);
    void OnExit();

private:
    std::vector<Runtime::Action<>> exitActions;  // the newest last
};

}  // namespace Korvath::GUI::Common
