#pragma once

#include <cstdint>
#include <memory>

#include "scene/ai/BotFsmController.h"

namespace Quorvane::Ai::actions {
class NavMeshWanderAction;
}

// The minds that a creature's record can name: "Chaser" is FsmChaser. All of them fight with the skills of their
// creature.
namespace Korvath::Game::Ai {

using com::quorvane::ai::state::BotFsmController;

// Hunts its target.
class FsmChaser : public BotFsmController {
public:
    explicit FsmChaser(const Runtime::Value&) {}
    void InitFsm() override;
};

// Stands still; those that wander build on it.
class FsmWander : public BotFsmController {
public:
    explicit FsmWander(const Runtime::Value& aiParams);
    void InitFsm() override {}

protected:
    std::shared_ptr<Quorvane::Ai::actions::NavMeshWanderAction> Wander(State& stateOnReach) const;

    float minWanderDistance;
    float maxWanderDistance;
};

// Roams, and stops to attack whenever it can.
class FsmChaoticWander : public FsmWander {
public:
    using FsmWander::FsmWander;
    void InitFsm() override;
    bool CanSwitchState() override;
};

// Roams and harms nobody.
class FsmPeacefulWander : public FsmWander {
public:
    using FsmWander::FsmWander;
    void InitFsm() override;
};

// Roams, rushes at its target for a while, and turns away again.
class FsmWanderChaser : public FsmWander {
public:
    explicit FsmWanderChaser(const Runtime::Value& aiParams);
    void InitFsm() override;
    bool CanSwitchState() override;

private:
    float waitTime;
    float skillDelay;
    float chaseDuration;
};

// Roams, and attacks some times where it arrives.
class FsmWanderingShooter : public FsmWander {
public:
    explicit FsmWanderingShooter(const Runtime::Value& aiParams);
    void InitFsm() override;

protected:
    static constexpr float maxInitialWaitTime = 0.5f;

    float waitTime;
    float skillDelay;
    int32_t minAttacks;
    int32_t maxAttacks;
};

// Keeps near the hero and attacks now and then: the faster it shoots, the less it rests.
class FsmPetGuardian : public FsmWanderingShooter {
public:
    using FsmWanderingShooter::FsmWanderingShooter;
    void InitFsm() override;
};

}  // namespace Korvath::Game::Ai
