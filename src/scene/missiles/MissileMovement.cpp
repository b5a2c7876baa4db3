/*
 * Implements the ways a missile can fly and the factory that picks one. MissileBehaviour calls
 * UpdateVelocity at the start and after a creature was pierced, and Update on the frames after the
 * start delay. Apart from the rigid body, which physics carries, the movements set the object's
 * position themselves. Settings come from the missile definition's movement parameters, with a
 * fallback for what is missing.
 */
#include "scene/missiles/MissileMovement.h"

#include <cmath>

#include "battle/Creature.h"
#include "battle/Missile.h"
#include "battle/skills/SkillDef.h"
#include "data/Cfg.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Body.h"
#include "runtime/scene/SceneObject.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Game::Movement {

using Client::Engine::MissileBehaviour;
using Config::Cfg;
using Runtime::Vector3;
namespace Random = Runtime::Random;

// The missile must be set before a movement is made, since its pointer is dereferenced here. The
// reference is kept, so a movement must not be used after its missile is gone.
AbstractMissileMovement::AbstractMissileMovement(MissileBehaviour& bhvr) : bhvr(bhvr), missile(*bhvr.missile) {}

Vector3 AbstractMissileMovement::GetMissileVelocity() const {
    const Vector3 direction(missile.direction);
    // The height is left at zero, so flight over the ground does not disturb the vertical
    // movement.
    return {missile.speed * direction.x, 0, missile.speed * direction.z};
}

float AbstractMissileMovement::Param(std::string_view key, float missing) const {
    const Runtime::Value& params = missile.def->movementParams;
    return params.isNull() ? missing : Cfg::GetFloat(params, key, missing);
}

void SimpleMissileMovement::MakeStep(float dTime) {
    bhvr.object().setPosition(bhvr.object().position() + velocity * dTime);
}

RigidBodyMissileMovement::RigidBodyMissileMovement(MissileBehaviour& bhvr) : AbstractMissileMovement(bhvr) {
    // Asks the object for its body because bhvr.rig is filled later, in ReInitMissile. A wrong
    // body is logged but does not stop construction.
    const auto* body = bhvr.object().get<Runtime::Body>();
    if (!body || body->kinematic) Runtime::Console::error("RigidBodyMissileMovement without non-kinematic rig!");
}

void RigidBodyMissileMovement::UpdateVelocity() {
    if (bhvr.rig) bhvr.rig->velocity = GetMissileVelocity();
}

HomingMovement::HomingMovement(MissileBehaviour& bhvr)
    : SimpleMissileMovement(bhvr), turnSpeed(Param("turnSpeed", MaxTurnSpeed) * Runtime::RADIANS) {}

void HomingMovement::Update(float dTime) {
    const auto* target = missile.target;
    if (!target || !target->active) return;
    const Vector3 at = bhvr.object().position();
    // Both ends are compared on the ground, so the missile's height does not bend its course.
    const Vector3 way = Vector3(target->pos) - at.withY(0);
    // Within 2.4 of the target, whose square is 5.76, it turns three times as fast, which helps it
    // not to circle the target.
    const float haste = way.lengthSquared() < SqrIncreasedTurnSpeedDistance ? 3 : 1;
    const Vector3 direction(missile.direction);
    // The turn is limited by angle. At the default of 21600 degrees a second a step of 0.02 allows
    // 432 degrees, so it faces the target at once; a smaller turnSpeed gives a curve.
    missile.direction = Runtime::rotateToward(direction, way, turnSpeed * dTime * haste);
    UpdateVelocity();
    MakeStep(dTime);
}

WaveMissileMovement::WaveMissileMovement(MissileBehaviour& bhvr)
    : SimpleMissileMovement(bhvr),
      frequencyIncrease(Param("frequencyIncreaseRate")),
      amplitudeIncrease(Param("amplitudeIncreaseRate")) {}

void WaveMissileMovement::UpdateVelocity() {
    SimpleMissileMovement::UpdateVelocity();
    clock = 0;
    const float randomFrequency = Param("randomFrequency"), randomAmplitude = Param("randomAmplitude");
    // A random range other than zero wins over the fixed value. A negative frequency starts the
    // wave to the other side. Without either parameter the present value stays, including what
    // Update has added to it.
    frequency = randomFrequency != 0 ? Random::range(-randomFrequency, randomFrequency) : Param("frequency", frequency);
    amplitude = randomAmplitude != 0 ? Random::range(0, randomAmplitude) : Param("amplitude", amplitude);
    straightMovementTime = Param("straightMovementTime", straightMovementTime);
}

