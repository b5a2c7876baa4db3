/*
 * Empties the stage's context, yet keeps the subscribers of OnReinitialized.
 */
#include "game/run/GameContext.h"

namespace Korvath::Game {

void GameContext::Clear() {
    auto listeners = std::move(OnReinitialized);
    *this = {};
    OnReinitialized = std::move(listeners);
}

}  // namespace Korvath::Game
