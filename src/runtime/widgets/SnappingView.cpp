/*
 * Shifts a row of elements past a content that stays put and brings one of them to rest at local
 * 0. A single number, place, says how far the row is shifted; dragging and gliding change it, and
 * arrange() turns it into a local position for each active element. Letting go starts a glide,
 * onTick() carries it from one place to the other, and settle() then selects the nearest element
 * and raises the signals. Each tick arranges first, so children that came, went or changed order
 * are taken up before the movement goes on.
 */
#include "runtime/widgets/SnappingView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"

namespace Runtime {
namespace {

constexpr float FLING_SPEED = 500;  // units per second; faster fingers go on to the next element
constexpr float EDGE_GIVE = 0.4f;   // share of the way that the ends follow the finger outwards

}  // namespace

Rectangle& SnappingView::content() const { return inner ? *inner : rectangle(*this); }

Rectangle& SnappingView::viewport() const { return frame ? *frame : rectangle(*this); }

// Inactive children and those without a rectangle are skipped, so an index counts only the
// remaining ones and can differ from the child index.
template <class Call>
void SnappingView::eachElement(Call call) const {
    for (const SceneObject* child : content().object().children())
        if (Rectangle* element = child->activeSelf() ? findRectangle(*child) : nullptr) call(*element);
}

std::vector<Rectangle*> SnappingView::elements() const {
    std::vector<Rectangle*> found;
    eachElement([&](Rectangle& element) { found.push_back(&element); });
    return found;
}

float SnappingView::spacing() const {
    if (distance > 0) return distance;
    const int axis = vertical ? 1 : 0;
    if (fits) return viewport().size()[axis];
    const auto all = elements();
    return all.empty() ? viewport().size()[axis] : all.front()->size()[axis];
}

// C++ gives a remainder the sign of the dividend, hence the second one: −1 of 5 becomes −1, then
// 4. Without endless, 7 of 5 is held at 4. An empty view yields 0 and avoids a division by zero.
int SnappingView::wrapped(int index, int count) const {
    if (count == 0) return 0;
    return endless ? (index % count + count) % count : clamp(index, 0, count - 1);
}

// The inverse of target(): with a gap of 100, place −260 gives 2.6 and so 3. The result is not
// wrapped and may lie outside the elements.
int SnappingView::nearest(float place) const {
    const float gap = spacing();
    return gap > 0 ? static_cast<int>(std::lround(-place / gap)) : 0;
}

int SnappingView::selectedIndex() const {
    int count = 0, found = -1;
    eachElement([&](const Rectangle& element) {
        if (&element.object() == selected.get()) found = count;
        ++count;
    });
    return found >= 0 ? found : wrapped(chosen, count);
}

// In a view of another size everything lies as many elements away as before.
void SnappingView::keepShares() {
    const float gap = spacing();
    const float before = std::exchange(gapBefore, gap);
    // The first call finds gapBefore at 0 and has nothing to convert. Later, a gap that grows from
    // 100 to 150 turns place −200 into −300, which is still element 2.
    if (before <= 0 || before == gap) return;
    for (float* way : {&place, &from, &to, &shownPlace}) *way *= gap / before;
}

// Puts the elements where they belong. One that has another place among them since the last time keeps it on screen.
void SnappingView::arrange() {
    keepShares();
    // The list's memory is borrowed from spare and handed back at the end, so a frame need not
    // allocate anew.
    std::vector<Rectangle*> all = std::move(spare);
    all.clear();
    eachElement([&](Rectangle& element) { all.push_back(&element); });
    const int count = static_cast<int>(all.size());
    const int now = selectedIndex();
    if (!selected && count > 0) selected = &all[static_cast<size_t>(now)]->object();
    if (now != chosen) {
        // If an element is inserted before selected number 2 and the gap is 100, it becomes number
        // 3 and moved is −100. Place goes from −200 to −300, so the element stays at 0. The ends
        // of a glide shift along, and so does shownPlace, or the correction would count as
        // scrolling and as finger speed.
        const float moved = target(now) - target(chosen);
        place += moved;
        from += moved;
        to += moved;
        shownPlace += moved;
        grabbed += now - chosen;
        chosen = now;
    }
    const float gap = spacing(), length = gap * static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        Rectangle& element = *all[static_cast<size_t>(i)];
        if (fits) element.setSize(viewport().size());
        float way = place + static_cast<float>(i) * gap;
        // Folds the way into half a length on either side of the middle: with five elements 100
        // apart, 300 becomes −200, so the row has neighbours on both sides.
        if (endless && length > 0) way -= std::floor(way / length + 0.5f) * length;
        Vector3 local = element.object().localPosition();
        (vertical ? local.y : local.x) = vertical ? -way : way;
        if (local != element.object().localPosition()) element.object().setLocalPosition(local);
    }
    spare = std::move(all);
}

