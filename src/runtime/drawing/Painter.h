#pragma once

#include "runtime/drawing/Canvas2D.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/drawing/TextLayout.h"

namespace Runtime {

struct Surface;

// Turns what graphics want to show, in their own units, into quads on the screen.
class Painter {
public:
    // What the objects above have made of place, opacity and sight.
    struct View {
        FlatPlace place;
        Color tint;  // times everything that shows
        Box2 clip;
        float grey = 0;  // share of the colours that is gone
    };

    Painter(DisplayList& list, float sharpScale) : list(list), sharpScale(sharpScale) {}

    void look(const View& view) { this->view = view; }

    void panel(Box2 box, Color color, const Surface& surface, float sweep = 1);
    void picture(Box2 box, const Picture& picture, Color color, Box2 part = {0, 0, 1, 1}, float sweep = 1);
    void text(const TextLayout& layout, Vector2 upperLeft, Color color, float outline = 0);

private:
    Quad2D* add(Quad2D::Kind kind, Box2 box, Color color, float margin = 0);
    Color toned(Color color) const;
    void letter(const TextLayout::Letter& letter, Vector2 upperLeft, Color color, float outline);

    DisplayList& list;
    View view;
    const float sharpScale;  // pixels per unit at which letters are drawn sharply; what moves is stretched from there
};

}  // namespace Runtime
