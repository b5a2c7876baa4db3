#pragma once

namespace Client::Engine {
class CreatureBehaviour;
class MissileBehaviour;
}  // namespace Client::Engine
namespace Drund::Agents {
class Missile;
}

namespace Korvath::Model::Agents::Missiles {

// What happens besides the hit. A missile that hit something is inactive: whoever makes it active again lets it fly on.
class MissileComponent {
public:
    using Missile = Drund::Agents::Missile;
    using MissileView = ::Client::Engine::MissileBehaviour;
    using CreatureView = ::Client::Engine::CreatureBehaviour;

    virtual ~MissileComponent() = default;
    virtual void OnUpdate(Missile& missile) = 0;
    virtual void OnCreatureCollision(MissileView* missile, CreatureView& target) = 0;  // no missile when a blade hits
    virtual void OnObstacleCollision(Missile& missile) = 0;
};

}  // namespace Korvath::Model::Agents::Missiles
