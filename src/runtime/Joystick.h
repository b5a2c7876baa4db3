#pragma once

#include "runtime/Enum.h"
#include "runtime/Pointer.h"
#include "runtime/Rectangle.h"
#include "runtime/Signal.h"

namespace Runtime {

enum class TouchPhase { Began, Moved, Stationary, Ended, None };
constexpr auto enumRows(TouchPhase) {
    return std::to_array<EnumRow<TouchPhase>>({{TouchPhase::Began, "Began"},
                                               {TouchPhase::Moved, "Moved"},
                                               {TouchPhase::Stationary, "Stationary"},
                                               {TouchPhase::Ended, "Ended"},
                                               {TouchPhase::None, "None"}});
}

// An on-screen stick. Axes run from −1 to 1, x to the right and y up.
class Joystick : public Component, public DownHandler {
public:
    Signal<float, float> onDown;                // it was touched
    Signal<float, float, TouchPhase> onUpdate;  // each frame

    Vector2 axes() const { return stick; }
    TouchPhase phase() const { return touch; }
    // Plays a touch from outside, one phase a frame; the following frames go on with Stationary, or None after Ended.
    void play(Vector2 axes, TouchPhase phase);

    void describe(Fields& fields) override;
    void onDisabled() override;
    void onPointerDown(Pointer& pointer) override;

private:
    Ref<Rectangle> base;
    Ref<Rectangle> knob;
    float reach = 120;    // units from the middle to the end of the way
    bool floats = false;  // the base comes to the finger
    Vector2 stick;
    TouchPhase touch = TouchPhase::None;
};

}  // namespace Runtime
