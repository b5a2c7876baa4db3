#pragma once

#include <memory>
#include <string>

#include "battle/hero/IHeroSkill.h"
#include "battle/skills/MissileWeaponSkill.h"

namespace Drund::Agents {
class Hero;
}
namespace Korvath::Model::Agents::Missiles {
class EffectPlacer;
class Knockback;
}  // namespace Korvath::Model::Agents::Missiles

namespace Korvath::Model::Skills::Heroic {

// A blow's raw damage: with rage the more, the fewer hit points the hero has left.
int32_t GetHeroDamage(const Drund::Agents::Hero& hero);

// The hero's thrown weapon. What he learns during a run changes what one throw lets fly.
class HeroWeaponSkill : public MissileWeaponSkill, public IHeroSkill {
public:
    static constexpr float MultishotDelay = 0.135f;  // until the repeat, whatever the weapon's speed
    static constexpr float MultishotFactor = 0.9f;
    static constexpr float FrontShotFactor = 0.75f;

    HeroWeaponSkill(const SkillDef& def, Creature& owner);
    ~HeroWeaponSkill() override;

    void Update(float dTime) override;
    void OnSpeedModified(float speedFactor) override;
    int32_t GetDamage() const override { return GetHeroDamage(hero); }
    void ShootMissile(DVector3 direction) override;
    void AddFrontShot() override;
    MissileView* CreateMissile(DVector3 direction, bool isFrontShot) override;

    const std::string& HitSfx() const override { return hitSfx; }
    void SetHitSfx(const std::string& value) override { hitSfx = value; }
    const std::string& HitVfx() const override { return hitVfx; }
    void SetHitVfx(const std::string& value) override { hitVfx = value; }
    const std::string& AttackTypeName() const override { return attackTypeName; }
    void SetTrail(const std::string& name) override { trailName = name; }
    void PlaceOnHitEffects(Creature&) override {}  // its missiles do

    bool sideShots = false;
    bool frontShot = false;
    bool backShot = false;
    bool multishot = false;
    int32_t ricochets = 0;
    int32_t chainBoltDamage = 0;

private:
    void ShiftAside(MissileView* missile, float side) const;

    Drund::Agents::Hero& hero;
    std::string hitSfx, hitVfx, attackTypeName, trailName;
    bool multishotDone = true;                                     // nothing to repeat before the first throw
    std::shared_ptr<Agents::Missiles::EffectPlacer> effectPlacer;  // these two serve all its missiles
    std::shared_ptr<Agents::Missiles::Knockback> knockback;
};

}  // namespace Korvath::Model::Skills::Heroic
