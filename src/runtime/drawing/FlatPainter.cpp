/*
 * Turns the sprites, ribbons, cards and words of a scene into quads that stand in the world, and
 * blends them over what is there. The add functions fill `placed`, and drawPlaced() loads it and
 * draws runs of one texture. draw() sorts from back to front and leaves the depth test as the
 * caller set it; drawWords() keeps the order of the list and turns the test off without turning it
 * on again. Both start by clearing `placed`, so nothing carries over between them.
 */
#include "runtime/drawing/FlatPainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/CanvasPainter.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Shaders.h"
#include "runtime/drawing/Textures.h"
#include "runtime/drawing/View.h"

namespace Runtime {
namespace {

constexpr std::array<Vector2, 4> CORNERS{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
constexpr Box2 WHOLE{0, 0, 1, 1};

// One pixel wide, white, with the alpha rising smoothly from both ends: row 0 gets 2, and rows 8
// to 23, the middle half, get the full 255.
std::vector<uint8_t> softEdge() {
    constexpr int HEIGHT = 32;
    std::vector<uint8_t> pixels;
    for (int y = 0; y < HEIGHT; ++y) {
        const float up = (static_cast<float>(y) + 0.5f) / HEIGHT * 2 - 1, in = std::min(1.0f, (1 - std::abs(up)) * 2);
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(in * in * (3 - 2 * in) * 255)});
    }
    return pixels;
}

// Premultiplied. What glows mostly adds its light, and covers a little to keep its hue on a bright floor.
SceneList::Bytes4 inkOf(Color color, bool glowing) {
    // With the blending of drawPlaced(), a glowing 0.4 at full alpha over a floor of 0.5 gives 0.4
    // + 0.5 * 0.55 = 0.675, where a plain one gives 0.4.
    return toBytes({color.r * color.a, color.g * color.a, color.b * color.a, color.a * (glowing ? 0.45f : 1)});
}

}  // namespace

// Keeps a reference to `letters`, which must outlive this painter.
FlatPainter::FlatPainter(CanvasPainter& letters)
    : letters(letters),
      look("flat", {Shaders::FLAT_VERTEX}, {Shaders::FLAT_LOOK}),
      quad(CORNERS.data(), sizeof CORNERS, sizeof(Vector2), {{0, 2, 0}}, {0, 1, 2, 0, 2, 3}, sizeof(Instance),
           {{1, 3, offsetof(Instance, corner)},
            {2, 3, offsetof(Instance, across)},
            {3, 3, offsetof(Instance, up)},
            {4, 4, offsetof(Instance, part)},
            {5, 4, offsetof(Instance, from), true},
            {6, 4, offsetof(Instance, to), true}}),
      edge("edge", 1, 32, softEdge()) {}

void FlatPainter::draw(const SceneList& list, const View& view) {
    placed.clear();
    addSprites(list, view);
    addRibbons(list, view);
    addCards(list, view);
    addWords(list, view, true);
    // Stable, because all letters of a line share one depth: their dark edges were added first and
    // must stay beneath the fill.
    std::stable_sort(placed.begin(), placed.end(), [](const auto& a, const auto& b) { return a.depth > b.depth; });
    drawPlaced(view);
}

void FlatPainter::drawWords(const SceneList& list, const View& view) {
    placed.clear();
    addWords(list, view, false);
    glDisable(GL_DEPTH_TEST);
    drawPlaced(view);
}

// The depth is measured along the view direction from `middle`, not from the corner, so moving a
// sprite towards the eye doesn't change its turn in the sorting.
void FlatPainter::add(const View& view, Vector3 middle, const Instance& instance, unsigned texture) {
    placed.push_back({instance, texture, dot(middle - view.eye, view.forward)});
}

void FlatPainter::addSprites(const SceneList& list, const View& view) {
    for (const auto& [sprite, layer] : list.spots) {
        if (!(view.layers >> layer & 1) || !view.shows(sprite.at, sprite.size)) continue;
        const float turn = sprite.turn * RADIANS;
        Vector2 size{sprite.size, sprite.size};
        if (sprite.picture) {
            const auto w = static_cast<float>(sprite.picture->width()),
                       h = static_cast<float>(sprite.picture->height());
            // The longer side gets the sprite's size: 200 × 100 pixels at size 2 become 2 × 1.
            size = Vector2{w, h} * (sprite.size / std::max(w, h));
        }
        const Vector3 across = (view.right * std::cos(turn) + view.up * std::sin(turn)) * size.x;
        const Vector3 up = (view.up * std::cos(turn) - view.right * std::sin(turn)) * size.y;
        const auto ink = inkOf(sprite.color, sprite.glowing);
        // A little nearer to the eye, or the floor cuts off what turns its lower half into it.
        const Vector3 near = sprite.at - view.forward * (sprite.size * 0.6f + sprite.ahead);
        add(view, sprite.at, {near - (across + up) * 0.5f, across, up, WHOLE, ink, ink},
            Textures::of(sprite.picture ? *sprite.picture : Picture::softSpot()));
    }
}

