/*
 * A charged leap at an enemy out of the weapon's reach, built on the base's charging and stopping.
 * It overrides the stop so that it counts only after a short rest, and reports itself active
 * during that rest. Upgrades change it through the Add methods and the shock wave flag, which take
 * effect at the next landing.
 */
#pragma once

#include <limits>

#include "battle/hero/ChargingPassiveHeroSkill.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine {
class CreatureBehaviour;
}

namespace Korvath::Model::Skills::Heroic {

// Whoever ran toward an enemy for long enough leaps upon him when he lets go.
class HeroLeapSkill : public ChargingPassiveHeroSkill {
public:
    static constexpr float ImmunityCooldown = 3.0f;
    static constexpr float JumpDuration = 0.5f;
    static constexpr float KnockbackRange = 2.4f;
    static constexpr float KnockbackPower = 1.5f;
    // Compared with squared distances: 1.44 is 1.2 squared, a fifth more reach.
    static constexpr float SqrMainTargetRangeAdjust = 1.44f;
    static constexpr float ApproachFactor = 0.75f;

    HeroLeapSkill(const SkillDef& def, Creature& owner);

    void Start() override;
    void Update(float dTime) override;
    void Halt() override;
    void OnStopMoving() override;
    void UpdateMoving(bool moving) override;
    bool IsActive() const override;

    void AddImmunityDuration(float seconds) { immunityDuration += seconds; }
    void AddStunDuration(float seconds) { stunDuration += seconds; }
    // Added to a factor that starts at 1: two upgrades of 0.25 give 1.5 times the damage.
    void AddLeapDamageModifier(float value) { leapDamageModifier += value; }

    bool shockWave = false;

protected:
    // Nothing to do per update, since a tween moves the hero.
    void OnUpdate() override {}
    bool CanCharge() override;
    void OnCharged() override { ShowMarker(); }
    void OnChargeFaded() override;

private:
    using View = ::Client::Engine::CreatureBehaviour;
    using Vector3 = Runtime::Vector3;

    View* GetTarget() const;
    Vector3 GetTargetPosition(View& leapTarget) const;
    void ShowMarker() const;
    void EnterLeap(Vector3 landing);
    void LeaveLeap();
    void Strike();
    void DamageMainTarget(int32_t damage);
    void DamageArea(int32_t damage);
    void KnockOthersBack() const;
    void StunTarget() const;
    void PlayStrikeSound() const;
    void AddLandingEffects();
    float WeaponReach(const Creature& creature) const;

    // True from take-off until LeaveLeap; controls and obstacle avoidance are off for just as
    // long.
    bool isLeaping = false;
    float restTime = std::numeric_limits<float>::infinity();  // when he will have stood long enough
    // Chosen at Start and kept for the whole flight, even if the hero's own target changes
    // meanwhile.
    Runtime::Ref<View> target;
    // Zero, so the first landing need not wait for the cooldown.
    float nextImmunityTime = 0;
    float immunityDuration = 0;
    float evasionDuration = 0.3f;
    float stunDuration = 0;
    float leapDamageModifier = 1;
};

}  // namespace Korvath::Model::Skills::Heroic
