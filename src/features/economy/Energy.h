#pragma once

#include <cstdint>

namespace Korvath::Model {
class UserProfile;
}

namespace Korvath {

// Energy that is spent, whatever for. At the cap the clock of the next point begins anew; below, it keeps running.
void TakeEnergy(Model::UserProfile& profile, int32_t cost);

}  // namespace Korvath
