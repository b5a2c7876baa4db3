#pragma once

#include <vector>

#include "runtime/Pointer.h"
#include "runtime/Rectangle.h"
#include "runtime/Signal.h"

namespace Runtime {

// Elements side by side of which one comes to rest in the middle. The elements are the active children of the
// content, in child order; the content stays and they move, so that the selected one stands at local 0.
class SnappingView : public Component, public DragHandler {
public:
    int selectedIndex() const;
    SceneObject* selectedObject() const { return selected.get(); }
    std::vector<Rectangle*> elements() const;
    Rectangle& viewport() const;
    Rectangle& content() const;

    void jump(int index);   // at once
    void glide(int index);  // moves there
    void step(int by);      // from where it is or is going to: 1 is the next one, −1 the one before
    void reread();          // takes the elements anew from the children; the selected one stays selected
    void rearrange();       // puts them in place again
    void setUp();           // the state in which it starts: the first element, at rest

    // In one unit: an element stands in the middle while position() is its target(). Targets fall with the index.
    float position() const { return place; }
    float target(int index) const { return -static_cast<float>(index) * spacing(); }
    float spacing() const;

    void setFitsElements(bool fits);  // each as large as the viewport
    void setEndless(bool endless) { this->endless = endless; }
    void setUnscaled(bool unscaled) { this->unscaled = unscaled; }

    // Raised when the view has come to rest, also on the same element as before; a jump raises the first one only.
    Signal<SceneObject*> onSelected;
    Signal<> onStopped;
    Signal<> onScrolling;   // each frame in which it moves
    Signal<> onSwitchedOn;  // the view was enabled

    void describe(Fields& fields) override;
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
    void onFrame() override;
    void onDragBegin(Pointer& pointer) override;
    void onDrag(Pointer& pointer) override;
    void onDragEnd(Pointer& pointer) override;

private:
    enum class Motion { Rest, Finger, Glide };

    void arrange();
    void settle();
    int nearest() const;

    Ref<Rectangle> frame;
    Ref<Rectangle> inner;
    std::vector<Ref<Rectangle>> items;
    Ref<SceneObject> selected;
    bool vertical = false;
    bool fits = false;
    bool endless = false;
    bool unscaled = false;
    float gap = 0;          // between elements
    float duration = 0.3f;  // of a glide over one element

    Motion motion = Motion::Rest;
    float place = 0;
    float from = 0, to = 0, passed = 0;
    float speed = 0;
};

}  // namespace Runtime
