/*
 * Turns the visit of a state into walking and fighting: Act sets or clears a navigation target,
 * starts a skill through the behaviour, or moves the controller to another state. A started skill
 * runs on by itself, so the attack actions watch IsWeaponActive to learn when it has ended. Timers
 * and flags live in the actions and outlast a visit, so a walk or a series that was cut short
 * still counts as under way when its state comes back.
 */
#include "scene/ai/Actions.h"

#include <cmath>
#include <vector>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/ObjectLocator.h"
#include "battle/skills/CreatureSkill.h"
#include "common/RandomUtils.h"
#include "game/run/GameContext.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Navigation.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"
#include "scene/ai/BotFsmController.h"
#include "services/GameRegister.h"

namespace {

using com::quorvane::ai::state::BotFsmController;
using com::quorvane::engine3d::fsm::FsmController;
using Runtime::Vector3;
namespace RandomUtils = Quorvane::Utils::RandomUtils;

float now() { return Runtime::Time::gameTime(); }

// Minds of creatures alone have these actions.
BotFsmController& botOf(FsmController& controller) { return static_cast<BotFsmController&>(controller); }

// Any of the skills that can start now; false when there is none.
bool startRandomSkill(BotFsmController& bot) {
    const auto& skills = bot.agent->skills;
    std::vector<int32_t> startable;
    for (size_t i = 0; i < skills.size(); ++i)
        if (skills[i]->CanStart()) startable.push_back(static_cast<int32_t>(i));
    // GetRandom needs at least one index to pick from.
    if (startable.empty()) return false;
    bot.bhvr->SelectSkill(RandomUtils::GetRandom(startable));
    bot.bhvr->StartCurrentSkill();
    return true;
}

// The last of a room, beyond water or stones, where the hero would have to wait for it.
bool isStrayFlyer(const Drund::Agents::Creature& creature) {
    // The cast gives null for other kinds of creature, and each test guards the next: the ray
    // needs a target, and the neighbour search at unlimited distance comes last, when the way is
    // already known to be blocked.
    const auto* flyer = dynamic_cast<const Drund::Agents::AiCreature*>(&creature);
    return flyer && flyer->def->flying && flyer->target &&
           Runtime::Navigation::cast(Vector3(flyer->target->pos), Vector3(flyer->pos)).blocked &&
           !Korvath::GameRegister::Get<Korvath::Game::GameContext>()->objectLocator->GetNearestNeighbor(*flyer,
                                                                                                        INFINITY);
}

Vector3 groundNear(Vector3 place, float distance) {
    const Vector3 near = RandomUtils::GetRandomPos(place, distance, distance);
    // Snaps the random point to walkable ground within the same distance; if there is none, the
    // raw point is used.
    return Runtime::Navigation::nearest(near, distance).value_or(near);
}

}  // namespace

namespace com::quorvane::ai::state::actions {

void ApproachAction::Act(FsmController& controller) { Approach(botOf(controller)); }

void AttackAction::Act(FsmController& controller) { Attack(botOf(controller)); }

void WanderAction::Act(FsmController& controller) {
    BotFsmController& bot = botOf(controller);
    // Without this exit a creature that can't walk would stay in the state, and the lines below
    // need a navigation.
    if (bot.agent->IsImmobile() || !bot.nav) return bot.TransitToState(stateOnReach);
    // "Reached" has two meanings, told apart by isTargetSet: with no walk begun it asks for a new
    // place, otherwise the walk is over. A walk broken off by another state keeps the flag, so its
    // end still leads to stateOnReach before a new place is chosen.
    if (IsTargetReached(*bot.nav)) {
        if (isTargetSet) {
            isTargetSet = false;
            bot.TransitToState(stateOnReach);
        } else {
            SetNextTarget(*bot.agent, *bot.nav);
            isTargetSet = true;
        }
    }
    MoveToTarget(*bot.nav);
}

}  // namespace com::quorvane::ai::state::actions

