/*
 * Gives callers one place to make creatures, missiles and zones and to set up the player, handing
 * the work to a maker for each kind. It adds registration with the world scene for the player,
 * monsters and pets, and lets callers set the position of missiles and zones. Neutral objects and
 * missiles are passed on without being registered here. The level root and the pools come from the
 * SceneObjects in GameRegister, which must be there before construction.
 */
#include "scene/makers/SceneObjectMaker.h"

#include "common/ObjectPoolContainer.h"
#include "game/run/PickupMaker.h"
#include "game/run/SceneObjects.h"
#include "runtime/drawing/MeshCombiner.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/hero/HeroMaker.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/makers/MissileMaker.h"
#include "scene/makers/PartOf.h"
#include "scene/missiles/MissileBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene {

using ::Client::Engine::HeroBehaviour;
using ::Client::Engine::Behaviours::AiCreatureBehaviour;
using Korvath::Scene::SceneObjects;
using Runtime::SceneObject;

// Members are initialised in the order of their declaration, so scene has to be declared before
// the makers built from its level root and pool.
SceneObjectMaker::SceneObjectMaker(Drund::KorvathGame& game, ::Client::Engine::WorldScene& worldScene,
                                   const Local::LevelParams& levelParams,
                                   ::Korvath::Utils::IObjectPoolContainer& creaturePool)
    : worldScene(worldScene),
      scene(*GameRegister::Get<SceneObjects>()),
      heroMaker(std::make_unique<HeroMaker>(game)),
      creatureMaker(std::make_unique<CreatureMaker>(game, levelParams, *scene.levelRoot, creaturePool)),
      missileMaker(std::make_unique<MissileMaker>(game, *scene.levelRoot, *scene.objectPoolContainer)) {
    // Both the root object and its PickupBaker child are optional; without either, PickupMaker
    // gets a null combiner.
    const SceneObject* baker = scene.rootSceneObject ? scene.rootSceneObject->child("PickupBaker") : nullptr;
    pickups = std::make_shared<PickupMaker>(*scene.levelRoot, *scene.objectPoolContainer,
                                            baker ? baker->get<Runtime::MeshCombiner>() : nullptr);
}

// Defaulted here, where the maker types are complete, as unique_ptr needs that to delete them.
SceneObjectMaker::~SceneObjectMaker() = default;

void SceneObjectMaker::InitPlayer(SceneObject& playerObject, double x, double z) {
    // The hero maker runs first, so the world scene registers a hero that has already been set up.
    heroMaker->InitPlayer(playerObject, x, z);
    worldScene.RegisterAgent(partOf<HeroBehaviour>(playerObject));
}

void SceneObjectMaker::ResetPlayerObject(SceneObject& playerObject) { heroMaker->ResetPlayerObject(&playerObject); }

void SceneObjectMaker::ReturnPoolObjects() {
    creatureMaker->ReturnPoolObjects();
    // Nothing moves any more: missiles would hang in the air, and portals let nobody in.
    for (const auto& pools : {scene.vfxPoolContainer, scene.objectPoolContainer})
        if (pools) pools->ReturnAll();
}

SceneObject* SceneObjectMaker::CreateNeutral(const std::string& name, float x, float z) {
    return creatureMaker->CreateNeutral(name, x, z);
}

SceneObject& SceneObjectMaker::CreateNeutralNoPool(const std::string& path, Runtime::Vector3 position) {
    return creatureMaker->CreateNeutralNoPool(path, position);
}

SceneObject& SceneObjectMaker::CreateMonster(const CreatureDef& def, double x, double z) {
    // The creature already has its agent and skills when it is registered; if making it throws,
    // nothing is registered.
    return Registered(creatureMaker->CreateMonster(def, x, z));
}

SceneObject& SceneObjectMaker::CreateMonsterAndAddToCreatures(const CreatureDef& def, double x, double z, bool active) {
    return Registered(creatureMaker->CreateMonsterAndAddToCreatures(def, x, z, active));
}

SceneObject& SceneObjectMaker::CreatePet(const CreatureDef& def, double x, double z) {
    return Registered(creatureMaker->CreatePet(def, x, z));
}

void SceneObjectMaker::InitMonsterSceneObject(SceneObject& monster) {
    creatureMaker->InitMonsterSceneObject(monster);
    Registered(monster);
}

// Throws if the object has no AiCreatureBehaviour, otherwise hands the same object back so that
// callers can return it directly.
SceneObject& SceneObjectMaker::Registered(SceneObject& creature) {
    worldScene.RegisterAgent(partOf<AiCreatureBehaviour>(creature));
    return creature;
}

::Client::Engine::MissileBehaviour* SceneObjectMaker::CreateMissile(const MissileDef& def, Drund::Agent& owner,
                                                                    Drund::Agent& spawner, int32_t baseDamage,
                                                                    bool ownerIsHero, Skill* ownerSkill) {
    return missileMaker->CreateMissile(def, owner, spawner, baseDamage, ownerIsHero, ownerSkill);
}

::Client::Engine::MissileBehaviour* SceneObjectMaker::CreateMissile(const MissileDef& def, Drund::Agent& owner,
                                                                    Runtime::Vector3 position, int32_t baseDamage,
                                                                    bool ownerIsHero, Skill* ownerSkill) {
    // The owner serves as spawner too, but the place worked out from it is overwritten below,
    // height included.
    auto* missile = CreateMissile(def, owner, owner, baseDamage, ownerIsHero, ownerSkill);
    if (missile) missile->object().setPosition(position);
    return missile;
}

Behaviours::Obstacles::IDamageZone* SceneObjectMaker::CreateZone(const std::string& zoneName,
                                                                 const DVector3& position) {
    auto* zone = missileMaker->CreateZone(zoneName);
    if (!zone) return nullptr;
    SceneObject& place = zone->Transform();
    // Only x and z come from the caller: (3, 9, 5) with the zone's object at height 0.2 gives (3,
    // 0.2, 5).
    place.setPosition(Runtime::Vector3(position).withY(place.position().y));
    return zone;
}

}  // namespace Korvath::Game::Scene
