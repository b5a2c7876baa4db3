#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "battle/missiles/MissileComponent.h"

namespace Client::Engine {
class HeroBehaviour;
}
namespace Drund::Agents {
class AiCreature;
}
namespace Korvath::Model::Effects {
class TemporalEffect;
}

// What a missile can do besides its hit. Each is added under its name.
namespace Korvath::Model::Agents::Missiles {

class OnHitComponent : public MissileComponent {
public:
    void OnUpdate(Missile&) override {}
    void OnObstacleCollision(Missile&) override {}
};

// Off walls, weaker each time. Two walls in a corner count as one.
class Bounce : public MissileComponent {
public:
    static constexpr const char* Name = "Bounce";
    static constexpr float CollisionTimeAllowance = 0.1f;

    Bounce(int32_t bounces, float obstacleCollisionDamageFactor)
        : bounces(bounces), obstacleCollisionDamageFactor(obstacleCollisionDamageFactor) {}
    void OnUpdate(Missile&) override {}
    void OnCreatureCollision(MissileView*, CreatureView&) override {}
    void OnObstacleCollision(Missile& missile) override;

private:
    int32_t bounces;
    float obstacleCollisionDamageFactor;
    float lastColTime = 0;
};

class Pierce : public OnHitComponent {
public:
    static constexpr const char* Name = "Pierce";

    void OnCreatureCollision(MissileView* missile, CreatureView& target) override;
};

// From one monster to the next.
class Ricochet : public OnHitComponent {
public:
    static constexpr const char* Name = "Ricochet";

    explicit Ricochet(int32_t ricochets) : ricochets(ricochets) {}
    void OnCreatureCollision(MissileView* missile, CreatureView& target) override;

private:
    int32_t ricochets;
};

// Lightning that jumps on from whoever was hit.
class ChainBolt : public OnHitComponent {
public:
    static constexpr const char* Name = "ChainBolt";
    static constexpr float JumpDistance = 4;
    static constexpr int32_t Jumps = 3;

    explicit ChainBolt(int32_t damage, int32_t jumps = Jumps) : damage(damage), jumps(jumps) {}
    void OnCreatureCollision(MissileView* missile, CreatureView& target) override;

    // Hits those around the first one, and shows it.
    static void Strike(Drund::Agents::AiCreature& first, int32_t damage, int32_t jumps);

private:
    int32_t damage;
    int32_t jumps;
};

// The first one hit is pushed.
class Knockback : public OnHitComponent {
public:
    static constexpr const char* Name = "Knockback";

    void OnCreatureCollision(MissileView* missile, CreatureView& target) override;
};

// The hero's on-hit actions and effects. It looks into his own lists, so what he learns reaches missiles in flight.
class EffectPlacer : public OnHitComponent {
public:
    using Actions = std::vector<std::function<void(::Client::Engine::HeroBehaviour&, CreatureView&)>>;
    using Effects = std::vector<std::shared_ptr<Model::Effects::TemporalEffect>>;
    static constexpr const char* Name = "EffectPlacer";

    EffectPlacer(const Actions& actions, const Effects& effects) : actions(actions), effects(effects) {}
    void OnCreatureCollision(MissileView* missile, CreatureView& target) override;

private:
    const Actions& actions;
    const Effects& effects;
};

}  // namespace Korvath::Model::Agents::Missiles
