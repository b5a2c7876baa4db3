#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::Network::Controllers {

// Brings the profile as the server has it, when that may know better: an answer was lost, or it refused what the
// profile allows.
class ProfileRenewal {
public:
    // Who asks while one is under way shares it.
    void Start(Runtime::Action<> onEnd = {});

private:
    std::vector<Runtime::Action<>> waiting;
};

}  // namespace Korvath::Network::Controllers
