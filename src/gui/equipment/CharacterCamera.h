#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Equipment {

// A finger on the picture of a figure turns it; let go, it swings back to face the player. Up and down it moves the
// list in which the picture lies.
class CharacterCamera : public Runtime::Component, public Runtime::DragHandler {
public:
    void DragBegun();
    void OnDrag(const Runtime::Pointer& pointer);
    void DrugEnd();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onStarted() override;
    void onFrame() override;
    bool follows(Runtime::Vector2 way) const override;
    void onPotentialDrag(Runtime::Pointer& pointer) override;
    void onDragBegin(Runtime::Pointer& pointer) override;
    void onDrag(Runtime::Pointer& pointer) override;
    void onDragEnd(Runtime::Pointer& pointer) override;

private:
    void FitScreen();
    bool IsCompanionThere() const;

    Runtime::Ref<Runtime::SceneObject> displayAnchor;  // its first child turns
    Runtime::Ref<Runtime::SceneObject> companions;     // beside it, if there are any
    Runtime::Ref<Runtime::Camera> camera;
    float rotationSensitivity = 0.5f;
    Runtime::Ref<Runtime::SceneObject> pivot;
    Runtime::Rotation lastRotation;
    bool isRotating = false;
    float uiScaleRatio = 1;
};

}  // namespace Korvath::GUI::Equipment
