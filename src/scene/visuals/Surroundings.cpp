/*
 * Builds the walls, pillar tops, litter and outer scenery around a floor that is centred on x and
 * runs from z = 0 to −depth. Scenery::draw calls the build of the derived class when the size has
 * changed; build calls put for each mesh, which stores its parts as pieces that are then drawn
 * every time. Places are relative to the object, and chance comes from fixed seeds, so the same
 * size gives the same scenery. WallShade draws its strips directly and keeps no pieces.
 */
#include "scene/visuals/Surroundings.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Style.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/Material.h"
#include "runtime/drawing/Mesh.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

using namespace Runtime;

namespace Korvath::Scene {
namespace {

constexpr float BLOCK = 2, PILLARS_APART = 4, PILLAR_HEIGHT = 0.95f;

// Where pillars stand, and where the middle of the wall runs beside the floor.
template <class Use>
void eachPillar(float width, float depth, Use use) {
    // The middle of the wall lies half a unit outside the floor: for a width of 8 at ±4.5. With a
    // depth of 12, pillars stand at z −2, −6 and −10.
    const float side = (width + 1) / 2;
    for (float z = -PILLARS_APART / 2; z > -depth; z -= PILLARS_APART)
        for (const float x : {-side, side}) use(Vector3{x, 0, z});
}

float between(Random::Generator& chance, float low, float high) {
    return low + static_cast<float>(chance.unit()) * (high - low);
}

// Dark at one edge, nothing at the other.
const Picture& fading() {
    static const Picture picture = [] {
        constexpr int HEIGHT = 32;
        std::vector<uint8_t> pixels;
        for (int y = 0; y < HEIGHT; ++y) {
            // Taken at the middle of each row and squared below, so alpha falls from 247 in the
            // first row to 0 in the last, fast at first and then gently. The pixels are white; the
            // colour comes from whoever draws it.
            const float dark = 1 - (static_cast<float>(y) + 0.5f) / HEIGHT;
            pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(dark * dark * 255)});
        }
        return Picture("fading", 1, HEIGHT, std::move(pixels));
    }();
    return picture;
}

}  // namespace

Bounds Scenery::bounds() const { return {object().position() + Vector3{0, 0, -depth / 2}, {width + 2, 2, depth + 2}}; }

void Scenery::draw(DrawList& list) const {
    // Only width and depth are compared. A change of mesh, count or gate after the first drawing
    // shows no effect until the size changes too.
    if (const Vector2 size{width, depth}; builtFor != size) {
        pieces.clear();
        build();
        builtFor = size;
    }
    for (const Piece& piece : pieces)
        list.solid(piece.solid, object().toWorld() * piece.place, *piece.material, castsShadow);
}

void Scenery::put(std::string_view name, const Matrix4& place) const {
    const Mesh& mesh = Mesh::find(name);
    const std::vector<std::string>& worn = materials().empty() ? mesh.materials : materials();
    for (const MeshPart& part : mesh.parts) {
        // Parts beyond the list share its last material: with two names, part material 3 takes the
        // second. The list needs at least one name, or size() − 1 would wrap around.
        const size_t index = std::min(static_cast<size_t>(part.material), worn.size() - 1);
        pieces.push_back({part.solid, place * part.place(), &Material::find(worn[index])});
    }
}

void Scenery::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("width", width);
    fields.value("depth", depth);
}

void Walls::build() const {
    const float side = (width + 1) / 2;
    // Goes one block past the far end: for a depth of 12 the middles run from 0 to −14.
    for (float z = BLOCK / 2; z > -depth - BLOCK; z -= BLOCK)
        for (const float x : {-side, side}) put("Map/Wall", Matrix4::place({x, 0, z - BLOCK / 2}, {}, Vector3::ONE));
    // A width of 8 puts blocks at −3, −1, 1 and 3, and a gate leaves out the two at −1 and 1. Only
    // the end at z = 0 gets such a row.
    for (float x = (BLOCK - width) / 2; x < width / 2; x += BLOCK)
        if (!gate || std::abs(x) > BLOCK / 2)
            put("Map/Wall", Matrix4::place({x, 0, 0.5f}, Rotation::euler({0, 90, 0}), Vector3::ONE));
    eachPillar(width, depth, [&](Vector3 at) { put("Map/WallPillar", Matrix4::place(at, {}, Vector3::ONE)); });
}

void Walls::describe(Fields& fields) {
    Scenery::describe(fields);
    fields.value("gate", gate);
}

