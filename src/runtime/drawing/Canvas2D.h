#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

class Picture;

// One flat piece of the screen, in pixels with the origin at the lower left. Corner, across and up span it, so it
// may be turned or slanted.
struct Quad2D {
    enum class Kind : uint8_t {
        Panel,    // a rounded surface with border, gradient and soft shadow
        Picture,  // a picture times the colour
        Glyph,    // coverage from the glyph atlas times the colour
    };

    Kind kind = Kind::Panel;
    Vector2 corner;         // the lower left one
    Vector2 across;         // from there along the lower edge
    Vector2 up;             // and along the left edge
    Box2 part{0, 0, 1, 1};  // the piece of the picture or atlas: 0 to 1, origin at its lower left
    Box2 clip;              // nothing shows outside this box of pixels
    Color color;            // of a panel: at its upper edge
    Color lower;            // panels only: at the lower edge
    const Picture* picture = nullptr;
    float sweep = 1;  // pictures and panels: the share of a turn that shows, clockwise from the top

    // Panels only, in pixels.
    float radius = 0;
    float border = 0;
    Color borderColor;
    float shadow = 0;      // how far the soft shadow reaches beyond the edge; 0 = none
    float shadowDrop = 0;  // how far it lies below the panel
    Color shadowColor;

    friend bool operator==(const Quad2D&, const Quad2D&) = default;
};

// What the widgets of this frame look like, in paint order: later ones cover earlier ones.
using DisplayList = std::vector<Quad2D>;

// One byte of coverage per pixel, upper row first. Emptied when full: upload it anew when `version` is another one.
struct GlyphAtlas {
    int width = 0, height = 0;
    std::vector<uint8_t> coverage;
    uint32_t version = 0;
};
const GlyphAtlas& glyphAtlas();

}  // namespace Runtime
