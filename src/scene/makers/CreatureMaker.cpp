/*
 * Turns creature definitions into scene objects, each joined to an agent in the game. For a new
 * monster or pet the agent is made and placed first, then CreateCreature takes an object from the
 * pool or copies the template, and Enliven connects the two with navigation, view, skills and AI.
 * Monsters already standing in a level skip the object step and go straight to Enliven. If
 * connecting them throws, the agent is switched off and the object taken away before the error
 * goes on. Neutral characters get an object but no agent.
 */
#include "scene/makers/CreatureMaker.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/PetWeaponSkill.h"
#include "common/ObjectPoolContainerEx.h"
#include "data/HeroParams.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"
#include "scene/ai/BotFsmController.h"
#include "scene/animation/AiCreatureAnimationController.h"
#include "scene/makers/CreatureData.h"
#include "scene/makers/PartOf.h"
#include "scene/visuals/CreatureEffects.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene {

using ::Client::Animation::AiCreatureAnimationController;
using ::Client::Engine::CreatureBehaviour;
using Model::Agents::PetCreature;
using Runtime::SceneObject;

namespace {

SceneObject& copyOf(const std::string& path, const std::string& whenMissing) {
    if (const auto* source = Runtime::Resources::objectTemplate(path)) return Runtime::copy(*source);
    throw Runtime::NullReferenceError(whenMissing);
}

// Its skills may have left it faint or guarded when its last stage ended.
void showPlain(const SceneObject& object) {
    using Effects::CreatureEffectType;
    if (auto* look = object.get<Effects::CreatureMaterialByEffect>()) look->ToggleMaterial(CreatureEffectType::None);
    auto* guards = object.get<Effects::CreatureEffects>();
    if (!guards) return;
    for (const auto& guard : guards->effectsByType) guards->ToggleEffect(guard.type, false);
}

// An object that belongs to a pool goes back there for reuse; others are destroyed.
void takeAway(SceneObject& object) {
    if (auto* pooled = object.get<::Korvath::Utils::PooledObject>())
        pooled->Return();
    else
        object.destroy();
}

}  // namespace

CreatureMaker::CreatureMaker(Drund::KorvathGame& game, const Local::LevelParams& levelParams, SceneObject& root,
                             ::Korvath::Utils::IObjectPoolContainer& pool)
    : game(game),
      levelParams(levelParams),
      root(root),
      repo(*GameRegister::Get<Config::ConfigRepository>()),
      pool(pool) {}

// Chapter 2 and a template named wolf give Prefabs/Creatures/Chapter2/wolf.
std::string CreatureMaker::BuildMonsterTemplatePath(const CreatureDef& def) {
    return Runtime::format(MonsterTemplatePath, def.chapter) + def.templateName;
}

// Gives null when the pool has no object for the name, whereas CreateNeutralNoPool throws when its
// template is missing.
SceneObject* CreatureMaker::CreateNeutral(const std::string& name, float x, float z) {
    SceneObject* character = pool.GetObject(name);
    if (!character) return nullptr;
    character->setParent(&root);
    character->setPosition({x, 0, z});
    return character;
}

SceneObject& CreatureMaker::CreateNeutralNoPool(const std::string& path, Runtime::Vector3 position) {
    SceneObject& object = copyOf(path, "Prefab " + path + " of a neutral object is missing!");
    object.setParent(&root);
    object.setPosition(position);
    object.setRotation({});
    return object;
}

SceneObject& CreatureMaker::CreateMonster(const CreatureDef& def, double x, double z, SceneObject& parent,
                                          bool active) {
    auto& agent = game.Make<AiCreature>(def, &levelParams);
    // CreateCreature takes the object's position from the agent, so the agent has to be placed
    // before it.
    agent.Place(x, z);
    return CreateCreature(agent, BuildMonsterTemplatePath(def), parent, active);
}

SceneObject& CreatureMaker::CreateMonsterAndAddToCreatures(const CreatureDef& def, double x, double z, bool active) {
    if (SceneObject* creatures = root.child("Creatures")) return CreateMonster(def, x, z, *creatures, active);
    throw Runtime::NotSupportedError("Can't add creature witout 'Creatures' transform node");
}

SceneObject& CreatureMaker::CreatePet(const CreatureDef& def, double x, double z) {
    const auto& petParams = game.mainPlayer->petParams;
    auto& agent = game.Make<PetCreature>(def, petParams);
    agent.Place(x, z);
    SceneObject& object = CreateCreature(agent, PetTemplatePath + def.templateName, root, true);

    const auto* view = object.get<Behaviours::PetCreatureBehaviour>();
    if (view && view->shieldCollider) view->shieldCollider->setActive(petParams->canBlockProjectiles);
    // The skills are there only after CreateCreature has run InitSkills, so the pet's attack speed
    // can't be applied to its weapon any earlier.
    for (const auto& skill : agent.skills)
        if (auto* gun = dynamic_cast<Model::Skills::PetWeaponSkill*>(skill.get()))
            gun->ModifySpeed(petParams->GetAttackSpeed());
    return object;
}