void FlatPainter::addRibbons(const SceneList& list, const View& view) {
    constexpr float THINNEST = 1.5f;  // pixels: thinner ones would fall between them and break into dots
    for (const SceneList::Ribbon& ribbon : list.ribbons) {
        if (!(view.layers >> ribbon.layer & 1)) continue;
        const size_t last = ribbon.points.size() - 1;
        // The first point gets `from` and the last one `to`: of five points, the third lies at 2 /
        // 4, half-way.
        const auto color = [&](size_t at) {
            return inkOf(mix(ribbon.from, ribbon.to, static_cast<float>(at) / static_cast<float>(last)),
                         ribbon.glowing);
        };
        for (size_t i = 0; i < last; ++i) {
            const Vector3 a = ribbon.points[i], b = ribbon.points[i + 1];
            // At 30 pixels per unit nothing gets thinner than 0.05 units.
            const float width = std::max(ribbon.width, THINNEST / view.pixelsPerUnit(a));
            // At right angles to both the piece and the line of sight, which turns its flat side
            // to the eye.
            const Vector3 up = cross(b - a, view.toEye(a)).normalized() * width;
            // `across` runs along the ribbon, so the colours blend lengthwise while the soft rows
            // of `edge` lie crosswise. Each piece has a depth of its own, so a long ribbon can
            // pass behind one thing and before another.
            add(view, mix(a, b, 0.5f), {a - up * 0.5f, b - a, up, WHOLE, color(i), color(i + 1)}, Textures::of(edge));
        }
    }
}

void FlatPainter::addCards(const SceneList& list, const View& view) {
    for (const SceneList::Card& card : list.cards) {
        if (!(view.layers >> card.layer & 1)) continue;
        const Vector3 across = card.place.direction(Vector3::RIGHT) * card.size.x;
        const Vector3 up = card.place.direction(Vector3::UP) * card.size.y;
        const Vector3 middle = card.place.point({});
        const auto ink = inkOf(card.tint, false);
        add(view, middle, {middle - (across + up) * 0.5f, across, up, WHOLE, ink, ink}, Textures::of(*card.picture));
    }
}

void FlatPainter::addWords(const SceneList& list, const View& view, bool onFloor) {
    // What was placed before keeps its texture; only the letters from here on, added with 0, get
    // that of the atlas.
    const size_t first = placed.size();
    for (const SceneList::Words& each : list.words)
        if (each.onFloor == onFloor && view.layers >> each.layer & 1) addLine(each, view);
    // Once all letters are there: after each new one the whole texture goes to the card again.
    for (size_t i = first; i < placed.size(); ++i) placed[i].texture = letters.glyphs();
}

void FlatPainter::addLine(const SceneList::Words& words, const View& view) {
    const Vector3 right = words.onFloor ? Vector3::RIGHT : view.right, up = words.onFloor ? Vector3::FORWARD : view.up;
    // Letters are drawn for the size at which they are seen, and stay sharp.
    const int pixels = std::clamp(static_cast<int>(std::lround(words.size * view.pixelsPerUnit(words.at))), 8, 160);
    // World units per pixel of a glyph. Size 0.5 at 10 pixels per unit would be 5 pixels, is drawn
    // with 8, and a unit of 0.0625 brings it back to 0.5.
    const float unit = words.size / static_cast<float>(pixels);
    const std::u32string characters = toCharacters(words.text);
    const float width = Font::width(characters, true) * words.size;
    const Vector3 start = words.at - right * (width / 2) - up * (words.size * 0.35f);
    // Runs once for the edge and once for the fill. The advance doesn't depend on `edge`, so both
    // passes put their letters at the same pens.
    const auto write = [&](Color color, int edge) {
        Vector3 pen = start;
        const SceneList::Bytes4 ink = inkOf(color, false);
        for (const char32_t character : characters) {
            const Font::Drawn& glyph = Font::drawn(character, {.bold = true, .pixels = pixels, .edge = edge});
            const Vector3 corner = pen + right * (glyph.corner.x * unit) + up * (glyph.corner.y * unit);
            // A character without a drawn box, such as a space, only moves the pen.
            if (glyph.size.x > 0)
                add(view, words.at,
                    {corner, right * (glyph.size.x * unit), up * (glyph.size.y * unit), glyph.part, ink, ink}, 0);
            pen += right * (Font::advance(character, true) * words.size);
        }
    };
    // A dark edge keeps them readable on any floor.
    write(Style::INK.withAlpha(words.color.a), std::clamp(pixels / 3, 8, 24));
    write(Font::readable(words.color), 0);
}

void FlatPainter::drawPlaced(const View& view) {
    if (placed.empty()) return;
    instances.clear();
    for (const Placed& flat : placed) instances.push_back(flat.instance);
    quad.load(instances.data(), instances.size());
    look.use();
    look.set("whole", view.whole);
    look.set("picture", 0);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // These are tested against depth but don't write it, or the see-through rims of one would cut
    // holes into the next.
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    for (size_t first = 0; first < placed.size();) {
        size_t end = first + 1;
        while (end < placed.size() && placed[end].texture == placed[first].texture) ++end;
        Gl::bindTexture(0, placed[first].texture);
        quad.draw(first, end - first);
        first = end;
    }
    // Clearing the depth buffer obeys this mask too, so it must be on again.
    glDepthMask(GL_TRUE);
}

}  // namespace Runtime
