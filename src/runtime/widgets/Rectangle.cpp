/*
 * Derives a UI object's size and local position from its parent's rectangle, its anchors, its
 * pivot and its own offsets. A change first calls settle, which takes over a move made directly on
 * the object, then sets the value, then calls follow, which computes the place anew. When the size
 * changes, follow goes on to the child rectangles, down to where a size stays the same.
 */
#include "runtime/widgets/Rectangle.h"


#include "runtime/base/Factory.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"

namespace Runtime {
namespace {

Vector2 flat(Vector3 v) { return {v.x, v.y}; }
Vector2 mix(Vector2 a, Vector2 b, Vector2 factor) { return a + (b - a) * factor; }

}  // namespace

Rectangle* findRectangle(const SceneObject& object) { return object.get<Rectangle>(); }

Rectangle& rectangle(SceneObject& object) {
    Rectangle* found = findRectangle(object);
    return found ? *found : object.add<Rectangle>();
}

Rectangle* Rectangle::parent() const {
    const SceneObject* above = object().parent();
    return above ? findRectangle(*above) : nullptr;
}

// For a parent 200 wide with its pivot at 0.5, both anchors at 1 give 200 × (1 − 0.5) = 100, the
// parent's right edge. Without a parent rectangle it is 0.
Vector2 Rectangle::reference() const {
    const Rectangle* above = parent();
    return above ? above->extent * (mix(low, high, center) - above->center) : Vector2{};
}

void Rectangle::settle() const {
    const Vector3 local = object().localPosition();
    if (settled && local == placed) return;
    if (settled)
        anchored = anchored + flat(local - placed);
    else if (flat(local) != Vector2{})  // an object that was placed before it became a rectangle stays there
        anchored = flat(local) - reference();
    placed = local;
    settled = true;
}

void Rectangle::follow() {
    const Rectangle* above = parent();
    const Vector2 size = above ? above->extent * (high - low) + delta : delta;
    const Vector2 at = reference() + anchored;
    const Vector3 local{at.x, at.y, object().localPosition().z};
    if (local != object().localPosition()) object().setLocalPosition(local);
    placed = local;
    settled = true;

    // Children depend on this size and pivot, not on where the object lies, so a mere move ends
    // here.
    if (size == extent) return;
    extent = size;
    for (const SceneObject* child : object().children())
        if (Rectangle* below = findRectangle(*child)) {
            // This has to come first: follow overwrites the local position, and a move made from
            // outside would be lost.
            below->settle();
            below->follow();
        }
}

void Rectangle::setAnchors(Vector2 low, Vector2 high) {
    if (low == this->low && high == this->high) return;
    settle();
    this->low = low;
    this->high = high;
    follow();
}

void Rectangle::setPivot(Vector2 pivot) {
    if (pivot == center) return;
    settle();
    center = pivot;
    follow();
    // Local positions count from the pivot, so the children have another one at the same place.
    for (const SceneObject* child : object().children())
        if (Rectangle* below = findRectangle(*child)) {
            below->settle();
            below->follow();
        }
}

Vector2 Rectangle::anchoredPosition() const {
    settle();
    return anchored;
}

void Rectangle::setAnchoredPosition(Vector2 position) {
    settle();
    if (position == anchored) return;
    anchored = position;
    follow();
}

void Rectangle::setSizeDelta(Vector2 size) {
    if (size == delta) return;
    settle();
    delta = size;
    follow();
}

// The anchors' part of the size stays: if they span 200 and delta is −20, the extent is 180, and a
// size of 150 makes delta −20 + 150 − 180 = −50.
void Rectangle::setSize(Vector2 size) { setSizeDelta(delta + size - extent); }

void Rectangle::setOffsets(Vector2 low, Vector2 high) {
    setSizeDelta(high - low);
    // Needs the delta just set: offsets 10 and −10 give −20, and with the pivot at 0.5 the
    // position 0.
    setAnchoredPosition(low + delta * center);
}

Box2 Rectangle::box() const { return {-extent.x * center.x, -extent.y * center.y, extent.x, extent.y}; }

Box2 Rectangle::pixels() const { return placeOnScreen(object()).around(box()); }

void Rectangle::onCreated() {
    settle();
    follow();
}

void Rectangle::onParentChanged(Keep keep) {
    arrangedBy = nullptr;  // it has lost its place, also when it comes back to it
    settle();
    // The object has kept its place in the world, so its position is counted anew from the new
    // parent. Otherwise the anchored position stays and follow moves the object.
    if (keep == Keep::World) anchored = flat(object().localPosition()) - reference();
    follow();
}

void Rectangle::describe(Fields& fields) {
    Vector2 low = this->low, high = this->high, pivot = center, size = delta;
    Vector2 at = attached() ? anchoredPosition() : anchored;
    fields.value("low", low);
    fields.value("high", high);
    fields.value("pivot", pivot);
    fields.value("at", at);
    fields.value("size", size);
    fields.value("clips", hidesOutside);
    if (!attached()) return;
    setAnchors(low, high);
    setPivot(pivot);
    setSizeDelta(size);
    setAnchoredPosition(at);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Rectangle>;
