#include "runtime/widgets/Pointer.h"

#include <algorithm>
#include <map>
#include <utility>

#include "runtime/base/Time.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/World.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/ClickSeries.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/PointerEvents.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

// Looks for the front-most graphic at a pixel: children lie before what stands on their parent.
class TouchPass {
public:
    static SceneObject* find(SceneObject& object, const FlatPlace& place, Vector2 pixel) {
        const auto at = place.local(pixel);
        const Rectangle* rectangle = findRectangle(object);
        const bool inside = at && rectangle && rectangle->box().contains(*at);
        if (rectangle && rectangle->canvas && !(rectangle->canvas->enabled() && rectangle->canvas->touchable()))
            return nullptr;
        if (rectangle && rectangle->clips() && !inside) return nullptr;

        const auto children = object.children();
        for (size_t i = children.size(); i-- > 0;) {
            if (!children[i]->activeSelf()) continue;
            if (SceneObject* found = find(*children[i], place.below(*children[i]), pixel)) return found;
        }
        if (!inside) return nullptr;
        const auto catches = [](const Graphic* graphic) { return graphic->catchesTouches(); };
        return std::any_of(rectangle->graphics.begin(), rectangle->graphics.end(), catches) ? &object : nullptr;
    }
};

namespace {

constexpr int REACH_STEPS = 5;  // how finely an object is searched for a place that isn't covered

float threshold = 15;

// Calls the components that handle this kind of event on the object, or else on its first ancestor that has any.
template <class Handler, class Call>
SceneObject* deliver(SceneObject* from, const Call& call) {
    for (SceneObject* object = from; object; object = object->parent()) {
        bool taken = false;
        for (Component* component : object->components()) {
            if (component->missing() || !component->activeAndEnabled()) continue;
            auto* handler = dynamic_cast<Handler*>(component);
            if (!handler) continue;
            taken = true;
            call(*handler);
        }
        if (taken) return object;
    }
    return nullptr;
}

template <class Handler>
SceneObject* takerOf(SceneObject* from) {
    return deliver<Handler>(from, [](Handler&) {});
}

// To the handlers of this one object, each guarded.
template <class Handler, class Call>
void tell(const Ref<SceneObject>& object, const Call& call) {
    if (object)
        for (Component* component : object->components())
            if (!component->missing() && component->activeAndEnabled())
                if (auto* handler = dynamic_cast<Handler*>(component)) guarded([&] { call(*handler); });
}

// How far a finger may move on a drag's taker and still press.
float slipOn(const Ref<SceneObject>& dragTaker) {
    float slip = threshold;
    tell<DragHandler>(dragTaker, [&](auto& handler) { slip = std::max(slip, handler.slip()); });
    return slip;
}

// Whose drag it is that begins in this direction.
Ref<SceneObject> followerOf(const Ref<SceneObject>& dragTaker, Vector2 way) {
    for (Ref<SceneObject> each = dragTaker; each; each = takerOf<DragHandler>(each->parent())) {
        bool follows = false;
        tell<DragHandler>(each, [&](auto& handler) { follows |= handler.follows(way); });
        if (follows) return each;
    }
    return dragTaker;
}

std::map<int, ClickSeries>& clickSeries() {
    static std::map<int, ClickSeries> all;
    return all;
}

// A pointer that is down, with those who took part when it went down.
struct Held {
    Pointer pointer;
    Ref<SceneObject> downTaker, clickTaker, dragTaker;
    bool landed = false;   // on something that catches touches
    bool slipped = false;  // too far for a click
    float since = 0;       // in real time

