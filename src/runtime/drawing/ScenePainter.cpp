#include "runtime/drawing/ScenePainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/CanvasPainter.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Quality.h"
#include "runtime/drawing/SceneList.h"
#include "runtime/drawing/Shaders.h"
#include "runtime/drawing/Shading.h"
#include "runtime/drawing/Solids.h"
#include "runtime/drawing/Textures.h"
#include "runtime/scene/Scene.h"

namespace Runtime {
namespace {

using SolidInstance = SceneList::SolidInstance;
using FlatInstance = SceneList::FlatInstance;
using PlacedFlat = SceneList::PlacedFlat;
using PlacedSolid = SceneList::PlacedSolid;

constexpr float FINE_FROM = 34;  // pixels from the middle of a solid to its corner

// The sunlight of a frame and where its shadows fall.
struct Sun {
    Vector3 toward{0.45f, 0.8f, -0.4f};
    Color color{1, 0.95f, 0.85f, 1};
    Vector3 fillToward{0, 1, 0};
    Color fill{0, 0, 0, 0};
    Matrix4 shadow;  // from the world to the shadow's picture, 0 to 1
    Matrix4 view;    // the same, as the card draws it
    unsigned picture = 0;
    float opacity = 1;
    Color tint{0, 0, 0, 0};

    // From the near end of the shadow's view to the far end, in units.
    float reach() const { return 1 / Vector3{shadow.m[0][2], shadow.m[1][2], shadow.m[2][2]}.length(); }
};

Color scaled(Color color, float by) { return {color.r * by, color.g * by, color.b * by, 1}; }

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
    std::array<Vector3, 4> ground = camera.corners(camera.nearPlane);
    const std::array<Vector3, 4> further = camera.corners(camera.nearPlane + 1);
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 along = (further[i] - ground[i]).normalized();
        const float toGround = along.y < -0.05f ? -ground[i].y / along.y : reach;
        ground[i] += along * std::clamp(toGround, 0.0f, reach);
    }
    return ground;
}

// The smallest box along the light that holds what the camera sees and what may throw a shadow into it. It lies as the
// view does, to waste nothing, and moves by whole pixels of the shadow, so that edges don't crawl.
void aimShadow(Sun& sun, const Camera& camera, int size) {
    constexpr float TALLEST = 3, REACH = 60;
    const Vector3 along = -sun.toward;
    Vector3 right = camera.object().rotation() * Vector3::RIGHT;
    right = (right - along * dot(right, along)).normalized();
    const Vector3 up = cross(along, right);
    Matrix4 turn;
    for (size_t axis = 0; axis < 3; ++axis) {
        const Vector3 side = axis == 0 ? right : axis == 1 ? up : along;
        turn.m[axis] = {side.x, side.y, side.z, 0};
    }
    const Matrix4 back = turn.inverse();

    Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Vector3 ground : seenGround(camera, REACH))
        for (const float height : {0.0f, TALLEST}) {
            const Vector3 lit = back.point(ground + Vector3::UP * height);
            for (int axis = 0; axis < 3; ++axis) {
                low[axis] = std::min(low[axis], lit[axis]);
                high[axis] = std::max(high[axis], lit[axis]);
            }
        }
    const float halfWidth = std::ceil((high.x - low.x) / 2 + 0.5f), halfHeight = std::ceil((high.y - low.y) / 2 + 0.5f);
    const auto whole = [&](float value, float half) {
        const float pixel = half * 2 / static_cast<float>(size);
        return std::floor(value / pixel) * pixel;
    };
    const Vector3 corner{whole((low.x + high.x) / 2, halfWidth), whole((low.y + high.y) / 2, halfHeight),
                         low.z - TALLEST};
    sun.view = Matrix4::orthographic(halfWidth, halfHeight, 0, high.z - low.z + 2 * TALLEST) *
               Matrix4::place(-corner, {}, Vector3::ONE) * back;
    sun.shadow = Matrix4::place({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * sun.view;
}

// Premultiplied. What glows mostly adds its light, and covers a little to keep its hue on a bright floor.
SceneList::Bytes4 inkOf(Color color, bool glowing) {
    return toBytes({color.r * color.a, color.g * color.a, color.b * color.a, color.a * (glowing ? 0.45f : 1)});
}

}  // namespace

struct ScenePainter::Inside final : Shading::Card {
    explicit Inside(CanvasPainter& letters);

