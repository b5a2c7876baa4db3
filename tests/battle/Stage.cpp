/*
 * Builds the surroundings of a battle test: a parent for creatures under the level, three pool
 * containers, and the maker, which is given the creature pool. The missile and effect pools are
 * also entered in the registered SceneObjects, which must exist before this constructor runs. The
 * effect pool comes from a copied template and is initialised before Vfx gets its address.
 */
#include "Stage.h"

#include "game/run/SceneObjects.h"
#include "runtime/scene/Resources.h"
#include "scene/Vfx.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::Scene::SceneObjects;
using Korvath::Utils::ObjectPoolContainer;
using Runtime::SceneObject;

static SceneObject& below(SceneObject& parent, const char* name) {
    SceneObject& child = Runtime::Scene::create(name);
    child.setParent(&parent);
    return child;
}

// The member pointer names the slot to fill, so one function serves both pools. It returns its
// argument, which lets it stand inside a member initialiser.
static ObjectPoolContainer& remember(ObjectPoolContainer& pools,
                                     Runtime::Ref<ObjectPoolContainer> SceneObjects::*place) {
    GameRegister::Get<SceneObjects>()->*place = pools;
    return pools;
}

Stage::Stage()
    : Battle(KORVATH_ASSETS),
      creatures(below(level, "Creatures")),
      creaturePool(Runtime::Scene::create("CreaturePools").add<ObjectPoolContainer>()),
      missilePool(remember(Runtime::Scene::create("MissilePools").add<ObjectPoolContainer>(),
                           &SceneObjects::objectPoolContainer)),
      effectPool(remember(
          *Runtime::copy(*Runtime::Resources::objectTemplate("Prefabs/Effects/Pools")).get<ObjectPoolContainer>(),
          &SceneObjects::vfxPoolContainer)),
      maker(game, worldScene, levelParams, creaturePool) {
    effectPool.Init();
    Korvath::Game::Scene::Vfx::SetPoolContainer(&effectPool);
    context.maker = &maker;
}

Stage::CreatureDef Stage::ramling() {
    CreatureDef def = monsterDef();
    def.id = 101;
    def.chapter = 1;
    def.templateName = "Ramling";
    def.aiType = "Korvath.Game.Ai.FsmChaser";
    def.aiParams = Runtime::Value::Map();
    return def;
}

Stage::AiCreature& Stage::agentOf(SceneObject& monster) const { return *monster.get<AiView>()->aiCreature; }