    void down(int id, Vector2 position) {
        pointer = {id, position, {}, position, Touch::hit(position), nullptr, false};
        pointer.hit = pointer.pressed;
        landed = bool(pointer.pressed);
        slipped = false;
        since = Time::sinceStart();
        SceneObject* pressed = pointer.pressed.get();
        clickTaker = takerOf<ClickHandler>(pressed);
        dragTaker = takerOf<DragHandler>(pressed);
        const bool meant = isMeant();
        if (stopsWhatRuns() || !meant)
            downTaker = clickTaker = nullptr;
        else
            press(pressed);
        tell<DragHandler>(dragTaker, [&](auto& handler) { handler.onPotentialDrag(pointer); });
    }

    void move(Vector2 position) {
        pointer.delta = position - pointer.position;
        pointer.position = position;
        pointer.hit = Touch::hit(position);
        if (pointer.delta == Vector2{} || !dragTaker) return;
        if (!slipped) {
            const Vector2 way = position - pointer.pressedAt;
            if (way.length() < slipOn(dragTaker)) return;
            slipped = true;
            pointer.delta = way;
            unpress();
        }
        if (!pointer.dragging) {
            const Ref<SceneObject> follower = followerOf(dragTaker, pointer.delta);
            if (!follower || othersDrag(*follower)) return;
            dragTaker = follower;
            pointer.dragging = true;
            pointer.pressedAt = position - pointer.delta;  // it may have waited for another one
            tell<DragHandler>(dragTaker, [&](auto& handler) { handler.onDragBegin(pointer); });
        }
        tell<DragHandler>(dragTaker, [&](auto& handler) { handler.onDrag(pointer); });
    }

    void up(Vector2 position, bool clicks) {
        pointer.delta = position - pointer.position;
        pointer.position = position;
        pointer.hit = Touch::hit(position);
        if (downTaker || !pointer.dragging) clickSeries()[pointer.id].release(position);
        release();
        if (clicks && clickTaker && clickTaker == takerOf<ClickHandler>(pointer.hit.get()))
            tell<ClickHandler>(clickTaker, [&](auto& handler) { handler.onPointerClick(pointer); });
        if (pointer.dragging) tell<DragHandler>(dragTaker, [&](auto& handler) { handler.onDragEnd(pointer); });
        pointer.dragging = false;
    }

    // It may still drag.
    void unpress() {
        if (pressTaker() != dragTaker) release();
        clickTaker = nullptr;
    }

    // A closing window keeps touches to its end. Whoever reached for the stick behind it holds it from then on, as if
    // he had done so all along. Nothing is clicked or dragged that way, so buttons stay as they are.
    void holdWhatWasBehind() {
        const auto here = [](const Ref<SceneObject>& taker) { return taker && taker->active(); };
        if (!landed || here(pointer.pressed) || here(downTaker) || here(clickTaker) || here(dragTaker)) return;
        SceneObject* behind = Touch::hit(pointer.pressedAt);
        const SceneObject* taker = takerOf<DownHandler>(behind);
        if (!taker || taker == takerOf<ClickHandler>(behind)) return;
        pointer.pressed = behind;
        pointer.dragging = false;
        clickTaker = dragTaker = nullptr;
        clickSeries()[pointer.id].press(pointer.pressedAt, behind, false);
        const Vector2 now = std::exchange(pointer.position, pointer.pressedAt);
        press(behind);
        pointer.position = now;
    }

private:
    // Adds the press to its series, and tells whether that means what it went down on.
    bool isMeant() {
        // A screen that takes no touches for a moment is a shield, too. What stands in the world never does.
        const auto open = [](const Canvas* canvas) { return canvas->touchable() || canvas->inWorld(); };
        bool shielded = !pointer.pressed && !std::ranges::all_of(Canvas::shown(), open);
        Rest rest = Rest::None;
        tell<ClickHandler>(clickTaker, [&](auto& handler) {
            shielded |= dynamic_cast<ClickShield*>(&handler) != nullptr;
            rest = std::max(rest, handler.rest());
        });
        SceneObject* pressed = pointer.pressed.get();
        SceneObject* taker = clickTaker ? clickTaker.get() : takerOf<DownHandler>(pressed);
        ClickSeries& series = clickSeries()[pointer.id];
        series.press(pointer.position, taker ? taker : pressed, shielded);
        return rest == Rest::None || series.means(rest);
    }

