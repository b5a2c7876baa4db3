/*
 * Turns pointer events into presses, and into the look of a control that is held or closed. Down
 * and up only drive the sinking; the click is what reaches pressed(), where a button runs its
 * handlers and a toggle changes its value. The look is worked out afresh in show() from held and
 * two time stamps. Handlers from the scene file run before those added by code.
 */
#include "runtime/widgets/Button.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr float SINK_SECONDS = 0.08f;
constexpr float SUNK_SCALE = 0.96f, SUNK_LIGHT = 0.88f;
constexpr float CLOSED_ALPHA = 0.55f;
constexpr float KEPT_SECONDS = 0.35f, GREY_SECONDS = 0.1f;  // what closes only for a moment doesn't flicker

}  // namespace

void Control::describe(Fields& fields) {
    fields.value("interactable", open);
    fields.value("reacts", reacts);
    fields.value("rest", restBefore);
}

void Control::onEnabled() { rectangle(*this).control = this; }

void Control::onDisabled() {
    rectangle(*this).control = nullptr;
    held = false;
    // Without times, a control enabled again shows no rest of a movement, and is grey at once if
    // it is closed.
    changedAt = openAt = -1;
}

void Control::closeForAMoment() {
    open = false;
    openAt = Time::realTime();
}

void Control::onPointerDown(Pointer&) {
    if (!open) return;
    held = true;
    changedAt = Time::realTime();
}

void Control::onPointerUp(Pointer&) {
    // Asks for held, not open, so a control that was closed under the finger still rises again.
    if (!held) return;
    held = false;
    changedAt = Time::realTime();
}

void Control::onPointerClick(Pointer&) {
    // What counts is whether it is open at the click, not whether it was when the finger came
    // down.
    if (open) pressed();
}

void Control::show(Painter::View& view) const {
    if (!reacts) return;
    if (open) openAt = Time::realTime();
    // Closed 0.4 s ago gives (0.4 - 0.35) / 0.1 = 0.5, half grey, with alpha multiplied by 0.775.
    // One never seen open is fully grey from the start.
    const float closed = openAt < 0 ? 1 : clamp01((Time::realTime() - openAt - KEPT_SECONDS) / GREY_SECONDS);
    view.grey = std::max(view.grey, closed);
    view.tint.a *= mix(1.0f, CLOSED_ALPHA, closed);
    if (closed == 1) return;
    const float moved = changedAt < 0 ? 1 : clamp01((Time::realTime() - changedAt) / SINK_SECONDS);
    // 0.04 s after the press this is 0.5, which gives scale 0.98 and light 0.94; after the release
    // it runs back to 0.
    const float sunk = held ? moved : 1 - moved;
    if (sunk <= 0) return;
    const float light = mix(1.0f, SUNK_LIGHT, sunk), scale = mix(1.0f, SUNK_SCALE, sunk);
    view.tint = {view.tint.r * light, view.tint.g * light, view.tint.b * light, view.tint.a};
    const Box2 box = rectangle(*this).box();
    const Vector2 center = view.place.point({box.x + box.width / 2, box.y + box.height / 2});
    // The origin moves towards the centre by the same factor, so the control shrinks around its
    // middle: with centre (100, 50) and scale 0.96, an origin at (0, 0) goes to (4, 2).
    view.place = {view.place.x * scale, view.place.y * scale, center + (view.place.origin - center) * scale};
}

void Button::setHandler(Action<> handler) {
    clicked.clear();
    clicked.add(std::move(handler));
}

void Button::press() {
    if (interactable() && activeAndEnabled()) pressed();
}

void Button::pressed() {
    const std::vector<Action<>> first = fromScene;  // a handler may change the list
    for (const Action<>& action : first) guarded([&] { action(); });
    clicked.raiseGuarded();
}

void Button::describe(Fields& fields) {
    Control::describe(fields);
    fields.value("onClick", fromScene);
}

void Toggle::setValue(bool value) {
    if (value == on) return;
    // Set before the others are switched off, so their handlers already find this one on. Their
    // own calls pass false and skip the group, which ends the recursion.
    on = value;
    showMark();
    if (on && group)
        for (Toggle* other : group->allBelow<Toggle>(true))
            if (other != this && other->group == group) other->setValue(false);
    const std::vector<Action<>> first = fromScene;
    for (const Action<>& action : first) guarded([&] { action(); });
    changed.raiseGuarded(value);
}

void Toggle::setHandler(Action<bool> handler) {
    changed.clear();
    changed.add(std::move(handler));
}

void Toggle::pressed() {
    // In a group, pressing the toggle that is on changes nothing; only code can switch it off
    // directly.
    if (!on || !group) setValue(!on);
}

void Toggle::showMark() {
    if (mark) mark->setActive(on);
    if (emptyMark) emptyMark->setActive(!on);
}

// setValue returns early for an unchanged value, so the marks have to be matched to the first
// value here.
void Toggle::onCreated() { showMark(); }

void Toggle::describe(Fields& fields) {
    Control::describe(fields);
    fields.value("value", on);
    fields.optional("group", group);
    fields.optional("mark", mark);
    fields.optional("emptyMark", emptyMark);
    fields.value("onChange", fromScene);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Button>;
template struct Runtime::Registered<Runtime::Toggle>;
