/*
 * Time checks on the game clock: one counts from the entry of its state, the other from when it
 * last held.
 */
#include "scene/ai/Decisions.h"

#include "runtime/base/Random.h"
#include "runtime/base/Time.h"

namespace Korvath::Game::Ai::Decisions {

void DelayDecision::Init() { decisionTime = Runtime::Time::gameTime() + delay; }

bool DelayDecision::Decide(FsmController&) { return Runtime::Time::gameTime() > decisionTime; }

bool SkillDelayDecision::Decide(FsmController&) {
    const float now = Runtime::Time::gameTime();
    if (now < nextUseTime) return false;
    // A period of 3 gives 3 to 3.5.
    nextUseTime = now + period + Runtime::Random::range(0, 0.5f);
    return true;
}

}  // namespace Korvath::Game::Ai::Decisions
