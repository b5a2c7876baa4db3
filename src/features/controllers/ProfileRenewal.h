#pragma once

#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::Network::Controllers {

// Brings the profile as the server has it, when that may know better: an answer was lost, or it refused what the
// profile allows. One that gets lost itself is repeated as soon as the server is in reach again.
class ProfileRenewal {
public:
    ProfileRenewal();

    // `onEnd` hears whether it succeeded. Who asks while one is under way shares it.
    void Start(Runtime::Action<bool> onEnd = {}, bool sentFromBackground = true);

private:
    std::vector<Runtime::Action<bool>> waiting;
    bool isLost = false;
};

}  // namespace Korvath::Network::Controllers
