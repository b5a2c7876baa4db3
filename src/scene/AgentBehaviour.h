#pragma once

#include "runtime/scene/Component.h"
#include "scene/PositionTracker.h"

namespace Drund {
class Agent;
}

namespace Client::Engine {

// The view of one agent: gives it its life each frame and its object's place on the ground.
class AgentBehaviour : public Runtime::Component {
public:
    static constexpr bool UseScenePositions = true;

    void Init();  // InitOnStart, then the place

    virtual void InitOnStart();
    virtual void SetAgent(Drund::Agent& value);
    virtual bool CanUpdate() const;  // false while the game is paused
    virtual void UpdateState() {}

    void onStarted() override;
    void onFrame() override;

    Drund::Agent* agent = nullptr;
    PositionTracker posTracker;
    bool initManually = false;

protected:
    void TransferPositions();
};

}  // namespace Client::Engine
