/*
 * Collects what the renderers draw as plain lists that can be painted later and compared with
 * those of another frame. gather() empties the lists, walks the scene and lets each enabled
 * renderer call back into solid(), sprite() and the others. Those calls read `layer`, and solid()
 * also reads `asked` and `outlines`, so gather() sets all three before each renderer draws. A
 * solid is worked out fully here, while the rest is kept almost as given.
 */
#include "runtime/drawing/SceneList.h"

#include <algorithm>

#include "runtime/base/Numbers.h"
#include "runtime/drawing/Material.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/Solids.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr float MAX_BEVEL = 0.09f;
constexpr float TINT_GLOW = 0.6f;  // of what is tinted all over: a blow lights up the shaded side too
constexpr float GLOWING = 0.75f, PURE_LIGHT = 0.97f;  // what glows between the two has a halo
constexpr float HALO = 0.45f, HALO_ALPHA = 0.26f;     // how much wider than the thing itself
constexpr float BEVEL_SHARE = 0.24f;                  // of the shortest side

// Gives the rounding as a share of each side, so no side may be 0. Edges of 1 by 1 by 0.2 get a
// bevel of 0.048, thus {0.048, 0.048, 0.24}; from a shortest side of 0.375 on, MAX_BEVEL holds.
// Ends of 1 by 2 by 1 give {0.5, 0.25, 0.5}.
Vector3 roundingOf(Solid::Rounding rounding, Vector3 size) {
    if (rounding == Solid::Rounding::Edges) {
        const float bevel = std::min(MAX_BEVEL, BEVEL_SHARE * std::min({size.x, size.y, size.z}));
        return {bevel / size.x, bevel / size.y, bevel / size.z};
    }
    if (rounding == Solid::Rounding::Ends)
        return {0.5f, std::min(0.5f, 0.5f * std::min(size.x, size.z) / size.y), 0.5f};
    return {};
}

// The first index of the matrix is the column: 0 to 2 are the axes with their scale, 3 is the
// place.
Vector3 column(const Matrix4& m, size_t index) { return {m.m[index][0], m.m[index][1], m.m[index][2]}; }

// All solids look the same from left and right, so a mirrored one can be placed without showing its inside.
Matrix4 unmirrored(Matrix4 place) {
    // This product is negative just when the axes mirror. Turning the x axis round undoes that and
    // leaves the place as it is.
    if (dot(cross(column(place, 0), column(place, 1)), column(place, 2)) < 0)
        for (size_t row = 0; row < 3; ++row) place.m[0][row] = -place.m[0][row];
    return place;
}

}  // namespace

// The cast cuts off, so the added half rounds: 0.5 becomes 128. Values outside 0 to 1 are clamped
// first.
SceneList::Bytes4 toBytes(Color color) {
    const auto part = [](float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), part(color.a)};
}

void SceneList::gather() {
    solids.clear();
    spots.clear();
    ribbons.clear();
    cards.clear();
    words.clear();
    for (const SceneObject* root : Scene::roots()) {
        if (!root->active()) continue;
        for (const Renderer* renderer : root->allBelow<Renderer>()) {
            if (!renderer->enabled()) continue;
            asked = renderer;
            // Set anew for each renderer, so that a change made during one draw doesn't reach the
            // next.
            outlines = true;
            layer = renderer->object().layer();
            guarded([&] { renderer->draw(*this); });
        }
    }
}

// Order counts too, and cards compare the address of their picture, not its pixels.
bool SceneList::shows(const SceneList& other) const {
    return solids == other.solids && spots == other.spots && ribbons == other.ribbons && cards == other.cards &&
           words == other.words;
}

void SceneList::solid(std::string_view solid, const Matrix4& given, const Material& material, bool shadow) {
    const Matrix4 place = unmirrored(given);
    // A negative index, as for a name that isn't found, falls back to the first solid.
    const int index = std::max(0, Solid::indexOf(solid));
    const Vector3 size{column(place, 0).length(), column(place, 1).length(), column(place, 2).length()};
    // Must come before roundingOf, which divides by the sides.
    if (size.x <= 0 || size.y <= 0 || size.z <= 0 || asked->opacity <= 0) return;
    PlacedSolid placed;
    for (size_t row = 0; row < 3; ++row)
        for (size_t at = 0; at < 4; ++at) placed.instance.rows[row * 4 + at] = place.m[at][row];
    placed.instance.round = roundingOf(Solid::all()[static_cast<size_t>(index)].rounding, size);
    placed.ground = material.ground != Material::Ground::None;
    const float strength = asked->tint.a;
    // The tint's alpha is the share of the mix; the colour keeps the material's alpha, so tinting
    // makes nothing more or less clear.
    placed.instance.color = toBytes(mix(material.color, asked->tint.withAlpha(material.color.a), strength));
    // The share is squared, so a weak tint hardly glows: at 0.5 a dull material moves a quarter of
    // the way, to 0.15.
    placed.instance.surface =
        toBytes({material.shine, material.rim, mix(material.glow, TINT_GLOW, strength * strength), asked->opacity});
    // Replaces the opacity written just above, so it has to come after it.
    if (placed.ground) placed.instance.surface[3] = static_cast<uint8_t>(material.ground);
    placed.center = column(place, 3);
    placed.ahead = asked->ahead;
    placed.radius = size.length() / 2;
    // The middle of three: sides 1, 3 and 2 give max(1, min(3, 2)) = 2.
    placed.thickness = std::max(std::min(size.x, size.y), std::min(std::max(size.x, size.y), size.z));
    placed.solid = index;
    placed.layer = layer;
    placed.clear = material.color.a < 1 || asked->opacity < 1;
    placed.shadow = shadow && material.color.a == 1 && asked->opacity > 0.5f;
    // Judged by the material's own glow, so a tint that lights a solid up doesn't take its outline
    // away.
    placed.outlined = asked->outlined && outlines && !placed.clear && !placed.ground && material.glow < GLOWING;
    solids.push_back(placed);
    if (material.glow > GLOWING && material.glow < PURE_LIGHT && !placed.ground)
        sprite({.at = placed.center,
                .size = placed.thickness + HALO,
                .color = material.color.withAlpha(HALO_ALPHA * asked->opacity),
                .glowing = true,
                .ahead = asked->ahead});
}

void SceneList::sprite(const Sprite& sprite) { spots.push_back({sprite, layer}); }

// Keeps the picture's address, so the picture must outlive its use in this list.
void SceneList::card(const Matrix4& place, Vector2 size, const Picture& picture, Color tint) {
    cards.push_back({place, size, &picture, tint, layer});
}

// Copies the points, as the span merely views the caller's. Fewer than two make no ribbon.
void SceneList::strip(std::span<const Vector3> points, float width, Color from, Color to, bool glowing) {
    if (points.size() >= 2) ribbons.push_back({{points.begin(), points.end()}, width, from, to, glowing, layer});
}

void SceneList::text(Vector3 at, float size, std::string_view text, Color color) {
    if (!text.empty()) words.push_back({at, size, std::string(text), color, layer});
}

void SceneList::floorText(Vector3 at, float size, std::string_view text, Color color) {
    if (!text.empty()) words.push_back({at, size, std::string(text), color, layer, true});
}

}  // namespace Runtime