    struct View {
        Matrix4 seen, whole;  // to the camera, and on to the card
        Vector3 eye, right, up, forward;
        Vector2 size;  // in pixels
        bool orthographic;
        float pixelsPerUnit;  // one unit before the camera
    };

    void drawCasters(const Gl::Target& to, const Matrix4& view, uint32_t layers);
    void softenInto(const Gl::Target& to, const Gl::Target& from, float step, float fade,
                    const Picture* mask = nullptr);
    void drawShadows(bool any, int size);
    bool takeShadows();
    void castShadows(const Camera& camera, bool any);
    Gl::Target& targetOf(const std::shared_ptr<Shading::Sheet>& sheet);
    void pass(const std::shared_ptr<Shading::Sheet>& from, const std::shared_ptr<Shading::Sheet>& to,
              const Shading::Material& material, int number) override;
    void drawSolids(const std::shared_ptr<Shading::Sheet>& to, const Matrix4& view, uint32_t layers,
                    std::string_view shader) override;
    void drawCamera(const Camera& camera, const Gl::Target* target);
    std::optional<float> pixelsOf(const View& view, const PlacedSolid& solid) const;
    void drawSolids(const View& view, bool clear);
    void drawOutlines(const View& view);
    void drawChosen();
    void collectFlats(const View& view, uint32_t layers);
    void addQuad(const View& view, Vector3 middle, FlatInstance instance, unsigned texture);
    void drawFlats(const View& view);
    void drawBackground(Color top, Color bottom);
    void drawCorners();
    void addWords(const View& view, const SceneList::Words& words);

    CanvasPainter& letters;
    SceneList list;
    Sun sun;
    std::vector<std::unique_ptr<Gl::Shape>> shapes;  // of each solid the rough, the plain and the fine form
    Gl::Program solidLook{"solid", {Shaders::SOLID_VERTEX}, {Shaders::LIGHT, Shaders::SOLID_LOOK}};
    Gl::Program outlineLook{"outline", {Shaders::OUTLINE_VERTEX}, {Shaders::OUTLINE_LOOK}};
    Gl::Program groundLook{"ground", {Shaders::SOLID_VERTEX}, {Shaders::LIGHT, Shaders::GROUND_LOOK}};
    Gl::Program shadowLook{"shadow", {Shaders::SHADOW_VERTEX}, {Shaders::SHADOW_LOOK}};
    Gl::Program soften{"soften", {Shaders::SCREEN_VERTEX}, {Shaders::SOFTEN_LOOK}};
    Gl::Program flatLook{"flat", {Shaders::FLAT_VERTEX}, {Shaders::FLAT_LOOK}};
    Gl::Program backgroundLook{"background", {Shaders::SCREEN_VERTEX}, {Shaders::BACKGROUND_LOOK}};
    Gl::Program cornersLook{"corners", {Shaders::SCREEN_VERTEX}, {Shaders::CORNERS_LOOK}};
    Gl::Program splashLook{"splash", {Shaders::SCREEN_VERTEX}, {Shaders::SPLASH_LOOK}};
    std::unique_ptr<Gl::Shape> quad;
    std::unique_ptr<Gl::Target> shadow, halfShadow, softShadow;  // as drawn, and softened at half the size
    std::unique_ptr<Gl::Target> screen;                          // before it is copied to the window
    bool smoothing = true;                                       // four samples a pixel
    struct Asked {
        std::weak_ptr<Shading::Sheet> sheet;
        std::unique_ptr<Gl::Target> target;
    };
    std::map<const Shading::Sheet*, Asked> sheets;  // drawn into on request
    struct Live {
        std::unique_ptr<Gl::Target> smooth, plain;
    };
    std::map<std::string, Live> live;
    Picture edge;  // of ribbons, soft on both sides
    Picture white{"white", 1, 1, {255, 255, 255, 255}};
    std::vector<PlacedFlat> flats;
    struct Chosen {
        const PlacedSolid* solid;
        size_t shape;
        float depth;
    };
    std::vector<Chosen> chosen;
    std::vector<SolidInstance> instances;
    std::vector<FlatInstance> pieces;
    uint32_t layers = 0;
};

namespace {

std::vector<uint8_t> softEdge() {
    constexpr int HEIGHT = 32;
    std::vector<uint8_t> pixels;
    for (int y = 0; y < HEIGHT; ++y) {
        const float up = (static_cast<float>(y) + 0.5f) / HEIGHT * 2 - 1, in = std::min(1.0f, (1 - std::abs(up)) * 2);
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(in * in * (3 - 2 * in) * 255)});
    }
    return pixels;
}

