#include "scene/controls/Detour.h"

#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "game/run/SceneObjects.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Layers.h"
#include "services/GameRegister.h"

namespace Client::Controls {

using Runtime::Vector3;
namespace Ground = Runtime::Navigation;

namespace {

constexpr float OFF = 0.15f;   // the border at which he stands: nobody can look along it
constexpr float WIDTH = 1.9f;  // of what a stone closes to walkers,
constexpr float PAST = 2.1f;   // and from before it to behind it
constexpr float MIDDLE = 1;    // from either to its middle
constexpr float SLIP = 0.55f;  // from the middle of a gap to beside it: about half a cell
constexpr float STOP = 2.6f;   // to where he can stand again who runs on behind it

Vector3 alongCells(Vector3 way) {
    constexpr float STRAIGHT = 0.94f;  // 20 degrees
    const float least = way.length() * STRAIGHT;
    if (std::abs(way.x) > least) return {std::copysign(1.0f, way.x), 0, 0};
    if (std::abs(way.z) > least) return {0, 0, std::copysign(1.0f, way.z)};
    return {};
}

bool isOpen(Vector3 place, Vector3 ahead) { return !Ground::cast(place, place + ahead * PAST).blocked; }

// How far he has to step aside.
std::optional<float> stepsToPass(Vector3 place, Vector3 ahead, Vector3 side) {
    constexpr float STEP = 0.1f;
    for (float steps = 0; steps < WIDTH; steps += STEP) {
        const Vector3 beside = place + side * steps;
        if (Ground::cast(place, beside).blocked) return std::nullopt;
        if (isOpen(beside, ahead)) return steps;
    }
    return std::nullopt;
}

// There is floor, or the end of the room.
bool isFreeCell(Vector3 middle) {
    constexpr float NEAR = 0.4f;
    const auto& area = Korvath::GameRegister::Get<Korvath::Scene::SceneObjects>()->walkArea;
    const bool inside = !area || area->bounds().contains(middle.withY(area->bounds().center.y));
    return !inside || Ground::nearest(middle, NEAR);
}

// Neither a creature nor ground that hurts. He may drift toward that, so it needs more room.
bool isSafe(Vector3 from, Vector3 to) {
    constexpr float HEIGHT = 0.4f;
    const Vector3 way = to - from, heading = way.normalized();
    for (const auto& [name, room] : {std::pair{"monster", 0.4f}, {"zone", 0.6f}}) {
        const Runtime::Physics::Sight dangers(Runtime::Layers::bit(Runtime::Layers::named(name).value()));
        for (const float lane : {-room, 0.0f, room}) {
            const Vector3 start = from + Vector3{heading.z, 0, -heading.x} * lane;
            if (dangers.ray(start.withY(HEIGHT), heading, way.length() + room)) return false;
        }
    }
    return true;
}

}  // namespace

Vector3 Detour::Steer(Vector3 place, Vector3 way) {
    constexpr float PATIENCE = 0.25f, PROGRESS = 0.05f;
    const Vector3 straight = alongCells(way);
    if (straight != ahead) {
        ahead = straight;
        aside = {};
        Restart(place);
    }
    if (ahead.isZero()) return way;
    if (!aside.isZero() && isOpen(place - ahead * OFF, ahead)) aside = {};
    if (std::abs(dot(place - last, aside.isZero() ? ahead : aside)) > PROGRESS) Restart(place);
    if (Runtime::Time::gameTime() - lastTime > PATIENCE) {
        aside = aside.isZero() ? SideToPass(place - ahead * OFF, way.normalized()) : Vector3();
        Restart(place);
    }
    return aside.isZero() ? way : aside * way.length();
}

void Detour::Restart(Vector3 place) {
    last = place;
    lastTime = Runtime::Time::gameTime();
}

// The nearer one, or that to which he already leans.
Vector3 Detour::SideToPass(Vector3 place, Vector3 way) const {
    Vector3 best;
    if (!Ground::cast(place, place + ahead * (2 * OFF)).blocked) return best;
    float least = std::numeric_limits<float>::infinity();
    for (const Vector3 side : {Vector3{ahead.z, 0, -ahead.x}, Vector3{-ahead.z, 0, ahead.x}}) {
        const auto steps = stepsToPass(place, ahead, side);
        if (!steps || *steps - dot(way, side) >= least) continue;
        const Vector3 corner = place + side * *steps;
        // Only past a single stone, whose other side is free, too; but into a gap also beside a wall.
        const bool passes = *steps < SLIP || isFreeCell(corner - side * (2 * MIDDLE) + ahead * MIDDLE);
        if (!passes || !isSafe(place, corner) || !isSafe(corner, corner + ahead * STOP)) continue;
        least = *steps - dot(way, side);
        best = side;
    }
    return best;
}

}  // namespace Client::Controls
