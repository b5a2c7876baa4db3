/*
 * Prepares a battle for tests that make skills by class name and hang them on monsters. The
 * constructor creates the pools first, shares them with the effects and the scene objects, and
 * gives the context a maker that uses them. Definitions from skillDef or missileDef then go
 * through make(), which stores them and asks the factory for the skill, and the give methods put
 * the result into the matching list of a monster.
 */
#include "SkillBattle.h"

#include "game/run/SceneObjects.h"
#include "scene/Vfx.h"
#include "scene/hazards/IDamageZone.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::Utils::ObjectPoolContainer;

// The maker takes the pools, so they must be initialised first. The order of the members in the
// class decides that, not the order here.
SkillBattle::SkillBattle() : pools(makePools()), maker(game, worldScene, levelParams, pools) { context.maker = &maker; }

ObjectPoolContainer& SkillBattle::makePools() {
    auto& pools = Runtime::Scene::create("Pools").add<ObjectPoolContainer>();
    for (const char* name : {"Missile", "Zone", "LateZone", "Flash", "DeathExplosion", "LaserAim", "GhostDamageLink"})
        pools.CreatePool(std::string("Battle/") + name, 0);
    Korvath::Game::Scene::Vfx::SetPoolContainer(&pools);
    GameRegister::Get<Korvath::Scene::SceneObjects>()->objectPoolContainer = pools;
    return pools;
}

SkillBattle::SkillDef SkillBattle::skillDef(const std::string& type, const std::string& params) {
    SkillDef def;
    def.id = 7;
    def.name = type;
    // The full name is the key by which the factory finds the class.
    def.skillType = "Korvath.Model.Skills." + type;
    def.customParams = Runtime::parseJson(params);
    def.attackTimeStamps = {0.5f};
    def.totalTime = 1;
    return def;
}

SkillBattle::SkillDef SkillBattle::missileDef(const std::string& type, const std::string& params) {
    SkillDef def = skillDef(type, params);
    auto missile = std::make_shared<Korvath::Model::Skills::MissileDef>();
    missile->templateName = "Missile";
    missile->speed = 10;
    def.missileDef = missile;
    return def;
}

// The skill is built from the stored definition, not from the argument, which ends with this call.
// Growing a deque at its end leaves references to its elements valid, so earlier definitions stay
// where they are.
std::unique_ptr<SkillBattle::Skill> SkillBattle::make(SkillDef def, Creature& owner) {
    skillDefs.push_back(std::move(def));
    return Runtime::Factory<Drund::Skills::SkillByName>::make(skillDefs.back().skillType, skillDefs.back(), owner);
}

SkillBattle::Skill& SkillBattle::giveAttack(AiCreature& monster, SkillDef def) {
    monster.skills.push_back(make(std::move(def), monster));
    monster.SelectSkill(static_cast<int32_t>(monster.skills.size()) - 1);
    return *monster.currentSkill;
}

SkillBattle::Skill& SkillBattle::givePassive(AiCreature& monster, SkillDef def) {
    // Set before make() takes the definition away.
    def.repeatable = true;
    monster.passiveSkills.push_back(make(std::move(def), monster));
    monster.passiveSkills.back()->Start();
    return *monster.passiveSkills.back();
}

SkillBattle::Skill& SkillBattle::giveOnDeath(AiCreature& monster, SkillDef def) {
    // Without length the skill attacks as soon as it is started.
    def.totalTime = 0;
    monster.skillsOnDeath.push_back(make(std::move(def), monster));
    return *monster.skillsOnDeath.back();
}

std::vector<Runtime::Vector3> SkillBattle::zones() {
    std::vector<Vector3> places;
    for (SceneObject* object = Runtime::Scene::firstActive(); object; object = Runtime::Scene::nextActive(*object))
        if (object->get<Korvath::Game::Behaviours::Obstacles::IDamageZone>()) places.push_back(object->position());
    return places;
}
