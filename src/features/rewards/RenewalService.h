#pragma once

#include "services/ITickable.h"

namespace Korvath::Services {

// The day's offers and the season come with a handshake alone. When one of them ends, the next ones are asked for; who
// plays a run gets them after it.
class RenewalService : public Common::ITickable {
public:
    static constexpr float RETRY_INTERVAL = 60;  // seconds

    void Tick(float delta) override;

private:
    bool HasAnythingEnded() const;

    float nextRequest = 0;
};

}  // namespace Korvath::Services
