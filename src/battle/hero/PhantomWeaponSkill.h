/*
 * Declares the passive skill that keeps a limited number of blades in play and draws their damage
 * from the hero's weapon.
 */
#pragma once

#include <vector>

#include "battle/skills/MissileWeaponSkill.h"
#include "runtime/base/Signal.h"

namespace Drund::Agents {
class Hero;
}

namespace Korvath::Model::Skills::Heroic {

// A blade that the hero's hits call: it hovers, then flies at whoever is nearest.
class PhantomWeaponSkill : public MissileWeaponSkill {
public:
    static const CustomParams<PhantomWeaponSkill> PARAMS;

    PhantomWeaponSkill(const SkillDef& def, Creature& owner);

    void AddMaximumWeapons(int32_t n) { weaponsMax += n; }
    int32_t GetDamage() const override;
    MissileView* CreateMissile(DVector3 direction, bool isFrontShot) override;

private:
    void OnHeroHit();
    void OnStartMove(MissileView& view);

    float spawnChance = 0.3f;
    float weaponDamageMultiplier = 1.5f;
    int32_t weaponsMax = 1;
    // Not owned. OnHeroHit reads each entry at every hit, so a missile must stay alive while it is
    // listed, active or not.
    std::vector<Drund::Agents::Missile*> missiles;
    Drund::Agents::Hero& hero;
    // Its handler uses this object. Declared last, it is destroyed before the other members.
    Runtime::Subscription heroHits;
};

}  // namespace Korvath::Model::Skills::Heroic
