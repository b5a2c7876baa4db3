/*
 * Turns a display list into instances of one unit square and draws them in paint order. draw()
 * brings the glyph texture up to date, loads the whole list, starts at the last quad that hides
 * the screen and joins neighbours with the same texture and program into one call. The shaders
 * give out colours times alpha, and the blending in draw() counts on that. hidden() and veiled()
 * draw nothing and only search the list from its front-most quad backwards.
 */
#include "runtime/drawing/CanvasPainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <vector>

#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Textures.h"

namespace Runtime {
namespace {

using Bytes4 = std::array<uint8_t, 4>;

// The attribute table of `quads` reads this by offset. Location 6 takes four floats from `radius`
// on, so radius, border, shadow and drop must stay neighbours in this order.
struct Instance {
    Vector2 corner, across, up;
    Box2 part, clip;
    float radius, border, shadow, drop, sweep;
    Bytes4 color, lower, borderColor, shadowColor;
};

// Clamps before rounding, as a value above 1 wouldn't fit a byte; 0.5 becomes 127.5 + 0.5, cut to
// 128.
Bytes4 bytes(Color color) {
    const auto part = [](float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), part(color.a)};
}

// A panel's quad reaches as far as its shadow and one pixel more for the smooth edge.
constexpr const char* VERTEX = R"(
layout(location = 0) in vec2 vertex;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec2 across;
layout(location = 3) in vec2 up;
layout(location = 4) in vec4 part;
layout(location = 5) in vec4 clip;
layout(location = 6) in vec4 shape;
layout(location = 7) in float sweep;
layout(location = 8) in vec4 color;
layout(location = 9) in vec4 lower;
layout(location = 10) in vec4 borderColor;
layout(location = 11) in vec4 shadowColor;
uniform vec2 screen;
uniform float grown;
out vec2 place;
out vec2 texel;
flat out vec2 size;
flat out vec4 box;
flat out vec4 form;
flat out float turn;
flat out vec4 upperColor, lowerColor, edgeColor, shadeColor;

void main() {
    size = vec2(length(across), length(up));
    float margin = grown * (1.0 + (shape.z > 0.0 ? shape.z + abs(shape.w) : 0.0));
    vec2 at = vertex + (vertex * 2.0 - 1.0) * margin / max(size, vec2(0.001));
    place = (at - 0.5) * size;
    texel = vec2(part.x + at.x * part.z, 1.0 - part.y - at.y * part.w);
    box = vec4(clip.xy, clip.xy + clip.zw);
    form = vec4(min(shape.x, min(size.x, size.y) * 0.5), shape.yzw);
    turn = sweep;
    upperColor = vec4(color.rgb * color.a, color.a);
    lowerColor = vec4(lower.rgb * lower.a, lower.a);
    edgeColor = vec4(borderColor.rgb * borderColor.a, borderColor.a);
    shadeColor = vec4(shadowColor.rgb * shadowColor.a, shadowColor.a);
    gl_Position = vec4((corner + across * at.x + up * at.y) / screen * 2.0 - 1.0, 0.0, 1.0);
}
)";

// The angle runs from 0 at the top over 0.25 at the right to 0.5 at the bottom. What is left of it
// up to `turn`, times the circumference at this distance from the middle, is a length in pixels,
// so the cut edge is one pixel soft at any radius. The last step() hides everything at a turn of
// 0, where half a pixel would remain along the top.
constexpr const char* SHARED = R"(
in vec2 place;
in vec2 texel;
flat in vec2 size;
flat in vec4 box;
flat in vec4 form;
flat in float turn;
flat in vec4 upperColor, lowerColor, edgeColor, shadeColor;
out vec4 result;

float inBox() {
    vec2 inside = step(box.xy, gl_FragCoord.xy) * step(gl_FragCoord.xy, box.zw);
    return inside.x * inside.y;
}
// 1 within the share of a turn that shows, clockwise from the top.
float inSweep() {
#ifndef SWEPT
    return 1.0;
#endif
    float angle = atan(-place.x, -place.y) / 6.2831853 + 0.5;
    return clamp((turn - angle) * 6.2831853 * length(place) + 0.5, 0.0, 1.0) * step(0.0001, turn);
}
)";

constexpr const char* PANEL = R"(
float edge(vec2 at, float radius) {
    vec2 away = abs(at) - size * 0.5 + radius;
    return length(max(away, 0.0)) + min(max(away.x, away.y), 0.0) - radius;
}