namespace Quorvane::Ai::actions {

void NavMeshApproachAction::Approach(BotFsmController& bot) {
    if (!bot.bhvr || !bot.nav || bot.bhvr->IsWeaponActive()) return;
    const auto& creature = *bot.agent;
    const bool hunts = creature.target && creature.target->active;
    const bool attacks = creature.currentSkill && creature.currentSkill->CanStart();
    // Standing still lets an attack action later in the same state start the skill in this very
    // update.
    if (!hunts || attacks) return bot.nav->ClearTarget();
    // Limits how often the path is set anew. The time survives ClearTarget: with a point set at
    // 10.0 and cleared at 10.1, the next one comes no sooner than 10.5.
    if (now() < nextUpdateTime) return;
    bot.nav->SetTargetPoint(Vector3(creature.target->pos));
    nextUpdateTime = now() + UpdateDelay;
}

void NavMeshRandomAttackAction::Attack(BotFsmController& bot) {
    if (!bot.bhvr->IsWeaponActive()) startRandomSkill(bot);
}

bool NavMeshWanderAction::IsTargetReached(Navigation& navigation) {
    // A walk that takes too long counts as reached. As stuckTime starts at 0, this also makes the
    // first visit choose a place.
    if (now() > stuckTime) return true;
    if (!navigation.IsNearTarget()) return false;
    navigation.ClearTarget();
    return true;
}

void NavMeshWanderAction::SetNextTarget(Drund::Agents::Creature& creature, Navigation& navigation) {
    navigation.ClearTarget();  // or it would go on to the old one when the new one can't be reached
    navigation.SetTargetPoint(isStrayFlyer(creature) ? groundNear(Vector3(creature.target->pos), minWanderDistance)
                                                     : RandomUtils::GetRandomPos(Vector3(creature.pos),
                                                                                 minWanderDistance, maxWanderDistance));
    // Time for the longest walk at the present speed: 6 units at speed 2 give up after 3 seconds.
    stuckTime = now() + maxWanderDistance / creature.speed;
}

}  // namespace Quorvane::Ai::actions

namespace Korvath::Game::Ai::Actions {

void WaitAction::Act(FsmController& controller) {
    remainingTime -= Runtime::Time::delta();
    if (remainingTime >= 0) return;
    // Refilled before leaving, so the next visit waits in full; time beyond zero is not carried
    // over.
    remainingTime = waitTime;
    controller.TransitToState(nextState);
}

void RepeatedAttackAction::Act(FsmController& controller) {
    BotFsmController& bot = botOf(controller);
    // Zero means that no series is under way. The + 1 lets maxAttacks itself come up: a single
    // attack asks for whole(1, 2).
    if (attacksLeft == 0) attacksLeft = Runtime::Random::whole(minAttacks, maxAttacks + 1);
    if (attackStarted) return UpdateAttack(bot);
    attackStarted = startRandomSkill(bot);
    if (attackStarted || !transitIfAttackFailed) return;
    // Drops the rest of the series, so the next visit draws a new count.
    attacksLeft = 0;
    bot.TransitToState(nextState);
}

void RepeatedAttackAction::UpdateAttack(BotFsmController& bot) {
    // An attack counts once the weapon is idle again, and the next one starts in a later Act.
    if (bot.bhvr->IsWeaponActive()) return;
    attackStarted = false;
    if (--attacksLeft == 0) bot.TransitToState(nextState);
}

void GuardAction::Act(FsmController& controller) {
    BotFsmController& bot = botOf(controller);
    if (!guardTarget) guardTarget = GameRegister::Get<GameContext>()->playerHero;
    // The time is tested first because IsTargetPointValid also clears the navigation target on
    // arrival; a new point must follow at once.
    if (now() > lastTargetSwitchTime + TargetPointSwitchPeriod && !IsTargetPointValid(bot)) AssignTargetPoint(bot);
}

bool GuardAction::IsTargetPointValid(BotFsmController& bot) const {
    if (!targetPoint) return false;
    if (bot.nav->IsNearTarget()) {
        bot.nav->ClearTarget();
        return false;
    }
    // A point is dropped once the hero is 2 units or more from it; squares are compared, hence 4.
    return (Vector3(guardTarget->pos) - *targetPoint).lengthSquared() < SqrMaxGuardDistance;
}

void GuardAction::AssignTargetPoint(BotFsmController& bot) {
    lastTargetSwitchTime = now();
    const Vector3 hero(guardTarget->pos);
    targetPoint = RandomUtils::GetRandomPos(hero, MinGuardDistance, MaxGuardDistance);
    bot.nav->SetTargetPoint(*targetPoint);
    const float away = (*targetPoint - Vector3(bot.agent->pos)).lengthSquared();
    // The limits are squares of 2.4 and 3.6: a point 3 units away gives 9, so half speed. This
    // pace stays until the next point is chosen, even through an attack.
    const float pace = away < SqrVerySlowMovementDistance ? 0.25f : away < SqrSlowMovementDistance ? 0.5f : 1.0f;
    bot.agent->speed = bot.agent->def->maxSpeed * pace;
}

}  // namespace Korvath::Game::Ai::Actions
