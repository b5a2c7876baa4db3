/*
 * Draws the scene through its cameras with OpenGL. Each frame gathers one list of things to draw
 * and picks the lights; then each camera in turn gets a shadow picture aimed at what it sees, its
 * solids, and last its blended flat pieces: sprites, ribbons, cards and words. Cameras that draw
 * into a picture come before those of the screen. Screen cameras share one smoothed target, which
 * is copied to the window at the end. The drawing steps share the sun, the layer mask and some
 * scratch lists, so their order matters.
 */
#include "runtime/ScenePainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/Camera.h"
#include "runtime/CanvasPainter.h"
#include "runtime/Font.h"
#include "runtime/Gl.h"
#include "runtime/Light.h"
#include "runtime/Picture.h"
#include "runtime/Quality.h"
#include "runtime/Scene.h"
#include "runtime/SceneList.h"
#include "runtime/Shaders.h"
#include "runtime/Solids.h"
#include "runtime/Style.h"
#include "runtime/Text.h"
#include "runtime/Textures.h"

namespace Runtime {
namespace {

using SolidInstance = SceneList::SolidInstance;
using FlatInstance = SceneList::FlatInstance;
using PlacedFlat = SceneList::PlacedFlat;
using PlacedSolid = SceneList::PlacedSolid;

// The sunlight of a frame and where its shadows fall.
struct Sun {
    // These values hold in a scene without lights, which therefore still has a sun.
    Vector3 toward{0.45f, 0.8f, -0.4f};
    Color color{1, 0.95f, 0.85f, 1};
    Vector3 fillToward{0, 1, 0};
    Color fill{0, 0, 0, 0};
    Matrix4 shadow;  // from the world to the shadow's picture, 0 to 1
    Matrix4 view;    // the same, as the card draws it
    bool casts = false;
};

Color scaled(Color color, float by) { return {color.r * by, color.g * by, color.b * by, 1}; }

// `allBelow` passes over inactive children but doesn't look at the state of the root itself or at
// whether a component is enabled, so both are tested here.
template <class T>
std::vector<T*> activeOnes() {
    std::vector<T*> found;
    for (const SceneObject* root : Scene::roots())
        if (root->active())
            for (T* component : root->allBelow<T>())
                if (component->enabled()) found.push_back(component);
    return found;
}

// The part of the ground that a camera sees, as four points.
std::array<Vector3, 4> seenGround(const Camera& camera, float reach) {
    // Two points on each edge of the view, one unit of depth apart, give the edge's direction.
    // That works for parallel and perspective cameras alike.
    std::array<Vector3, 4> ground = camera.corners(camera.nearPlane);
    const std::array<Vector3, 4> further = camera.corners(camera.nearPlane + 1);
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 along = (further[i] - ground[i]).normalized();
        // The ground is the plane y = 0. From a height of 10 with `along.y` at −0.5 it is 20 units
        // away. An edge that rises or is nearly level would meet it very far off or not at all, so
        // it ends at `reach`.
        const float toGround = along.y < -0.05f ? -ground[i].y / along.y : reach;
        ground[i] += along * std::clamp(toGround, 0.0f, reach);
    }
    return ground;
}

// The smallest box along the light that holds what the camera sees and what may throw a shadow into it. It moves by
// whole pixels of the shadow, so that edges don't crawl.
void aimShadow(Sun& sun, const Camera& camera, int size) {
    constexpr float TALLEST = 3, STEP = 1, REACH = 60;
    const Rotation turn = Rotation::look(-sun.toward);
    // Turns world directions into the light's own axes, where z runs away from the sun and the box
    // can be measured axis by axis.
    const Rotation back = turn.inverse();
    Vector3 low{1e9f, 1e9f, 1e9f}, high{-1e9f, -1e9f, -1e9f};
    for (const Vector3 ground : seenGround(camera, REACH))
        for (const float height : {0.0f, TALLEST}) {
            const Vector3 lit = back * (ground + Vector3::UP * height);
            for (int axis = 0; axis < 3; ++axis) {
                low[axis] = std::min(low[axis], lit[axis]);
                high[axis] = std::max(high[axis], lit[axis]);
            }
        }
    Vector3 center = (low + high) * 0.5f;
    // Whole units keep the box, and with it the size of a shadow pixel, the same while the view
    // changes a little: a width of 17.4 gives 8.7 + 0.5, rounded up to 10. The added half leaves
    // room for the shift of the center below.
    const float halfWidth = std::ceil((high.x - low.x) / 2 / STEP + 0.5f) * STEP;
    const float halfHeight = std::ceil((high.y - low.y) / 2 / STEP + 0.5f) * STEP;
    // With a half width of 10 and 1024 pixels, a pixel is about 0.0195 units, and a center at 3.21
    // moves down to about 3.203.
    const auto whole = [&](float value, float half) {
        const float pixel = half * 2 / static_cast<float>(size);
        return std::floor(value / pixel) * pixel;
    };
    center.x = whole(center.x, halfWidth);
    center.y = whole(center.y, halfHeight);
    // The box starts TALLEST before the nearest point and ends TALLEST behind the furthest. For z
    // from 10 to 30 the light stands at 7 and the depth is 26, so it ends at 33.
    const float depth = high.z - low.z + 2 * TALLEST;
    const Matrix4 light = Matrix4::place(turn * Vector3{center.x, center.y, low.z - TALLEST}, turn, Vector3::ONE);
    sun.view = Matrix4::orthographic(halfWidth, halfHeight, 0, depth) * light.inverse();
    // The rightmost matrix acts first: `view` gives −1 to 1, then halving and adding 0.5 gives 0
    // to 1 for looking up the shadow.
    sun.shadow = Matrix4::place({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * sun.view;
}

// Premultiplied; what glows adds its light instead of covering.
SceneList::Bytes4 inkOf(Color color, bool glowing) {
    // With the blending set in `drawCamera`, what lies behind is multiplied by 1 − alpha. Red at
    // alpha 0.5 becomes (0.5, 0, 0, 0.5) and covers half; glowing, it becomes (0.5, 0, 0, 0) and
    // leaves what is behind whole. So both sorts can share one draw call.
    return toBytes({color.r * color.a, color.g * color.a, color.b * color.a, glowing ? 0 : color.a});
}

}  // namespace

struct ScenePainter::Inside {
    explicit Inside(CanvasPainter& letters);

    struct View {
        Matrix4 seen, whole;  // to the camera, and on to the card
        Vector3 eye, right, up, forward;
        bool orthographic;
        float pixelsPerUnit;  // one unit before the camera
    };

    void drawShadows();
    void drawCamera(const Camera& camera, const Gl::Target* target);
    void drawSolids(const View& view, bool clear);
    void drawGroups(std::vector<const PlacedSolid*>& chosen, bool ground);
    void collectFlats(const View& view, uint32_t layers);
    void addQuad(const View& view, Vector3 middle, FlatInstance instance, unsigned texture);
    void drawFlats(const View& view);
    void drawBackground(Color top, Color bottom);
    void addWords(const View& view, const SceneList::Words& words);

    CanvasPainter& letters;
    SceneList list;
    Sun sun;
    // In the order of `Solid::all()`; the `solid` number of a placed solid is the index here.
    std::vector<std::unique_ptr<Gl::Shape>> solids;
    Gl::Program solidLook{"solid", {Shaders::SOLID_VERTEX}, {Shaders::LIGHT, Shaders::SOLID_LOOK}};
    Gl::Program groundLook{"ground", {Shaders::SOLID_VERTEX}, {Shaders::LIGHT, Shaders::GROUND_LOOK}};
    Gl::Program shadowLook{"shadow", {Shaders::SHADOW_VERTEX}, {Shaders::SHADOW_LOOK}};
    Gl::Program flatLook{"flat", {Shaders::FLAT_VERTEX}, {Shaders::FLAT_LOOK}};
    Gl::Program backgroundLook{"background", {Shaders::SCREEN_VERTEX}, {Shaders::BACKGROUND_LOOK}};
    Gl::Program splashLook{"splash", {Shaders::SCREEN_VERTEX}, {Shaders::SPLASH_LOOK}};
    std::unique_ptr<Gl::Shape> quad;
    std::unique_ptr<Gl::Target> shadow;
    std::unique_ptr<Gl::Target> smooth;  // the screen with four samples a pixel, before it is copied
    // A camera's picture: drawn into `smooth`, then copied to `plain`, whose texture the rest of
    // the program shows.
    struct Live {
        std::unique_ptr<Gl::Target> smooth, plain;
    };
    std::map<std::string, Live> live;
    Picture spot, edge;  // soft shapes for sprites and ribbons
    std::vector<PlacedFlat> flats;
    // Points into `list.solids`, so it is good only until the list is gathered again; each pass
    // clears it before use.
    std::vector<const PlacedSolid*> chosen;
    std::vector<SolidInstance> instances;
    std::vector<FlatInstance> pieces;
    // Bit n stands for layer n: a mask of 5 shows layers 0 and 2. `draw` sets it before the
    // shadows, which are filtered by it too.
    uint32_t layers = 0;
};

namespace {

// White, its alpha given by a function of the place from −1 to 1.
template <class Alpha>
Picture softShape(const char* name, int width, int height, Alpha alpha) {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Taken at the middle of the pixel: with 64 pixels the first lies at about −0.984, not
            // at −1.
            const float across = (static_cast<float>(x) + 0.5f) / static_cast<float>(width) * 2 - 1;
            const float up = (static_cast<float>(y) + 0.5f) / static_cast<float>(height) * 2 - 1;
            pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(alpha(across, up) * 255)});
        }
    return Picture(name, width, height, std::move(pixels));
}

}  // namespace

