#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"

namespace Client::Engine {
class WorldScene;
}
namespace Client::Engine::Core {
class GameMaster;
}
namespace Drund {
class KorvathGame;
}
namespace Drund::Agents {
class Hero;
}
namespace Korvath::Game::Local {
class LocalLevelRunner;
class PickupResolver;
struct LevelParams;
}  // namespace Korvath::Game::Local
namespace Korvath::Game::Scene {
class SceneObjectMaker;
}
namespace Korvath::Model::Levels {
class ObjectLocator;
}

namespace Korvath::Game {

// The running stage, for whoever acts in it. All of it belongs to the stage; outside a battle scene it is empty.
class GameContext {
public:
    void Clear();  // when the battle scene goes

    Drund::KorvathGame* currentGame = nullptr;
    Local::LocalLevelRunner* levelRunner = nullptr;
    ::Client::Engine::WorldScene* worldScene = nullptr;
    Model::Levels::ObjectLocator* objectLocator = nullptr;
    ::Client::Engine::Core::GameMaster* gameMaster = nullptr;
    Drund::Agents::Hero* playerHero = nullptr;  // once he stands, after the rest
    Runtime::Ref<Runtime::SceneObject> playerObject;
    Scene::SceneObjectMaker* maker = nullptr;
    Local::PickupResolver* pickupResolver = nullptr;
    const Local::LevelParams* levelParams = nullptr;

    Runtime::Signal<> OnReinitialized;
};

}  // namespace Korvath::Game
