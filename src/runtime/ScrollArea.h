#pragma once

#include "runtime/Pointer.h"
#include "runtime/Rectangle.h"
#include "runtime/Signal.h"

namespace Runtime {

// A view through which a larger content is seen and dragged. Its position is normalised: 0 to 1 from left to right
// and from bottom to top, so a list begins at 1. A list shorter than its view stays at its top.
class ScrollArea : public Component, public DragHandler {
public:
    Vector2 position() const;
    void setPosition(Vector2 position);
    void setVertical(float position) { setPosition({this->position().x, position}); }
    void setHorizontal(float position) { setPosition({position, this->position().y}); }

    Rectangle& content() const;
    Rectangle& view() const;  // what clips the content
    bool scrollsHorizontally() const { return horizontal; }
    bool scrollsVertically() const { return vertical; }
    void setScrolls(bool horizontally, bool vertically);

    Signal<> onScroll;  // each frame in which it has moved

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onLateFrame() override;
    void onPotentialDrag(Pointer& pointer) override;
    void onDragBegin(Pointer& pointer) override;
    void onDrag(Pointer& pointer) override;
    void onDragEnd(Pointer& pointer) override;

private:
    Vector2 room() const;    // how much larger the content is than the view
    Vector2 offset() const;  // of the content's lower left corner from the view's
    void setOffset(Vector2 offset);
    Vector2 beyond(Vector2 offset) const;  // how far that lies outside the allowed range

    Ref<Rectangle> inner;
    Ref<Rectangle> frame;
    bool horizontal = false;
    bool vertical = true;
    bool dragged = false;
    Vector2 grabbed;  // offset when the drag began
    Vector2 speed;    // units per second
    Vector2 last;
};

}  // namespace Runtime
