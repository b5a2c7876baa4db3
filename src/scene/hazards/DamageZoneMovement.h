#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours::Obstacles {

// Lets a zone wander over the floor, or after the hero. Its body does the moving.
class DamageZoneMovement : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onEnabled() override { moveTime = 0; }
    void onFrame() override;
    void onStrike(Runtime::SceneObject& other, const Runtime::Strike& strike) override;

    float speed = 5;
    float dirMoveTimeMin = 1, dirMoveTimeMax = 4;  // seconds in one direction
    bool aimOnPlayer = false;
    float spinSpeed = 0;  // turns a second
    Runtime::Vector3 spinAxis;

private:
    void ChangeDirection();
    void CheckStuck();
    Runtime::Vector3 ChooseDirection() const;
    void DrawMoveTime();

    Runtime::Ref<Runtime::Body> rig;
    Runtime::Vector3 velocity;
    float moveTime = 0;
    int32_t stuckFrames = 0;
};

}  // namespace Korvath::Game::Behaviours::Obstacles
