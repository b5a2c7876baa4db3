/*
 * The base of skills that are charged by movement: a derived class says when charging is possible
 * and reacts to the charge being reached or lost, while the timing stays private here.
 */
#pragma once

#include <limits>

#include "battle/CustomParams.h"
#include "battle/hero/PassiveHeroSkill.h"

namespace Korvath::Model::Skills::Heroic {

// Charges while the hero moves and fires when he stops.
class ChargingPassiveHeroSkill : public PassiveHeroSkill {
public:
    static const CustomParams<ChargingPassiveHeroSkill> PARAMS;
    static constexpr float ChargeFadeDelay = 0.05f;

    ChargingPassiveHeroSkill(const SkillDef& def, Creature& owner);

    void Update(float dTime) override;
    void OnStopMoving() override;
    void SetChargedStatus(bool value);

protected:
    virtual void OnUpdate() = 0;
    // Asked on each charging update and again at the stop, so it should be cheap.
    virtual bool CanCharge() { return true; }
    virtual void OnCharged() {}
    virtual void OnChargeFaded() {}

    bool charged = false;

private:
    void Charge(float dTime);

    static constexpr float NO_FADE = std::numeric_limits<float>::max();
    float chargeTime = 0.8f;
    float curChargeTime = 0;
    // NO_FADE means that no lapse is running.
    float chargeFadeTime = NO_FADE;
};

}  // namespace Korvath::Model::Skills::Heroic
