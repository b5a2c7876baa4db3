#pragma once

#include <memory>

#include "runtime/drawing/Canvas2D.h"

namespace Runtime {

// Turns the display list of the widgets into quads on the card: a whole screen is some dozen draw calls.
class CanvasPainter {
public:
    CanvasPainter();
    ~CanvasPainter();

    // Into whatever is the present target, `width` × `height` pixels.
    void draw(const DisplayList& list, int width, int height);
    // How many of them, itself included, the last opaque one that fills the window hides, and with them the whole
    // scene; 0 if there is none.
    static size_t hidden(const DisplayList& list, int width, int height);
    // All that cameras see, live pictures too, lies in the shade of a dialog.
    static bool veiled(const DisplayList& list, int width, int height);
    unsigned glyphs();  // the texture of the glyph atlas, as it is now

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