void main() {
    float distance = edge(place, form.x);
    float inside = clamp(0.5 - distance, 0.0, 1.0) * inSweep();
    vec4 fill = mix(lowerColor, upperColor, clamp(place.y / size.y + 0.5, 0.0, 1.0));
    if (form.y > 0.0)
        fill = mix(fill, edgeColor + fill * (1.0 - edgeColor.a), clamp(distance + form.y + 0.5, 0.0, 1.0));
    fill *= inside;
#ifdef SHADOWED
    float corner = min(form.x + form.z * 0.5, min(size.x, size.y) * 0.5);  // more would make a star of a disc
    float reach = edge(place + vec2(0.0, form.w), corner);
    float dark = clamp(0.5 - reach / (2.0 * form.z), 0.0, 1.0);
    fill += shadeColor * dark * dark * (3.0 - 2.0 * dark) * (1.0 - inside);  // never through a faded panel
#endif
    result = fill * inBox();
}
)";

// The tint is multiplied by its alpha already, and the blending expects the same of the texels.
constexpr const char* PICTURE = R"(
uniform sampler2D picture;
void main() { result = texture(picture, texel) * upperColor * (inBox() * inSweep()); }
)";

// A processor that draws works out both sides of an `if`: what few quads need is a program of its own.
constexpr const char* SWEPT = "#define SWEPT\n";
constexpr const char* SHADOWED = "#define SHADOWED\n";

// Rounded corners, a slant or a partial sweep would let something show through, so such quads
// don't count, however large. The clip box must reach all edges too, as it cuts the quad.
bool fills(const Quad2D& quad, Vector2 screen) {
    constexpr float HAIR = 0.05f;  // by which positions may be off
    const auto reaches = [&](Box2 box) {
        return box.x <= HAIR && box.y <= HAIR && box.x + box.width >= screen.x - HAIR &&
               box.y + box.height >= screen.y - HAIR;
    };
    return quad.sweep >= 1 && quad.radius == 0 && quad.across.y == 0 && quad.up.x == 0 &&
           reaches({quad.corner.x, quad.corner.y, quad.across.x, quad.up.y}) && reaches(quad.clip);
}

// Both ends of the gradient must be dense enough, since all colours between are mixed from them.
bool isPanel(const Quad2D& quad, float alpha) {
    return quad.kind == Quad2D::Kind::Panel && quad.color.a >= alpha && quad.lower.a >= alpha;
}

bool isLive(const Quad2D& quad) { return quad.picture && quad.picture->lowestRowFirst(); }

// What a camera draws, with a background of its own.
bool isOpaqueScene(const Quad2D& quad) {
    return isLive(quad) && quad.color.a >= 1 && std::ranges::any_of(Camera::all(), [&](const Camera* camera) {
               // The camera is found by the address of its live picture. One that doesn't clear,
               // or clears to a see-through background, may leave gaps, so its picture hides
               // nothing.
               return !camera->picture.empty() && &Picture::live(camera->picture) == quad.picture && camera->clears &&
                      camera->background.a >= 1;
           });
}

}  // namespace

struct CanvasPainter::Inside {
    static constexpr std::array<Vector2, 4> CORNERS{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

    Gl::Program panel{"panel", {VERTEX}, {SHARED, PANEL}};
    Gl::Program shadowedPanel{"panel", {VERTEX}, {SHADOWED, SHARED, PANEL}};
    // The defines stand before SHARED and PANEL, whose conditions are settled in the order of the
    // text.
    Gl::Program sweptPanel{"panel", {VERTEX}, {SWEPT, SHARED, PANEL}};
    Gl::Program sweptShadowedPanel{"panel", {VERTEX}, {SWEPT, SHADOWED, SHARED, PANEL}};
    Gl::Program picture{"picture", {VERTEX}, {SHARED, PICTURE}};
    Gl::Program sweptPicture{"picture", {VERTEX}, {SWEPT, SHARED, PICTURE}};
    // Two triangles over the unit square, repeated for each instance. The locations must match
    // those in VERTEX.
    Gl::Shape quads{CORNERS.data(),
                    sizeof CORNERS,
                    sizeof(Vector2),
                    {{0, 2, 0}},
                    {0, 1, 2, 0, 2, 3},
                    sizeof(Instance),
                    {{1, 2, offsetof(Instance, corner)},
                     {2, 2, offsetof(Instance, across)},
                     {3, 2, offsetof(Instance, up)},
                     {4, 4, offsetof(Instance, part)},
                     {5, 4, offsetof(Instance, clip)},
                     {6, 4, offsetof(Instance, radius)},
                     {7, 1, offsetof(Instance, sweep)},
                     {8, 4, offsetof(Instance, color), true},
                     {9, 4, offsetof(Instance, lower), true},
                     {10, 4, offsetof(Instance, borderColor), true},
                     {11, 4, offsetof(Instance, shadowColor), true}}};
    std::vector<Instance> instances;
    unsigned glyphs = 0;
    uint32_t glyphVersion = 0;

    // 0 stands for a panel, and draw() reads it that way. Glyphs get whatever glyphs() made last,
    // so that must have run before.
    unsigned textureOf(const Quad2D& quad) const {
        if (quad.kind == Quad2D::Kind::Panel) return 0;
        if (quad.kind == Quad2D::Kind::Glyph) return glyphs;
        return Textures::of(quad.picture ? *quad.picture : Picture::placeholder());
    }
    // Gives back the member itself, so draw() can tell programs apart by address. The shadowed
    // ones divide by the shadow's reach and so are chosen only above 0.
    const Gl::Program& lookOf(const Quad2D& quad) const {
        if (quad.kind != Quad2D::Kind::Panel) return quad.sweep < 1 ? sweptPicture : picture;
        if (quad.sweep < 1) return quad.shadow > 0 ? sweptShadowedPanel : sweptPanel;
        return quad.shadow > 0 ? shadowedPanel : panel;
    }
};

CanvasPainter::CanvasPainter() : inside(std::make_unique<Inside>()) {}
// Needs the context in which glyphs() made the texture.
CanvasPainter::~CanvasPainter() {
    if (inside->glyphs) glDeleteTextures(1, &inside->glyphs);
}

unsigned CanvasPainter::glyphs() {
    const GlyphAtlas& atlas = glyphAtlas();
    if (inside->glyphs && inside->glyphVersion == atlas.version) return inside->glyphs;
    if (!inside->glyphs) glGenTextures(1, &inside->glyphs);
    glBindTexture(GL_TEXTURE_2D, inside->glyphs);
    // Rows follow each other without gaps. With the usual alignment of 4, a row of 30 bytes would
    // be read as 32 and the letters would slant.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, atlas.width, atlas.height, 0, GL_RED, GL_UNSIGNED_BYTE,
                 atlas.coverage.data());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    // Coverage stands for all four parts, like a white picture times its alpha.
    constexpr int ALL_RED[] = {GL_RED, GL_RED, GL_RED, GL_RED};
    glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, ALL_RED);
    // The filter that a new texture starts with wants smaller levels, and there are none here.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    inside->glyphVersion = atlas.version;
    return inside->glyphs;
}

