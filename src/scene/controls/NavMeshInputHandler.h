#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"
#include "scene/controls/Detour.h"
#include "scene/controls/InputHandler.h"

namespace Client::Engine {
class AgentBehaviour;
}
namespace Drund::Agents {
class Hero;
}
namespace Korvath::Game::Movement {
class Navigation;
}

namespace Client::Controls {

// Steers the hero of one stage. While it isn't active, or he is dead, it hears nothing, stops included.
class NavMeshInputHandler : public InputHandler {
public:
    static constexpr float SqrApproachDistance = 0.04f;  // a point as near as this is reached

    explicit NavMeshInputHandler(Engine::AgentBehaviour& behaviour);  // a hero's, or it is a cast error

    void OnMove(float x, float z) override;
    void OnMove(Runtime::Vector3 direction);  // its length scales the speed
    void OnStop() override;
    void SetActive(bool value) override { active = value; }

    bool active = true;

private:
    bool listens() const;

    Runtime::Ref<::Korvath::Game::Movement::Navigation> navigation;
    Runtime::Ref<Runtime::SceneObject> playerTransform;
    Runtime::Vector3 currentDirection;
    Detour detour;
    Drund::Agents::Hero* heroAgent;
};

}  // namespace Client::Controls
