/*
 * Drives a charge that grows while the hero moves and is spent when he stops. While the skill is
 * active, Update runs it and no charge is built.
 */
#include "battle/hero/ChargingPassiveHeroSkill.h"

#include "battle/skills/SkillDef.h"
#include "runtime/base/Time.h"

namespace Korvath::Model::Skills::Heroic {

const CustomParams<ChargingPassiveHeroSkill> ChargingPassiveHeroSkill::PARAMS{
    {"chargeTime", &ChargingPassiveHeroSkill::chargeTime}};

ChargingPassiveHeroSkill::ChargingPassiveHeroSkill(const SkillDef& def, Creature& owner)
    : PassiveHeroSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
}

void ChargingPassiveHeroSkill::Update(float dTime) {
    if (active) {
        PassiveHeroSkill::Update(dTime);
        OnUpdate();
    } else if (isMoving) {
        Charge(dTime);
    }
}

void ChargingPassiveHeroSkill::Charge(float dTime) {
    const float now = Runtime::Time::gameTime();
    const bool charges = CanCharge();
    if (charges)
        chargeFadeTime = NO_FADE;
    else if (chargeFadeTime == NO_FADE)
        chargeFadeTime = now + ChargeFadeDelay;
    // A short lapse is forgiven: if CanCharge first fails at 10.00, the charge is lost only after
    // 10.05, and until then its time runs on. While the lapse lasts, OnChargeFaded is called on
    // every further update.
    if (!charges && now > chargeFadeTime) {
        charged = false;
        curChargeTime = 0;
        return OnChargeFaded();
    }
    if (charged) return;
    curChargeTime += dTime;
    if (curChargeTime <= chargeTime) return;
    charged = true;
    OnCharged();
}

void ChargingPassiveHeroSkill::OnStopMoving() {
    curChargeTime = 0;
    if (!charged) return;
    if (CanCharge()) Start();
    // Cleared only after Start, which therefore still sees the skill charged. If nothing became
    // active, the signs of the charge are taken away.
    charged = false;
    if (!active) OnChargeFaded();
}

void ChargingPassiveHeroSkill::SetChargedStatus(bool value) {
    charged = value;
    if (!charged) curChargeTime = 0;
    if (active) return;
    if (charged)
        OnCharged();
    else
        OnChargeFaded();
}

}  // namespace Korvath::Model::Skills::Heroic
