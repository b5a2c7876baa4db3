#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/DVector3.h"

namespace Drund {
class Agent;
}
namespace Drund::Agents {
class Creature;
}

namespace Drund::Skills {

struct SkillDef;

// What a creature can do. Its owner's view drives it with the frame's time; it has no clock of its own.
class CreatureSkill {
public:
    virtual ~CreatureSkill() = default;

    virtual const SkillDef& Def() const = 0;
    virtual void Start() = 0;
    virtual void Update(float dTime) = 0;
    virtual void UpdateCooldown(float dTime) = 0;
    virtual void SetOnCooldown() = 0;
    virtual void SetParamModifier(float modifier) = 0;
    virtual void SetTriggerAgent(Agent* agent) = 0;  // acts there in place of its owner
    virtual void SetRange(float value) = 0;
    virtual void Halt() = 0;
    virtual bool IsActive() const = 0;
    virtual bool CanStart() const = 0;
    virtual uint8_t AnimationTypeId() const = 0;
    virtual float Range() const = 0;
    virtual float SqrRange() const = 0;
};

}  // namespace Drund::Skills

namespace Korvath::Model::Skills {

// A run of some length, then a cooldown. A repeatable one begins anew as long as its owner lives.
class PeriodicSkill : public Drund::Skills::CreatureSkill {
public:
    using SkillDef = Drund::Skills::SkillDef;
    using Creature = Drund::Agents::Creature;
    using DVector3 = ::Engine::Physics::DVector3;

    PeriodicSkill(const SkillDef& def, Creature& owner);

    const SkillDef& Def() const override { return def; }
    void Start() override;
    void Update(float dTime) override;
    void UpdateCooldown(float dTime) override;
    void SetOnCooldown() override;
    void SetParamModifier(float modifier) override { paramModifier = modifier; }
    void SetTriggerAgent(Drund::Agent* agent) override { triggerAgent = agent; }
    void SetRange(float value) override;
    void Halt() override;
    bool IsActive() const override { return active; }
    bool CanStart() const override;
    uint8_t AnimationTypeId() const override;
    float Range() const override { return range; }
    float SqrRange() const override { return sqrRange; }

    bool HasCooldown() const { return cooldownTime > 0; }

protected:
    const SkillDef& def;
    Creature& owner;
    Drund::Agent* triggerAgent = nullptr;
    float curTime = 0;
    float totalTime;
    float cooldownTime = 0;
    float paramModifier = 1;
    bool active = false;
    float sqrRange;
    float range;
};

}  // namespace Korvath::Model::Skills

namespace Drund::Skills {

// A run that strikes at its time stamps, faster or slower than its definition says.
class WeaponSkill : public ::Korvath::Model::Skills::PeriodicSkill {
public:
    WeaponSkill(const SkillDef& def, Creature& owner);

    void Start() override;
    void Update(float dTime) override;
    bool CanStart() const override;

    virtual bool HasAttacked() const;
    virtual void PerformAttack() = 0;
    virtual void OnUpdate() {}  // each frame of a run, after its attacks
    virtual void OnSpeedModified(float) {}
    virtual std::optional<DVector3> GetTargetPosition() = 0;  // none without a target
    virtual int32_t GetDamage() const;

    void ModifySpeed(float speedFactor) { ModifySpeed(speedFactor, 1 / speedFactor); }
    void ModifySpeed(float speedFactor, float durationModifier);

    bool OwnerIsHero() const { return ownerIsHero; }
    bool IsActionFrame() const { return isActionFrame; }
    bool IsDeactivationFrame() const { return isDeactivationFrame; }
    float BaseSpeed() const { return baseSpeed; }

protected:
    void CheckAndPerformAttacks();

    bool ownerIsHero;  // its missiles are on the hero's side
    std::vector<float> attackTimeStamps;
    int32_t nextAttackIndex = 0;
    bool isActionFrame = false;
    bool isDeactivationFrame = false;
    float baseSpeed;
    std::optional<DVector3> lockedShotDir;
    std::optional<DVector3> aimDir;
};

}  // namespace Drund::Skills
