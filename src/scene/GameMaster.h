#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/KorvathGame.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"

namespace Korvath::Game {

enum class GameStatus : int32_t { Active, Win, Lose, Inactive };

}
namespace Korvath::Model::Levels {
class WaveSpawner;
}

namespace Client::Engine {

class AgentBehaviour;

namespace Core {

// What the player did since the last step.
class ClientEventKeeper {
public:
    virtual ~ClientEventKeeper() = default;
    virtual void AddClientEvent(Drund::ClientEvent clientEvent, int8_t toggle, std::vector<int32_t> eventParams) = 0;
    virtual void ProcessEvents(Drund::KorvathGame& game) = 0;
    virtual void ClearExpiredEvents() = 0;
};

// Steps the world, calls its waves, and tells when it is won or lost.
class GameMaster {
public:
    using GameStatus = ::Korvath::Game::GameStatus;
    using WaveSpawner = ::Korvath::Model::Levels::WaveSpawner;

    GameMaster(Drund::KorvathGame& game, ClientEventKeeper& eventKeeper, int32_t fps);
    ~GameMaster();

    bool TryStep();  // once a frame; true if the world made a step
    GameStatus status() const { return state; }
    void ChangeStatus(GameStatus newStatus);
    bool IsGameWon() const;
    void SetWaveSpawner(std::unique_ptr<WaveSpawner> value);
    WaveSpawner* GetWaveSpawner() const { return waveSpawner.get(); }
    Drund::World& GetWorld() { return game.GetWorld(); }

    Runtime::Signal<GameStatus> StatusChanged;

private:
    bool IsGameLost() const;
    void CheckGameEndConditions();

    Drund::KorvathGame& game;
    ClientEventKeeper& eventKeeper;
    int64_t lastStepTime;  // milliseconds of real time
    int32_t stepTime;
    GameStatus state = GameStatus::Active;
    std::unique_ptr<WaveSpawner> waveSpawner;
};

}  // namespace Core

namespace Local {

class LocalClientEventKeeper : public Core::ClientEventKeeper {
public:
    explicit LocalClientEventKeeper(int32_t playerId) : playerId(playerId) {}

    void AddClientEvent(Drund::ClientEvent clientEvent, int8_t toggle, std::vector<int32_t> eventParams) override;
    void ProcessEvents(Drund::KorvathGame& game) override;
    void ClearExpiredEvents() override { actions.clear(); }

private:
    std::vector<::Engine::PlayerAction> actions;
    int32_t playerId;
};

}  // namespace Local

// The views of a stage's agents, by id. Missiles aren't among them.
class WorldScene {
public:
    void RegisterAgent(AgentBehaviour& bhvr);
    void FullUpdate();
    void Interpolate(float interpolation);

    // None if it isn't there, is gone or is no T.
    template <class T>
    T* GetBehaviour(int32_t id) const {
        const auto* found = agentBhvrs.get(id);
        return found ? dynamic_cast<T*>(found->get()) : nullptr;
    }
    template <class T>
    T* GetBehaviour(const Drund::Agent& agent) const {
        return GetBehaviour<T>(agent.id);
    }

private:
    Runtime::OrderedMap<int32_t, Runtime::Ref<AgentBehaviour>> agentBhvrs;
};

// How far the frame has moved between two steps.
class GameInterpolator {
public:
    explicit GameInterpolator(int32_t fps);

    void Init();
    void Step();
    void FinishStep();
    float GetInterpolationFactor() const;
    void OnPositionsUpdated();

private:
    float startInterpolationTime = 0, endInterpolationTime = 0, lastPositionUpdateTime = 0;
    float interpolationTime = 0;
    float frameTime;
};

}  // namespace Client::Engine
