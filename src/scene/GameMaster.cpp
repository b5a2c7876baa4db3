/*
 * Runs the battle in steps of fixed length and works out how far the views are between two of
 * them. TryStep waits until enough real time has gone by, then hands over the player's events,
 * steps the world, updates the waves and checks for the end. The local event keeper gathers events
 * between steps, while the world scene and the interpolator serve the positions of the views.
 */
#include "scene/GameMaster.h"

#include "battle/Hero.h"
#include "battle/levels/WaveSpawner.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "scene/AgentBehaviour.h"

namespace Client::Engine {
namespace Core {

GameMaster::GameMaster(Drund::KorvathGame& game, ClientEventKeeper& eventKeeper, int32_t fps)
    : game(game),
      eventKeeper(eventKeeper),
      lastStepTime(Runtime::Time::realMillis()),
      stepTime(Runtime::toInt(1000.0f / static_cast<float>(fps))) {}

GameMaster::~GameMaster() = default;

bool GameMaster::TryStep() {
    // Relies on the order of the enum: Lose and Inactive hold the world still, while Active and
    // Win let it go on.
    if (state > GameStatus::Win) {
        if (waveSpawner) waveSpawner->PutOff(Runtime::Time::delta());  // whoever lies on the ground may rise again
        return false;
    }
    const int64_t now = Runtime::Time::realMillis();
    if (now - lastStepTime < stepTime) return false;
    lastStepTime = now;  // lost time isn't made up for
    // Events go in before the step and are cleared after it, so the step can act on them and the
    // next one doesn't get them again.
    eventKeeper.ProcessEvents(game);
    game.Step(static_cast<float>(stepTime) * 0.001f);
    eventKeeper.ClearExpiredEvents();
    if (waveSpawner) waveSpawner->Update();
    CheckGameEndConditions();
    return true;
}

void GameMaster::ChangeStatus(GameStatus newStatus) {
    if (newStatus == state) return;
    state = newStatus;
    StatusChanged.raise(newStatus);
}

void GameMaster::SetWaveSpawner(std::unique_ptr<WaveSpawner> value) { waveSpawner = std::move(value); }

// A loss is tested first: if the hero and the last enemy fall in the same step, the stage is lost.
void GameMaster::CheckGameEndConditions() {
    if (IsGameLost())
        ChangeStatus(GameStatus::Lose);
    else if (IsGameWon())
        ChangeStatus(GameStatus::Win);
}

bool GameMaster::IsGameLost() const { return game.mainPlayer && !game.mainPlayer->active; }

bool GameMaster::IsGameWon() const {
    // A stage without a spawner has no waves to wait for, so an empty field is enough.
    return (!waveSpawner || waveSpawner->AllWavesSpawned()) && game.activeCreaturesCount() == 0;
}

}  // namespace Core

namespace Local {

void LocalClientEventKeeper::AddClientEvent(Drund::ClientEvent clientEvent, int8_t toggle,
                                            std::vector<int32_t> eventParams) {
    actions.push_back(
        {.playerId = playerId, .clientEvent = clientEvent, .toggle = toggle, .clientParams = std::move(eventParams)});
}

void LocalClientEventKeeper::ProcessEvents(Drund::KorvathGame& game) {
    for (const auto& action : actions) game.AddCurrentFrameAction(action);
}

}  // namespace Local

void WorldScene::RegisterAgent(AgentBehaviour& bhvr) { agentBhvrs.set(bhvr.agent->id, bhvr); }

void WorldScene::FullUpdate() {
    for (const auto& [id, bhvr] : agentBhvrs)
        if (bhvr) bhvr->posTracker.UpdatePosition();
}

void WorldScene::Interpolate(float interpolation) {
    for (const auto& [id, bhvr] : agentBhvrs)
        if (bhvr) bhvr->posTracker.InterpolateCurrentPosition(interpolation);
}

GameInterpolator::GameInterpolator(int32_t fps) : frameTime(1 / static_cast<float>(fps)) { Init(); }

void GameInterpolator::Init() {
    startInterpolationTime = endInterpolationTime = lastPositionUpdateTime = Runtime::Time::gameTime();
    interpolationTime = 0;
}

void GameInterpolator::Step() { interpolationTime += Runtime::Time::delta(); }

void GameInterpolator::FinishStep() {
    startInterpolationTime = lastPositionUpdateTime;
    endInterpolationTime = Runtime::Time::gameTime() + frameTime;
    interpolationTime = 0;
}

float GameInterpolator::GetInterpolationFactor() const {
    // An empty span, as Init leaves it, counts as finished; this also keeps the division below
    // away from 0.
    if (startInterpolationTime >= endInterpolationTime) return 1;
    return Runtime::clamp01(interpolationTime / (endInterpolationTime - startInterpolationTime));
}

void GameInterpolator::OnPositionsUpdated() { lastPositionUpdateTime = Runtime::Time::gameTime(); }

}  // namespace Client::Engine
