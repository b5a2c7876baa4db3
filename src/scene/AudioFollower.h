#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::Game {
class GameContext;
}

namespace Korvath::Common {

// Stays with the hero: what is heard is heard where he stands.
class AudioFollower : public Runtime::Component {
public:
    void onCreated() override;
    void onFrame() override;

private:
    const Game::GameContext* gameContext = nullptr;
};

}  // namespace Korvath::Common
