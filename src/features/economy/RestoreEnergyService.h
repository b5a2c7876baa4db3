#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"
#include "services/ITickable.h"

namespace Korvath::Model {
class ServerTimeSynchronization;
class UserProfile;
}  // namespace Korvath::Model
namespace Korvath::Network::Controllers {
class EnergyController;
}

namespace Korvath::Services {

// Turns the time that has passed on the server's clock into energy, also that while the game was closed.
class RestoreEnergyService : public Common::ITickable {
public:
    RestoreEnergyService();

    void Tick(float delta) override;

    Runtime::Signal<int64_t> OnRestoreEnergy;  // energy came; the seconds that count for the next point already
    Runtime::Signal<int64_t> OnChangeEnergy;   // the seconds until the next point, each frame

private:
    Model::UserProfile* userProfile;
    Model::ServerTimeSynchronization* timeSync;
    Network::Controllers::EnergyController* energyController;
};

}  // namespace Korvath::Services