size_t shapeFor(const PlacedSolid& solid, float pixels) {
    return static_cast<size_t>(solid.solid) * 3 + (pixels > FINE_FROM ? 2 : 1);
}

std::unique_ptr<Gl::Shape> shapeOf(const Solid& solid) {
    using Vertex = Solid::Vertex;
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

}  // namespace

ScenePainter::Inside::Inside(CanvasPainter& letters) : letters(letters), edge("edge", 1, 32, softEdge()) {
    for (size_t kind = 0; kind < Solid::all().size(); ++kind)
        for (const auto detail : {Solid::Detail::Rough, Solid::Detail::Plain, Solid::Detail::Fine})
            shapes.push_back(shapeOf(Solid::all(detail)[kind]));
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

// The chosen solids in their order, neighbours of one shape in one call.
void ScenePainter::Inside::drawChosen() {
    for (size_t first = 0; first < chosen.size();) {
        const size_t shape = chosen[first].shape;
        instances.clear();
        for (size_t i = first; i < chosen.size() && chosen[i].shape == shape; ++i)
            instances.push_back(chosen[i].solid->instance);
        shapes[shape]->load(instances.data(), instances.size());
        shapes[shape]->draw(0, instances.size());
        first += instances.size();
    }
}

// How much is covered and how near to the light, seen along it.
void ScenePainter::Inside::drawCasters(const Gl::Target& to, const Matrix4& view, uint32_t layers) {
    to.use();
    glDepthMask(GL_TRUE);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    shadowLook.use();
    shadowLook.set("whole", view);
    chosen.clear();
    for (const PlacedSolid& solid : list.solids)
        if (solid.shadow && !solid.ground && layers >> solid.layer & 1)
            chosen.push_back({&solid, static_cast<size_t>(solid.solid) * 3, 0});
    std::stable_sort(chosen.begin(), chosen.end(), [](const auto& a, const auto& b) { return a.shape < b.shape; });
    drawChosen();
}

void ScenePainter::Inside::softenInto(const Gl::Target& to, const Gl::Target& from, float step, float fade,
                                      const Picture* mask) {
    to.use();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    soften.use();
    soften.set("picture", 0);
    soften.set("step_", step / static_cast<float>(from.width()));
    soften.set("fade", fade);
    soften.set("mask", 1);
    Gl::bindTexture(1, Textures::of(mask ? *mask : white));
    Gl::bindTexture(0, from.texture());
    quad->draw(0, 1);
}

void ScenePainter::Inside::drawShadows(bool any, int size) {
    constexpr float NO_FADE = 1e-5f;
    if (!shadow || shadow->width() != size) {
        shadow = std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, size, size);
        for (auto* half : {&halfShadow, &softShadow})
            *half = std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, size / 2, size / 2);
    }
    drawCasters(*shadow, sun.view, any ? layers : 0);
    softenInto(*halfShadow, *shadow, 1, NO_FADE);
    softenInto(*softShadow, *halfShadow, 0.75f, NO_FADE);
    sun.picture = softShadow->texture();
}

// An effect on the camera may have published shadows and sun of its own.
bool ScenePainter::Inside::takeShadows() {
    static const int PICTURE = Shading::property("_ProjectedShadowTexture"),
                     MATRIX = Shading::property("_ProjectedShadowMatrix"),
                     OPACITY = Shading::property("_ProjectedShadowOpacity"),
                     TINT = Shading::property("_ProjectedShadowColor"),
                     TOWARD = Shading::property("_ProjectedShadowSunPosition"),
                     COLOR = Shading::property("_ProjectedShadowSunColor");
    const auto* sheet = std::get_if<std::weak_ptr<Shading::Sheet>>(&Shading::value(PICTURE));
    const auto* matrix = std::get_if<Matrix4>(&Shading::value(MATRIX));
    const auto shown = sheet ? sheet->lock() : nullptr;
    if (!shown || !matrix) return false;
    sun.picture = targetOf(shown).texture();
    sun.shadow = *matrix;
    if (const auto* opacity = std::get_if<float>(&Shading::value(OPACITY))) sun.opacity = *opacity;
    if (const auto* toward = std::get_if<Vector3>(&Shading::value(TOWARD))) sun.toward = *toward;
    if (const auto* color = std::get_if<Color>(&Shading::value(COLOR))) sun.color = *color;
    if (const auto* tint = std::get_if<Color>(&Shading::value(TINT)); tint && Shading::isOn("SHADOW_TINT"))
        sun.tint = *tint;
    return true;
}

