#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"

namespace Korvath::Services {

// Asks once, at the first start of a new player, what may be told to advertisers.
class GdprService {
public:
    static constexpr const char* GdprServicePref = "GdprServicePrefs";
    static constexpr int32_t DontShowGdpr = -1;

    // The action follows the answer, or comes at once.
    void ShowPopupIfNeed(Runtime::Action<> onCloseAction);
};

}  // namespace Korvath::Services
