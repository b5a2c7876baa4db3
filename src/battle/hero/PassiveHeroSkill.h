#pragma once

#include "battle/skills/PeriodicSkill.h"

namespace Drund::Agents {
class Hero;
}

namespace Korvath::Model::Skills::Heroic {

// A skill that works by itself and knows whether the hero moves.
class PassiveHeroSkill : public PeriodicSkill {
public:
    PassiveHeroSkill(const SkillDef& def, Creature& owner);

    virtual void OnStartMoving() {}
    virtual void OnStopMoving() {}

    virtual void UpdateMoving(bool moving);  // after each update

protected:
    Drund::Agents::Hero& hero;
    bool isMoving = false;
};

}  // namespace Korvath::Model::Skills::Heroic
