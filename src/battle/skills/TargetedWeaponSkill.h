#pragma once

#include "battle/skills/WeaponSkill.h"
#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

namespace Korvath::Model::Skills {

// Attacks a place: where its target stood when the run began or, if the aim follows it, stands at the last attack.
class TargetedWeaponSkill : public Drund::Skills::WeaponSkill {
public:
    static const CustomParams<TargetedWeaponSkill> PARAMS;

    TargetedWeaponSkill(const SkillDef& def, Creature& owner);

    void Start() override;
    void Halt() override;
    void PerformAttack() override { DisposeAim(); }
    void OnUpdate() override;
    DVector3 GetTargetPosition() const override;

    virtual void UpdateAim();
    virtual void DrawAimToTarget();     // a line for each shot
    virtual bool PassesBlocks() const;  // what it attacks with, and so the aim line

    int32_t bounces = 0;  // of missiles and of the aim line
    bool pierce = false;

protected:
    // The attacked place. One that isn't known becomes the target's; none without a target.
    const std::optional<DVector3>& AttackedPosition();
    // From the owner to the next wall, and on for each bounce. The missile starts at the muzzle, given from the owner:
    // what stands before that doesn't stop it. The line of one that flies back begins there.
    void DrawAim(Runtime::Vector3 direction, Runtime::Vector3 muzzle = {});
    void DisposeAim() { DisposeAim(0); }

    std::optional<DVector3> targetPos;
    float obstacleCollisionDamageFactor = 0.5f;
    bool drawAim = false;

private:
    void RedrawAim();
    void DisposeAim(size_t kept);

    std::vector<Runtime::Ref<Runtime::SceneObject>> aimObjects;
    size_t linesDrawn = 0;
};

}  // namespace Korvath::Model::Skills
