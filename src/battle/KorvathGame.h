#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "battle/Agent.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Ordered.h"

namespace Drund {
class KorvathGame;

enum class ClientEvent : int32_t { Walk = 1, Exit = 100 };
constexpr auto enumRows(ClientEvent) {
    return std::to_array<Runtime::EnumRow<ClientEvent>>({{ClientEvent::Walk, "Walk"}, {ClientEvent::Exit, "Exit"}});
}

// Whoever stands on the ground of a stage.
class World {
public:
    void AddAgent(Agent& a) { agents.push_back(&a); }
    void Update(float dTime);

    std::vector<Agent*> agents;
};
}  // namespace Drund

namespace Drund::Agents {
class AiCreature;
class Hero;
}  // namespace Drund::Agents

namespace Engine {

struct PlayerAction {
    std::string ToString() const;

    int32_t playerId = 0;
    int32_t frameNumber = 0;
    Drund::ClientEvent clientEvent{};
    int8_t toggle = 0;
    std::vector<int32_t> clientParams;
};

class AbstractGame {
public:
    virtual ~AbstractGame() = default;
    virtual void Step(float dTime) = 0;
    virtual void AddPlayer(int32_t playerId, GameEntity& player) = 0;

    void AddFrameAction(PlayerAction action, int32_t frame);
    void AddCurrentFrameAction(PlayerAction action) { AddFrameAction(std::move(action), currentFrame); }
    void ClearActions() { actions.clear(); }
    void SetCurrentFrame(int32_t newCurrentFrame) { currentFrame = newCurrentFrame; }

    std::vector<PlayerAction> actions;
    int32_t currentFrame = 0;
};

namespace Actions {

// Applies what the player did to his agent.
class PlayerActionProcessor {
public:
    explicit PlayerActionProcessor(Drund::KorvathGame& game) : game(game) {}

    void ProcessAll(std::vector<PlayerAction>& actions);
    void Process(const PlayerAction& action);
    void HandleWalk(const PlayerAction& action, Drund::Agent& player);

private:
    Drund::KorvathGame& game;
};

}  // namespace Actions
}  // namespace Engine

namespace Drund {

// The world of one stage. It owns all its agents, missiles included, until the stage is dropped as a whole.
class KorvathGame : public ::Engine::AbstractGame {
public:
    KorvathGame();
    ~KorvathGame() override;

    // An agent of this stage with the next id: game.Make<AiCreature>(def, &levelParams).
    template <class T, class... A>
    T& Make(A&&... arguments) {
        auto made = std::make_unique<T>(GetNextId(), std::forward<A>(arguments)...);
        T& agent = *made;
        owned.push_back(std::move(made));
        return agent;
    }

    int32_t GetNextId() { return ++lastEntityId; }
    void AddPlayer(int32_t playerId, ::Engine::GameEntity& player) override;  // a hero; anyone else is a cast error
    void AddCreature(Agents::AiCreature& creature);
    const std::vector<Agents::AiCreature*>& GetCreatures() const { return creatures; }
    Agent* GetPlayerById(int32_t id) const;
    World& GetWorld() { return world; }
    int32_t activeCreaturesCount() const;
    void Step(float dTime) override;

    World world;
    ::Engine::Actions::PlayerActionProcessor playerActionProcessor;
    Runtime::OrderedMap<int32_t, Agent*> players;
    Agents::Hero* mainPlayer = nullptr;
    std::vector<Agents::AiCreature*> creatures;  // grows while a stage runs: walk it by index
    int32_t lastEntityId = 0;

private:
    std::vector<std::unique_ptr<::Engine::GameEntity>> owned;
};

}  // namespace Drund
