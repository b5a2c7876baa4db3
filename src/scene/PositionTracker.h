#pragma once

#include "runtime/base/Vectors.h"

namespace Drund {
class Agent;
}

namespace Client::Engine {

// Where an agent was, is and will be between two steps of the world.
class PositionTracker {
public:
    PositionTracker() = default;
    explicit PositionTracker(const Drund::Agent* agent) : agent(agent) {}

    void UpdatePosition();
    void ResetPosition();
    void InterpolateCurrentPosition(float interpolation);
    Runtime::Vector3 GetCurrentPosition() const { return curPosition; }

private:
    const Drund::Agent* agent = nullptr;
    Runtime::Vector3 prevPosition, curPosition, nextPosition;
};

}  // namespace Client::Engine
