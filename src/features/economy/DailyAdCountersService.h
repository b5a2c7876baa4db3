#pragma once

#include "services/ITickable.h"

namespace Korvath::Services {

// The day's tries are counted when they are used; by the clock there is nothing to do.
class DailyAdCountersService : public Common::ITickable {
public:
    static constexpr float minCheckInterval = 120;

    void Tick(float) override {}
};

}  // namespace Korvath::Services