void ScenePainter::Inside::castShadows(const Camera& camera, bool any) {
    camera.announce();
    if (takeShadows()) return;
    const int size = std::clamp(Quality::current().shadowMapSize, 256, 4096);
    aimShadow(sun, camera, size);
    drawShadows(any, size);
}

Gl::Target& ScenePainter::Inside::targetOf(const std::shared_ptr<Shading::Sheet>& sheet) {
    Asked& asked = sheets[sheet.get()];
    if (asked.sheet.lock() != sheet)
        asked = {sheet, std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, sheet->width, sheet->height)};
    return *asked.target;
}

void ScenePainter::Inside::pass(const std::shared_ptr<Shading::Sheet>& from, const std::shared_ptr<Shading::Sheet>& to,
                                const Shading::Material& material, int number) {
    static const int BLUR = Shading::property("_ProjectedShadowBlur"), FADE = Shading::property("_FadeTex");
    constexpr int LAST = 2;  // writes the finished picture; those before it only soften
    const auto* blur = std::get_if<float>(&material.value(BLUR));
    const auto* mask = std::get_if<const Picture*>(&material.value(FADE));
    softenInto(targetOf(to), targetOf(from),
               number == LAST ? 0.5f
               : blur         ? *blur
                              : 1,
               number == LAST ? 0.04f : 1e-5f, number == LAST && mask ? *mask : nullptr);
}

void ScenePainter::Inside::drawSolids(const std::shared_ptr<Shading::Sheet>& to, const Matrix4& view, uint32_t layers,
                                      std::string_view) {
    drawCasters(targetOf(to), view, layers);
}

// From the middle of a solid to its corner; none for what this camera doesn't see.
std::optional<float> ScenePainter::Inside::pixelsOf(const View& view, const PlacedSolid& solid) const {
    if (!(layers >> solid.layer & 1)) return std::nullopt;
    if (!view.orthographic) return solid.radius * view.pixelsPerUnit / std::max(0.1f, view.seen.point(solid.center).z);
    const float pixels = solid.radius * view.pixelsPerUnit;
    const Vector3 at = view.whole.point(solid.center);
    const bool seen = std::abs(at.x) < 1 + pixels * 2 / view.size.x && std::abs(at.y) < 1 + pixels * 2 / view.size.y;
    return seen ? std::optional(pixels) : std::nullopt;
}

void ScenePainter::Inside::drawSolids(const View& view, bool clear) {
    for (const bool ground : {false, true}) {
        chosen.clear();
        for (const PlacedSolid& solid : list.solids) {
            if (solid.clear != clear || solid.ground != ground) continue;
            if (const auto pixels = pixelsOf(view, solid))
                chosen.push_back({&solid, shapeFor(solid, *pixels), view.seen.point(solid.center).z});
        }
        if (chosen.empty()) continue;
        std::stable_sort(chosen.begin(), chosen.end(), [&](const Chosen& a, const Chosen& b) {
            return clear ? a.depth > b.depth : a.shape < b.shape;
        });
        const Gl::Program& look = ground ? groundLook : solidLook;
        look.use();
        look.set("whole", view.whole);
        // Floors lie a little deeper than they seem: they don't cut off the outlines of what stands on them.
        look.set("sunk", ground ? view.forward * 0.2f : Vector3{});
        look.set("shadowPlace", sun.shadow);
        look.set("sunToward", sun.toward);
        look.set("sunColor", sun.color);
        look.set("fillToward", sun.fillToward);
        look.set("fillColor", sun.fill);
        look.set("eye", view.eye);
        look.set("backward", -view.forward);
        look.set("parallel", view.orthographic ? 1.0f : 0.0f);
        look.set("shadowReach", sun.reach());
        look.set("shadowOpacity", sun.opacity);
        look.set("shadowTint", sun.tint);
        look.set("shadow", 1);
        Gl::bindTexture(1, sun.picture);
        drawChosen();
    }
}

