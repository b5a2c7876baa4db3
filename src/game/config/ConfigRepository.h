#pragma once

#include <memory>

#include "battle/skills/SkillDef.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Game::Config {

// The definitions that the battle builds its agents from, by id.
class ConfigRepository {
public:
    using SkillDef = Drund::Skills::SkillDef;
    using ActiveSkillDef = Model::Skills::Heroic::Active::ActiveSkillDef;

    // Null for an unknown id, with an error in the console.
    const SkillDef* GetSkillDef(int32_t id) const;
    const ActiveSkillDef* GetActiveSkillDef(int32_t id) const;

    // A weapon skill's definition; an id that is there already is an error.
    void AddSkillDef(std::shared_ptr<const SkillDef> def);
    void AddActiveSkillDef(std::shared_ptr<const ActiveSkillDef> def);

    // Before the definitions are loaded nobody needs to ask for one.
    bool empty() const { return skills.empty() && activeSkills.empty(); }

private:
    Runtime::OrderedMap<int32_t, std::shared_ptr<const SkillDef>> skills;
    Runtime::OrderedMap<int32_t, std::shared_ptr<const ActiveSkillDef>> activeSkills;
};

}  // namespace Korvath::Game::Config
