/*
 * Takes a cost off the profile's energy and restarts the clock of the next point if the energy
 * stood at the cap or above.
 */
#include "features/economy/Energy.h"

#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath {

void TakeEnergy(Model::UserProfile& profile, int32_t cost) {
    // Asked before the cost comes off; afterwards a full player could no longer be told from one
    // whose clock is running.
    if (profile.GetEnergy() >= Settings::GameSettings::MAX_ENERGY)
        profile.SetLastEnergyUpdateTime(GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime());
    profile.AddEnergy(-cost);
}

}  // namespace Korvath