void PillarTops::build() const {
    constexpr float SMALLER = 0.8f;
    float turn = 0;
    eachPillar(width, depth, [&](Vector3 at) {
        // Each top is turned 70 degrees further than the one before, so that neighbours do not
        // look alike.
        put(mesh, Matrix4::place(at + Vector3::UP * PILLAR_HEIGHT, Rotation::euler({0, turn += 70, 0}),
                                 Vector3::ONE * SMALLER));
    });
}

void PillarTops::describe(Fields& fields) {
    Scenery::describe(fields);
    fields.value("mesh", mesh);
}

Litter::Litter() { castsShadow = outlined = false; }

void Litter::build() const {
    Random::Generator chance(7);  // every visit finds the place as it was
    for (int i = 0; i < count; ++i) {
        // Drawn in separate declarations because their order is fixed; as arguments of one call
        // they could be evaluated in any order, and the same seed would give another picture.
        const float x = between(chance, -width / 2, width / 2), z = between(chance, -depth, 0);
        const float size = between(chance, 0.7f, 1.3f), turn = between(chance, 0, 360);
        put(mesh, Matrix4::place({x, 0, z}, Rotation::euler({0, turn, 0}), {size, 1, size}));
    }
}

void Litter::describe(Fields& fields) {
    Scenery::describe(fields);
    fields.value("mesh", mesh);
    fields.value("count", count);
}

Outside::Outside() {
    castsShadow = false;
    depth = 11;  // no room ends above this, and what lies before it covers the rest
}

void Outside::build() const {
    constexpr float APART = 2.6f, FAR = 19, BEHIND = 6.5f, WALL = 1.8f;
    constexpr float WAY = 1.7f;  // what leads to the door stays free
    Random::Generator chance(5);
    const auto isFree = [&](Vector3 at) {
        // Free is what lies beside the walls, or beyond the end at z = 0 but off the way. For a
        // width of 8 the first means more than 5.8 from the middle.
        const bool aside = std::abs(at.x) > width / 2 + WALL && at.z > -depth;
        return aside || (at.z > WALL && std::abs(at.x) > WAY);
    };
    size_t kind = 0;
    for (float z = BEHIND; z > -depth; z -= APART)
        for (float x = -FAR; x <= FAR; x += APART) {
            const float aside = between(chance, -1, 1), back = between(chance, -1, 1);
            for (int left = chance.whole(4); left > 0; --left) {
                const float right = between(chance, -1, 1), up = between(chance, -0.8f, 0.8f);
                // All numbers are drawn before the place is tested, so a rejected one uses up as
                // many as an accepted one and a different width does not shuffle the rest.
                const float size = between(chance, 0.9f, 1.5f), turn = between(chance, 0, 360);
                const Vector3 at{x + aside + right, 0, z + back + up};
                // The kind advances only for what is really put down, so the meshes take even
                // turns. The list must not be empty, as its size is the divisor.
                if (isFree(at))
                    put(meshes[kind++ % meshes.size()],
                        Matrix4::place(at, Rotation::euler({0, turn, 0}), Vector3::ONE * size));
            }
        }
}

void Outside::describe(Fields& fields) {
    Scenery::describe(fields);
    fields.value("meshes", meshes);
}

void WallShade::draw(DrawList& list) const {
    constexpr float REACH = 1.5f, HEIGHT = 0.02f, LYING = 90;
    const Color dark = Style::rgb(0x0D0A21, 0.5f);
    const auto strip = [&](Vector3 at, float turn, float length) {
        // Laid flat and slightly above the floor, since two surfaces at the same height would
        // flicker.
        const Matrix4 place =
            Matrix4::place(at + Vector3::UP * HEIGHT, Rotation::euler({LYING, turn, 0}), Vector3::ONE);
        list.card(object().toWorld() * place, {length, REACH}, fading(), dark);
    };
    strip({0, 0, -REACH / 2}, 0, width);
    // Moved in by half its reach to end at the wall: for a width of 8 the middle is at −3.25 and
    // the strip covers −4 to −2.5. The opposite turns of the two sides mirror the fading, and the
    // far end has no strip.
    strip({(REACH - width) / 2, 0, -depth / 2}, -90, depth);
    strip({(width - REACH) / 2, 0, -depth / 2}, 90, depth);
}

}  // namespace Korvath::Scene

template struct Runtime::Registered<Korvath::Scene::Walls>;
template struct Runtime::Registered<Korvath::Scene::PillarTops>;
template struct Runtime::Registered<Korvath::Scene::Litter>;
template struct Runtime::Registered<Korvath::Scene::Outside>;
template struct Runtime::Registered<Korvath::Scene::WallShade>;
