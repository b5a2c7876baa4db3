#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Client::Controls {

class NavMeshInputHandler;

// Steers the hero by arrow keys or W, A, S, D. Only a movement that began here ends here.
class KeyboardControls : public Runtime::Component {
public:
    static constexpr Runtime::Vector3 DirectionUp{0, 0, 1}, DirectionDown{0, 0, -1};
    static constexpr Runtime::Vector3 DirectionLeft{-1, 0, 0}, DirectionRight{1, 0, 0};

    void Init(NavMeshInputHandler& value) { handler = &value; }
    void ProcessInput();

    void onFrame() override;

    bool movingWithKeyboard = false;
    Runtime::Vector3 moveDirection;
    Runtime::Rotation movementCalibration;
    NavMeshInputHandler* handler = nullptr;  // the stage's
};

}  // namespace Client::Controls
