#pragma once

#include <optional>
#include <vector>

#include "battle/skills/PeriodicSkill.h"

namespace Drund::Skills {

// A run that strikes at its time stamps, faster or slower than its definition says.
class WeaponSkill : public ::Korvath::Model::Skills::PeriodicSkill {
public:
    static const ::Korvath::Model::CustomParams<WeaponSkill> PARAMS;

    WeaponSkill(const SkillDef& def, Creature& owner);

    void Start() override;
    void Update(float dTime) override;
    bool CanStart() const override;

    bool Reaches(const Creature& target) const;
    virtual bool HasAttacked() const;
    virtual void PerformAttack() = 0;
    virtual void OnUpdate() {}  // each frame of a run, after its attacks
    virtual void OnSpeedModified(float /*speedFactor*/) {}
    virtual DVector3 GetTargetPosition() const = 0;
    virtual int32_t GetDamage() const { return def.damage; }

    void ModifySpeed(float speedFactor) { ModifySpeed(speedFactor, 1 / speedFactor); }
    void ModifySpeed(float speedFactor, float durationModifier);

    bool OwnerIsHero() const { return ownerIsHero; }
    bool IsActionFrame() const { return isActionFrame; }              // an attack fired
    bool IsDeactivationFrame() const { return isDeactivationFrame; }  // the run ended
    float BaseSpeed() const { return baseSpeed; }
    // Seconds by which the frame that ended a run outlasted it; 0 after any other one, and after long ones.
    float Overrun() const { return overrun; }

protected:
    void CheckAndPerformAttacks();
    DVector3 TargetOrOwnPosition() const;
    // A blow on the target, if it stands in the scene.
    void HitTarget(int32_t value, bool canHeadstrike = false);
    void HitTargetWithin(float reach, int32_t value);

    bool ownerIsHero;  // or his pet: its missiles are on the hero's side
    std::vector<float> attackTimeStamps;
    int32_t nextAttackIndex = 0;
    bool isActionFrame = false;
    bool isDeactivationFrame = false;
    float overrun = 0;
    float baseSpeed = 1;
    std::optional<DVector3> lockedShotDir;
    std::optional<DVector3> aimDir;
};

}  // namespace Drund::Skills
