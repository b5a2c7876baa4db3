/*
 * Base of the amulet attacks: it keeps the charge and reads the damage factor, while a derived
 * class supplies Execute and, if the attack lasts, Update. Callers fire it through Start, as
 * Execute itself checks no charge.
 */
#pragma once

#include <utility>

#include "battle/CustomParams.h"
#include "battle/ParamValue.h"
#include "battle/skills/SkillDef.h"

namespace Drund::Agents {
class Hero;
}

namespace Korvath::Model::Skills::Heroic::Active {

// The amulet's attack. Fights charge it, the player fires it.
class ActiveSkill {
public:
    using ByName = ActiveSkillByName;
    using Hero = Drund::Agents::Hero;

    static const CustomParams<ActiveSkill> PARAMS;

    ActiveSkill(const ActiveSkillDef& def, Hero& owner);
    virtual ~ActiveSkill() = default;

    virtual void Update(float /*dTime*/) {}
    virtual void Execute() = 0;

    void Start();  // only when charged, and with a target
    int32_t GetDamage() const;
    int32_t GetCharge() const { return charge.value; }
    void IncreaseCharge() { charge.Change(1); }
    void SetCharge(int32_t value) { charge.ChangeTo(value, true); }
    bool IsCharged() const { return charge.IsFull(); }
    void SetOnChangedEvent(Runtime::Action<int32_t> callback) { charge.ChangedEvent.add(std::move(callback)); }

    // Held by reference, as is the owner, so both must outlive the skill.
    const ActiveSkillDef& def;
    float damageModifier = 1;

protected:
    Hero& owner;
    Common::ParamValue charge;
};

}  // namespace Korvath::Model::Skills::Heroic::Active
