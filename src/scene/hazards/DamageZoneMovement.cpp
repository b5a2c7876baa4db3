/*
 * Steers a zone by setting its body's velocity and leaving the motion to physics. onFrame counts
 * down moveTime and picks a new direction when it runs out; onEnabled puts it to 0, so that
 * happens in the first frame with a body and time passing. A strike against a wall or border
 * changes the course early: a wandering zone bounces off, a chasing one chooses afresh. Each
 * change also draws a new time, so the countdown starts over.
 */
#include "scene/hazards/DamageZoneMovement.h"

#include <cmath>

#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Layers.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Behaviours::Obstacles {

using Runtime::Vector3;

namespace {

constexpr float NearHero = 3;  // it wanders past him and comes back
constexpr float StuckSpeed = 1;
constexpr int32_t StuckFrames = 10;

Vector3 flat(Vector3 direction) { return direction.withY(0).normalized(); }

bool stops(const Runtime::SceneObject& object) {
    const std::string_view layer = Runtime::Layers::nameOf(object.layer());
    return layer == "walls" || layer == "borders";
}

}  // namespace

void DamageZoneMovement::describe(Runtime::Fields& fields) {
    fields.value("speed", speed);
    fields.value("dirMoveTimeMin", dirMoveTimeMin);
    fields.value("dirMoveTimeMax", dirMoveTimeMax);
    fields.value("aimOnPlayer", aimOnPlayer);
    fields.value("spinSpeed", spinSpeed);
    fields.value("spinAxis", spinAxis);
}

void DamageZoneMovement::onFrame() {
    const float dTime = Runtime::Time::delta();
    if (!rig) rig = object().get<Runtime::Body>();
    if (!rig || dTime <= 0) return;
    moveTime -= dTime;
    if (moveTime <= 0) ChangeDirection();
    if (spinSpeed != 0) {
        // A spinSpeed of 0.5 turns it 180 degrees in a second, whatever the frame rate.
        const auto turn = Runtime::Rotation::about(spinAxis, dTime * 360 * spinSpeed);
        object().setLocalRotation(object().localRotation() * turn);
    }
    if (aimOnPlayer) CheckStuck();
}

void DamageZoneMovement::CheckStuck() {
    // Reads the body's real velocity, not the stored one, since something in the way slows only
    // the body. Both x and z must be below 1; the eleventh such frame in a row changes direction,
    // and one faster frame starts the count again.
    const Vector3 now = rig->velocity;
    const bool stuck = std::abs(now.x) < StuckSpeed && std::abs(now.z) < StuckSpeed;
    stuckFrames = stuck ? stuckFrames + 1 : 0;
    if (stuckFrames > StuckFrames) ChangeDirection();
}

void DamageZoneMovement::ChangeDirection() {
    velocity = rig->velocity = ChooseDirection() * speed;
    DrawMoveTime();
}

Vector3 DamageZoneMovement::ChooseDirection() const {
    const auto& player = GameRegister::Get<GameContext>()->playerObject;
    if (aimOnPlayer && player) {
        const Vector3 way = player->position() - object().position();
        if (way.length() > NearHero) return flat(way);
    }
    return flat(Runtime::Random::inBall());
}

void DamageZoneMovement::DrawMoveTime() { moveTime = Runtime::Random::range(dirMoveTimeMin, dirMoveTimeMax); }

void DamageZoneMovement::onStrike(Runtime::SceneObject& other, const Runtime::Strike& strike) {
    if (!rig || !stops(other)) return;
    if (aimOnPlayer) return ChangeDirection();
    // Reflects the stored velocity, because the collision may already have altered the body's own.
    velocity = rig->velocity = Runtime::reflect(velocity, strike.normal);
    DrawMoveTime();
}

}  // namespace Korvath::Game::Behaviours::Obstacles

template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::DamageZoneMovement>;
