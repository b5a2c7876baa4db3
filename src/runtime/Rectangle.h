#pragma once

#include "runtime/Component.h"
#include "runtime/SceneObject.h"
#include "runtime/Vectors.h"

namespace Runtime {

class CanvasGroup;
class Graphic;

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
    Vector2 offsetMin() const;  // lower left corner from the lower left anchor
    Vector2 offsetMax() const;  // upper right corner from the upper right anchor
    void setOffsetMin(Vector2 offset);
    void setOffsetMax(Vector2 offset);

    Vector2 size() const;
    void setSize(Vector2 size);  // whatever the anchors are
    float width() const { return size().x; }
    float height() const { return size().y; }
    Box2 box() const;     // its own rectangle; the pivot is the origin
    Box2 pixels() const;  // on the screen; of a turned rectangle the box around it

    Rectangle* parent() const;

    void describe(Fields& fields) override;
    void onParentChanged(Keep keep) override;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Graphic;
    friend class Painter;
    friend class Touches;

    Vector2 reference() const;  // where anchored position 0 lies, from the parent's pivot
    Vector2 sizeIn(const Rectangle* parent) const;
    void settle() const;  // takes over a local position that somebody else has set
    void place();
    void resized();

    Vector2 low{0.5f, 0.5f}, high{0.5f, 0.5f}, center{0.5f, 0.5f};
    Vector2 delta{100, 100};
    mutable Vector2 anchored;
    mutable Vector3 placed;  // the local position that belongs to `anchored`
    mutable bool settled = false;
};

// The rectangle of a UI object; `rectangle` adds one to an object that has none.
Rectangle* findRectangle(const SceneObject& object);
Rectangle& rectangle(SceneObject& object);
inline Rectangle& rectangle(const Component& component) { return rectangle(component.object()); }

}  // namespace Runtime
