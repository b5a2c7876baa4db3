#pragma once

#include <vector>

#include "runtime/base/Signal.h"
#include "runtime/widgets/LiveWidget.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

// Elements in a line, of which one comes to rest in the middle. They are the active children of the content, in child
// order; the content stays and they move, so that the selected one stands at local 0.
class SnappingView : public LiveWidget, public DragHandler {
public:
    std::vector<Rectangle*> elements() const;
    Rectangle& content() const;  // its own rectangle unless the scene names others
    Rectangle& viewport() const;

    // They change only when the view comes to rest. An element that leaves stays selected until then.
    int selectedIndex() const;
    SceneObject* selectedObject() const { return selected.get(); }

    void jump(int index);   // at once
    void glide(int index);  // moves there
    void step(int by);      // from where it is or is going to: 1 is the next one, −1 the one before
    void turn(int by);      // the same, by the player's hand: in a finger's hold and at the ends nothing happens
    // Take up elements that came or went, as each frame does; the selected one stays in the middle.
    void reread() { arrange(); }
    void rearrange() { arrange(); }
    void setUp();  // the state in which it starts: the first element, at rest, and nobody is told

    // In one unit: an element stands in the middle while position() is its target(). Targets fall with the index.
    float position() const { return place; }
    float target(int index) const { return -static_cast<float>(index) * spacing(); }
    float spacing() const;

    void setFitsElements(bool fits) { this->fits = fits; }  // each as large as the viewport
    void setEndless(bool endless) { this->endless = endless; }
    void setUnscaled(bool unscaled) { this->unscaled = unscaled; }  // moves while the game is paused, too

    // When the view has come to rest, in this order, also on the same element as before. A jump raises the first only.
    Signal<SceneObject*> onSelected;
    Signal<> onStopped;
    Signal<> onScrolling;   // each frame in which finger, glide or step move it
    Signal<> onSwitchedOn;  // the view was enabled

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onTick() override;
    void onLaidOut() override;
    void onDragBegin(Pointer& pointer) override;
    void onDrag(Pointer& pointer) override;
    void onDragEnd(Pointer& pointer) override;

private:
    enum class Motion { Rest, Finger, Glide };

    template <class Call>
    void eachElement(Call call) const;
    void keepShares();
    void arrange();
    void glideTo(float place);
    void select(int index);
    void settle();
    void letGo();
    int nearest(float place) const;
    int heading() const { return nearest(motion == Motion::Glide ? to : place); }
    int wrapped(int index, int count) const;
    float along(Vector2 way) const { return vertical ? -way.y : way.x; }

    Ref<Rectangle> frame;
    Ref<Rectangle> inner;
    bool vertical = false;
    bool fits = false;
    bool endless = false;
    bool unscaled = false;
    float distance = 0;    // from element to element; 0 = the length of the first one
    float seconds = 0.2f;  // that a glide takes

    std::vector<Rectangle*> spare;  // memory for the next frame's list
    Ref<SceneObject> selected;
    int chosen = 0;  // index of the selected element when it was last seen
    Motion motion = Motion::Rest;
    float place = 0;
    float from = 0, to = 0, passed = 0;  // of a glide
    float shownPlace = 0;                // in the last frame
    float gapBefore = 0;                 // between elements, when they were last arranged
    float speed = 0;                     // of the finger, units per second
    int grabbed = 0;                     // the element that was in the middle when the finger came
};

}  // namespace Runtime