    // A list may run under whatever can be dragged in it.
    bool stopsWhatRuns() {
        bool stops = false;
        for (Ref<SceneObject> each = dragTaker; each; each = takerOf<DragHandler>(each->parent()))
            tell<DragHandler>(each, [&](auto& handler) { stops |= handler.stops(pointer); });
        return stops;
    }

    Ref<SceneObject> pressTaker() const { return downTaker ? downTaker : clickTaker; }

    void press(SceneObject* object) {
        downTaker =
            deliver<DownHandler>(object, [&](auto& handler) { guarded([&] { handler.onPointerDown(pointer); }); });
    }

    void release() {
        tell<UpHandler>(pressTaker(), [&](auto& handler) { handler.onPointerUp(pointer); });
        downTaker = nullptr;
    }

    static bool othersDrag(const SceneObject& taker);
};

std::map<int, Held>& heldPointers() {
    static std::map<int, Held> all;
    return all;
}

// One pointer at a time drags an object; who lies in it may hand its drags on to it.
bool Held::othersDrag(const SceneObject& taker) {
    for (const auto& [id, other] : heldPointers())
        if (other.pointer.dragging && other.dragTaker && other.dragTaker->active() &&
            (other.dragTaker->isBelow(taker) || taker.isBelow(*other.dragTaker)))
            return true;
    return false;
}

// A hand on a touch screen swipes for the desktop, which takes its fingers away: for the window they lift, and each
// would click. Older ones don't count: one may hold the stick, or its end got lost.
void keepHandFromClicking() {
    constexpr int MOUSE = -1;
    constexpr size_t HAND = 3;
    constexpr float TOGETHER = 0.5f;
    std::vector<Held*> fingers;
    for (auto& [id, held] : heldPointers())
        if (id != MOUSE && Time::sinceStart() - held.since < TOGETHER) fingers.push_back(&held);
    if (fingers.size() < HAND) return;
    for (Held* finger : fingers)
        if (finger->clickTaker) finger->unpress();
}

// Whether nothing above an object hides it at this pixel: a switched-off canvas, a faded group, the edge of a view.
bool uncovered(const SceneObject& object, Vector2 pixel) {
    for (const SceneObject* above = &object; above; above = above->parent()) {
        const Rectangle* rectangle = findRectangle(*above);
        if (!rectangle) continue;
        const auto* canvas = above->get<Canvas>();
        const auto* group = above->get<CanvasGroup>();
        if ((canvas && !canvas->enabled()) || (group && group->enabled() && group->alpha() <= 0)) return false;
        if (above != &object && rectangle->clips() && !rectangle->pixels().contains(pixel)) return false;
    }
    return true;
}

// The first pixel, from the object's centre on, at which the front-most object is one that `fits`.
template <class Fits>
std::optional<Vector2> findPixel(const SceneObject& object, const Fits& fits) {
    const Rectangle* rectangle = findRectangle(object);
    if (!rectangle || !object.active() || !Canvas::rootOf(object)) return std::nullopt;
    const FlatPlace place = placeOnScreen(object);
    const Box2 box = rectangle->box();
    const Box2 screen{0, 0, static_cast<float>(Screen::width()), static_cast<float>(Screen::height())};
    const auto at = [&](float x, float y) { return place.point({box.x + box.width * x, box.y + box.height * y}); };
    const auto share = [](int step) { return (static_cast<float>(step) + 0.5f) / REACH_STEPS; };
    std::vector<Vector2> pixels{at(0.5f, 0.5f)};
    for (int row = 0; row < REACH_STEPS; ++row)
        for (int column = 0; column < REACH_STEPS; ++column) pixels.push_back(at(share(column), share(row)));
    for (const Vector2 pixel : pixels)
        if (screen.contains(pixel) && uncovered(object, pixel) && fits(Touch::hit(pixel))) return pixel;
    return std::nullopt;
}

void turnWheel(const PointerEvent& event) {
    Pointer pointer{event.pointer, event.position, {}, event.position, Touch::hit(event.position), nullptr, false};
    pointer.hit = pointer.pressed;
    deliver<WheelHandler>(pointer.hit.get(),
                          [&](auto& handler) { guarded([&] { handler.onWheel(pointer, event.turn); }); });
}

const OnClear clearing([] {
    heldPointers().clear();
    clickSeries().clear();
    threshold = 15;
});

}  // namespace

