/*
 * Takes missiles and damage zones from a pool, and has a pool made when a name has none.
 * CreateMissile places the object, builds the missile agent from its definition, gives it speed,
 * owner and skills, and finally joins it to the object's view. The object is fetched first, so
 * that no agent is made when there is none. Zones get neither agent nor position here.
 */
#include "scene/makers/MissileMaker.h"

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/KorvathGame.h"
#include "battle/Missile.h"
#include "battle/missiles/MissileComponent.h"
#include "battle/skills/CreatureSkill.h"
#include "common/ObjectPoolContainer.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Console.h"
#include "runtime/scene/Resources.h"
#include "scene/CreatureBehaviour.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/makers/PartOf.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene {

using Drund::Agents::AiCreature;
using Drund::Agents::Creature;
using Runtime::SceneObject;
using Runtime::Vector3;

namespace {

constexpr float HEIGHT = 0.8f;
constexpr float FLYING_HEIGHT = 1.8f;

// Null when the spawner is no Creature, has no behaviour, or its behaviour has no barrel point;
// GetSpawnPos then uses the agent's own position.
SceneObject* barrelOf(const Drund::Agent& spawner) {
    const auto* creature = dynamic_cast<const Creature*>(&spawner);
    return creature && creature->behaviour ? creature->behaviour->barrelPoint.get() : nullptr;
}

}  // namespace

MissileMaker::MissileMaker(Drund::KorvathGame& game, SceneObject& root, ::Korvath::Utils::ObjectPoolContainer& pool)
    : game(game), root(root), repo(*GameRegister::Get<Config::ConfigRepository>()), pool(pool) {}

MissileMaker::Missile* MissileMaker::CreateMissile(const MissileDef& def, Drund::Agent& owner, Drund::Agent& spawner,
                                                   int32_t baseDamage, bool ownerIsHero,
                                                   Drund::Skills::CreatureSkill* ownerSkill) {
    SceneObject* object = TakeFromPool(def.templateName);
    if (!object) return nullptr;
    const auto* monster = dynamic_cast<const AiCreature*>(&owner);
    object->setPosition(GetSpawnPos(def, monster, spawner));

    auto& missile = game.Make<Drund::Agents::Missile>(def, baseDamage);
    // A monster's modifier scales the speed the missile was made with, so 10 with 1.5 becomes 15;
    // missiles of other owners keep theirs.
    if (monster) missile.speed *= monster->combatParams.missileSpeedModifier;
    missile.owner = &owner;
    missile.ownerSkill = ownerSkill;
    missile.ownerIsHero = ownerIsHero;
    missile.ignoresWalls = def.ignoresWalls;
    if (auto* creature = dynamic_cast<Creature*>(&owner)) AddSkillsOnDestroy(missile, *creature);

    object->setParent(&root);
    auto& view = partOf<Missile>(*object);
    view.SetAgent(missile);
    return &view;
}

void MissileMaker::AddSkillsOnDestroy(Drund::Agents::Missile& missile, Creature& owner) const {
    for (const auto& skillDef : missile.def->skillsOnDestroy) {
        auto skill = repo.MakeSkillInstance(skillDef.get(), owner);
        if (!skill) continue;
        // The skill is made for the owner but has the missile as its trigger agent, and the
        // missile then holds the instance.
        skill->SetTriggerAgent(&missile);
        missile.skillsOnDestroy.push_back(std::move(skill));
    }
}

Behaviours::Obstacles::IDamageZone* MissileMaker::CreateZone(const std::string& zoneName) {
    SceneObject* object = TakeFromPool(zoneName);
    return object ? &partOf<Behaviours::Obstacles::IDamageZone>(*object) : nullptr;
}

SceneObject* MissileMaker::CreateObjectInstance(const std::string& name) {
    const auto* source = Runtime::Resources::objectTemplate(MissileTemplatePath + name);
    return source ? &Runtime::copy(*source) : nullptr;
}

SceneObject* MissileMaker::TakeFromPool(const std::string& name) {
    // A pool is created from the full template path but looked up by the bare name: for arrow,
    // CreatePool is given Prefabs/Missiles/arrow.
    if (!pool.HasPool(name)) {
        Runtime::Console::warning("Runtime creation of pool for " + name);
        pool.CreatePool(MissileTemplatePath + name, DefaultMissilePoolCapacity);
    }
    return pool.GetObject(name);
}

Vector3 MissileMaker::GetSpawnPos(const MissileDef& def, const AiCreature* monster, const Drund::Agent& spawner) {
    const SceneObject* barrel = barrelOf(spawner);
    Vector3 place = barrel ? barrel->position() : Vector3(spawner.pos);
    if (barrel && def.ignoresWalls && def.unlimitedHeight) return place;
    place.y = monster && monster->def->flying ? FLYING_HEIGHT : HEIGHT;
    return place;
}

}  // namespace Korvath::Game::Scene
