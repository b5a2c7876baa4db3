/*
 * Puts separate makers for heroes, creatures, missiles and pickups behind one class that hands out
 * scene objects. It owns these makers and borrows its scenes by reference. Methods that return a
 * reference promise an object, while the result of those that return a pointer has to be checked,
 * as MissileBehaviour does when it leaves a zone behind.
 */
#pragma once

#include <memory>
#include <string>

#include "battle/DVector3.h"
#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine {
class MissileBehaviour;
class WorldScene;
}  // namespace Client::Engine
namespace Drund {
class Agent;
class KorvathGame;
}  // namespace Drund
namespace Drund::Skills {
class CreatureSkill;
}
namespace Korvath::Game::Behaviours::Obstacles {
class IDamageZone;
}
namespace Korvath::Game::Local {
struct LevelParams;
}
namespace Korvath::Model::Agents {
struct CreatureDef;
}
namespace Korvath::Model::Skills {
struct MissileDef;
}
namespace Korvath::Scene {
class SceneObjects;
}
namespace Korvath::Utils {
class IObjectPoolContainer;
}

namespace Korvath::Game::Scene {

// The makers stay incomplete types here, so code that includes this header can hold and pass them
// but not call them.
class CreatureMaker;
class HeroMaker;
class MissileMaker;
class PickupMaker;

// Gives the agents of one stage their objects and registers their views.
class SceneObjectMaker {
public:
    using SceneObject = Runtime::SceneObject;
    using CreatureDef = Model::Agents::CreatureDef;
    using MissileDef = Model::Skills::MissileDef;
    using DVector3 = ::Engine::Physics::DVector3;
    using Skill = Drund::Skills::CreatureSkill;

    SceneObjectMaker(Drund::KorvathGame& game, ::Client::Engine::WorldScene& worldScene,
                     const Local::LevelParams& levelParams, ::Korvath::Utils::IObjectPoolContainer& creaturePool);
    // Must be defined where the makers are complete types, since unique_ptr deletes them there. A
    // defaulted destructor in this header would not compile.
    ~SceneObjectMaker();

    void InitPlayer(SceneObject& playerObject, double x, double z);
    void ResetPlayerObject(SceneObject& playerObject);
    void ReturnPoolObjects();

    SceneObject* CreateNeutral(const std::string& name, float x, float z);
    SceneObject& CreateNeutralNoPool(const std::string& path, Runtime::Vector3 position);
    SceneObject& CreateMonster(const CreatureDef& def, double x, double z);
    SceneObject& CreateMonsterAndAddToCreatures(const CreatureDef& def, double x, double z, bool active);
    SceneObject& CreatePet(const CreatureDef& def, double x, double z);
    void InitMonsterSceneObject(SceneObject& monster);

    // Null when there is neither pool nor template of that name: the shot or zone is lost.
    ::Client::Engine::MissileBehaviour* CreateMissile(const MissileDef& def, Drund::Agent& owner, Drund::Agent& spawner,
                                                      int32_t baseDamage, bool ownerIsHero, Skill* ownerSkill);
    ::Client::Engine::MissileBehaviour* CreateMissile(const MissileDef& def, Drund::Agent& owner,
                                                      Runtime::Vector3 position, int32_t baseDamage, bool ownerIsHero,
                                                      Skill* ownerSkill);
    // A missile that ends calls this with its own place, lowered to height zero.
    Behaviours::Obstacles::IDamageZone* CreateZone(const std::string& zoneName, const DVector3& position);

    // Lends the pointer and keeps ownership, so it must not be deleted by the caller.
    PickupMaker* pickupMaker() const { return pickups.get(); }

private:
    SceneObject& Registered(SceneObject& creature);

    ::Client::Engine::WorldScene& worldScene;
    // Held by reference, like the world scene: both must outlive this maker.
    const Korvath::Scene::SceneObjects& scene;
    std::unique_ptr<HeroMaker> heroMaker;
    std::unique_ptr<CreatureMaker> creatureMaker;
    std::unique_ptr<MissileMaker> missileMaker;
    // Shared, so a holder of a copy can keep it alive longer than this maker. Being the last
    // member, it is the first to be released here.
    std::shared_ptr<PickupMaker> pickups;
};

}  // namespace Korvath::Game::Scene
