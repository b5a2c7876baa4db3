/*
 * Runs the battle by frames. Player actions wait in a list with the frame they are meant for; each
 * Step lets the processor carry out those that are due, then moves on to the next frame. A walk
 * action sets the velocity of its player's agent, and World::Update turns directions into new
 * positions. Heroes and creatures are entered both in the game's own lists and in the world.
 */
#include "battle/KorvathGame.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/DoubleUtils.h"
#include "battle/Hero.h"
#include "common/ArrayUtils.h"
#include "runtime/base/Console.h"
#include "runtime/base/Text.h"

namespace Engine {

std::string PlayerAction::ToString() const {
    return Runtime::format("Action (player={0}, frame={1}, event={2}, toggle={3}, params={4}", playerId, frameNumber,
                           Runtime::nameOf(clientEvent), toggle,
                           ::Quorvane::Collections::ArrayUtils::toString(clientParams));
}

void AbstractGame::AddFrameAction(PlayerAction action, int32_t frame) {
    // Replaces whatever frame the action carried before.
    action.frameNumber = frame;
    actions.push_back(std::move(action));
}

namespace Actions {

void PlayerActionProcessor::ProcessAll(std::vector<PlayerAction>& actions) {
    for (size_t i = 0; i < actions.size();) {
        // Actions for past frames are due too, so a late one still runs. Those for later frames
        // keep their place and order.
        if (actions[i].frameNumber > game.currentFrame) {
            ++i;
            continue;
        }
        const PlayerAction due = std::move(actions[i]);  // out before it runs: a failing one doesn't come again
        // The next action slides into place i, so i doesn't advance here; advancing would skip it.
        actions.erase(actions.begin() + static_cast<std::ptrdiff_t>(i));
        Process(due);
    }
}

void PlayerActionProcessor::Process(const PlayerAction& action) {
    // An action for an unknown player is logged and dropped, since it has already left the list.
    Drund::Agent* player = game.GetPlayerById(action.playerId);
    if (!player)
        Runtime::Console::error("Failed to get player " + std::to_string(action.playerId));
    else if (action.clientEvent == Drund::ClientEvent::Walk)
        HandleWalk(action, *player);
}

void PlayerActionProcessor::HandleWalk(const PlayerAction& action, Drund::Agent& player) {
    using ::Common::Math::DoubleUtils;
    // A toggle of 0 means stop, and such an action needs no parameters.
    if (action.toggle == 0) return player.Stop();
    // The two parameters are doubles packed by PackToInt; with fewer than two, at() throws.
    player.SetVelocity(DoubleUtils::UnpackFromInt(action.clientParams.at(0)),
                       DoubleUtils::UnpackFromInt(action.clientParams.at(1)));
}

}  // namespace Actions
}  // namespace Engine

namespace Drund {

void World::Update(float dTime) {
    for (Agent* agent : agents) {
        // Moves on the ground alone and leaves the height as it is: direction x of 2 over 0.5 adds
        // 1.
        agent->pos.x += agent->direction.x * dTime;
        agent->pos.z += agent->direction.z * dTime;
    }
}

KorvathGame::KorvathGame() : playerActionProcessor(*this) {}

// Who came last goes first: missiles and summoned creatures know their makers.
KorvathGame::~KorvathGame() {
    while (!owned.empty()) owned.pop_back();
}

void KorvathGame::AddPlayer(int32_t playerId, ::Engine::GameEntity& player) {
    // Throws std::bad_cast if the entity isn't a Hero, before anything is changed.
    auto& hero = dynamic_cast<Agents::Hero&>(player);
    if (!mainPlayer) mainPlayer = &hero;
    // Must be asked before the id is set below, or no hero would ever enter the world. A known id
    // isn't entered again, which would make Update move the same hero twice.
    if (!players.contains(playerId)) world.AddAgent(hero);
    players.set(playerId, &hero);
}

void KorvathGame::AddCreature(Agents::AiCreature& creature) {
    creatures.push_back(&creature);
    world.AddAgent(creature);
}

Agent* KorvathGame::GetPlayerById(int32_t id) const { return players.valueOr(id, nullptr); }

int32_t KorvathGame::activeCreaturesCount() const {
    return static_cast<int32_t>(std::count_if(creatures.begin(), creatures.end(),
                                              [](const Agents::AiCreature* creature) { return creature->active; }));
}

void KorvathGame::Step(float) {
    // Runs before the count goes up: an action for frame 5 is done in the step that starts with
    // currentFrame 5.
    playerActionProcessor.ProcessAll(actions);
    ++currentFrame;
}

}  // namespace Drund
