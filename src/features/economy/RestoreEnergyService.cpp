/*
 * Grants energy by whole periods of server time and otherwise reports how long the next point will
 * take. Each tick compares the profile's last update time with the clock; at full energy it stops
 * before either signal.
 */
#include "features/economy/RestoreEnergyService.h"

#include <algorithm>

#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyController.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services {

RestoreEnergyService::RestoreEnergyService()
    : userProfile(GameRegister::Get<Model::UserProfile>()),
      timeSync(GameRegister::Get<Model::ServerTimeSynchronization>()),
      energyController(GameRegister::Get<Network::Controllers::EnergyController>()) {}

void RestoreEnergyService::Tick(float) {
    const int64_t most = Settings::GameSettings::MAX_ENERGY;
    if (userProfile->GetEnergy() >= most) return;
    const int64_t now = timeSync->GetCurrentServerTime();
    // The device's clock was ahead once. Until the server has told its time, the device may be behind now instead.
    if (userProfile->GetLastEnergyUpdateTime() > now && timeSync->IsToldByServer())
        energyController->RestoreEnergy(0, now);
    const int64_t since = userProfile->GetLastEnergyUpdateTime();
    const int64_t period = energyController->GetEnergyRestorePeriod();
    const int64_t elapsed = now - since;
    if (elapsed <= period) return OnChangeEnergy.raise(period - elapsed);
    const int64_t points = elapsed / period;
    // The new update time moves on by whole periods, so the remainder isn't lost. With a period of
    // 600 and 1500 elapsed, 2 points are asked for, the time moves by 1200 and 300 is raised
    // below. The cap limits only the points, not the time.
    energyController->RestoreEnergy(static_cast<int32_t>(std::min(points, most)), since + points * period);
    OnRestoreEnergy.raise(elapsed % period);
}

}  // namespace Korvath::Services
