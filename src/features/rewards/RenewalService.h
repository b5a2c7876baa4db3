#pragma once

#include "services/ITickable.h"

namespace Korvath::Services {

// The day's offers and the season come with a handshake alone. When one of them ends, or a clock that was set right
// leads back into another season, they are asked for anew; who plays a run gets them after it.
class RenewalService : public Common::ITickable {
public:
    static constexpr float RETRY_INTERVAL = 60;  // seconds

    void Tick(float delta) override;

private:
    bool IsAnythingOutdated() const;

    float nextRequest = 0;
};

}  // namespace Korvath::Services