void WaveMissileMovement::Update(float dTime) {
    if (dTime <= 0) return;  // the game is paused
    clock += Runtime::Time::FIXED_STEP;
    const Vector3 forward(missile.direction);
    // Zero still counts as straight, so without this parameter the first update goes straight on.
    // The clock runs meanwhile, so a longer straight piece shifts the point at which the wave sets
    // in.
    if (straightMovementTime >= 0) {
        straightMovementTime -= dTime;
        MakeStep(dTime);
        bhvr.object().setForward(forward);
        return;
    }
    const float speed = missile.def->speed;
    // The slope of a sine: a sideways offset of sin(clock * frequency) * amplitude changes at this
    // speed.
    const float across = std::cos(clock * frequency) * amplitude * frequency;
    // Forward speed plus the sideways part along (-z, x). Facing (0, 0, 1) at speed 10 with 2
    // across gives (-2, 0, 10).
    const Vector3 wave{speed * forward.x - across * forward.z, 0, across * forward.x + speed * forward.z};
    bhvr.object().setPosition(bhvr.object().position() + wave * dTime);
    bhvr.object().setForward(wave);
    // Added per update, not per second: an increase of 0.1 adds 5 over 50 updates.
    frequency += frequencyIncrease;
    amplitude += amplitudeIncrease;
}

CircleMissileMovement::CircleMissileMovement(MissileBehaviour& bhvr) : AbstractMissileMovement(bhvr) {}

void CircleMissileMovement::UpdateVelocity() {
    const Runtime::Value& params = missile.def->movementParams;
    angle = static_cast<float>(Random::whole(1, 360));
    radius = Param("radius", 5) + Random::range(0, Param("radiusRandomIncrease"));
    // The definition's speed serves as radians a second here, so 2 takes about 3.14 seconds for a
    // full circle.
    angularSpeed = missile.def->speed + Random::range(0, Param("speedRandomIncrease"));
    const bool anyWay = !params.isNull() && Cfg::GetBool(params, "randomDirection");
    if (anyWay && Random::unit() < 0.5f) angularSpeed = -angularSpeed;
}

void CircleMissileMovement::Update(float dTime) {
    // Without an owner there is no centre, so the missile stays where it is.
    if (!missile.owner) return;
    angle += angularSpeed * dTime;
    const Vector3 center(missile.owner->pos);
    bhvr.object().setPosition({center.x + std::cos(angle) * radius, 1, center.z + std::sin(angle) * radius});
}

std::unique_ptr<MissileMovement> MissileMovementFactory::MakeMovement(MissileBehaviour& bhvr) {
    return bhvr.missile->def->movementType.empty() ? MakeSimpleMovement(bhvr) : MakeCustomMovement(bhvr);
}

std::unique_ptr<MissileMovement> MissileMovementFactory::MakeSimpleMovement(MissileBehaviour& bhvr) {
    const auto* body = bhvr.object().get<Runtime::Body>();
    // A missing or kinematic body is not carried by physics, so the movement has to set the
    // position.
    if (!body || body->kinematic) return std::make_unique<SimpleMissileMovement>(bhvr);
    return std::make_unique<RigidBodyMissileMovement>(bhvr);
}

std::unique_ptr<MissileMovement> MissileMovementFactory::MakeCustomMovement(MissileBehaviour& bhvr) {
    const std::string& type = bhvr.missile->def->movementType;
    // The type is a class name without its namespace: "HomingMovement" is looked up as
    // "Korvath.Game.Movement.HomingMovement".
    if (const auto make = Runtime::Factory<MissileMovement::ByName>::find("Korvath.Game.Movement." + type))
        return make(bhvr);
    bhvr.ReturnObject();
    throw Runtime::ArgumentError("Invalid missile movement type " + type);
}

}  // namespace Korvath::Game::Movement

// Types that a definition may name are registered here. The simple and rigid body movements are
// not, as an empty type selects between them.
template struct Runtime::Registered<Korvath::Game::Movement::WaveMissileMovement>;
template struct Runtime::Registered<Korvath::Game::Movement::HomingMovement>;
template struct Runtime::Registered<Korvath::Game::Movement::CircleMissileMovement>;
