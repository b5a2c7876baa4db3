/*
 * Turns one direction into a fan of missiles and fits out each of them. PerformAttack finds the
 * direction, and ShootMissile keeps it in vec3dir, from which the front and side shots are taken.
 * Each shot passes through CreateMissile, which adds the random spread, to Launch, which makes the
 * missile and gives it lifetime, direction, components and movement. The aim lines use the same
 * side angles but show no spread.
 */
#include "battle/skills/MissileWeaponSkill.h"

#include <algorithm>
#include <cmath>

#include "battle/Creature.h"
#include "battle/Missile.h"
#include "battle/missiles/MissileComponents.h"
#include "common/Wait.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Console.h"
#include "runtime/base/Random.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"

namespace Korvath::Model::Skills {

using Agents::Missiles::Bounce;
using Agents::Missiles::Pierce;

const CustomParams<MissileWeaponSkill> MissileWeaponSkill::PARAMS{
    TargetedWeaponSkill::PARAMS,
    {{"sideShots", &MissileWeaponSkill::diagonalShots},
     {"spread", &MissileWeaponSkill::spread},
     {"sideShotAngle", &MissileWeaponSkill::diagonalShotAngle},
     {"noFrontShot", &MissileWeaponSkill::noFrontShot},
     {"isHomingMissile", &MissileWeaponSkill::isHomingMissile},
     {"isRandomDir", &MissileWeaponSkill::isRandomDir}}};

MissileWeaponSkill::MissileWeaponSkill(const SkillDef& def, Creature& owner)
    : TargetedWeaponSkill(def, owner), maker(Stage().maker) {
    // Only reported: the skill is still built, and Launch then returns null for each shot.
    if (!def.missileDef)
        Runtime::Console::error("MissileAttackSkill must receive a WeaponDef with missile configuration!");
    PARAMS.Read(def.customParams, *this);
}

// The owner turns to the attacked place only later: his barrel still points elsewhere.
void MissileWeaponSkill::DrawAimToTarget() {
    const DVector3 barrel = owner.GetBarrelPoint(), aimed = AttackedPosition().value_or(owner.pos);
    DVector3 muzzle{barrel.x - owner.pos.x, 0, barrel.z - owner.pos.z};
    DVector3 ahead{aimed.x - owner.pos.x, 0, aimed.z - owner.pos.z};
    // Swings the barrel's flat offset onto the way to the attacked place and keeps its length. A
    // barrel 0.5 along x with the target along z gives a muzzle of (0, 0, 0.5).
    if (ahead.SafeNormalize()) muzzle = ahead.Scale(muzzle.Length());
    DVector3 dir = lockedShotDir.value_or(GetShotDirByPosition(owner.pos + muzzle));
    dir.SafeNormalize();
    DrawAims(dir, Runtime::Vector3(muzzle));
}

void MissileWeaponSkill::DrawAims(const DVector3& dir, Runtime::Vector3 muzzle) {
    if (!noFrontShot) DrawAim(Runtime::Vector3(dir), muzzle);
    for (const float angle : GetDiagonalShotsAngles()) DrawAim(Runtime::Vector3(Turned(dir, angle)), muzzle);
}

void MissileWeaponSkill::PerformAttack() {
    TargetedWeaponSkill::PerformAttack();
    // Tested after the base call. Even a locked or random direction is not shot without a target
    // and an attacked place.
    if (owner.target && AttackedPosition()) ShootMissile(GetShotDir());
}

MissileWeaponSkill::DVector3 MissileWeaponSkill::GetShotDir() {
    // A locked direction comes before all else, even before isRandomDir.
    if (lockedShotDir) return *lockedShotDir;
    if (!isRandomDir) return GetShotDirByPosition(owner.GetBarrelPoint());
    const Runtime::Vector3 inside = Runtime::Random::inBall();
    // Flattened, the point has a length of at most 1 and often less; ShootMissile brings it to 1.
    return inside.withY(0);
}

// Level, whatever the height of the barrel.
MissileWeaponSkill::DVector3 MissileWeaponSkill::GetShotDirByPosition(const DVector3& barrel) {
    // Without an attacked place the barrel stands in for it, and the result is a zero vector.
    const DVector3 aimed = AttackedPosition().value_or(barrel);
    return {aimed.x - barrel.x, 0, aimed.z - barrel.z};
}

void MissileWeaponSkill::ShootMissile(DVector3 dir) {
    dir.SafeNormalize();
    // Has to be set before the two calls below, which take their direction from it and not from an
    // argument.
    vec3dir = Runtime::Vector3(dir);
    if (!noFrontShot) AddFrontShot();
    AddDiagonalShots();
    PlayShotSounds();
}

void MissileWeaponSkill::PlayShotSounds(std::optional<Runtime::Vector3> place) {
    const auto play = [this, place](SoundKey key) {
        if (place)
            Common::SoundGroupEx::PlaySoundByName(*place, Common::SoundGroupEx::GetSound(&def, key));
        else
            PlaySound(key);
    };
    play(SoundKey::Attack);
    // A missile that waits before it moves gets a second sound when it sets off. The inner lambda
    // holds a copy of play, and with it the place, because this method has long returned by then.
    if (def.missileDef && def.missileDef->moveStartDelay > 0)
        Utils::Wait::ForSeconds(def.missileDef->moveStartDelay, {this, [play] { play(SoundKey::Launch); }});
}

void MissileWeaponSkill::AddFrontShot() { CreateMissile(vec3dir, true); }

void MissileWeaponSkill::AddDiagonalShots() {
    for (const float angle : GetDiagonalShotsAngles()) CreateMissileAtAngle(angle);
}

std::vector<float> MissileWeaponSkill::GetDiagonalShotsAngles() const {
    // Without a set angle, a quarter turn on each side is shared out evenly: two side shots give
    // steps of 30, thus -60, -30, 30 and 60, and none lies at 90. The added 1 also keeps the
    // divisor above zero when there are no side shots.
    return SideSteps(std::isnan(diagonalShotAngle) ? 90.0f / static_cast<float>(diagonalShots + 1) : diagonalShotAngle);
}

std::vector<float> MissileWeaponSkill::SideSteps(float step) const {
    std::vector<float> steps;
    for (int32_t i = -diagonalShots; i <= diagonalShots; ++i) {
        // Two side shots and a step of 10 give -20, -10, 10, 20. Without a front shot each moves
        // half a step inward to -15, -5, 5, 15, so the middle gap is as wide as the others.
        const float inward = !noFrontShot ? 0 : i < 0 ? -0.5f : 0.5f;
        if (i != 0) steps.push_back(step * (static_cast<float>(i) - inward));
    }
    return steps;
}

MissileWeaponSkill::MissileView* MissileWeaponSkill::CreateMissileAtAngle(float angle) {
    return CreateMissile(Turned(vec3dir, angle), false);
}

MissileWeaponSkill::MissileView* MissileWeaponSkill::CreateMissile(DVector3 dir, bool /*isFrontShot*/) {
    // Each missile draws its own turn, so with a spread the fan is no longer even.
    return Launch(TurnedAtRandom(dir, spread));
}

MissileWeaponSkill::MissileView* MissileWeaponSkill::Launch(const DVector3& dir) {
    if (!def.missileDef) return nullptr;
    Drund::Agent& spawner = triggerAgent ? *triggerAgent : owner;
    MissileView* view = maker->CreateMissile(*def.missileDef, owner, spawner, GetDamage(), ownerIsHero, this);
    if (!view) return nullptr;
    Drund::Agents::Missile& missile = *view->missile;
    AdjustLifetime(missile);
    // Direction, components and target are all set before the movement is made and the missile is
    // initialised again, so that both find them in place. Keep new settings above those two calls.
    missile.direction = dir;
    if (bounces > 0)
        missile.components.Add(Bounce::Name, std::make_shared<Bounce>(bounces, obstacleCollisionDamageFactor));
    if (pierce) missile.components.Add(Pierce::Name, std::make_shared<Pierce>());
    if (isHomingMissile) missile.target = owner.target;
    missile.movement = Game::Movement::MissileMovementFactory::MakeMovement(*view);
    view->ReInitMissile();
    return view;
}

void MissileWeaponSkill::AdjustLifetime(Drund::Agents::Missile& missile) {
    float lifetime = missile.maxLifetime;
    // Lets the missile end about where the target was attacked: 6 away at a speed of 12 gives 0.5,
    // before the adjustment is added.
    if (def.missileDef->lifetimeFitsTarget) {
        const auto& aimed = AttackedPosition();
        if (!aimed) return;
        lifetime = static_cast<float>(aimed->Distance(owner.GetBarrelPoint())) / missile.speed;
    } else if (!def.missileDef->randomLifetimeAdjustment) {
        // With neither setting the missile keeps its lifetime, and the lower limit is not applied
        // either.
        return;
    }
    missile.maxLifetime = std::max(lifetime + missile.GetLifetimeAdjustment(), MinLifetime);
}

MissileWeaponSkill::DVector3 MissileWeaponSkill::Turned(const DVector3& direction, float yaw) {
    return Runtime::Rotation::euler(0, yaw, 0) * Runtime::Vector3(direction);
}

MissileWeaponSkill::DVector3 MissileWeaponSkill::TurnedAtRandom(const DVector3& direction, float width) {
    // Written as a negation so that NaN, too, leaves the direction as it is. A width of 20 turns
    // by -10 to 10 degrees.
    if (!(width > 0.00001f)) return direction;
    return Turned(direction, Runtime::Random::range(-width / 2, width / 2));
}

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::MissileWeaponSkill>;
