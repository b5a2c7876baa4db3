#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Drund::Agents {
class Missile;
}

namespace Korvath::Game::Movement {

// The height of a missile's model: level over the ground, or in an arc that ends on it with the missile's lifetime.
// The missile's shape stays at the height at which it started.
class VerticalMissileMovement {
public:
    static constexpr float DefaultGravity = 9.8f;
    static constexpr float HitWallsHeight = 0.8f;
    static constexpr float IgnoreWallsHeight = 1.8f;

    VerticalMissileMovement(const Drund::Agents::Missile& missile, Runtime::SceneObject& missileTransform);

    void Update(float dTime);
    void UpdateLifetime(float lifetime);

private:
    void Step(float dTime);
    float ArcSpeed(float lifetime) const;
    float ShownHeight() const;

    Runtime::Ref<Runtime::SceneObject> missileTransform;
    float y;
    float dy = 0;
    float g;
    float maxY;
    bool unlimitedHeight;
    bool missileIgnoresWalls;
    bool goingDownToFixedHeight = false;
    bool movingOnFixedHeight = false;
    float lifetimeLeft;
};

}  // namespace Korvath::Game::Movement
