#pragma once

#include <memory>
#include <vector>

#include "battle/CombatParams.h"
#include "battle/Creature.h"

namespace com::quorvane::ai::state {
class BotFsmController;
}
namespace Drund::Skills {
class CreatureSkill;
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
    void SetSkillsOnDeath(SkillGroup value);
    void SetPassiveSkills(SkillGroup value);
    void SetCollisionSkills(SkillGroup value);

    void SelectSkill(int32_t index);
    void UpdateSkillCooldowns(float dTime);
    void StartPassiveSkills();
    void UpdatePassiveSkills(float dTime);
    void StartCollisionSkills();
    void UpdateCollisionSkills(float dTime);
    void HandleSkillsOnDeath();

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
