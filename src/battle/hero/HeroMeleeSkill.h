/*
 * Declares the close-range counterpart of the thrown weapon behind the common hero skill
 * interface. Damage done by the skill itself and hits handed over by another skill end in the same
 * PlaceOnHitEffects.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/hero/IHeroSkill.h"
#include "battle/skills/MeleeWeaponSkill.h"

namespace Drund::Agents {
class Hero;
}
namespace Korvath::Model::Agents::Missiles {
class MissileComponent;
}

namespace Korvath::Model::Skills::Heroic {

// The hero's blade.
class HeroMeleeSkill : public MeleeWeaponSkill, public IHeroSkill {
public:
    HeroMeleeSkill(const SkillDef& def, Creature& owner);
    ~HeroMeleeSkill() override;

    int32_t GetDamage() const override;
    void OnDamage(Creature& victim) override { PlaceOnHitEffects(victim); }

    const std::string& HitSfx() const override { return hitSfx; }
    void SetHitSfx(const std::string& value) override { hitSfx = value; }
    const std::string& HitVfx() const override { return hitVfx; }
    void SetHitVfx(const std::string& value) override { hitVfx = value; }
    const std::string& AttackTypeName() const override { return attackTypeName; }
    void SetTrail(const std::string& trailName) override;
    void PlaceOnHitEffects(Creature& victim) override;

    std::vector<std::shared_ptr<Agents::Missiles::MissileComponent>> onHitComponents;

private:
    // The base's owner, cast once in the constructor; an owner that is not a Hero makes that cast
    // throw.
    Drund::Agents::Hero& hero;
    // SetTrail is what writes attackTypeName, so the trail's name doubles as the attack type.
    std::string attackTypeName, hitSfx, hitVfx;
};

}  // namespace Korvath::Model::Skills::Heroic
