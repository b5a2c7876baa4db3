/*
 * Draws the solids of a scene list, many of one form in one call. A form is a solid at one level
 * of detail. Each pass fills the shared list `chosen` with what it wants of the scene, sorts it,
 * and has drawChosen() turn neighbours of one form into instances, so a pass must be drawn before
 * the next one chooses. Opaque solids come first, then outlines, floors and plain things; clear
 * ones have a call of their own, and shadow casters another that leaves out the view's tests.
 */
#include "runtime/drawing/SolidPainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

#include "runtime/base/Style.h"
#include "runtime/drawing/Shaders.h"
#include "runtime/drawing/Solids.h"
#include "runtime/drawing/Sunlight.h"
#include "runtime/drawing/View.h"

namespace Runtime {
namespace {

using Detail = Solid::Detail;
using SolidInstance = SceneList::SolidInstance;
using PlacedSolid = SceneList::PlacedSolid;

// Must stand in the order of the enum's values: shapes are made in this order, but formOf() finds
// them by the value.
constexpr std::array DETAILS{Detail::Rough, Detail::Plain, Detail::Fine, Detail::Close};

// For a curve so many pixels across. Small triangles are what a processor takes longest for.
Detail detailFor(float pixels) {
    // A curve of 18 pixels is thus rough by processor and plain on a card.
    static const float rough = Gl::byProcessor() ? 21 : 17;
    return pixels < rough ? Detail::Rough : pixels < 60 ? Detail::Plain : pixels < 200 ? Detail::Fine : Detail::Close;
}

size_t formOf(int solid, Detail detail) {
    // Solid 3 at the detail of value 2 is form 3 * 4 + 2 = 14.
    return static_cast<size_t>(solid) * DETAILS.size() + static_cast<size_t>(detail);
}

std::unique_ptr<Gl::Shape> shapeOf(const Solid& solid) {
    using Vertex = Solid::Vertex;
    // The first number of each field is a location in the shaders: 0, 1 and 8 differ by corner, 2
    // to 7 by solid. The three rows of the placement lie 16 bytes apart. Whoever changes the
    // layout there or the structs here has to change both.
    return std::make_unique<Gl::Shape>(
        solid.vertices.data(), solid.vertices.size() * sizeof(Vertex), sizeof(Vertex),
        std::initializer_list<Gl::Shape::Field>{
            {0, 3, offsetof(Vertex, at)}, {1, 3, offsetof(Vertex, normal)}, {8, 3, offsetof(Vertex, grows)}},
        solid.indices, sizeof(SolidInstance),
        std::initializer_list<Gl::Shape::Field>{{2, 4, offsetof(SolidInstance, rows)},
                                                {3, 4, offsetof(SolidInstance, rows) + 16},
                                                {4, 4, offsetof(SolidInstance, rows) + 32},
                                                {5, 3, offsetof(SolidInstance, round)},
                                                {6, 4, offsetof(SolidInstance, color), true},
                                                {7, 4, offsetof(SolidInstance, surface), true}});
}

// Unlit, or behind another one, a ball shows no more than its rim.
size_t flattened(size_t form) {
    static const size_t BALL = formOf(Solid::indexOf("ball"), Detail::Rough),
                        DISC = formOf(Solid::indexOf("disc"), Detail::Rough);
    // The detail is kept: the ball's third form becomes the disc's third.
    return form >= BALL && form < BALL + DETAILS.size() ? form - BALL + DISC : form;
}

// What to add to a place's depth for it to seem so many units further away: with perspective, one unit before the eye,
// and less in proportion to the distance. It must not bend what reaches behind the eye.
float deeper(const View& view, float units) {
    const auto depth = [&](Vector3 of) {
        return view.whole.m[0][2] * of.x + view.whole.m[1][2] * of.y + view.whole.m[2][2] * of.z;
    };
    // With perspective, depth before the division is a * d + b at distance d, and b is what the
    // eye's own place gives. Going u further changes b / d by about -b * u / d², which is -b * u /
    // d before the division. The result here is -b * u, and the outline shader divides it by d.
    return view.orthographic ? depth(view.forward) * units : -(depth(view.eye) + view.whole.m[3][2]) * units;
}

// The plain look reads neither light, shine, rim nor opacity, so a solid may use it just when
// these make no difference: at full glow the lit look would give the same 1.12 times the colour.
bool isPlain(const PlacedSolid& solid) {
    const auto& [shine, rim, glow, opacity] = solid.instance.surface;
    return shine == 0 && rim == 0 && glow == 255 && opacity == 255;
}

// Flat on the ground.
bool isMark(const PlacedSolid& solid) {
    constexpr float LOW = 0.2f, FLAT = 0.1f;
    const auto& rows = solid.instance.rows;
    // The second row tells how much each of the solid's axes adds to its height. Summed without
    // signs, a thin plate counts as flat while it lies level, but not once it is tilted.
    const float height = std::abs(rows[4]) + std::abs(rows[5]) + std::abs(rows[6]);
    return height < FLAT && std::abs(solid.center.y) < LOW;
}

// Half a ball looks like a whole one from where its pole points. Turning it within itself changes nothing else.
SolidInstance turnedTo(Vector3 viewer, SolidInstance instance) {
    auto& rows = instance.rows;
    // The axes are the columns of the three rows; places 3, 7 and 11 hold the position, which
    // stays as it is.
    const auto side = [&](size_t i) { return Vector3{rows[i], rows[4 + i], rows[8 + i]}; };
    const Vector3 x = side(0), y = side(1), z = side(2);
    // The viewer's direction in the solid's own space. The cross products make up the inverse but
    // for the determinant, whose size normalising removes, so stretched balls turn rightly too.
    const Vector3 pole =
        Vector3{dot(cross(y, z), viewer), dot(cross(z, x), viewer), dot(cross(x, y), viewer)}.normalized();
    // The helper axis must not be parallel to the pole, or the product would be zero: at a pole of
    // (1, 0, 0) it is FORWARD.
    const Vector3 right = cross(pole, std::abs(pole.x) < 0.7f ? Vector3::RIGHT : Vector3::FORWARD).normalized();
    // The pole takes the place of the second axis. Right, pole and their product keep their
    // handedness, so front faces stay front faces.
    const Vector3 turned[] = {right, pole, cross(right, pole)};
    for (size_t i = 0; i < 3; ++i) {
        const Vector3 now = x * turned[i].x + y * turned[i].y + z * turned[i].z;
        rows[i] = now.x, rows[4 + i] = now.y, rows[8 + i] = now.z;
    }
    return instance;
}

}  // namespace

// The projection's lines come first because they define what the later pieces test and use. Clear
// differs by one more define, which makes the same look write its alpha.
SolidPainter::LitLooks::LitLooks(const char* projection)
    : solid("solid", {projection, Shaders::SOLID, Shaders::SOLID_VERTEX},
            {projection, Shaders::HEIGHTS, Shaders::SUNLIGHT, Shaders::SKY, Shaders::LIGHT, Shaders::SOLID_LOOK}),
      clear("clear", {projection, Shaders::SOLID, Shaders::SOLID_VERTEX},
            {projection, Shaders::CLEAR, Shaders::HEIGHTS, Shaders::SUNLIGHT, Shaders::SKY, Shaders::LIGHT,
             Shaders::SOLID_LOOK}) {}

SolidPainter::SolidPainter()
    : litLooks{LitLooks(Shaders::PERSPECTIVE), LitLooks(Shaders::PARALLEL), LitLooks(Shaders::PARALLEL_PLAIN)},
      // Of so large a thing a corner may lie far outside. Clipped there without perspective, its shadows slip.
      groundLook("ground", {Shaders::PERSPECTIVE, Shaders::SOLID, Shaders::SKY, Shaders::GROUND_VERTEX},
                 {Shaders::PERSPECTIVE, Shaders::HEIGHTS, Shaders::SUNLIGHT, Shaders::GROUND_LOOK}),
      outlineLook("outline", {Shaders::SOLID, Shaders::OUTLINE_VERTEX}, {Shaders::OUTLINE_LOOK}),
      plainLook("plain", {Shaders::PERSPECTIVE, Shaders::SOLID, Shaders::SOLID_VERTEX}, {Shaders::PLAIN_LOOK}),
      shadowLook("shadow", {Shaders::HEIGHTS, Shaders::SOLID, Shaders::SHADOW_VERTEX}, {Shaders::SHADOW_LOOK}) {
    // Details run fastest, as formOf() counts.
    for (size_t kind = 0; kind < Solid::all().size(); ++kind)
        for (const Detail detail : DETAILS) forms.push_back(shapeOf(Solid::all(detail)[kind]));
    drawPatterns();
}

const SolidPainter::LitLooks& SolidPainter::looksFor(const View& view, const Sunlight& sun) const {
    const auto black = [](Color color) { return color.r + color.g + color.b == 0; };
    // The shorter parallel look lacks just the terms for fill and tint, so it is chosen when both
    // are black and would add nothing. The numbers follow the constructor's order.
    return litLooks[!view.orthographic ? 0 : black(sun.fill) && black(sun.tint) ? 2 : 1];
}

// Once: their noise would cost too much for each pixel of each frame.
void SolidPainter::drawPatterns() const {
    patterns.use();
    const Gl::Program look("patterns", {Shaders::SCREEN_VERTEX}, {Shaders::PATTERNS_LOOK});
    look.use();
    Gl::Cover().draw();
    Gl::bindTexture(0, patterns.texture());
    if (!Gl::byProcessor()) {  // which hardly ever needs smaller sizes, and takes long to make and choose one
        // Has to come after drawing, as the smaller sizes are made from what the picture holds by
        // then.
        glGenerateMipmap(GL_TEXTURE_2D);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    }
    // Floors look the pattern up at their place divided by 16, far beyond 0 to 1, so it has to
    // repeat.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
}

// Replaces what was chosen before. The entries point into the list's solids, so the list must not
// change until they are drawn.
template <class Wanted>
void SolidPainter::choose(const SceneList& list, const View& view, Wanted wanted) {
    chosen.clear();
    for (const PlacedSolid& solid : list.solids)
        if (view.layers >> solid.layer & 1 && wanted(solid) && view.shows(solid.center, solid.radius)) {
            const Detail detail = detailFor(solid.thickness * view.pixelsPerUnit(solid.center));
            const Vector3 toEye = view.toEye(solid.center);
            // Depth is measured along the view's direction, not straight to the eye. The last
            // value is how far the solid is moved towards the eye when drawn.
            chosen.push_back({&solid, formOf(solid.solid, detail), dot(solid.center - view.eye, view.forward), toEye,
                              toEye * solid.ahead});
        }
}

// In their order, neighbours of one form in one call.
void SolidPainter::drawChosen() {
    // Joins neighbours but sorts nothing: forms 5, 5, 7, 5 make three calls. That lets clear
    // solids keep their order by depth, at the price of more calls.
    for (size_t first = 0; first < chosen.size();) {
        const size_t form = chosen[first].form;
        instances.clear();
        for (size_t i = first; i < chosen.size() && chosen[i].form == form; ++i) {
            const PlacedSolid& solid = *chosen[i].solid;
            const bool faces = Solid::all()[static_cast<size_t>(solid.solid)].faces;
            // A copy, so that moving it ahead or turning it leaves the scene's list as it was for
            // the next pass.
            SolidInstance& drawn =
                instances.emplace_back(faces ? turnedTo(chosen[i].toViewer, solid.instance) : solid.instance);
            drawn.rows[3] += chosen[i].ahead.x;
            drawn.rows[7] += chosen[i].ahead.y;
            drawn.rows[11] += chosen[i].ahead.z;
        }
        forms[form]->load(instances.data(), instances.size());
        forms[form]->draw(0, instances.size());
        first += instances.size();
    }
}

// Serves lit, ground and plain looks alike, though they don't all read every value. It binds the
// shadow's picture itself; the floors' pattern has to be bound to unit 0 before the call.
void SolidPainter::drawLit(const Gl::Program& look, const View& view, const Sunlight& sun) {
    if (chosen.empty()) return;
    look.use();
    look.set("whole", view.whole);
    // Floors lie a little deeper than they seem: they don't cut off the outlines of what stands on them.
    constexpr float SUNK = 0.2f, USUAL_DISTANCE = 12;
    // With perspective the shift grows with distance: 0.2 / 12 is worth about 0.2 units at a
    // distance of 12, and half of that at 6.
    look.set("deeper", &look == &groundLook ? deeper(view, view.orthographic ? SUNK : SUNK / USUAL_DISTANCE) : 0.0f);
    look.set("shadowPlace", sun.shadow);
    look.set("sunToward", sun.toward);
    // The shader divides by this, so a sun at or below the horizon must not bring it to zero.
    look.set("rise", std::max(0.1f, sun.toward.y));
    look.set("sunColor", sun.color);
    look.set("fillToward", sun.fillToward);
    look.set("fillColor", sun.fill);
    look.set("eye", view.eye);
    look.set("backward", -view.forward);
    // Seen in parallel, the way to the eye is the same everywhere, so this needs working out just
    // once.
    look.set("halfway", (sun.toward - view.forward).normalized());
    look.set("shadowOpacity", sun.opacity);
    look.set("shadowTint", sun.tint);
    look.set("rounding", sun.rounding);
    look.set("shadow", 1);
    look.set("patterns", 0);
    Gl::bindTexture(1, sun.picture);
    drawChosen();
}

void SolidPainter::drawOpaque(const SceneList& list, const View& view, const Sunlight& sun) {
    const auto byForm = [](const Chosen& a, const Chosen& b) {
        // Forms first, for few calls; within a form the nearest first.
        return std::tie(a.form, a.depth) < std::tie(b.form, b.depth);
    };
    // What hides most comes first, and pixels that are hidden cost nothing.
    choose(list, view, [](const PlacedSolid& solid) { return !solid.clear && !solid.ground && !isPlain(solid); });
    std::sort(chosen.begin(), chosen.end(), byForm);
    drawLit(looksFor(view, sun).solid, view, sun);
    Gl::handOver("solids");
    // Solids have to be in the depth buffer by now, as they cover all of the outline's shape but
    // its border.
    drawOutlines(list, view);
    Gl::ended("outlines");
    choose(list, view, [](const PlacedSolid& solid) { return !solid.clear && solid.ground; });
    // The highest floor goes first, as it hides what lies beneath. Floors at one height keep the
    // list's order.
    std::stable_sort(chosen.begin(), chosen.end(),
                     [](const Chosen& a, const Chosen& b) { return a.solid->center.y > b.solid->center.y; });
    Gl::bindTexture(0, patterns.texture());
    drawLit(groundLook, view, sun);
    Gl::ended("floors");
    choose(list, view, [](const PlacedSolid& solid) { return !solid.clear && !solid.ground && isPlain(solid); });
    // Before sorting, so that balls and discs come to lie side by side and share a call.
    for (Chosen& each : chosen) each.form = flattened(each.form);
    std::sort(chosen.begin(), chosen.end(), byForm);
    drawLit(plainLook, view, sun);
    Gl::ended("plain things");
}

void SolidPainter::drawClear(const SceneList& list, const View& view, const Sunlight& sun) {
    const Gl::Program& look = looksFor(view, sun).clear;
    // Marks lie on each other, and below all that stands there. At one height none may hide parts of another.
    choose(list, view, [](const PlacedSolid& solid) { return solid.clear && isMark(solid); });
    // From the lowest up, so that higher marks blend over lower ones; at one height the list's
    // order decides.
    std::stable_sort(chosen.begin(), chosen.end(),
                     [](const Chosen& a, const Chosen& b) { return a.solid->center.y < b.solid->center.y; });
    glDepthMask(GL_FALSE);
    drawLit(look, view, sun);
    // Back on before the rest, which does write depth; a later clearing of depth needs it too.
    glDepthMask(GL_TRUE);
    choose(list, view, [](const PlacedSolid& solid) { return solid.clear && !isMark(solid); });
    // The furthest first, as blending needs what lies behind to be there already.
    std::stable_sort(chosen.begin(), chosen.end(), [](const auto& a, const auto& b) { return a.depth > b.depth; });
    drawLit(look, view, sun);
}

void SolidPainter::drawOutlines(const SceneList& list, const View& view) {
    constexpr float PIXELS = 3, WIDTH = 1080, HEIGHT = 1920;  // so thick on a screen so large
    constexpr float TINY = 10;                                // pixels: has no room for an outline
    choose(list, view, [&](const PlacedSolid& solid) {
        // A radius of 0.1 at 80 pixels per unit is 8 pixels, so it gets none.
        return solid.outlined && solid.radius * view.pixelsPerUnit(solid.center) > TINY;
    });
    for (Chosen& each : chosen) {
        each.form = flattened(each.form);
        each.toViewer = -each.toViewer;  // what is turned away is what is drawn here
    }
    std::sort(chosen.begin(), chosen.end(), [](const auto& a, const auto& b) { return a.form < b.form; });
    outlineLook.use();
    outlineLook.set("whole", view.whole);
    outlineLook.set("deeper", deeper(view, 0.1f));
    outlineLook.set("ink", Style::INK);
    outlineLook.set("parallel", view.orthographic ? 1.0f : 0.0f);
    // A window of 540 by 960 gets 1.5 pixels, and the narrower side decides when the shape
    // differs. Dividing by the pixels per unit one unit before the eye gives a width in units,
    // which the shader multiplies by the distance when there is perspective.
    outlineLook.set("thickness", PIXELS * std::min(view.size.x / WIDTH, view.size.y / HEIGHT) /
                                     view.pixelsPerUnit(view.eye + view.forward));
    // Drawing just the far sides of the thickened solid leaves its middle to the solid itself. The
    // usual setting has to come back afterwards, or later passes would lose their front faces.
    glCullFace(GL_FRONT);
    drawChosen();
    glCullFace(GL_BACK);
}

void SolidPainter::drawCasters(const SceneList& list, const Matrix4& view, uint32_t layers, float lowest) {
    constexpr float TINY = 0.18f;          // units
    constexpr float PIXELS_PER_UNIT = 40;  // about
    // The direction in which the light's view looks, in the world. Its opposite takes the viewer's
    // place below, so half balls and discs turn towards the light.
    const Vector3 along = view.inverse().direction(Vector3::FORWARD).normalized();
    chosen.clear();
    for (const PlacedSolid& solid : list.solids) {
        const Vector3 at = view.point(solid.center);
        const bool flat = Solid::all()[static_cast<size_t>(solid.solid)].faces;
        // Shapes with all their sides are cast roughly; those that are turned to the viewer show
        // their rim in the shadow and get detail by their size.
        const Detail detail = flat ? detailFor(solid.thickness * PIXELS_PER_UNIT) : Detail::Rough;
        if (solid.shadow && !solid.ground && solid.radius > TINY && layers >> solid.layer & 1 &&
            std::max(std::abs(at.x), std::abs(at.y)) < 1.2f)
            chosen.push_back({&solid, flattened(formOf(solid.solid, detail)), 0, -along, {}});
    }
    std::sort(chosen.begin(), chosen.end(), [](const auto& a, const auto& b) { return a.form < b.form; });
    // Both sides cast, and culling is still off on return.
    glDisable(GL_CULL_FACE);
    shadowLook.use();
    shadowLook.set("whole", view);
    shadowLook.set("lowest", lowest);
    drawChosen();
}

}  // namespace Runtime
