#pragma once

#include <vector>

#include "data/Enums.h"
#include "data/ProgressNames.h"

namespace Drund::Agents {
class Hero;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Model::Agents {

// Turns picked abilities into what they do to the hero of a stage.
class AbilityResolver {
public:
    using AbilityType = Model::Abilities::AbilityType;
    using Hero = Drund::Agents::Hero;
    using Applicator = void (*)(const Resources::AbilityResource& a, Hero& h);

    AbilityResolver();

    void ApplyAbilities(Hero& hero, const std::vector<AbilityType>& abilities) const;
    void ApplyAbility(Hero& hero, AbilityType ability) const;  // one that fails is told and leaves the others alone

    static Applicator FindApplicator(AbilityType ability);

private:
    Resources::ResourceManager* resManager;
};

}  // namespace Korvath::Model::Agents
