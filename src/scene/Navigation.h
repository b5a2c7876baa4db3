/*
 * Declares the interface through which callers move an agent's object, a base that keeps the
 * movement state, and two movers built on it. The base picks one of the hooks MoveToTarget and
 * MoveAtDirection in a frame, and the movers fill them in. A mover's InitOnStart calls the base
 * version first, which finds bhvr, and then fetches what it needs itself.
 */
#pragma once

#include <optional>

#include "runtime/base/Vectors.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Component.h"

namespace Client::Engine {
class AgentBehaviour;
}
namespace Drund {
class Agent;
}

namespace Korvath::Game::Movement {

// How an agent's scene object moves: steered, to a point, or at once. The agent follows its object.
class Navigation {
public:
    using Vector3 = Runtime::Vector3;

    virtual ~Navigation() = default;
    virtual void InstantMove(Vector3 offset) = 0;
    virtual void SetDirection(Vector3 direction) = 0;  // its length scales the speed
    virtual void StopDirectedMovement() = 0;
    virtual void SetTargetPoint(Vector3 point) = 0;  // ignored when near or out of reach
    virtual void ClearTarget() = 0;
    virtual float GetCurrentSpeedValue() const = 0;
    virtual std::optional<Vector3> GetDirection() const = 0;
    virtual bool CanReachPoint(Vector3 point) const = 0;
    virtual Runtime::Navigation::Cast GetRaycastHit(Vector3 targetPosition) const = 0;
    virtual bool IsNearTarget() const = 0;
    virtual void SetPaused(bool paused) = 0;
};

class AbstractNavigation : public Runtime::Component, public Navigation {
public:
    void SetDirection(Vector3 d) override;
    // Leaves a target point alone; while one is set, the mover fills direction again as it goes.
    void StopDirectedMovement() override { direction.reset(); }
    void SetTargetPoint(Vector3 p) override;
    void ClearTarget() override;
    float GetCurrentSpeedValue() const override { return currentSpeedValue; }
    std::optional<Vector3> GetDirection() const override { return direction; }
    // An empty cast, for movers that don't replace it with a real one.
    Runtime::Navigation::Cast GetRaycastHit(Vector3) const override { return {}; }
    bool IsNearTarget() const override;
    void SetPaused(bool value) override { paused = value; }

    void onStarted() override { InitOnStart(); }
    void onFrame() override;

protected:
    virtual void InitOnStart();
    virtual void MoveAtDirection() = 0;
    virtual void MoveToTarget() = 0;
    // Called once targetPoint is set, so an override may read it without a test.
    virtual void OnTargetPointSet() {}

    Runtime::Ref<::Client::Engine::AgentBehaviour> bhvr;
    float currentSpeedValue = 0;
    // Has two uses: the steering given by SetDirection, and the heading reported on the way to a
    // target.
    std::optional<Vector3> direction;
    bool paused = false;
    // The square of 0.4, compared with squared lengths to save the root.
    float sqrStopDistance = 0.16f;
    // While it is set, direction doesn't steer.
    std::optional<Vector3> targetPoint;
};

// Walks on the stage's navigation mesh.
class NavMeshNavigation : public AbstractNavigation {
public:
    void InstantMove(Vector3 offset) override;
    void ClearTarget() override;
    bool CanReachPoint(Vector3 point) const override;
    Runtime::Navigation::Cast GetRaycastHit(Vector3 targetPosition) const override;
    void SetPaused(bool value) override;

    // The walker on the mesh, not the battle agent, which is reached through bhvr.
    Runtime::Ref<Runtime::Walker> agent;  // skills jump with it

protected:
    void InitOnStart() override;
    void MoveAtDirection() override;
    void MoveToTarget() override;
    void OnTargetPointSet() override;
};

// Flies straight, inside the walk area.
class SimpleNavigation : public AbstractNavigation {
public:
    void InstantMove(Vector3 offset) override;
    bool CanReachPoint(Vector3 point) const override;

    // The battle agent, taken from bhvr once at the start.
    Drund::Agent* agent = nullptr;

protected:
    void InitOnStart() override;
    // Steering moves nothing here, though a given direction is still kept and reported.
    void MoveAtDirection() override {}
    void MoveToTarget() override;
};

}  // namespace Korvath::Game::Movement
