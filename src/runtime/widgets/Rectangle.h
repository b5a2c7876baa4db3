#pragma once

#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

class Canvas;
class CanvasGroup;
class Control;
class Graphic;
class Layout;
class LayoutElement;

// The place of a UI object: it stands in for position and size and follows its parent's rectangle. Whatever is set,
// the other values and the object's local position follow within the call.
class Rectangle final : public Component {
public:
    Vector2 anchorLow() const { return low; }  // 0 to 1 of the parent
    Vector2 anchorHigh() const { return high; }
    Vector2 pivot() const { return center; }     // 0 to 1 of itself
    void setAnchors(Vector2 low, Vector2 high);  // keeps anchored position and size relative to the anchors
    void setPivot(Vector2 pivot);

    Vector2 anchoredPosition() const;  // of the pivot, from its place between the anchors
    void setAnchoredPosition(Vector2 position);
    Vector2 sizeDelta() const { return delta; }  // relative to the anchors; with equal anchors the size itself
    void setSizeDelta(Vector2 size);
    Vector2 offsetMin() const { return anchoredPosition() - delta * center; }  // lower left corner from its anchor
    Vector2 offsetMax() const { return anchoredPosition() + delta * (Vector2{1, 1} - center); }  // upper right corner
    void setOffsetMin(Vector2 offset) { setOffsets(offset, offsetMax()); }
    void setOffsetMax(Vector2 offset) { setOffsets(offsetMin(), offset); }

    Vector2 size() const { return extent; }
    void setSize(Vector2 size);  // whatever the anchors are
    float width() const { return extent.x; }
    float height() const { return extent.y; }
    Box2 box() const;     // its own rectangle; the pivot is the origin
    Box2 pixels() const;  // on the screen; of a turned rectangle the box around it

    bool clips() const { return hidesOutside; }  // nothing below it shows or is touched beyond its edges
    void setClips(bool clips) { hidesOutside = clips; }

    Rectangle* parent() const;

    void describe(Fields& fields) override;
    void onCreated() override;
    void onParentChanged(Keep keep) override;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Graphic;
    friend class Layout;
    friend class LayoutElement;
    friend class Stack;
    friend class CanvasPass;
    friend class Control;
    friend class TouchPass;

    void setOffsets(Vector2 low, Vector2 high);
    Vector2 reference() const;  // where anchored position 0 lies, from the parent's pivot
    void settle() const;        // takes over a local position that somebody else has set
    void follow();              // the parent's rectangle, or anchors, pivot and size of its own have changed

    Vector2 low{0.5f, 0.5f}, high{0.5f, 0.5f}, center{0.5f, 0.5f};
    Vector2 delta{100, 100};
    Vector2 extent{100, 100};
    mutable Vector2 anchored;
    mutable Vector3 placed;  // the local position that belongs to `anchored`
    mutable bool settled = false;
    bool hidesOutside = false;

    // What stands on the same object and is on; they enter and leave by themselves.
    std::vector<const Graphic*> graphics;
    const Canvas* canvas = nullptr;
    const CanvasGroup* group = nullptr;
    const Control* control = nullptr;
    const Layout* layout = nullptr;
    const LayoutElement* element = nullptr;
    const Layout* arrangedBy = nullptr;
};

// The rectangle of a UI object. The second one adds it where it is missing.
Rectangle* findRectangle(const SceneObject& object);
Rectangle& rectangle(SceneObject& object);
inline Rectangle& rectangle(const Component& component) { return rectangle(component.object()); }

}  // namespace Runtime
