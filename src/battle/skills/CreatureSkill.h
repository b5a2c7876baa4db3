#pragma once

#include <cstdint>

#include "battle/ClassesByName.h"

namespace Drund {
class Agent;
}

namespace Drund::Skills {

// What a creature can do. Its owner's view drives it with the frame's time; it has no clock of its own.
class CreatureSkill {
public:
    using ByName = SkillByName;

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
