#pragma once

#include <memory>

namespace Client::Engine {
class MissileBehaviour;
}

namespace Korvath::Game::Movement {

// How a missile flies over the ground; its height is its view's matter.
class MissileMovement {
public:
    virtual ~MissileMovement() = default;
    virtual void UpdateVelocity() = 0;  // its agent's direction has changed
    virtual void Update(float dTime) = 0;
    virtual bool IsUpdatingRotation() const = 0;
};

class MissileMovementFactory {
public:
    // An unknown type is an argument error, after the missile went back to its pool.
    static std::unique_ptr<MissileMovement> MakeMovement(::Client::Engine::MissileBehaviour& bhvr);
};

}  // namespace Korvath::Game::Movement
