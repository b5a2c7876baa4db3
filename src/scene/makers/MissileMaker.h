/*
 * Offers missiles as views already tied to an agent, zones as bare components, and single copies
 * that belong to no pool. The maker keeps references to the game, the root object, the config
 * repository and the pool without owning them, so all of them must outlive it.
 */
#pragma once

#include <string>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine {
class MissileBehaviour;
}
namespace Drund {
class Agent;
class KorvathGame;
}  // namespace Drund
namespace Drund::Agents {
class AiCreature;
class Creature;
class Missile;
}  // namespace Drund::Agents
namespace Drund::Skills {
class CreatureSkill;
}
namespace Korvath::Game::Behaviours::Obstacles {
class IDamageZone;
}
namespace Korvath::Game::Config {
class ConfigRepository;
}
namespace Korvath::Model::Skills {
struct MissileDef;
}
namespace Korvath::Utils {
class ObjectPoolContainer;
}

namespace Korvath::Game::Scene {

// Makes missiles and damage zones. A name without a pool gets one; without a template either, there is no missile.
class MissileMaker {
public:
    using SceneObject = Runtime::SceneObject;
    using MissileDef = Model::Skills::MissileDef;
    using Missile = ::Client::Engine::MissileBehaviour;

    static constexpr const char* MissileTemplatePath = "Prefabs/Missiles/";
    static constexpr int DefaultMissilePoolCapacity = 16;

    MissileMaker(Drund::KorvathGame& game, SceneObject& root, ::Korvath::Utils::ObjectPoolContainer& pool);

    // Null when no object can be had for the definition's template name. The owner decides speed
    // and skills on destruction, the spawner only the place.
    Missile* CreateMissile(const MissileDef& def, Drund::Agent& owner, Drund::Agent& spawner, int32_t baseDamage,
                           bool ownerIsHero, Drund::Skills::CreatureSkill* ownerSkill);
    // Null without an object; putting the zone in its place is up to the caller.
    Behaviours::Obstacles::IDamageZone* CreateZone(const std::string& zoneName);
    static SceneObject* CreateObjectInstance(const std::string& name);  // outside any pool

private:
    void AddSkillsOnDestroy(Drund::Agents::Missile& missile, Drund::Agents::Creature& owner) const;
    SceneObject* TakeFromPool(const std::string& name);
    // monster is the owner if that is an AiCreature and null otherwise, and it decides only the
    // height.
    static Runtime::Vector3 GetSpawnPos(const MissileDef& def, const Drund::Agents::AiCreature* monster,
                                        const Drund::Agent& spawner);

    Drund::KorvathGame& game;
    SceneObject& root;
    const Config::ConfigRepository& repo;
    ::Korvath::Utils::ObjectPoolContainer& pool;
};

}  // namespace Korvath::Game::Scene
