/*
 * Converts places in grid cells to world positions and back, and prints placements as text. Both
 * directions measure from the world position of the grid's origin and flip the second axis,
 * because y grows downwards in the grid while z falls. The text of a creature or a map piece is
 * built from that of its position and rotation.
 */
#include "game/config/Placements.h"

#include "game/run/SceneObjectContainer.h"
#include "protocol/BinarySerializeUtils.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Game::Config::Chapter {

using Quorvane::Serialization::BinarySerializeUtils::elementText;
using Runtime::format;
using Runtime::Vector2;
using Runtime::Vector3;

namespace {

std::string textOf(Vector3 v) { return format("({0}, {1}, {2})", v.x, v.y, v.z); }

}  // namespace

std::string RelativeVector2::ToString() const { return format("X={0}, Y={1}", x, y); }

// The container must already have its gridOrigin, which both conversions read through here.
Vector2 RelativeVector2Extensions::CalcStartPoint(const ::Korvath::Scene::SceneObjectContainer& container) {
    const Vector3 origin = container.gridOrigin->position();
    return {origin.x, origin.z};
}

// A cell is a little wider than a unit.
Vector3 RelativeVector2Extensions::ToVector3(RelativeVector2 position,
                                             const ::Korvath::Scene::SceneObjectContainer& container) {
    // MORE is about 0.08, so x = 5 lands 5.4 units right of the origin and y = 5 lands at 5.4 less
    // in z.
    constexpr float MORE = 1 - SIZE;
    const Vector2 origin = CalcStartPoint(container);
    return {origin.x + (position.x + position.x * MORE), 0, origin.y - (position.y + position.y * MORE)};
}

RelativeVector2 RelativeVector2Extensions::ToRelativeVector2(Vector3 point,
                                                             const ::Korvath::Scene::SceneObjectContainer& container) {
    // Scales, then keeps two decimals: a point 3 units right of the origin gets 3 * 0.92 = 2.76.
    // The point's height plays no part.
    const auto hundredths = [](float value) { return Runtime::roundEven(value * SIZE * 100) / 100; };
    const Vector2 origin = CalcStartPoint(container);
    return {hundredths(point.x - origin.x), hundredths(origin.y - point.z)};
}

std::string CreatureInfo::ToString() const {
    return format("position={0} monsterId={1} rotation={2} tags={3} prefab={4} hpDifficulty={5}", position.ToString(),
                  monsterId, textOf(rotation), toText(tags), templateName, elementText(hpDifficulty));
}

std::string MeshInfo::ToString() const {
    return format("position={0} descriptor={1} rotation={2}", position.ToString(), descriptor.ToString(),
                  textOf(rotation));
}

}  // namespace Korvath::Game::Config::Chapter
