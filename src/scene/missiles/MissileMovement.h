#pragma once

#include <memory>
#include <string_view>

#include "runtime/base/Vectors.h"

namespace Client::Engine {
class MissileBehaviour;
}
namespace Drund::Agents {
class Missile;
}

namespace Korvath::Game::Movement {

// How a missile flies over the ground; its height is its view's matter.
class MissileMovement {
public:
    using ByName = MissileMovement(::Client::Engine::MissileBehaviour&);

    virtual ~MissileMovement() = default;
    virtual void UpdateVelocity() = 0;  // its agent's direction has changed
    virtual void Update(float dTime) = 0;
    virtual bool IsUpdatingRotation() const = 0;
};

class AbstractMissileMovement : public MissileMovement {
public:
    explicit AbstractMissileMovement(::Client::Engine::MissileBehaviour& bhvr);
    bool IsUpdatingRotation() const override { return false; }

protected:
    Runtime::Vector3 GetMissileVelocity() const;
    float Param(std::string_view key, float missing = 0) const;  // of the missile's definition

    ::Client::Engine::MissileBehaviour& bhvr;
    Drund::Agents::Missile& missile;
};

// Straight on.
class SimpleMissileMovement : public AbstractMissileMovement {
public:
    using AbstractMissileMovement::AbstractMissileMovement;
    void UpdateVelocity() override { velocity = GetMissileVelocity(); }
    void Update(float dTime) override { MakeStep(dTime); }
    virtual void MakeStep(float dTime);

protected:
    Runtime::Vector3 velocity;
};

// Straight on, and off walls: the body flies by itself.
class RigidBodyMissileMovement : public AbstractMissileMovement {
public:
    explicit RigidBodyMissileMovement(::Client::Engine::MissileBehaviour& bhvr);
    void UpdateVelocity() override;
    void Update(float) override {}
};

// After its target. When that is gone, it hangs where it is.
class HomingMovement : public SimpleMissileMovement {
public:
    static constexpr float MaxTurnSpeed = 21600;  // degrees a second
    static constexpr float SqrIncreasedTurnSpeedDistance = 5.76f;

    explicit HomingMovement(::Client::Engine::MissileBehaviour& bhvr);
    void Update(float dTime) override;

private:
    float turnSpeed;  // radians a second
};

// In waves across its way, after a straight piece. Its wave counts frames, whatever they last.
class WaveMissileMovement : public SimpleMissileMovement {
public:
    explicit WaveMissileMovement(::Client::Engine::MissileBehaviour& bhvr);
    void UpdateVelocity() override;
    void Update(float dTime) override;
    bool IsUpdatingRotation() const override { return true; }

private:
    float clock = 0;
    float frequency = 0;
    float amplitude = 0;
    float frequencyIncrease;
    float amplitudeIncrease;
    float straightMovementTime = 0;
};

// Around its owner.
class CircleMissileMovement : public AbstractMissileMovement {
public:
    explicit CircleMissileMovement(::Client::Engine::MissileBehaviour& bhvr);
    void UpdateVelocity() override;
    void Update(float dTime) override;

private:
    float angle = 0;  // radians
    float radius = 0;
    float angularSpeed = 0;
};

class MissileMovementFactory {
public:
    // An unknown type is an argument error, after the missile went back to its pool.
    static std::unique_ptr<MissileMovement> MakeMovement(::Client::Engine::MissileBehaviour& bhvr);

private:
    static std::unique_ptr<MissileMovement> MakeSimpleMovement(::Client::Engine::MissileBehaviour& bhvr);
    static std::unique_ptr<MissileMovement> MakeCustomMovement(::Client::Engine::MissileBehaviour& bhvr);
};

}  // namespace Korvath::Game::Movement
