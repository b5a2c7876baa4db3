#pragma once

#include <string_view>

#include "runtime/base/Vectors.h"

// The one typeface of the game, in two weights, from the system's fonts. Measures are shares of the letter size, so
// that lines break at the same places whatever the screen.
namespace Runtime::Font {

constexpr float LINE = 1.18f;    // from one baseline to the next
constexpr float ASCENT = 0.92f;  // from the top of a line to its baseline

float advance(char32_t character, bool bold);
float kerning(char32_t left, char32_t right, bool bold);
float width(std::u32string_view characters, bool bold);  // without kerning

struct Pen {
    bool bold = false;
    int pixels = 36;  // the letter size
    int quarter = 0;  // quarters of a pixel by which it is moved to the right, 0 to 3
    int edge = 0;     // quarters of a pixel by which it is fatter all around: what stands behind an outlined letter
};

// A letter as it lies in the glyph atlas.
struct Drawn {
    Box2 part;       // of the atlas: 0 to 1, origin at its lower left
    Vector2 corner;  // lower left corner from the pen on the baseline, in pixels
    Vector2 size;    // in pixels; zero for what leaves no mark
};
const Drawn& drawn(char32_t character, Pen pen);

// How letters of a colour are shown: a full one, such as neon green or dark red, would drown in a blue or orange
// surface.
Color readable(Color color);

// Counts how often the atlas was full and began anew: what was drawn before is then gone from it.
int restarts();
// For a picture with more letters than the atlas holds: it begins anew, twice as high. False if it can't grow any more.
bool makeRoom();

}  // namespace Runtime::Font
