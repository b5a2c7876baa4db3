#pragma once

#include <vector>

#include "runtime/scene/Component.h"
#include "services/ITickable.h"

namespace Korvath::Common {

// Ticks services in the order in which they joined. One that fails is reported; the others still run.
class TickBehaviour : public Runtime::Component {
public:
    void Add(ITickable* tickable) { ticked.push_back(tickable); }
    void onFrame() override;

private:
    std::vector<ITickable*> ticked;
};

// Gives plain services their frame calls, through the scene's "Ticker".
class TickEngine {
public:
    TickEngine();
    void Add(ITickable* tickable) { ticker->Add(tickable); }

private:
    Runtime::Ref<TickBehaviour> ticker;
};

}  // namespace Korvath::Common