size_t CanvasPainter::hidden(const DisplayList& list, int width, int height) {
    const Vector2 screen{static_cast<float>(width), static_cast<float>(height)};
    const auto cover = std::find_if(list.rbegin(), list.rend(), [&](const Quad2D& quad) {
        return fills(quad, screen) && (isPanel(quad, 1) || isOpaqueScene(quad));
    });
    // The distance to the end of the reversed list is the index plus one: a cover at index 6 of 10
    // gives 7, and draw() starts at 7 - 1.
    return cover == list.rend() ? 0 : static_cast<size_t>(list.rend() - cover);
}

bool CanvasPainter::veiled(const DisplayList& list, int width, int height) {
    constexpr float VEIL = 0.3f;
    const Vector2 screen{static_cast<float>(width), static_cast<float>(height)};
    // Whichever comes first from the front decides: a live picture above the veil is seen clearly,
    // so the answer is no, as it is when neither is found.
    const auto front = std::find_if(list.rbegin(), list.rend(), [&](const Quad2D& quad) {
        return isLive(quad) || (isPanel(quad, VEIL) && fills(quad, screen));
    });
    return front != list.rend() && !isLive(*front);
}

void CanvasPainter::draw(const DisplayList& list, int width, int height) {
    if (list.empty()) return;
    glyphs();
    inside->instances.clear();
    for (const Quad2D& quad : list)
        inside->instances.push_back({quad.corner, quad.across, quad.up, quad.part, quad.clip, quad.radius, quad.border,
                                     quad.shadow, quad.shadowDrop, quad.sweep, bytes(quad.color), bytes(quad.lower),
                                     bytes(quad.borderColor), bytes(quad.shadowColor)});
    // Hidden quads are loaded as well, so that an index in the list is also the index of its
    // instance.
    inside->quads.load(inside->instances.data(), inside->instances.size());

    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const Vector2 screen{static_cast<float>(width), static_cast<float>(height)};
    const size_t behind = hidden(list, width, height);
    for (size_t first = behind > 0 ? behind - 1 : 0; first < list.size();) {
        const unsigned texture = inside->textureOf(list[first]);
        const Gl::Program& program = inside->lookOf(list[first]);
        size_t end = first + 1;
        // The covering quad is drawn alone, because it goes without blending and those after it
        // need it. Other runs join only neighbours, which keeps the paint order: two panels, two
        // glyphs and a panel of the same look make three calls.
        const bool hides = end == behind;
        while (!hides && end < list.size() && inside->textureOf(list[end]) == texture &&
               &inside->lookOf(list[end]) == &program)
            ++end;
        program.use();
        program.set("screen", screen);
        // Only panels, which have no texture, grow beyond their edge; a picture would show texels
        // from outside its part.
        program.set("grown", texture ? 0.0f : 1.0f);
        if (texture) Gl::bindTexture(0, texture);
        // What hides all else isn't blended: its smooth edge would show old pixels, and it costs a processor much time.
        hides ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
        inside->quads.draw(first, end - first);
        first = end;
    }
}

}  // namespace Runtime
