#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::Network::Controllers {

// Brings the profile as the server has it, when that may know better: an answer was lost, or it refused what the
// profile allows.
class ProfileRenewal {
public:
    // `onEnd` hears whether it succeeded. Who asks while one is under way shares it.
    void Start(Runtime::Action<bool> onEnd = {}, bool sentFromBackground = true);

private:
    std::vector<Runtime::Action<bool>> waiting;
};

}  // namespace Korvath::Network::Controllers
