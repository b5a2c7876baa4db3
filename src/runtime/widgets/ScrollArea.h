#pragma once

#include "runtime/widgets/LiveWidget.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

// A view through which a larger content is seen and dragged; the content is a child of the view. The position is
// normalised: 0 to 1 from left to right and from bottom to top, so a list begins at 1. A list shorter than its view
// stays at 1. One that scrolls to the side alone leaves everything else to the list around it.
class ScrollArea : public LiveWidget, public DragHandler, public WheelHandler {
public:
    Vector2 position() const;
    void setPosition(Vector2 position);
    void setVertical(float position) { setPosition({this->position().x, position}); }
    void setHorizontal(float position) { setPosition({position, this->position().y}); }
    void leadTo(Vector2 position);  // a step of a movement that somebody else makes

    bool held() const { return motion == Motion::Finger; }  // by a finger that drags

    void keepInside();  // after the content got another size; each frame does it, too

    bool hasContent() const { return bool(inner); }
    Rectangle& content() const;
    void setContent(Rectangle& content) { inner = content; }
    Rectangle& view() const;  // its own rectangle unless the scene names another
    bool scrollsHorizontally() const { return horizontal; }
    bool scrollsVertically() const { return vertical; }
    void setScrolls(bool horizontally, bool vertically);

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDisabled() override;
    void onTick() override;
    void onLaidOut() override;
    float slip() const override { return 15; }  // it holds buttons
    bool follows(Vector2 way) const override;
    bool stops(Pointer& pointer) override;
    void onPotentialDrag(Pointer& pointer) override;
    void onDragBegin(Pointer& pointer) override;
    void onDrag(Pointer& pointer) override;
    void onDragEnd(Pointer& pointer) override;
    void onWheel(Pointer& pointer, Vector2 turn) override;

private:
    enum class Motion { Rest, Finger, Free, Wheel };

    // The offset is that of the content's lower left corner from the view's.
    Vector2 offset() const;
    void setOffset(Vector2 offset);
    Vector2 nearestAllowed(Vector2 offset) const;
    Vector2 toView(Vector2 pixel) const;
    Vector2 pace() const;
    void runByWheel(float seconds);
    SceneObject* listAround() const { return vertical ? nullptr : object().parent(); }

    Ref<Rectangle> inner;
    Ref<Rectangle> frame;
    bool horizontal = false;
    bool vertical = true;

    Motion motion = Motion::Rest;
    Vector2 grip;   // from the finger to the offset
    Vector2 last;   // offset in the frame before
    Vector2 speed;  // units per second, whoever moves it
};

}  // namespace Runtime
