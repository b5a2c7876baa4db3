#pragma once

#include <string>

namespace Drund::Agents {
class Creature;
}

namespace Korvath::Model::Skills::Heroic {

// What both kinds of the hero's weapon have in common.
class IHeroSkill {
public:
    virtual ~IHeroSkill() = default;
    virtual const std::string& HitSfx() const = 0;  // in place of the victim's own sound; empty = none
    virtual void SetHitSfx(const std::string& value) = 0;
    virtual const std::string& HitVfx() const = 0;
    virtual void SetHitVfx(const std::string& value) = 0;
    virtual const std::string& AttackTypeName() const = 0;
    virtual void SetTrail(const std::string& trailName) = 0;
    virtual void PlaceOnHitEffects(Drund::Agents::Creature& victim) = 0;  // for hits that another skill made
};

}  // namespace Korvath::Model::Skills::Heroic
