#pragma once

#include "scene/ai/Fsm.h"

namespace Korvath::Game::Ai::Decisions {

using com::quorvane::engine3d::fsm::Decision;
using com::quorvane::engine3d::fsm::FsmController;

// Holds some time after its state was entered.
class DelayDecision : public Decision {
public:
    explicit DelayDecision(float delay) : delay(delay) {}

    void Init() override;
    bool Decide(FsmController& controller) override;

private:
    float delay;
    float decisionTime = 0;
};

// Holds at once, then each time its period and up to half a second more have passed.
class SkillDelayDecision : public Decision {
public:
    explicit SkillDelayDecision(float period) : period(period) {}

    bool Decide(FsmController& controller) override;

private:
    float period;
    float nextUseTime = 0;
};

}  // namespace Korvath::Game::Ai::Decisions
