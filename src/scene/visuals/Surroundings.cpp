#include "scene/visuals/Surroundings.h"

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

const Registered<Component(), Walls> registeredWalls;
const Registered<Component(), PillarTops> registeredTops;
const Registered<Component(), Litter> registeredLitter;
const Registered<Component(), WallShade> registeredShade;

constexpr float BLOCK = 2, PILLARS_APART = 4, PILLAR_HEIGHT = 0.95f;

// Where pillars stand, and where the middle of the wall runs beside the floor.
template <class Use>
void eachPillar(float width, float depth, Use use) {
    const float side = (width + 1) / 2;
    for (float z = -PILLARS_APART / 2; z > -depth; z -= PILLARS_APART)
        for (const float x : {-side, side}) use(Vector3{x, 0, z});
}

// Dark at one edge, nothing at the other.
const Picture& fading() {
    static const Picture picture = [] {
        constexpr int HEIGHT = 32;
        std::vector<uint8_t> pixels;
        for (int y = 0; y < HEIGHT; ++y) {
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
    for (float z = BLOCK / 2; z > -depth - BLOCK; z -= BLOCK)
        for (const float x : {-side, side}) put("Map/Wall", Matrix4::place({x, 0, z - BLOCK / 2}, {}, Vector3::ONE));
    for (float x = (BLOCK - width) / 2; x < width / 2; x += BLOCK)
        put("Map/Wall", Matrix4::place({x, 0, 0.5f}, Rotation::euler({0, 90, 0}), Vector3::ONE));
    eachPillar(width, depth, [&](Vector3 at) { put("Map/WallPillar", Matrix4::place(at, {}, Vector3::ONE)); });
}

void PillarTops::build() const {
    constexpr float SMALLER = 0.8f;
    float turn = 0;
    eachPillar(width, depth, [&](Vector3 at) {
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
    const auto between = [&](float low, float high) { return low + static_cast<float>(chance.unit()) * (high - low); };
    for (int i = 0; i < count; ++i) {
        const Vector3 at{between(-width / 2, width / 2), 0, between(-depth, 0)};
        const float size = between(0.7f, 1.3f);
        put(mesh, Matrix4::place(at, Rotation::euler({0, between(0, 360), 0}), {size, 1, size}));
    }
}

void Litter::describe(Fields& fields) {
    Scenery::describe(fields);
    fields.value("mesh", mesh);
    fields.value("count", count);
}

void WallShade::draw(DrawList& list) const {
    constexpr float REACH = 1.5f, HEIGHT = 0.02f, LYING = 90;
    const Color dark = Style::rgb(0x0D0A21, 0.5f);
    const auto strip = [&](Vector3 at, float turn, float length) {
        const Matrix4 place =
            Matrix4::place(at + Vector3::UP * HEIGHT, Rotation::euler({LYING, turn, 0}), Vector3::ONE);
        list.card(object().toWorld() * place, {length, REACH}, fading(), dark);
    };
    strip({0, 0, -REACH / 2}, 0, width);
    strip({(REACH - width) / 2, 0, -depth / 2}, -90, depth);
    strip({(width - REACH) / 2, 0, -depth / 2}, 90, depth);
}

}  // namespace Korvath::Scene
