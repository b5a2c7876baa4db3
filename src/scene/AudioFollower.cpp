/*
 * Copies the player object's position to this object once a frame, and leaves this one where it is
 * while the game context has no player object.
 */
#include "scene/AudioFollower.h"

#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

namespace Korvath::Common {

void AudioFollower::onCreated() { gameContext = GameRegister::Get<Game::GameContext>(); }

void AudioFollower::onFrame() {
    if (gameContext->playerObject) object().setPosition(gameContext->playerObject->position());
}

}  // namespace Korvath::Common

template struct Runtime::Registered<Korvath::Common::AudioFollower>;
