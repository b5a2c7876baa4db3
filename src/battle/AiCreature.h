#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/Creature.h"
#include "battle/skills/CreatureSkill.h"
#include "data/CombatParams.h"

namespace com::quorvane::ai::state {
class BotFsmController;
}
namespace Korvath::Game::Local {
struct LevelParams;
}
namespace Korvath::Model::Agents {
struct CreatureDef;
struct PetParams;
}  // namespace Korvath::Model::Agents

namespace Drund::Agents {

// A monster: its mind picks among its skills.
class AiCreature : public Creature {
public:
    using Skill = ::Drund::Skills::CreatureSkill;
    using SkillGroup = std::vector<std::unique_ptr<Skill>>;  // without empty places
    using CreatureDef = ::Korvath::Model::Agents::CreatureDef;

    // Without level parameters it has its definition's plain strength.
    AiCreature(int32_t id, const CreatureDef& def, const ::Korvath::Game::Local::LevelParams* levelParams);
    ~AiCreature() override;

    void SetSkills(SkillGroup value);  // weapons among them take on the creature's attack speed
    void SetSkillsOnDeath(SkillGroup value) { skillsOnDeath = std::move(value); }
    void SetPassiveSkills(SkillGroup value) { passiveSkills = std::move(value); }
    void SetCollisionSkills(SkillGroup value) { collisionSkills = std::move(value); }

    void UpdateSkillsSpeed();  // after a change of attack speed

    void SelectSkill(int32_t index);
    void StopCurrentSkill();
    bool IsCurrentSkillActive() const;
    void StartPassiveSkills() { Start(passiveSkills); }
    void StartCollisionSkills() { Start(collisionSkills); }
    void UpdateSkillsCooldown(float dTime);
    void UpdatePassiveSkills(float dTime) { Update(passiveSkills, dTime); }
    void UpdateCollisionSkills(float dTime) { Update(collisionSkills, dTime); }
    void HandleSkillsOnDeath();

    std::vector<Skill*> GetSkillsById(int32_t id) const;
    bool IsSkillOnDeath(const Skill& skill) const;
    bool IsImmobile() const;

    const CreatureDef* def;
    std::unique_ptr<com::quorvane::ai::state::BotFsmController> fsm;  // none if it couldn't be made
    ::Korvath::Model::Agents::CombatParams combatParams;
    SkillGroup skills;
    Skill* currentSkill = nullptr;
    SkillGroup skillsOnDeath;
    SkillGroup passiveSkills;
    SkillGroup collisionSkills;

private:
    void InitCombatParams(const ::Korvath::Game::Local::LevelParams* levelParams);
    static void Start(const SkillGroup& group);
    static void Update(const SkillGroup& group, float dTime);
};

}  // namespace Drund::Agents

namespace Korvath::Model::Agents {

// The hero's companion. It is in no list of the game.
class PetCreature : public Drund::Agents::AiCreature {
public:
    PetCreature(int32_t id, const CreatureDef& def, std::shared_ptr<PetParams> petParams);

    std::shared_ptr<PetParams> petParams;
};

}  // namespace Korvath::Model::Agents
