/*
 * Builds the hero's throws out of the upgrades switched on in the skill's public fields.
 * ShootMissile sends the base throw, then the side and back missiles, and arms one repeat, which
 * Update fires a fixed delay after the attack's first time stamp. CreateMissile dresses each
 * missile with visuals, damage factors and components.
 */
#include "battle/hero/HeroWeaponSkill.h"

#include "battle/Hero.h"
#include "battle/Missile.h"
#include "battle/missiles/MissileComponents.h"
#include "data/HeroParams.h"
#include "runtime/scene/SceneObject.h"
#include "scene/animation/MissileTrailKeeper.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Model::Skills::Heroic {

using Agents::Missiles::ChainBolt;
using Agents::Missiles::EffectPlacer;
using Agents::Missiles::Knockback;
using Agents::Missiles::Ricochet;

int32_t GetHeroDamage(const Drund::Agents::Hero& hero) { return hero.heroParams->GetTotalDamage(hero.hp.GetRate()); }

HeroWeaponSkill::HeroWeaponSkill(const SkillDef& def, Creature& owner)
    : MissileWeaponSkill(def, owner),
      hero(dynamic_cast<Drund::Agents::Hero&>(owner)),
      effectPlacer(std::make_shared<EffectPlacer>(hero.actionsOnHit, hero.effectsOnHit)),
      knockback(std::make_shared<Knockback>()) {
    ModifySpeed(hero.heroParams->GetAttackSpeed());
}

HeroWeaponSkill::~HeroWeaponSkill() = default;

void HeroWeaponSkill::OnSpeedModified(float) {
    // The repeat comes at a fixed delay whatever the speed, so the attack grows by that same delay
    // to leave room for it.
    if (multishot) totalTime += MultishotDelay;
}

void HeroWeaponSkill::Update(float dTime) {
    MissileWeaponSkill::Update(dTime);
    if (!multishot || multishotDone || attackTimeStamps.empty()) return;
    const float repeat = attackTimeStamps.front() + MultishotDelay;
    // Lets through just the update whose step crosses the repeat time. With a stamp of 0.2 the
    // repeat is due at 0.335: a step of 0.02 ending at 0.34 fires, because the step before ended
    // at 0.32.
    if (curTime < repeat || repeat <= curTime - dTime) return;
    AddFrontShot();
    multishotDone = true;
}

void HeroWeaponSkill::ShootMissile(DVector3 direction) {
    MissileWeaponSkill::ShootMissile(direction);
    multishotDone = false;
    if (sideShots) {
        CreateMissileAtAngle(-90);
        CreateMissileAtAngle(90);
    }
    if (backShot) CreateMissileAtAngle(180);
}

void HeroWeaponSkill::AddFrontShot() {
    if (!frontShot) return MissileWeaponSkill::AddFrontShot();
    const DVector3 ahead(vec3dir.x, vec3dir.y, vec3dir.z);
    // For a level direction of length 1 the pair starts 0.6 apart, both moved 0.3 ahead.
    ShiftAside(CreateMissile(ahead, true), 0.3f);
    ShiftAside(CreateMissile(ahead, true), -0.3f);
}

void HeroWeaponSkill::ShiftAside(MissileView* missile, float side) const {
    if (!missile) return;
    const Runtime::Vector3 aside = Runtime::Rotation::euler(0, -90, 0) * vec3dir;
    const Runtime::Vector3 by = vec3dir * 0.3f + aside * side;
    missile->object().setPosition(missile->object().position() + by.withY(0));
}

HeroWeaponSkill::MissileView* HeroWeaponSkill::CreateMissile(DVector3 direction, bool isFrontShot) {
    MissileView* view = MissileWeaponSkill::CreateMissile(direction, isFrontShot);
    if (!view) return nullptr;
    if (!hitVfx.empty()) view->SetHitVfx(hitVfx);
    if (auto* trails = view->object().get<Animation::MissileTrailKeeper>()) {
        if (trailName.empty())
            trails->SelectDefaultTrail();
        else
            trails->SelectTrail(trailName);
    }
    Drund::Agents::Missile& missile = *view->missile;
    // The factors multiply: with both upgrades a damageFactor of 1 ends as 0.75 * 0.9 = 0.675.
    if (frontShot) missile.damageFactor *= FrontShotFactor;
    if (multishot) missile.damageFactor *= MultishotFactor;
    if (isFrontShot && ricochets > 0) missile.components.Add(Ricochet::Name, std::make_shared<Ricochet>(ricochets));
    if (chainBoltDamage >= 1) missile.components.Add(ChainBolt::Name, std::make_shared<ChainBolt>(chainBoltDamage));
    // These two objects are shared by the skill's missiles, so they must hold no state that
    // belongs to a single one. Ricochet and ChainBolt above are made anew for each missile.
    missile.components.Add(Knockback::Name, knockback);
    missile.components.Add(EffectPlacer::Name, effectPlacer);
    return view;
}

}  // namespace Korvath::Model::Skills::Heroic

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::HeroWeaponSkill>;