void SnappingView::select(int index) {
    const auto all = elements();
    chosen = wrapped(index, static_cast<int>(all.size()));
    selected = all.empty() ? nullptr : &all[static_cast<size_t>(chosen)]->object();
    // In an endless view this also brings a place that ran past the end back into the first round:
    // −500 with five elements 100 apart becomes 0, which looks the same.
    place = target(chosen);
    shownPlace = place;
    motion = Motion::Rest;
    arrange();
}

void SnappingView::settle() {
    // The view is at rest before anybody is told, so a handler may start a new glide without
    // having it overwritten here.
    select(nearest(place));
    onSelected.raiseGuarded(selected.get());
    onStopped.raiseGuarded();
}

void SnappingView::jump(int index) {
    select(index);
    onSelected.raiseGuarded(selected.get());
}

void SnappingView::glideTo(float place) {
    motion = Motion::Glide;
    from = this->place;
    to = place;
    passed = 0;
}

void SnappingView::glide(int index) {
    const int count = static_cast<int>(elements().size());
    const int there = wrapped(index, count);
    // An endless view takes the shorter way round.
    const float length = endless ? spacing() * static_cast<float>(count) : 0;
    // With five elements 100 apart, going from 0 to number 4 has a way of −400; that rounds to −1
    // length, and the goal becomes 100 instead of −400.
    const float way = target(there) - place;
    glideTo(target(there) - (length > 0 ? std::round(way / length) * length : 0));
}

// Counts from the goal of a running glide, so two quick steps go two elements on. An endless view
// takes the unwrapped index to keep the direction: from number 4 of 5 it goes on to 5, not back to
// 0.
void SnappingView::step(int by) {
    const int now = heading();
    if (endless)
        glideTo(target(now + by));
    else
        glide(now + by);
}

void SnappingView::turn(int by) {
    const int now = heading(), count = static_cast<int>(elements().size());
    if (motion != Motion::Finger && wrapped(now + by, count) != wrapped(now, count)) step(by);
}

void SnappingView::setUp() { select(0); }

void SnappingView::onEnabled() {
    LiveWidget::onEnabled();
    arrange();
    onSwitchedOn.raiseGuarded();
}

void SnappingView::onDisabled() {
    LiveWidget::onDisabled();
    letGo();  // a movement goes on when it is switched on again
}

void SnappingView::onTick() {
    arrange();
    const float delta = unscaled ? Time::unscaledDelta() : Time::delta();
    if (motion == Motion::Glide) {
        passed += delta;
        const float progress = seconds > 0 ? clamp01(passed / seconds) : 1;
        place = progress == 1 ? to : mix(from, to, ease(Ease::OutQuad, progress));
        arrange();
    } else if (motion == Motion::Finger && Time::unscaledDelta() > 0) {
        // Averaging halves the old speed each frame, so a finger that stops before it lifts soon
        // no longer counts as a fling: 800 falls to 400, then 200.
        speed = mix(speed, (place - shownPlace) / Time::unscaledDelta(), 0.5f);
    }
    if (place != shownPlace && motion != Motion::Rest) onScrolling.raiseGuarded();
    shownPlace = place;
    // Comes after onScrolling, so the last movement is reported before the stop.
    if (motion == Motion::Glide && passed >= seconds) settle();
}

void SnappingView::onLaidOut() { arrange(); }

void SnappingView::onDragBegin(Pointer&) {
    grabbed = heading();
    motion = Motion::Finger;
    speed = 0;
}

void SnappingView::onDrag(Pointer& pointer) {
    if (motion != Motion::Finger) return;
    const FlatPlace onScreen = placeOnScreen(viewport().object());
    const auto now = onScreen.local(pointer.position), before = onScreen.local(pointer.position - pointer.delta);
    if (!now || !before) return;
    float way = along(*now - *before);
    const float last = target(static_cast<int>(elements().size()) - 1);
    // Allowed places run from last up to 0. A step of 10 that would end beyond either moves the
    // row by only 4.
    if (!endless && (place + way > 0 || place + way < last)) way *= EDGE_GIVE;
    place += way;
    arrange();
}

void SnappingView::onDragEnd(Pointer&) { letGo(); }

void SnappingView::letGo() {
    if (motion != Motion::Finger) return;
    int index = nearest(place);
    // A fling adds an element only if the nearest is still the one grabbed; a longer drag has
    // already changed it. Negative speed leads to higher indices, as targets fall with the index.
    if (index == grabbed && std::fabs(speed) > FLING_SPEED) index += speed < 0 ? 1 : -1;
    if (endless)
        glideTo(target(index));
    else
        glide(index);
}

void SnappingView::describe(Fields& fields) {
    fields.optional("content", inner);
    fields.optional("viewport", frame);
    fields.value("vertical", vertical);
    fields.value("fits", fits);
    fields.value("endless", endless);
    fields.value("unscaled", unscaled);
    fields.value("distance", distance);
    fields.value("seconds", seconds);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::SnappingView>;
