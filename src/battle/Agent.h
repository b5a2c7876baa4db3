#pragma once

#include <cstdint>

#include "battle/DVector3.h"

namespace Engine {

// Whatever takes part in a stage. Ids count from 1 and are unique in one stage.
class GameEntity {
public:
    explicit GameEntity(int32_t id) : id(id) {}
    virtual ~GameEntity() = default;
    GameEntity(const GameEntity&) = delete;
    GameEntity& operator=(const GameEntity&) = delete;

    int32_t id;
    bool active = true;  // the dead stay in all lists
};

}  // namespace Engine

namespace Drund {

class Agent : public ::Engine::GameEntity {
public:
    using DVector3 = ::Engine::Physics::DVector3;

    using GameEntity::GameEntity;

    void Place(const DVector3& newPos) { Place(newPos.x, newPos.z); }
    void Place(double x, double z);
    void SetVelocity(double dx, double dz);
    void SetVelocity(double dx, double dz, float value);
    void Stop();
    float GetSpeedValue() const;
    float GetMaxSpeedValue() const { return speed; }

    DVector3 pos;        // on the ground: y stays 0
    DVector3 direction;  // times speed
    float speed = 1;
    float lifetime = 0;  // since the view took it over
};

}  // namespace Drund
