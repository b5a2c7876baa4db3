#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game {
class GameContext;
}

namespace Korvath::Controls {

// Keeps the main camera in front of the hero. Only its depth follows; side, height and turn are the scene's.
class PlayerCamera : public Runtime::Component {
public:
    Runtime::Vector3 offset{10, 0, -8};
    float smoothing = 4;
    float teleportDistance = 2;  // a longer way in one frame is no walk

    void ShowFrom(float heroDepth);  // at once, wherever the hero is

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onLateFrame() override;

private:
    void InitPlayer();
    void InstantCenter();
    void Follow();
    float GetSqrPlayerPosDelta() const;
    Runtime::Vector3 GetTargetPosition(const Runtime::SceneObject& camera) const;

    Game::GameContext* gameContext = nullptr;
    Runtime::Ref<Runtime::SceneObject> player;
    Runtime::Vector3 lastPlayerPos;
    float sqrTeleportDistance = 0;
};

}  // namespace Korvath::Controls