void CreatureMaker::InitMonsterSceneObject(SceneObject& monster) {
    const auto* data = monster.get<Behaviours::CreatureData>();
    const CreatureDef* def = data ? repo.GetCreatureDef(data->id) : nullptr;
    // def is null both when the object carries no CreatureData and when the repository doesn't
    // know its id.
    if (!def) {
        takeAway(monster);
        throw Runtime::KeyNotFoundError(monster.name() + " needs a CreatureData with the id of a creature.");
    }
    auto& agent = game.Make<AiCreature>(*def, &levelParams);
    // The object stays where the level put it and the agent takes over its x and z, the reverse of
    // CreateCreature.
    agent.Place(monster.position().x, monster.position().z);
    Enliven(monster, agent);
}

void CreatureMaker::ReturnPoolObjects() { pool.ReturnAll(); }

SceneObject& CreatureMaker::CreateCreature(AiCreature& agent, const std::string& path, SceneObject& parent,
                                           bool active) {
    SceneObject* pooled = TakeFromPool(*agent.def, active);
    SceneObject& object =
        pooled ? *pooled : copyOf(path, Runtime::format("Prefab {0} is missing for def {1}!", path, agent.def->id));
    // A pooled object was asked for with this flag, but a copied template hasn't had it yet, so it
    // is set for both.
    object.setActive(active);
    object.setParent(&parent);
    // Creatures start at height 0, flying ones too.
    object.setPosition(Runtime::Vector3(agent.pos).withY(0));
    Enliven(object, agent);
    return object;
}

// A container keyed by definition is asked with the pointer to the definition, any other with the
// template name. Without a matching pool the result is null and CreateCreature copies the
// template; a container keyed by definition isn't tried by name as well.
SceneObject* CreatureMaker::TakeFromPool(const CreatureDef& def, bool active) {
    if (auto* byDef = dynamic_cast<::Korvath::Utils::IObjectPoolContainerEx<const CreatureDef*>*>(&pool))
        return byDef->HasPoolEx(&def) ? byDef->GetPoolEx(&def)->GetObject(active) : nullptr;
    return pool.HasPool(def.templateName) ? pool.GetPool(def.templateName)->GetObject(active) : nullptr;
}

// Every kind of exception is caught, since the object must not stay in the level half set up; the
// caller still gets the error.
void CreatureMaker::Enliven(SceneObject& object, AiCreature& agent) {
    try {
        InitMonster(object, agent);
    } catch (...) {
        agent.active = false;  // nobody waits for its death
        takeAway(object);
        throw;
    }
}

void CreatureMaker::InitMonster(SceneObject& object, AiCreature& agent) {
    const bool isPet = dynamic_cast<PetCreature*>(&agent);
    // Both parts are looked up before anything on the object changes, so a template without them
    // fails at once and Enliven takes the object away.
    auto& view = partOf<CreatureBehaviour>(object);
    auto& animation = partOf<AiCreatureAnimationController>(object);
    object.setName(agent.GetName());

    if (auto* collider = object.get<Runtime::Collider>()) collider->setEnabled(true);
    // Without a capsule the agent keeps the radius it was made with.
    if (const auto* capsule = object.get<Runtime::CapsuleCollider>()) agent.radius = capsule->radius;

    // Flying creatures need no Walker; for the others a template without one is an error.
    if (agent.def->flying) {
        agent.navigation = object.add<Movement::SimpleNavigation>();
    } else {
        partOf<Runtime::Walker>(object).setEnabled(true);
        agent.navigation = object.add<Movement::NavMeshNavigation>();
    }

    showPlain(object);
    view.setEnabled(true);
    view.SetAgent(agent);
    view.EnableHealthBar(true);
    animation.Init(object);
    animation.Revive();
    if (!isPet) game.AddCreature(agent);
    InitSkills(agent);
    InitAi(object, agent);
    view.initManually = true;
    // The view is initialised last, when the agent already has its navigation and skills and
    // InitAi has run.
    view.Init();
}

void CreatureMaker::InitSkills(AiCreature& agent) {
    // Definitions that yield no skill are left out, so a group may be shorter than its list of
    // definitions, or empty.
    const auto make = [&](const CreatureDef::SkillDefs& defs) {
        AiCreature::SkillGroup skills;
        for (const auto& def : defs)
            if (auto skill = repo.MakeSkillInstance(def.get(), agent)) skills.push_back(std::move(skill));
        return skills;
    };
    agent.SetSkills(make(agent.def->skillDefs));
    agent.SetSkillsOnDeath(make(agent.def->skillsOnDeath));
    agent.SetPassiveSkills(make(agent.def->passiveSkills));
    agent.SetCollisionSkills(make(agent.def->collisionSkills));
}

// Without a mind the creature stands there and can be killed.
void CreatureMaker::InitAi(SceneObject& object, AiCreature& agent) {
    using com::quorvane::ai::state::FsmByName;
    const CreatureDef& def = *agent.def;
    // A failure here is reported instead of reaching Enliven, which would take the creature away.
    // Anything not derived from std::exception still goes there.
    try {
        agent.fsm = Runtime::Factory<FsmByName>::make(def.aiType, def.aiParams);
        agent.fsm->Init(object);
    } catch (const std::exception& error) {
        // Init may have thrown after fsm was assigned, so a half-prepared machine is dropped.
        agent.fsm.reset();
        Runtime::Console::error("Exception while creating FSM for {0}({1}): {2}", def.templateName, def.id,
                                Runtime::errorText(error));
        Utils::DebugUtils::reportBug(error, true);
    }
}

}  // namespace Korvath::Game::Scene