ScenePainter::Inside::Inside(CanvasPainter& letters)
    : letters(letters),
      spot(softShape("spot", 64, 64,
                     [](float x, float y) {
                         // Distance from the middle, turned into a smooth fall from 1 to 0.
                         // Halfway out, 0.25 · 2 gives 0.5. The corners lie further out than 1 and
                         // are held to 0.
                         const float in = std::max(0.0f, 1 - std::sqrt(x * x + y * y));
                         return in * in * (3 - 2 * in);
                     })),
      edge(softShape("edge", 2, 32, [](float, float y) {
          // Opaque over the middle half of the breadth, then a smooth fall to both sides: at 0.75
          // it is 0.5. Nothing changes along the ribbon, so two pixels are enough there.
          const float in = std::min(1.0f, (1 - std::abs(y)) * 2);
          return in * in * (3 - 2 * in);
      })) {
    using Vertex = Solid::Vertex;
    // The first number of each field is its place in the vertex shader and must agree with it.
    // Places 0 and 1 come from the vertex, 2 to 7 from the instance; the three matrix rows are
    // four floats each, hence the steps of 16 bytes.
    for (const Solid& solid : Solid::all())
        solids.push_back(std::make_unique<Gl::Shape>(
            solid.vertices.data(), solid.vertices.size() * sizeof(Vertex), sizeof(Vertex),
            std::initializer_list<Gl::Shape::Field>{{0, 3, offsetof(Vertex, at)}, {1, 3, offsetof(Vertex, normal)}},
            solid.indices, sizeof(SolidInstance),
            std::initializer_list<Gl::Shape::Field>{{2, 4, offsetof(SolidInstance, rows)},
                                                    {3, 4, offsetof(SolidInstance, rows) + 16},
                                                    {4, 4, offsetof(SolidInstance, rows) + 32},
                                                    {5, 3, offsetof(SolidInstance, round)},
                                                    {6, 4, offsetof(SolidInstance, color), true},
                                                    {7, 4, offsetof(SolidInstance, surface), true}}));
    // A unit square that each instance stretches from its corner along `across` and `up`.
    // Background and splash draw it too, as a single instance.
    constexpr std::array<Vector2, 4> CORNERS{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
    quad = std::make_unique<Gl::Shape>(
        CORNERS.data(), sizeof CORNERS, sizeof(Vector2), std::initializer_list<Gl::Shape::Field>{{0, 2, 0}},
        std::vector<uint16_t>{0, 1, 2, 0, 2, 3}, sizeof(FlatInstance),
        std::initializer_list<Gl::Shape::Field>{{1, 3, offsetof(FlatInstance, corner)},
                                                {2, 3, offsetof(FlatInstance, across)},
                                                {3, 3, offsetof(FlatInstance, up)},
                                                {4, 4, offsetof(FlatInstance, part)},
                                                {5, 4, offsetof(FlatInstance, from), true},
                                                {6, 4, offsetof(FlatInstance, to), true}});
}

// The chosen solids, kind by kind, each kind in one call.
void ScenePainter::Inside::drawGroups(std::vector<const PlacedSolid*>& chosen, bool inOrder) {
    // Sorting by kind gives the fewest calls. A caller whose order matters, as with see-through
    // solids, keeps it and pays with more: kinds 2, 0, 2, 2 take three calls in order, but two
    // when sorted.
    if (!inOrder)
        std::stable_sort(chosen.begin(), chosen.end(),
                         [](const auto* a, const auto* b) { return a->solid < b->solid; });
    for (size_t first = 0; first < chosen.size();) {
        const int kind = chosen[first]->solid;
        instances.clear();
        size_t end = first;
        for (; end < chosen.size() && chosen[end]->solid == kind; ++end) instances.push_back(chosen[end]->instance);
        Gl::Shape& shape = *solids[static_cast<size_t>(kind)];
        shape.load(instances.data(), instances.size());
        shape.draw(0, instances.size());
        first = end;
    }
}

void ScenePainter::Inside::drawShadows() {
    shadow->use();
    // Comes before the clearing, because `glClear` leaves the depth alone while writing to it is
    // off.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // Pushes the stored depth a little away from the light; otherwise lit surfaces would throw
    // specks of shadow on themselves.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 3);
    shadowLook.use();
    shadowLook.set("whole", sun.view);
    chosen.clear();
    for (const PlacedSolid& solid : list.solids)
        if (solid.shadow && !solid.ground && layers >> solid.layer & 1) chosen.push_back(&solid);
    drawGroups(chosen, false);
    // Left on, it would shift the filled solids of the camera as well.
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void ScenePainter::Inside::drawSolids(const View& view, bool clear) {
    // The ground has its own program and comes second, so that in the opaque pass the parts of it
    // hidden by other solids fail the depth test.
    for (const bool ground : {false, true}) {
        chosen.clear();
        for (const PlacedSolid& solid : list.solids) {
            if (solid.clear != clear || solid.ground != ground || !(layers >> solid.layer & 1)) continue;
            const Vector3 at = view.whole.point(solid.center);
            const float reach =
                solid.radius * 2 / std::max(0.1f, view.orthographic ? 1 : view.seen.point(solid.center).z);
            // Only parallel cameras leave solids out. The screen runs from −1 to 1 and `reach` is
            // a margin around it: a radius of 0.5 gives 1, so the solid is kept while its center
            // is within 2 of the middle on both axes.
            const bool seen = !view.orthographic || (std::abs(at.x) < 1 + reach && std::abs(at.y) < 1 + reach);
            if (seen) chosen.push_back(&solid);
        }
        if (chosen.empty()) continue;
        // Blending needs what lies behind to be there already, so the furthest come first.
        if (clear)
            std::stable_sort(chosen.begin(), chosen.end(), [&](const auto* a, const auto* b) {
                return view.seen.point(a->center).z > view.seen.point(b->center).z;
            });
        const Gl::Program& look = ground ? groundLook : solidLook;
        look.use();
        look.set("whole", view.whole);
        look.set("shadowPlace", sun.shadow);
        look.set("sunToward", sun.toward);
        look.set("sunColor", sun.color);
        look.set("fillToward", sun.fillToward);
        look.set("fillColor", sun.fill);
        look.set("eye", view.eye);
        look.set("backward", -view.forward);
        look.set("parallel", view.orthographic ? 1.0f : 0.0f);
        look.set("shadowed", sun.casts ? 1.0f : 0.0f);
        look.set("texel", 1 / static_cast<float>(shadow->width()));
        // Texture unit 1, the one bound below. The shadow's texture is bound even when the sun
        // casts none, so the target must exist in any case.
        look.set("shadow", 1);
        Gl::bindTexture(1, shadow->texture());
        drawGroups(chosen, clear);
    }
}

void ScenePainter::Inside::addQuad(const View& view, Vector3 middle, FlatInstance instance, unsigned texture) {
    // The depth of the middle stands for the whole piece when `drawFlats` sorts.
    flats.push_back({instance, texture, view.seen.point(middle).z});
}

void ScenePainter::Inside::addWords(const View& view, const SceneList::Words& words) {
    // Letters are drawn for the size at which they are seen, and stay sharp.
    const float distance = view.orthographic ? 1 : std::max(0.1f, view.seen.point(words.at).z);
    // A size of 0.5 with 900 pixels per unit, seen from 10 units away, gives 45 pixels. The limits
    // keep far text from vanishing and near text from asking for huge glyphs.
    const int pixels = std::clamp(static_cast<int>(std::lround(words.size * view.pixelsPerUnit / distance)), 8, 160);
    const float unit = words.size / static_cast<float>(pixels);
    const std::u32string characters = toCharacters(words.text);
    float width = 0;
    for (const char32_t character : characters) width += Font::advance(character, true) * words.size;
    // Half the measured width to the left centers the line, and the step down puts the baseline
    // below the point, so that the letters stand around it.
    Vector3 pen = words.at - view.right * (width / 2) - view.up * (words.size * 0.35f);
    const SceneList::Bytes4 ink = inkOf(words.color, false);
    for (const char32_t character : characters) {
        const Font::Drawn& glyph = Font::drawn(character, true, pixels);
        // A character without a drawn shape, such as a space, only moves the pen.
        if (glyph.size.x > 0) {
            const Vector3 corner = pen + view.right * (glyph.corner.x * unit) + view.up * (glyph.corner.y * unit);
            // All letters take the depth of `words.at`, so the stable sort keeps them in their
            // order.
            addQuad(view, words.at,
                    {corner, view.right * (glyph.size.x * unit), view.up * (glyph.size.y * unit), glyph.part, ink, ink},
                    letters.glyphs());
        }
        pen += view.right * (Font::advance(character, true) * words.size);
    }
}

void ScenePainter::Inside::collectFlats(const View& view, uint32_t layers) {
    constexpr Box2 WHOLE{0, 0, 1, 1};
    flats.clear();
    for (const auto& [sprite, layer] : list.spots) {
        if (!(layers >> layer & 1)) continue;
        const float turn = sprite.turn * RADIANS;
        Vector2 size{sprite.size, sprite.size};
        if (sprite.picture) {
            const auto w = static_cast<float>(sprite.picture->width()),
                       h = static_cast<float>(sprite.picture->height());
            // The longer side takes the sprite's size: a picture of 200 by 100 at size 2 becomes 2
            // by 1.
            size = Vector2{w, h} * (sprite.size / std::max(w, h));
        }
        // Both sides are built from the camera's own axes, so a sprite faces the camera and `turn`
        // rotates it within the screen.
        const Vector3 across = (view.right * std::cos(turn) + view.up * std::sin(turn)) * size.x;
        const Vector3 up = (view.up * std::cos(turn) - view.right * std::sin(turn)) * size.y;
        const auto ink = inkOf(sprite.color, sprite.glowing);
        addQuad(view, sprite.at, {sprite.at - (across + up) * 0.5f, across, up, WHOLE, ink, ink},
                Textures::of(sprite.picture ? *sprite.picture : spot));
    }
    for (const SceneList::Ribbon& ribbon : list.ribbons) {
        if (!(layers >> ribbon.layer & 1)) continue;
        // One quad for each pair of neighboring points, so a single point draws nothing.
        const size_t last = ribbon.points.size() - 1;
        for (size_t i = 0; i < last; ++i) {
            const Vector3 a = ribbon.points[i], b = ribbon.points[i + 1];
            const Vector3 toEye = view.orthographic ? -view.forward : (view.eye - a).normalized();
            // Square to both the segment and the line of sight, which turns the ribbon's breadth
            // to the eye.
            const Vector3 up = cross(b - a, toEye).normalized() * ribbon.width;
            const auto color = [&](size_t at) {
                // The color goes by the point's index, not by length: with five points, the second
                // segment runs from 0.25 to 0.5 of the way. Neighbors share the color at their
                // common point.
                return inkOf(mix(ribbon.from, ribbon.to, static_cast<float>(at) / static_cast<float>(last)),
                             ribbon.glowing);
            };
            addQuad(view, mix(a, b, 0.5f), {a - up * 0.5f, b - a, up, WHOLE, color(i), color(i + 1)},
                    Textures::of(edge));
        }
    }
    for (const SceneList::Card& card : list.cards) {
        if (!(layers >> card.layer & 1)) continue;
        // A card keeps the axes of its own place, unlike sprites, and may be seen from the side or
        // from behind.
        const Vector3 across = card.place.direction(Vector3::RIGHT) * card.size.x;
        const Vector3 up = card.place.direction(Vector3::UP) * card.size.y;
        const Vector3 middle = card.place.point({});
        const auto ink = inkOf(card.tint, false);
        addQuad(view, middle, {middle - (across + up) * 0.5f, across, up, WHOLE, ink, ink},
                Textures::of(*card.picture));
    }
    for (const SceneList::Words& each : list.words)
        if (layers >> each.layer & 1) addWords(view, each);
}

void ScenePainter::Inside::drawFlats(const View& view) {
    if (flats.empty()) return;
    // Sprites, ribbons, cards and letters are sorted together, furthest first, because they blend
    // over each other.
    std::stable_sort(flats.begin(), flats.end(), [](const auto& a, const auto& b) { return a.depth > b.depth; });
    pieces.clear();
    for (const PlacedFlat& flat : flats) pieces.push_back(flat.instance);
    quad->load(pieces.data(), pieces.size());
    flatLook.use();
    flatLook.set("whole", view.whole);
    flatLook.set("picture", 0);
    // Flats are still tested against the solids but write no depth, so their transparent margins
    // don't cut holes into other flats.
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    // The instances are loaded once, and each run of equal textures is one call. Textures A, A, B,
    // A give three; joining the last A to the first two would break the order by depth.
    for (size_t first = 0; first < flats.size();) {
        size_t end = first + 1;
        while (end < flats.size() && flats[end].texture == flats[first].texture) ++end;
        Gl::bindTexture(0, flats[first].texture);
        quad->draw(first, end - first);
        first = end;
    }
    // The next camera's clearing of the depth depends on this.
    glDepthMask(GL_TRUE);
}

void ScenePainter::Inside::drawBackground(Color top, Color bottom) {
    // The state is set here because an earlier camera may have left depth test, culling and
    // blending on.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    backgroundLook.use();
    backgroundLook.set("top", top);
    backgroundLook.set("bottom", bottom);
    quad->draw(0, 1);
}

void ScenePainter::Inside::drawCamera(const Camera& camera, const Gl::Target* target) {
    const Vector2 size = camera.pixels();
    if (target) {
        glViewport(0, 0, target->width(), target->height());
    } else {
        // Dividing the camera's pixels by its share gives the whole screen: 800 pixels at a width
        // of 0.5 mean 1600, so a view that starts at 0.5 begins at pixel 800.
        const Vector2 low{camera.view.x * size.x / camera.view.width, camera.view.y * size.y / camera.view.height};
        glViewport(static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(size.x),
                   static_cast<int>(size.y));
    }
    if (camera.clears) {
        // A background of alpha 0 leaves a picture transparent, while on the screen it stands for
        // the style's own background.
        if (target && camera.background.a == 0) {
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
        } else if (camera.background.a == 0) {
            drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
        } else {
            drawBackground(camera.background, camera.background);
        }
    }
    // Done even if the camera keeps the colors, so that it draws over earlier cameras instead of
    // being hidden by their depth.
    glClear(GL_DEPTH_BUFFER_BIT);

    const Rotation turn = camera.object().rotation();
    View view;
    view.seen = camera.viewMatrix();
    view.whole = camera.projectionMatrix() * view.seen;
    view.eye = camera.object().position();
    view.right = turn * Vector3::RIGHT;
    view.up = turn * Vector3::UP;
    view.forward = turn * Vector3::FORWARD;
    view.orthographic = camera.orthographic;
    // At a height of 1080, a field of view of 60 degrees gives 540 / 0.577, about 935 pixels for a
    // unit at distance 1. `orthographicSize` is half the visible height: 5 gives 108 at any
    // distance.
    view.pixelsPerUnit =
        size.y / 2 / (camera.orthographic ? camera.orthographicSize : std::tan(camera.fieldOfView / 2 * RADIANS));
    layers = camera.layers;

    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glDisable(GL_BLEND);
    // Opaque solids come first and fill the depth, so that blended things behind them are dropped
    // and those before them find their background drawn.
    drawSolids(view, false);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawSolids(view, true);
    collectFlats(view, layers);
    drawFlats(view);
}

ScenePainter::ScenePainter(CanvasPainter& letters) : inside(std::make_unique<Inside>(letters)) {}

ScenePainter::~ScenePainter() {
    // The textures go with `inside`, so the live pictures must let go of them first.
    for (const auto& [name, target] : inside->live) Textures::assign(Picture::live(name), 0);
}

void ScenePainter::draw(int width, int height) {
    Inside& in = *inside;
    std::vector<Camera*> cameras = activeOnes<Camera>();
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        // False sorts before true: cameras with a picture come first, so that screen cameras can
        // show this frame's picture. Within each group, lower depth is drawn earlier.
        return std::pair(a->picture.empty(), a->depth) < std::pair(b->picture.empty(), b->depth);
    });
    in.list.gather();

    in.sun = {};
    const std::vector<Light*> lights = activeOnes<Light>();
    // The first light with a shadow is the sun, or the first light if none has one. The others
    // write to the one fill, where the last wins: of A, B with shadow and C, B is the sun and C
    // the fill.
    const auto main = std::find_if(lights.begin(), lights.end(), [](const Light* light) { return light->shadow; });
    for (const Light* light : lights) {
        const bool first = main == lights.end() ? light == lights[0] : light == *main;
        (first ? in.sun.toward : in.sun.fillToward) = -light->direction();
        (first ? in.sun.color : in.sun.fill) = scaled(light->color, light->intensity);
    }
    in.sun.toward = in.sun.toward.normalized();

    const Quality& quality = Quality::current();
    const int wanted = std::clamp(quality.shadowMapSize, 256, 4096);
    // Made even with shadows off, since `drawSolids` reads its width and binds its texture.
    if (!in.shadow || in.shadow->width() != wanted)
        in.shadow = std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, wanted, wanted);
    if (!in.smooth || in.smooth->width() != width || in.smooth->height() != height)
        in.smooth = std::make_unique<Gl::Target>(Gl::Target::Kind::SmoothColor, width, height);

    bool cleared = false;
    for (const Camera* camera : cameras) {
        in.layers = camera->layers;
        // Without lights the default sun casts shadows; with lights, one of them must ask for it.
        in.sun.casts = quality.shadows != Quality::Shadows::Off && (lights.empty() || main != lights.end());
        if (in.sun.casts) {
            // One shadow target serves all cameras in turn, so it is aimed and filled right before
            // the camera that uses it. That binds another target, which is why the camera's own is
            // bound afterwards.
            aimShadow(in.sun, *camera, wanted);
            in.drawShadows();
        }
        if (camera->picture.empty()) {
            in.smooth->use();
            // Once a frame and before the first camera narrows the viewport, so that parts of the
            // screen outside the cameras' views are painted too.
            if (!std::exchange(cleared, true)) in.drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
            in.drawCamera(*camera, nullptr);
            continue;
        }
        const Picture& picture = Picture::live(camera->picture);
        Inside::Live& live = in.live[camera->picture];
        // Made at the first use of a picture's name and kept for later frames; assigning the
        // texture lets whatever draws that picture show it.
        if (!live.plain) {
            live.smooth =
                std::make_unique<Gl::Target>(Gl::Target::Kind::SmoothColor, picture.width(), picture.height());
            live.plain = std::make_unique<Gl::Target>(Gl::Target::Kind::Color, picture.width(), picture.height());
            Textures::assign(picture, live.plain->texture());
        }
        live.smooth->use();
        in.drawCamera(*camera, live.smooth.get());
        live.smooth->copyTo(live.plain->frame());
    }
    // Without a screen camera the target would still hold the last frame.
    if (!cleared) {
        in.smooth->use();
        in.drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
    }
    in.smooth->copyTo(0);
    // What is drawn after the scene goes straight to the window, at its full size.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
}

void ScenePainter::drawSplash(int width, int height) {
    // Needs no camera, list or smoothed target: it draws straight to the window and sets the state
    // it relies on itself.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    inside->splashLook.use();
    inside->splashLook.set("size", Vector2{static_cast<float>(width), static_cast<float>(height)});
    inside->quad->draw(0, 1);
}

}  // namespace Runtime
