#pragma once

#include <memory>
#include <vector>

#include "runtime/drawing/Canvas2D.h"

namespace Runtime {

// Turns the display list of the widgets into quads on the card: a whole screen is some dozen draw calls.
class CanvasPainter {
public:
    CanvasPainter();
    ~CanvasPainter();

    // Into whatever is the present target, `width` × `height` pixels.
    void draw(const DisplayList& list, int width, int height);
    // How many of them, and all of the scene, one opaque panel hides, itself included; 0 if none does.
    static size_t hidden(const DisplayList& list, int width, int height);
    static bool veiled(const DisplayList& list, int width, int height);  // the scene lies in the shade of a dialog
    unsigned glyphs();  // the texture of the glyph atlas, as it is now

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