void ScenePainter::Inside::drawOutlines(const View& view) {
    constexpr float PIXELS = 3, WIDTH = 1080;  // so thick on a screen so wide
    chosen.clear();
    for (const PlacedSolid& solid : list.solids)
        if (const auto pixels = pixelsOf(view, solid); pixels && solid.outlined)
            chosen.push_back({&solid, shapeFor(solid, *pixels), 0});
    std::stable_sort(chosen.begin(), chosen.end(), [](const auto& a, const auto& b) { return a.shape < b.shape; });
    outlineLook.use();
    outlineLook.set("whole", view.whole);
    outlineLook.set("forward", view.forward);
    outlineLook.set("ink", Style::INK);
    outlineLook.set("parallel", view.orthographic ? 1.0f : 0.0f);
    outlineLook.set("thickness", PIXELS * view.size.x / WIDTH / view.pixelsPerUnit);
    glCullFace(GL_FRONT);
    drawChosen();
    glCullFace(GL_BACK);
}

void ScenePainter::Inside::addQuad(const View& view, Vector3 middle, FlatInstance instance, unsigned texture) {
    flats.push_back({instance, texture, view.seen.point(middle).z});
}

void ScenePainter::Inside::addWords(const View& view, const SceneList::Words& words) {
    // Letters are drawn for the size at which they are seen, and stay sharp.
    const float distance = view.orthographic ? 1 : std::max(0.1f, view.seen.point(words.at).z);
    const int pixels = std::clamp(static_cast<int>(std::lround(words.size * view.pixelsPerUnit / distance)), 8, 160);
    const float unit = words.size / static_cast<float>(pixels);
    const std::u32string characters = toCharacters(words.text);
    float width = 0;
    for (const char32_t character : characters) width += Font::advance(character, true) * words.size;
    const Vector3 start =
        words.at - view.forward * words.size - view.right * (width / 2) - view.up * (words.size * 0.35f);
    const auto write = [&](Vector3 pen, SceneList::Bytes4 ink, int edge) {
        for (const char32_t character : characters) {
            const Font::Drawn& glyph = Font::drawn(character, {.bold = true, .pixels = pixels, .edge = edge});
            const Vector3 corner = pen + view.right * (glyph.corner.x * unit) + view.up * (glyph.corner.y * unit);
            if (glyph.size.x > 0)
                addQuad(
                    view, words.at,
                    {corner, view.right * (glyph.size.x * unit), view.up * (glyph.size.y * unit), glyph.part, ink, ink},
                    letters.glyphs());
            pen += view.right * (Font::advance(character, true) * words.size);
        }
    };
    // A dark edge keeps them readable on any floor.
    write(start, inkOf(Style::INK.withAlpha(words.color.a), false), std::clamp(pixels / 3, 8, 24));
    write(start, inkOf(words.color, false), 0);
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
            size = Vector2{w, h} * (sprite.size / std::max(w, h));
        }
        const Vector3 across = (view.right * std::cos(turn) + view.up * std::sin(turn)) * size.x;
        const Vector3 up = (view.up * std::cos(turn) - view.right * std::sin(turn)) * size.y;
        const auto ink = inkOf(sprite.color, sprite.glowing);
        // A little nearer to the eye, or the floor cuts off what turns its lower half into it.
        const Vector3 near = sprite.at - view.forward * (sprite.size * 0.6f);
        addQuad(view, sprite.at, {near - (across + up) * 0.5f, across, up, WHOLE, ink, ink},
                Textures::of(sprite.picture ? *sprite.picture : Picture::softSpot()));
    }
    for (const SceneList::Ribbon& ribbon : list.ribbons) {
        if (!(layers >> ribbon.layer & 1)) continue;
        const size_t last = ribbon.points.size() - 1;
        for (size_t i = 0; i < last; ++i) {
            const Vector3 a = ribbon.points[i], b = ribbon.points[i + 1];
            const Vector3 toEye = view.orthographic ? -view.forward : (view.eye - a).normalized();
            const Vector3 up = cross(b - a, toEye).normalized() * ribbon.width;
            const auto color = [&](size_t at) {
                return inkOf(mix(ribbon.from, ribbon.to, static_cast<float>(at) / static_cast<float>(last)),
                             ribbon.glowing);
            };
            addQuad(view, mix(a, b, 0.5f), {a - up * 0.5f, b - a, up, WHOLE, color(i), color(i + 1)},
                    Textures::of(edge));
        }
    }
    for (const SceneList::Card& card : list.cards) {
        if (!(layers >> card.layer & 1)) continue;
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
    std::stable_sort(flats.begin(), flats.end(), [](const auto& a, const auto& b) { return a.depth > b.depth; });
    pieces.clear();
    for (const PlacedFlat& flat : flats) pieces.push_back(flat.instance);
    quad->load(pieces.data(), pieces.size());
    flatLook.use();
    flatLook.set("whole", view.whole);
    flatLook.set("picture", 0);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    for (size_t first = 0; first < flats.size();) {
        size_t end = first + 1;
        while (end < flats.size() && flats[end].texture == flats[first].texture) ++end;
        Gl::bindTexture(0, flats[first].texture);
        quad->draw(first, end - first);
        first = end;
    }
    glDepthMask(GL_TRUE);
}