void sendPointerEvents(const std::vector<PointerEvent>& events) {
    for (const PointerEvent& event : events) {
        auto& held = heldPointers();
        if (event.kind == PointerEvent::Kind::Wheel) {
            turnWheel(event);
        } else if (event.kind == PointerEvent::Kind::Down) {
            held[event.pointer].down(event.pointer, event.position);
            keepHandFromClicking();
        } else if (const auto found = held.find(event.pointer); found != held.end()) {
            if (event.kind == PointerEvent::Kind::Move) {
                found->second.move(event.position);
            } else {
                if (event.position != found->second.pointer.position) found->second.move(event.position);
                found->second.up(event.position, event.kind == PointerEvent::Kind::Up);
                held.erase(found);
            }
        }
    }
    for (auto& [id, held] : heldPointers()) held.holdWhatWasBehind();
}

bool sendDown(SceneObject& object, Pointer& pointer) {
    return deliver<DownHandler>(&object, [&](auto& handler) { handler.onPointerDown(pointer); });
}
bool sendUp(SceneObject& object, Pointer& pointer) {
    return deliver<UpHandler>(&object, [&](auto& handler) { handler.onPointerUp(pointer); });
}
bool sendPotentialDrag(SceneObject& object, Pointer& pointer) {
    return deliver<DragHandler>(&object, [&](auto& handler) { handler.onPotentialDrag(pointer); });
}
bool sendDragBegin(SceneObject& object, Pointer& pointer) {
    return deliver<DragHandler>(&object, [&](auto& handler) { handler.onDragBegin(pointer); });
}
bool sendDrag(SceneObject& object, Pointer& pointer) {
    return deliver<DragHandler>(&object, [&](auto& handler) { handler.onDrag(pointer); });
}
bool sendDragEnd(SceneObject& object, Pointer& pointer) {
    return deliver<DragHandler>(&object, [&](auto& handler) { handler.onDragEnd(pointer); });
}
bool sendWheel(SceneObject& object, Pointer& pointer, Vector2 turn) {
    return deliver<WheelHandler>(&object, [&](auto& handler) { handler.onWheel(pointer, turn); });
}

void Touch::setDragThreshold(float pixels) { threshold = pixels; }

std::optional<Vector2> Touch::position(int pointer) {
    const auto found = heldPointers().find(pointer);
    return found == heldPointers().end() ? std::nullopt : std::optional(found->second.pointer.position);
}

void Touch::renew(const SceneObject& object, float seconds) {
    for (auto& [id, series] : clickSeries()) series.renew(object, seconds);
}

SceneObject* Touch::hit(Vector2 pixel) {
    const auto canvases = Canvas::shown();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        SceneObject& root = (*canvas)->object();
        if (SceneObject* found = TouchPass::find(root, placeOnScreen(root), pixel)) return found;
    }
    return nullptr;
}

std::optional<Vector2> Touch::reach(const SceneObject& object) {
    return findPixel(
        object, [&](const SceneObject* front) { return front && (front->isBelow(object) || object.isBelow(*front)); });
}

bool Touch::visible(const SceneObject& object) {
    return findPixel(
               object,
               [&](const SceneObject* front) { return !front || front->isBelow(object) || object.isBelow(*front); })
        .has_value();
}

}  // namespace Runtime
