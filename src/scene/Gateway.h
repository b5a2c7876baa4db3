#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Scene {

// The door out of a stage. It bars the way until the stage is won.
class Gateway : public Runtime::Component {
public:
    void Open() { SetOpened(true); }
    void Close() { SetOpened(false); }
    bool isOpened() const { return opened; }
    Runtime::BoxCollider* ExitCollider();

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onTouch(Runtime::SceneObject& other) override;

    Runtime::Signal<> Entered;  // by the hero, whether it is open or not

private:
    void SetOpened(bool value);

    Runtime::Ref<Runtime::SceneObject> closedDoor;
    Runtime::Ref<Runtime::SceneObject> doorGlow;
    Runtime::Ref<Runtime::BoxCollider> exitCollider;
    Runtime::Ref<Runtime::Obstacle> obstacle;
    bool opened = false;
};

}  // namespace Korvath::GUI::Scene