void ScenePainter::Inside::drawBackground(Color top, Color bottom) {
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    backgroundLook.use();
    backgroundLook.set("top", top);
    backgroundLook.set("bottom", bottom);
    quad->draw(0, 1);
}

void ScenePainter::Inside::drawCorners() {
    screen->use();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    cornersLook.use();
    quad->draw(0, 1);
}

void ScenePainter::Inside::drawCamera(const Camera& camera, const Gl::Target* target) {
    const Vector2 size = camera.pixels();
    if (target) {
        glViewport(0, 0, target->width(), target->height());
    } else {
        const Vector2 low{camera.view.x * size.x / camera.view.width, camera.view.y * size.y / camera.view.height};
        glViewport(static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(size.x),
                   static_cast<int>(size.y));
    }
    if (camera.clears) {
        if (target && camera.background.a == 0) {
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
        } else if (camera.background.a == 0) {
            drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
        } else {
            drawBackground(camera.background, camera.background);
        }
    }
    glClear(GL_DEPTH_BUFFER_BIT);

    const Rotation turn = camera.object().rotation();
    View view;
    view.seen = camera.viewMatrix();
    view.whole = camera.projectionMatrix() * view.seen;
    view.eye = camera.object().position();
    view.size = size;
    view.right = turn * Vector3::RIGHT;
    view.up = turn * Vector3::UP;
    view.forward = turn * Vector3::FORWARD;
    view.orthographic = camera.orthographic;
    view.pixelsPerUnit =
        size.y / 2 / (camera.orthographic ? camera.orthographicSize : std::tan(camera.fieldOfView / 2 * RADIANS));
    layers = camera.layers;

    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glDisable(GL_BLEND);
    drawSolids(view, false);
    drawOutlines(view);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawSolids(view, true);
    collectFlats(view, layers);
    drawFlats(view);
}

ScenePainter::ScenePainter(CanvasPainter& letters) : inside(std::make_unique<Inside>(letters)) {}

ScenePainter::~ScenePainter() {
    for (const auto& [name, target] : inside->live) Textures::assign(Picture::live(name), 0);
}

void ScenePainter::draw(int width, int height) {
    Inside& in = *inside;
    Shading::setCard(&in);
    std::erase_if(in.sheets, [](const auto& each) { return each.second.sheet.expired(); });
    in.list.gather();

    in.sun = {};
    const std::vector<Light*> lights = activeOnes<Light>();
    const auto main = std::find_if(lights.begin(), lights.end(), [](const Light* light) { return light->shadow; });
    for (const Light* light : lights) {
        const bool first = main == lights.end() ? light == lights[0] : light == *main;
        (first ? in.sun.toward : in.sun.fillToward) = -light->direction();
        (first ? in.sun.color : in.sun.fill) = scaled(light->color, light->intensity);
    }
    in.sun.toward = in.sun.toward.normalized();

    if (!in.screen || in.screen->width() != width || in.screen->height() != height)
        in.screen = std::make_unique<Gl::Target>(in.smoothing ? Gl::Target::Kind::SmoothColor : Gl::Target::Kind::Color,
                                                 width, height);

    bool cleared = false;
    const bool shadows =
        Quality::current().shadows != Quality::Shadows::Off && (lights.empty() || main != lights.end());
    for (const Camera* camera : Camera::all()) {
        in.layers = camera->layers;
        in.castShadows(*camera, shadows);
        if (camera->picture.empty()) {
            in.screen->use();
            if (!std::exchange(cleared, true)) in.drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
            in.drawCamera(*camera, nullptr);
            continue;
        }
        const Picture& picture = Picture::live(camera->picture);
        Inside::Live& live = in.live[camera->picture];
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
    if (!cleared) {
        in.screen->use();
        in.drawBackground(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
    } else {
        in.drawCorners();
    }
    Shading::setCard(nullptr);
    in.screen->copyTo(0);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
}

void ScenePainter::stopSmoothing() {
    if (std::exchange(inside->smoothing, false)) inside->screen.reset();
}

void ScenePainter::drawSplash(int width, int height) {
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
