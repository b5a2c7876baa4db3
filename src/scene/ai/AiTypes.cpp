/*
 * Assembles the state machine of each AI type from shared actions and decisions. The constructors
 * read their tuning from aiParams, and InitFsm, which BotFsmController::Init calls once agent and
 * bhvr are set, makes the states, links them and names the first. States are left in two ways: an
 * action moves on when its work is done, or a transition fires when its decision holds.
 */
#include "scene/ai/AiTypes.h"

#include "battle/AiCreature.h"
#include "data/Cfg.h"
#include "data/HeroParams.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/ai/Actions.h"
#include "scene/ai/Decisions.h"

namespace Korvath::Game::Ai {

using namespace Actions;
using namespace Decisions;
using namespace Quorvane::Ai::actions;
using Config::Cfg;
using std::make_shared;

namespace {
// Seconds of rest between two walks, unless waitTime says otherwise.
constexpr float PAUSE = 0.4f;

}  // namespace

void FsmChaser::InitFsm() {
    State& chase = MakeState();
    // Approach goes first: it halts the creature when the current skill can start, and the attack
    // follows in the same update.
    chase.SetActions({make_shared<NavMeshApproachAction>(), make_shared<NavMeshRandomAttackAction>()});
    SetInitialState(chase);
}

FsmWander::FsmWander(const Runtime::Value& aiParams)
    : minWanderDistance(Cfg::GetFloat(aiParams, "minWanderDistance", 4)),
      maxWanderDistance(Cfg::GetFloat(aiParams, "maxWanderDistance", 6)) {}

std::shared_ptr<NavMeshWanderAction> FsmWander::Wander(State& stateOnReach) const {
    // A new action for each state, since it stores the progress of its own walk.
    return make_shared<NavMeshWanderAction>(minWanderDistance, maxWanderDistance, stateOnReach);
}

void FsmChaoticWander::InitFsm() {
    State &wander = MakeState(), &pause = MakeState(), &attack = MakeState();
    wander.SetActions({Wander(pause)});
    pause.SetActions({make_shared<WaitAction>(PAUSE, wander)});
    attack.SetActions({make_shared<SingleAttackAction>(pause, true)});
    // Checked beside every state, at intervals of 1 to 1.5 seconds. The first check holds, so an
    // attack may even break into the wait that SetInitialState puts in front. If no skill can
    // start, the attack state moves on to the pause.
    anyState.SetTransitions({{make_shared<SkillDelayDecision>(1.0f), &attack}});
    SetInitialState(wander);
}

// Holds back transitions during an attack, those of anyState included; otherwise the attack state
// could be entered anew with its attack still running. Decisions aren't asked meanwhile, so a
// skill delay that runs out is used afterwards. Actions that move on by themselves are not held
// back.
bool FsmChaoticWander::CanSwitchState() { return !bhvr->IsWeaponActive(); }

void FsmPeacefulWander::InitFsm() {
    State &wander = MakeState(), &pause = MakeState();
    wander.SetActions({Wander(pause)});
    pause.SetActions({make_shared<WaitAction>(PAUSE, wander)});
    SetInitialState(wander);
}

FsmWanderChaser::FsmWanderChaser(const Runtime::Value& aiParams)
    : FsmWander(aiParams),
      waitTime(Cfg::GetFloat(aiParams, "waitTime", PAUSE)),
      skillDelay(Cfg::GetFloat(aiParams, "skillDelay", 3)),
      chaseDuration(Cfg::GetFloat(aiParams, "chaseDuration", 1.6f)) {}

void FsmWanderChaser::InitFsm() {
    State &wander = MakeState(), &pause = MakeState(), &chase = MakeState();
    wander.SetActions({Wander(pause)});
    pause.SetActions({make_shared<WaitAction>(waitTime, wander)});
    // With false, the attack is tried on every update while the creature closes in.
    chase.SetActions({make_shared<NavMeshApproachAction>(), make_shared<SingleAttackAction>(wander, false)});
    // Counted from each entry into the chase. Keep chaseDuration below skillDelay: with 4 and 1,
    // anyState would enter the chase anew after 1 to 1.5 seconds and restart this count before it
    // ran out.
    chase.SetTransitions({{make_shared<DelayDecision>(chaseDuration), &wander}});
    anyState.SetTransitions({{make_shared<SkillDelayDecision>(skillDelay), &chase}});
    SetInitialState(wander);
}

bool FsmWanderChaser::CanSwitchState() { return !bhvr->IsWeaponActive(); }

FsmWanderingShooter::FsmWanderingShooter(const Runtime::Value& aiParams)
    : FsmWander(aiParams),
      waitTime(Cfg::GetFloat(aiParams, "waitTime", PAUSE)),
      skillDelay(Cfg::GetFloat(aiParams, "skillDelay", 2)),
      minAttacks(Cfg::GetInt(aiParams, "minAttacks", 1)),
      maxAttacks(Cfg::GetInt(aiParams, "maxAttacks", 1)) {}

void FsmWanderingShooter::InitFsm() {
    State &start = MakeState(), &wander = MakeState(), &pause = MakeState(), &attack = MakeState();
    // Comes on top of the 0.2 to 0.8 seconds from SetInitialState, so the first walk begins after
    // roughly 0.2 to 1.3 seconds.
    start.SetActions({make_shared<WaitAction>(Runtime::Random::range(0, 1) * maxInitialWaitTime, wander)});
    wander.SetActions({Wander(pause)});
    pause.SetActions({make_shared<WaitAction>(waitTime, wander)});
    // Asked during the pause alone, so attacks begin between walks, while the delay itself runs on
    // through all states. If the wait ends in the same update, the attack wins, as transitions are
    // checked after actions.
    pause.SetTransitions({{make_shared<SkillDelayDecision>(skillDelay), &attack}});
    attack.SetActions({make_shared<RepeatedAttackAction>(wander, minAttacks, maxAttacks, true)});
    SetInitialState(start);
}

void FsmPetGuardian::InitFsm() {
    const auto* pet = dynamic_cast<const Model::Agents::PetCreature*>(agent);
    // A delay of 2 at attack speed 2 gives 1 second. It is worked out once, so a later change of
    // attack speed doesn't reach it.
    const float rest = pet ? skillDelay / pet->petParams->GetAttackSpeed() : skillDelay;
    State &guard = MakeState(), &attack = MakeState();
    guard.SetActions({make_shared<GuardAction>()});
    // The rest starts afresh on each return to guard, after the series has ended.
    guard.SetTransitions({{make_shared<DelayDecision>(rest), &attack}});
    attack.SetActions({make_shared<RepeatedAttackAction>(guard, minAttacks, maxAttacks, true)});
    SetInitialState(guard);
}

}  // namespace Korvath::Game::Ai

// A new AI type needs its own line here to be registered.
template struct Runtime::Registered<Korvath::Game::Ai::FsmChaser>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmWander>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmChaoticWander>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmPeacefulWander>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmWanderChaser>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmWanderingShooter>;
template struct Runtime::Registered<Korvath::Game::Ai::FsmPetGuardian>;
