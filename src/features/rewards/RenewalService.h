#pragma once

#include <cstdint>

#include "services/ITickable.h"

namespace Korvath::Services {

// The day's offers and the season come with a handshake alone. When one of them ends, or a clock that was set right
// leads back into another season, they are asked for anew; who plays a run gets them after it. Then the server also
// hears once more of a run whose own check-in got lost.
class RenewalService : public Common::ITickable {
public:
    static constexpr float RETRY_INTERVAL = 60;  // seconds
    static constexpr float PATIENCE = 10;        // with the check-in that follows a run

    void Tick(float delta) override;

private:
    bool IsAnythingOutdated() const;
    bool IsARunUntold();

    int32_t untoldRuns = 0;
    float nextReminder = 0;  // of runs
    float nextRequest = 0;
};

}  // namespace Korvath::Services
