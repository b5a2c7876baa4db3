#pragma once

#include <optional>

#include "runtime/base/Enum.h"
#include "runtime/base/Signal.h"
#include "runtime/widgets/LiveWidget.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

enum class TouchPhase { Began, Moved, Stationary, Ended, None };
constexpr auto enumRows(TouchPhase) {
    return std::to_array<EnumRow<TouchPhase>>({{TouchPhase::Began, "Began"},
                                               {TouchPhase::Moved, "Moved"},
                                               {TouchPhase::Stationary, "Stationary"},
                                               {TouchPhase::Ended, "Ended"},
                                               {TouchPhase::None, "None"}});
}

// An on-screen stick. Axes run from −1 to 1, x to the right and y up. One finger holds it; when that lifts, another one
// that went down on it meanwhile goes on.
class Joystick : public LiveWidget, public DownHandler, public UpHandler, public DragHandler {
public:
    Signal<float, float> onDown;                // it was touched
    Signal<float, float, TouchPhase> onUpdate;  // each frame

    Vector2 axes() const { return stick; }
    TouchPhase phase() const { return touch; }

    // Plays a touch without a finger: from the next frame on the stick is held there, until Ended or None.
    void play(Vector2 axes, TouchPhase phase);

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDisabled() override;
    void onTick() override;
    void onPointerDown(Pointer& pointer) override;
    void onPointerUp(Pointer& pointer) override;
    void onDragBegin(Pointer&) override {}  // it follows the finger by itself, without a threshold
    void onDrag(Pointer&) override {}
    void onDragEnd(Pointer&) override {}

private:
    Vector2 axesAt(Vector2 pixel) const;
    void grasp(int finger, Vector2 pixel);
    void begin(Vector2 axes);
    void follow(Vector2 axes);
    void letGo();
    void end();
    void showKnob();

    Ref<Rectangle> base;
    Ref<Rectangle> knob;
    float reach = 120;    // units from the middle to the end of the way
    bool floats = false;  // the base comes to where the finger goes down
    Vector2 home;

    std::optional<int> finger, otherFinger;
    std::optional<Vector2> played;
    Vector2 stick;
    TouchPhase touch = TouchPhase::None;
};

}  // namespace Runtime
