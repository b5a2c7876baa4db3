#pragma once

#include <optional>

#include "runtime/base/Enum.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

namespace Runtime {

class SceneObject;

// A touch or the mouse, as widgets see it. It keeps the widgets that it went down on.
struct Pointer {
    int id = 0;        // the mouse is −1, fingers count from 0
    Vector2 position;  // pixels, origin at the lower left
    Vector2 delta;     // since the last event; when a drag begins, since it went down
    Vector2 pressedAt;
    Ref<SceneObject> pressed;  // the front-most object where it went down
    Ref<SceneObject> hit;      // … and where it is now
    bool dragging = false;
};

// Whoever clicks on at one place means what lay there when he began. Clicks that began on something else mean this only
// after a rest: a short one outlasts slow double clicks, a long one all habits. Whoever clicks on this for five seconds
// means it, too; where a glance is enough, for one.
enum class Rest { None, Glance, Short, Long };
constexpr auto enumRows(Rest) {
    return std::to_array<EnumRow<Rest>>(
        {{Rest::None, "None"}, {Rest::Glance, "Glance"}, {Rest::Short, "Short"}, {Rest::Long, "Long"}});
}

// A component takes part in what it implements. The front-most graphic that catches touches is asked first, then its
// ancestors; the first object that handles this kind of event gets it, and nobody behind it does.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void onPointerClick(Pointer& pointer) = 0;  // down and up on it, without a drag in between
    virtual Rest rest() const { return Rest::None; }    // for what can't be undone
};
// Keeps clicks from what lies behind it, while that comes or goes. They still mean whatever they meant.
struct ClickShield : ClickHandler {
    void onPointerClick(Pointer&) final {}
};
struct DownHandler {
    virtual ~DownHandler() = default;
    virtual void onPointerDown(Pointer& pointer) = 0;
};
struct UpHandler {
    virtual ~UpHandler() = default;
    virtual void onPointerUp(Pointer& pointer) = 0;  // wherever that is, if it was pressed; also when a drag begins
};
struct DragHandler {
    virtual ~DragHandler() = default;
    // How many pixels a finger may move on it and still press, also where drags begin at once.
    virtual float slip() const { return 0; }
    // Whether a drag that begins in this direction is its own; else the next one around it gets it, if there is any.
    virtual bool follows(Vector2) const { return true; }
    // Stops what runs under the finger. True when that was all the finger came for: it presses nothing then.
    virtual bool stops(Pointer&) { return false; }
    virtual void onPotentialDrag(Pointer&) {}  // went down where a drag may begin
    virtual void onDragBegin(Pointer& pointer) = 0;
    virtual void onDrag(Pointer& pointer) = 0;
    virtual void onDragEnd(Pointer& pointer) = 0;
};
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual void onWheel(Pointer& pointer, Vector2 turn) = 0;
};

// Hands an event on: the object or its first ancestor that handles it gets it. False when nobody does.
bool sendDown(SceneObject& object, Pointer& pointer);
bool sendUp(SceneObject& object, Pointer& pointer);
bool sendPotentialDrag(SceneObject& object, Pointer& pointer);
bool sendDragBegin(SceneObject& object, Pointer& pointer);
bool sendDrag(SceneObject& object, Pointer& pointer);
bool sendDragEnd(SceneObject& object, Pointer& pointer);
bool sendWheel(SceneObject& object, Pointer& pointer, Vector2 turn);

namespace Touch {

// How many pixels a pointer moves at least before it drags: 15 in the menu, 0 in battle.
void setDragThreshold(float pixels);

std::optional<Vector2> position(int pointer);  // of one that is down

// It does something else from now on: who has clicked on it rests for so long before he means that.
void renew(const SceneObject& object, float seconds = 1);

// The front-most object at a pixel that catches touches, or none.
SceneObject* hit(Vector2 pixel);
// A pixel where a finger reaches the object, its centre if possible. None when it is covered or doesn't show.
std::optional<Vector2> reach(const SceneObject& object);
// Whether some of it shows: it lies on the screen, nothing has faded it out, and nobody who catches touches covers it.
bool visible(const SceneObject& object);

}  // namespace Touch
}  // namespace Runtime
