/*
 * Moves a missile's model up and down while leaving the missile's own shape untouched. The
 * constructor picks one of three ways: sinking to a fixed height, an arc that ends on the ground,
 * or level flight. Update then steps the height and writes it to the model, and a sinking missile
 * changes to an arc or level flight once it arrives.
 */
#include "scene/missiles/VerticalMissileMovement.h"

#include "battle/Missile.h"
#include "battle/skills/SkillDef.h"
#include "common/GraphicsHelper.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Game::Movement {

namespace {

constexpr float SinkingTime = 0.3f;

}  // namespace

VerticalMissileMovement::VerticalMissileMovement(const Drund::Agents::Missile& missile,
                                                 Runtime::SceneObject& missileTransform)
    : missileTransform(missileTransform),
      y(missileTransform.position().y),
      g(missile.def->gravity),
      maxY(missile.ignoresWalls ? IgnoreWallsHeight : HitWallsHeight),
      unlimitedHeight(missile.def->unlimitedHeight),
      missileIgnoresWalls(missile.ignoresWalls),
      lifetimeLeft(missile.maxLifetime) {
    if (!unlimitedHeight && y > maxY) {
        goingDownToFixedHeight = true;
        // Negative, as y is above maxY: from 1.4 to 0.8 it gives −2 a second. Step adds gravity to
        // it.
        dy = (maxY - y) / SinkingTime;
    } else if (missileIgnoresWalls) {
        dy = ArcSpeed(lifetimeLeft);
    } else {
        movingOnFixedHeight = true;
    }
}

// Upward, so that it comes down to the ground after that time.
float VerticalMissileMovement::ArcSpeed(float lifetime) const { return g / 2 * lifetime - y / lifetime; }

void VerticalMissileMovement::Update(float dTime) {
    // Counted before the early return and before Step, which needs the time left when sinking
    // turns into an arc.
    lifetimeLeft -= dTime;
    if (movingOnFixedHeight || !missileTransform) return;
    Step(dTime);
    Quorvane::Utils::GraphicsHelper::SetPositionY(missileTransform, ShownHeight());
}

void VerticalMissileMovement::Step(float dTime) {
    y += dy * dTime;
    dy -= g * dTime;
    if (!goingDownToFixedHeight || y > maxY) return;
    y = maxY;
    goingDownToFixedHeight = false;
    if (missileIgnoresWalls)
        dy = ArcSpeed(lifetimeLeft);
    else
        movingOnFixedHeight = true;
}

float VerticalMissileMovement::ShownHeight() const {
    // Written as a negation so that NaN is caught too; a lifetime of 0 makes ArcSpeed divide by
    // zero.
    if (!(y > -INFINITY)) return maxY;  // a flight without any time
    return unlimitedHeight || goingDownToFixedHeight ? y : Runtime::clamp(y, 0.0f, maxY);
}

void VerticalMissileMovement::UpdateLifetime(float lifetime) {
    lifetimeLeft = lifetime;
    if (missileIgnoresWalls) dy = ArcSpeed(lifetime);  // others fly level, or sink to their level
}

}  // namespace Korvath::Game::Movement
