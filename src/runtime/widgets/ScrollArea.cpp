#include "runtime/widgets/ScrollArea.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"

namespace Runtime {
namespace {

constexpr float KEPT_SPEED = 0.1f;       // share of it after a second
constexpr float RETURN_SECONDS = 0.07f;  // in which most of the way back from beyond the edge is made
constexpr float SLOWEST = 12;            // units per second; below it the content rests
constexpr float STRETCH = 0.55f;         // how far the content can be pulled beyond its edge
constexpr float RUNNING = 250;           // units per second; whoever touches a faster list wants to stop it
constexpr float WHEEL_WAY = 600;         // for a notch …
constexpr float WHEEL_SHARE = 0.8f;      // … but no more of the view, so that nothing is passed unseen
constexpr float WHEEL_SECONDS = 0.05f;   // in which most of what is left of that way is made

// What a pull beyond the edge comes to: less and less, never more than the view's length.
float stretched(float beyond, float length) {
    if (length <= 0) return 0;
    const float way = std::fabs(beyond);
    return std::copysign((1 - 1 / (way * STRETCH / length + 1)) * length, beyond);
}

}  // namespace

Rectangle& ScrollArea::content() const { return *inner; }

Rectangle& ScrollArea::view() const { return frame ? *frame : rectangle(*this); }

Vector2 ScrollArea::offset() const {
    const Vector3 local = content().object().localPosition();
    const Box2 own = content().box(), around = view().box();
    return {local.x + own.x - around.x, local.y + own.y - around.y};
}

void ScrollArea::setOffset(Vector2 offset) {
    const Vector2 by = offset - this->offset();
    if (by == Vector2{}) return;
    const Vector3 local = content().object().localPosition();
    content().object().setLocalPosition({local.x + by.x, local.y + by.y, local.z});
}

Vector2 ScrollArea::nearestAllowed(Vector2 offset) const {
    const Vector2 room = content().size() - view().size();
    return {room.x > 0 ? clamp(offset.x, -room.x, 0.0f) : 0, room.y > 0 ? clamp(offset.y, -room.y, 0.0f) : -room.y};
}

Vector2 ScrollArea::position() const {
    const Vector2 room = content().size() - view().size(), at = offset();
    return {room.x > 0 ? clamp01(-at.x / room.x) : 0, room.y > 0 ? clamp01(-at.y / room.y) : 1};
}

void ScrollArea::setPosition(Vector2 position) {
    const Vector2 room = content().size() - view().size();
    Vector2 at = offset();
    for (const int axis : {0, 1})
        if (room[axis] > 0 && !std::isnan(position[axis])) at[axis] = -room[axis] * clamp01(position[axis]);
    setOffset(nearestAllowed(at));
    speed = {};
    if (motion != Motion::Finger) motion = Motion::Rest;
}

void ScrollArea::leadTo(Vector2 position) {
    const Vector2 before = offset();
    setPosition(position);
    if (Time::unscaledDelta() > 0) speed = (offset() - before) / Time::unscaledDelta();
}

void ScrollArea::setScrolls(bool horizontally, bool vertically) {
    horizontal = horizontally;
    vertical = vertically;
}

void ScrollArea::onCreated() { view().setClips(true); }

void ScrollArea::onDisabled() {
    LiveWidget::onDisabled();
    motion = Motion::Rest;
    speed = {};
}

void ScrollArea::onTick() {
    const float seconds = Time::unscaledDelta();
    if (motion == Motion::Rest) speed = {};  // a tween tells it anew in each frame
    if (motion == Motion::Rest || seconds <= 0 || !inner) return;
    if (motion == Motion::Wheel) return runByWheel(seconds);
    if (motion == Motion::Finger) {
        speed = mix(speed, (offset() - last) / seconds, std::min(1.0f, seconds * 20));
        last = offset();
        return;
    }
    Vector2 at = offset() + speed * seconds;
    const Vector2 allowed = nearestAllowed(at);
    speed = speed * std::pow(KEPT_SPEED, seconds);
    for (const int axis : {0, 1})
        if (at[axis] != allowed[axis]) {
            speed[axis] = 0;
            at[axis] = mix(at[axis], allowed[axis], 1 - std::exp(-seconds / RETURN_SECONDS));
        }
    if (speed.length() < SLOWEST && (at - allowed).length() < 0.5f) {
        at = allowed;
        speed = {};
        motion = Motion::Rest;
    }
    setOffset(at);
}

// The speed tells how much of the way is left. The content may get another size meanwhile.
void ScrollArea::runByWheel(float seconds) {
    const Vector2 at = offset(), goal = nearestAllowed(at + speed * WHEEL_SECONDS);
    Vector2 left = (goal - at) * std::exp(-seconds / WHEEL_SECONDS);
    if (left.length() < 0.5f) {
        left = {};
        motion = Motion::Rest;
    }
    speed = left / WHEEL_SECONDS;
    setOffset(goal - left);
}

void ScrollArea::keepInside() {
    if (motion == Motion::Rest && inner) setOffset(nearestAllowed(offset()));
}

void ScrollArea::onLaidOut() { keepInside(); }

Vector2 ScrollArea::toView(Vector2 pixel) const {
    return placeOnScreen(view().object()).local(pixel).value_or(Vector2{});
}

bool ScrollArea::follows(Vector2 way) const { return vertical || (horizontal && std::fabs(way.x) >= std::fabs(way.y)); }

// What the player sees, also on the way back from beyond the edge.
Vector2 ScrollArea::pace() const {
    if (motion != Motion::Free) return speed;
    const Vector2 at = offset();
    return speed + (nearestAllowed(at) - at) / RETURN_SECONDS;
}

bool ScrollArea::stops(Pointer& pointer) {
    if (!inner || pace().length() < RUNNING || !view().pixels().contains(pointer.position)) return false;
    // A tween moves it unasked: whoever taps on a cover before it, to close the window, doesn't mean the list.
    if (motion == Motion::Rest && !pointer.pressed->isBelow(content().object())) return false;
    killTweens(*this);
    speed = {};
    return true;
}

void ScrollArea::onPotentialDrag(Pointer& pointer) {
    speed = {};
    if (SceneObject* outer = listAround()) sendPotentialDrag(*outer, pointer);
}

void ScrollArea::onDragBegin(Pointer& pointer) {
    if (!inner) return;
    killTweens(*this);  // it no longer runs by itself
    motion = Motion::Finger;
    grip = offset() - toView(pointer.pressedAt);
    last = offset();
    speed = {};
}

void ScrollArea::onDrag(Pointer& pointer) {
    if (motion != Motion::Finger || !inner) return;
    const Vector2 wanted = toView(pointer.position) + grip, allowed = nearestAllowed(wanted), now = offset();
    const Vector2 size = view().size();
    const auto along = [&](int axis, bool scrolls) {
        return scrolls ? allowed[axis] + stretched(wanted[axis] - allowed[axis], size[axis]) : now[axis];
    };
    setOffset({along(0, horizontal), along(1, vertical)});
}

void ScrollArea::onDragEnd(Pointer&) {
    if (motion == Motion::Finger) motion = Motion::Free;
}

void ScrollArea::onWheel(Pointer& pointer, Vector2 turn) {
    if (motion == Motion::Finger || !inner) return;
    if (SceneObject* outer = listAround(); outer && sendWheel(*outer, pointer, turn)) return;
    if (!vertical && !horizontal) return;
    killTweens(*this);
    const int axis = vertical ? 1 : 0;
    const float notch = std::min(WHEEL_WAY, view().size()[axis] * WHEEL_SHARE);
    const Vector2 at = offset();
    Vector2 goal = motion == Motion::Wheel ? at + speed * WHEEL_SECONDS : at;
    goal[axis] += turn.y * (vertical ? -notch : notch);
    speed = (nearestAllowed(goal) - at) / WHEEL_SECONDS;
    motion = Motion::Wheel;
}

void ScrollArea::describe(Fields& fields) {
    fields.ref("content", inner);
    fields.optional("view", frame);
    fields.value("horizontal", horizontal);
    fields.value("vertical", vertical);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::ScrollArea>;
