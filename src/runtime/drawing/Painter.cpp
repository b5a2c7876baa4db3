/*
 * Turns panels, pictures and text into quads in a display list. The view set by look gives place,
 * tint, grey and clip for everything painted until the next call, so it has to be set first. Each
 * painting method goes through add, which drops what lies outside the clip and fills in what all
 * quads share; the caller then completes the quad for its kind. Text is split into letters, whose
 * shapes come from Font at a size and pixel offset chosen here.
 */
#include "runtime/drawing/Painter.h"

#include <cmath>

#include "runtime/base/Style.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Surface.h"

namespace Runtime {
namespace {

constexpr float LARGE = 1.5f;  // nobody sees a quarter of a pixel then, and each letter takes much room in the atlas

Color product(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// Letters of a widget that is about to grow or shrink keep the size they were drawn at; only far from it another one
// is worth its place in the atlas.
float drawnScale(float scale, float sharpScale) {
    // The ratio is rounded to a whole power of two. With a sharp scale of 1, a scale of 1.3 still
    // uses letters drawn at 1, while 1.5 uses those drawn at 2; the change comes at about 1.41.
    // The scale must be above zero for the logarithm, which text checks beforehand.
    return sharpScale * std::exp2(std::round(std::log2(scale / sharpScale)));
}

}  // namespace

Color Painter::toned(Color color) const {
    if (view.grey > 0) {
        // Grey is mixed in before the tint, so a tint still colours what has lost its own colours.
        // Alpha passes through the grey unchanged.
        const float light = 0.3f * color.r + 0.55f * color.g + 0.15f * color.b;
        color = mix(color, {light * 0.9f, light * 0.94f, light * 1.08f, color.a}, view.grey);
    }
    return product(color, view.tint);
}

Quad2D* Painter::add(Quad2D::Kind kind, Box2 box, Color color, float margin) {
    // The margin widens the test for visibility and not the quad itself. A panel just outside the
    // clip is thus kept when its shadow reaches in.
    const Box2 seen =
        view.place.around({box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin});
    const Box2 visible = overlap(seen, view.clip);
    if (visible.width <= 0 || visible.height <= 0) return nullptr;
    Quad2D& quad = list.emplace_back();
    quad.kind = kind;
    quad.corner = view.place.point({box.x, box.y});
    quad.across = view.place.x * box.width;
    quad.up = view.place.y * box.height;
    quad.clip = view.clip;
    quad.color = toned(color);
    return &quad;
}

void Painter::panel(Box2 box, Color color, const Surface& surface, float sweep) {
    const bool shadowed = surface.shadow > 0 && surface.shadowColor.a > 0;
    const bool edged = surface.border > 0 && surface.borderColor.a > 0;
    if (view.tint.a <= 0 || (color.a <= 0 && !shadowed && !edged)) return;
    // The shadow may drop either way, so its absolute value counts: a shadow of 8 with a drop of
    // -3 asks for a margin of 11.
    Quad2D* quad = add(Quad2D::Kind::Panel, box, color, shadowed ? surface.shadow + std::fabs(surface.shadowDrop) : 0);
    if (!quad) return;
    const float scale = view.place.scale();
    // The surface's lower colour is a factor on the panel's colour, not a colour of its own.
    quad->lower = toned(product(color, surface.lower));
    quad->sweep = sweep;
    quad->radius = surface.radius * scale;
    if (edged) {
        quad->border = surface.border * scale;
        quad->borderColor = toned(surface.borderColor);
    }
    if (shadowed) {
        quad->shadow = surface.shadow * scale;
        quad->shadowDrop = surface.shadowDrop * scale;
        quad->shadowColor = toned(surface.shadowColor);
    }
}

void Painter::picture(Box2 box, const Picture& picture, Color color, Box2 part, float sweep) {
    if (view.tint.a * color.a <= 0) return;
    Quad2D* quad = add(Quad2D::Kind::Picture, box, color);
    if (!quad) return;
    quad->picture = &picture;
    quad->part = part;
    quad->sweep = sweep;
    if (!picture.lowestRowFirst()) return;
    // The rows lie upside down, so the part is read from its other edge with a negative height: y
    // 0.25 and height 0.5 become 0.75 and -0.5.
    quad->part = {part.x, 1 - part.y, part.width, -part.height};
    // A camera drew it pixel for pixel. Between those of the screen it would be blurred.
    const Vector2 size{static_cast<float>(picture.width()), static_cast<float>(picture.height())};
    // Only an upright picture less than a pixel off its own size is snapped; any other is meant to
    // be stretched or turned.
    if (!view.place.upright() || (Vector2{quad->across.x, quad->up.y} - size).length() >= 1) return;
    quad->corner = {std::round(quad->corner.x), std::round(quad->corner.y)};
    quad->across.x = size.x;
    quad->up.y = size.y;
}

void Painter::text(const TextLayout& layout, Vector2 upperLeft, Color color, float outline) {
    if (view.tint.a * color.a <= 0 || view.place.scale() <= 0) return;
    // All outlines lie below all letters, or each would cut into the one before it.
    if (outline > 0)
        for (const TextLayout::Letter& each : layout.letters)
            letter(each, upperLeft, Style::INK.withAlpha(color.a), outline);
    // A letter with a colour of its own still fades with the text, as both alphas are multiplied.
    for (const TextLayout::Letter& each : layout.letters)
        letter(each, upperLeft, Font::readable(each.color ? each.color->withAlpha(each.color->a * color.a) : color), 0);
}

void Painter::letter(const TextLayout::Letter& letter, Vector2 upperLeft, Color color, float outline) {
    const float scale = view.place.scale(), drawn = drawnScale(scale, sharpScale);
    // The size of a letter is at least one pixel, and the edge counts quarters of a pixel: an
    // outline of 1.5 drawn at scale 2 gives 12.
    Font::Pen look{.bold = letter.bold,
                   .pixels = std::max(1, static_cast<int>(std::lround(letter.size * drawn))),
                   .edge = static_cast<int>(std::lround(outline * drawn * 4))};
    Vector2 pen{upperLeft.x + letter.pen.x, upperLeft.y - letter.pen.y};
    // Letters are fitted to pixels only if they are shown within one percent of the size they were
    // drawn at.
    const bool still = view.place.upright() && std::fabs(drawn / scale - 1) < 0.01f;
    if (still) {  // on whole pixels it is as sharp as it can be
        const Vector2 pixel = view.place.point(pen);
        // Small letters may start at any quarter of a pixel, large ones at whole pixels. At x 10.3
        // a small one snaps to 10.25: the pen goes to pixel 10 and the shape is asked for with
        // quarter 1.
        const float steps = sharpScale < LARGE ? 4 : 1;
        const float x = std::floor(pixel.x * steps + 0.5f) / steps;
        look.quarter = static_cast<int>((x - std::floor(x)) * 4);
        pen = *view.place.local({std::floor(x), std::round(pixel.y)});
    }
    const Font::Drawn& shape = Font::drawn(letter.character, look);
    // A character without a shape leaves no quad.
    if (shape.size.x <= 0) return;
    // This is the length of one atlas pixel in the view's units. A letter of size 20 drawn 30
    // pixels high gives 0.667, and the view's place stretches it from there.
    const float unit = still ? 1 / scale : letter.size / static_cast<float>(look.pixels);
    const Box2 box{pen.x + shape.corner.x * unit, pen.y + shape.corner.y * unit, shape.size.x * unit,
                   shape.size.y * unit};
    if (Quad2D* quad = add(Quad2D::Kind::Glyph, box, color)) quad->part = shape.part;
}

}  // namespace Runtime
