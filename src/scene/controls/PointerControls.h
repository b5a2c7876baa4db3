#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Client::Engine {
class LocalGameRunner;
}

namespace Client::Controls {

class NavMeshInputHandler;

// Sends the hero to where the floor is pointed at, in scenes that hold it.
class PointerControls : public Runtime::Component {
public:
    void Init(NavMeshInputHandler& value) { handler = &value; }
    void CheckPointer();
    void OnPointerDown(Runtime::Vector3 point);
    void OnPointerUp();

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

    Runtime::Ref<Runtime::Collider> ground;
    Runtime::Ref<Engine::LocalGameRunner> localGame;
    NavMeshInputHandler* handler = nullptr;
};

}  // namespace Client::Controls
