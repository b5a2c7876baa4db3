#pragma once

#include <cstdint>
#include <optional>

#include "runtime/base/Vectors.h"
#include "scene/ai/Fsm.h"

namespace Drund::Agents {
class Creature;
}
namespace Korvath::Game::Movement {
class Navigation;
}
namespace com::quorvane::ai::state {
class BotFsmController;
}

// What creatures do while a state lasts. Each action belongs to one state of one creature and keeps its fields from one
// visit of that state to the next.

namespace com::quorvane::ai::state::actions {

using engine3d::fsm::Action;
using engine3d::fsm::FsmController;
using engine3d::fsm::State;

class ApproachAction : public Action {
public:
    void Act(FsmController& controller) override;
    virtual void Approach(BotFsmController& bot) = 0;
};

class AttackAction : public Action {
public:
    void Act(FsmController& controller) override;
    virtual void Attack(BotFsmController& bot) = 0;
};

// From one place to the next, with a visit of another state at each.
class WanderAction : public Action {
public:
    using Navigation = ::Korvath::Game::Movement::Navigation;

    explicit WanderAction(State& stateOnReach) : stateOnReach(&stateOnReach) {}

    void Act(FsmController& controller) override;
    virtual bool IsTargetReached(Navigation& navigation) = 0;
    virtual void MoveToTarget(Navigation& navigation) = 0;
    virtual void SetNextTarget(Drund::Agents::Creature& creature, Navigation& navigation) = 0;

protected:
    State* stateOnReach;
    bool isTargetSet = false;
};

}  // namespace com::quorvane::ai::state::actions

namespace Quorvane::Ai::actions {

namespace Base = com::quorvane::ai::state::actions;
using com::quorvane::ai::state::BotFsmController;

// Follows the target until an attack can start.
class NavMeshApproachAction : public Base::ApproachAction {
public:
    static constexpr float UpdateDelay = 0.5f;

    void Approach(BotFsmController& bot) override;

private:
    float nextUpdateTime = 0;
};

// Whatever attack can start does, one after the other.
class NavMeshRandomAttackAction : public Base::AttackAction {
public:
    void Attack(BotFsmController& bot) override;
};

class NavMeshWanderAction : public Base::WanderAction {
public:
    NavMeshWanderAction(float minWanderDistance, float maxWanderDistance, Base::State& stateOnReach)
        : WanderAction(stateOnReach), minWanderDistance(minWanderDistance), maxWanderDistance(maxWanderDistance) {}

    bool IsTargetReached(Navigation& navigation) override;
    void MoveToTarget(Navigation&) override {}  // it walks by itself
    void SetNextTarget(Drund::Agents::Creature& creature, Navigation& navigation) override;

private:
    float minWanderDistance;
    float maxWanderDistance;
    float stuckTime = 0;  // when to give a place up
};

}  // namespace Quorvane::Ai::actions

namespace Korvath::Game::Ai::Actions {

using com::quorvane::ai::state::BotFsmController;
using com::quorvane::engine3d::fsm::Action;
using com::quorvane::engine3d::fsm::FsmController;
using com::quorvane::engine3d::fsm::State;

// A wait that was left early goes on where it stopped.
class WaitAction : public Action {
public:
    WaitAction(float waitTime, State& nextState) : waitTime(waitTime), nextState(&nextState), remainingTime(waitTime) {}

    void Act(FsmController& controller) override;

private:
    float waitTime;
    State* nextState;
    float remainingTime;
};

// A series of attacks, then the next state.
class RepeatedAttackAction : public Action {
public:
    RepeatedAttackAction(State& nextState, int32_t minAttacks, int32_t maxAttacks, bool transitIfAttackFailed)
        : nextState(&nextState),
          transitIfAttackFailed(transitIfAttackFailed),
          minAttacks(minAttacks),
          maxAttacks(maxAttacks) {}

    void Act(FsmController& controller) override;
    virtual void UpdateAttack(BotFsmController& bot);

protected:
    State* nextState;
    bool attackStarted = false;
    bool transitIfAttackFailed;  // no attack can start: leave, else try again
    int32_t minAttacks;
    int32_t maxAttacks;
    int32_t attacksLeft = 0;
};

class SingleAttackAction : public RepeatedAttackAction {
public:
    SingleAttackAction(State& nextState, bool transitIfAttackFailed)
        : RepeatedAttackAction(nextState, 1, 1, transitIfAttackFailed) {}
};

// Trots from spot to spot around the hero, faster the farther the next one is.
class GuardAction : public Action {
public:
    static constexpr float MinGuardDistance = 0.8f;
    static constexpr float MaxGuardDistance = 2.0f;
    static constexpr float SqrMaxGuardDistance = 4.0f;
    static constexpr float TargetPointSwitchPeriod = 0.5f;
    static constexpr float SqrSlowMovementDistance = 12.96f;
    static constexpr float SqrVerySlowMovementDistance = 5.76f;

    void Act(FsmController& controller) override;

private:
    bool IsTargetPointValid(BotFsmController& bot) const;
    void AssignTargetPoint(BotFsmController& bot);

    Drund::Agents::Creature* guardTarget = nullptr;
    std::optional<Runtime::Vector3> targetPoint;
    float lastTargetSwitchTime = 0;
};

}  // namespace Korvath::Game::Ai::Actions
