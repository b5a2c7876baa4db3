#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "Battle.h"
#include "battle/skills/WeaponSkill.h"
#include "common/ObjectPoolContainer.h"
#include "runtime/base/Factory.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileBehaviour.h"

// A battle in which monsters get skills by the names of their classes.
class SkillBattle : public Battle {
protected:
    using MissileView = Client::Engine::MissileBehaviour;
    using Skill = Drund::Skills::CreatureSkill;
    using SkillDef = Drund::Skills::SkillDef;
    using Vector3 = Runtime::Vector3;

    SkillBattle();

    // Of a run of 1 second with one attack, at 0.5. `params` are its custom parameters as JSON.
    static SkillDef skillDef(const std::string& type, const std::string& params = "{}");
    static SkillDef missileDef(const std::string& type, const std::string& params = "{}");

    std::unique_ptr<Skill> make(SkillDef def, Creature& owner);
    Skill& giveAttack(AiCreature& monster, SkillDef def);   // selected, not started
    Skill& givePassive(AiCreature& monster, SkillDef def);  // repeated and started
    Skill& giveOnDeath(AiCreature& monster, SkillDef def);

    std::vector<MissileView*> missiles() const { return level.allBelow<MissileView>(); }
    static std::vector<Vector3> zones();  // where they lie

    Korvath::Utils::ObjectPoolContainer& pools;
    Korvath::Game::Scene::SceneObjectMaker maker;

private:
    static Korvath::Utils::ObjectPoolContainer& makePools();

    std::deque<SkillDef> skillDefs;
};
