/*
 * Declares the common base of the weapon features and the features themselves. The base holds the
 * definition, the owner, the weapon and the value chosen by rarity, and offers two subscriptions
 * that lead to the virtual BeforeHit and AfterDamage. A feature overrides the handlers it needs
 * and asks for the matching subscription in Start; an override without it is not called.
 * Thresholds and limits come from the definition's custom parameters, with defaults given here.
 */
#pragma once

#include "battle/DVector3.h"
#include "battle/hero/IWeaponFeature.h"
#include "battle/skills/SkillDef.h"
#include "data/Enums.h"
#include "protocol/EnumsNames.h"
#include "runtime/base/Signal.h"

namespace Drund::Agents {
class Creature;
}
namespace Drund::Skills {
class CreatureSkill;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
struct DamageModifiers;
}  // namespace Korvath::Model::Damage

// What weapons of EPIC grade and better do besides. Most look at each hit before it is resolved.
namespace Korvath::Model::Skills::Heroic::Features {

// Handlers and Start, Stop and Update do nothing by default, so a feature overrides just what it
// uses.
class WeaponFeature : public IWeaponFeature {
public:
    using Creature = Drund::Agents::Creature;
    using DamageInstance = Damage::DamageInstance;
    using DamageModifiers = Damage::DamageModifiers;

    WeaponFeature(const WeaponFeatureDef& def, Drund::Skills::CreatureSkill& relatedWeapon, Creature& owner,
                  ::Korvath::Common::ResourceRarity rarity);

    const WeaponFeatureDef& Def() const { return def; }
    void Start() override {}
    void Stop() override {}
    void Update(float) override {}

protected:
    // Usable in the member initialisers of derived classes, because the base and its def are ready
    // before them. The second argument is the default for an absent key.
    float Param(std::string_view key, float missing) const;
    void ListenToHits();     // calls BeforeHit
    void ListenToDamages();  // calls AfterDamage
    virtual void BeforeHit(Creature&, const DamageInstance&, DamageModifiers&) {}
    virtual void AfterDamage(const DamageInstance&) {}
    // Answers and also stores the current position, so asking has an effect on the next answer.
    bool StandsStill();  // since it was asked last
    // The run has that ability from now on, without a pick.
    static void Grant(Abilities::AbilityType ability);

    // These three are references: the definition, the owner and the weapon must outlive the
    // feature.
    const WeaponFeatureDef& def;
    Creature& owner;
    Drund::Skills::CreatureSkill& relatedWeapon;
    // Its meaning depends on the feature: a bonus, a number of hits, a share of hit points or a
    // chance.
    float featureValue;
    ::Engine::Physics::DVector3 lastPos;

private:
    Runtime::Subscription hits, damages;
};

// More damage with every hit from the same place.
class AttackDamageWhileStationaryFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override;

protected:
    void BeforeHit(Creature&, const DamageInstance&, DamageModifiers& dm) override;
    void AfterDamage(const DamageInstance&) override;

private:
    float maxBonusValue = Param("maxBonusValue", 0.5f);
    // What the next hit gets if the owner has not moved; it stays between 0 and maxBonusValue when
    // the configured values are not negative.
    float currentBonusValue = 0;
};

// Attack speed that comes and goes.
class AttackSpeedFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    // Takes back a bonus still in force, so that it does not stay with the hero after the feature
    // stops.
    void Stop() override { SetActive(false); }

protected:
    void SetActive(bool active);

private:
    bool isActive = false;
};

// Faster attacks while the owner's hit points are at or below a share of the full amount, half by
// default.
class AttackSpeedOnLowHpFeature : public AttackSpeedFeature {
public:
    using AttackSpeedFeature::AttackSpeedFeature;
    void Update(float dTime) override;

private:
    float hpTriggerThreshold = Param("hpTriggerThreshold", 0.5f);
};

// Faster attacks once the owner has stood in one place long enough; the first step ends them.
class AttackSpeedWhileStationaryFeature : public AttackSpeedFeature {
public:
    using AttackSpeedFeature::AttackSpeedFeature;
    void Update(float dTime) override;

private:
    float stationaryTimeRequired = Param("stationaryTimeRequired", 3);
    // Must stay below stationaryTimeRequired: members are initialised in the order of declaration,
    // and this one copies it.
    float timeToActivate = stationaryTimeRequired;
};

// Every n-th hit is critical.
class CritChanceFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override;

protected:
    void BeforeHit(Creature&, const DamageInstance&, DamageModifiers& dm) override;
    void AfterDamage(const DamageInstance& instance) override;

private:
    // Physical hits left until the critical one, which falls due at 1. Start sets it from
    // featureValue.
    int32_t hitsToCrit = 0;
};

// Stronger critical hits on targets that still have at least the threshold share of hit points. It
// does not make a hit critical.
class CritDamageFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override { ListenToHits(); }

protected:
    void BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) override;

private:
    float hpTriggerThreshold = Param("hpTriggerThreshold", 0.5f);
};

// More damage to targets that are still healthy enough; the rarity moves the threshold, not the
// bonus.
class DamageBonusFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override { ListenToHits(); }

protected:
    void BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) override;

private:
    float bonusValue = Param("bonusValue", 0.5f);
};

// A chance of a headshot on weakened targets, by default those at 30 percent of their hit points
// or fewer.
class HeadshotFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override;

protected:
    void BeforeHit(Creature& target, const DamageInstance&, DamageModifiers& dm) override;

private:
    float hpTriggerThreshold = Param("hpTriggerThreshold", 0.3f);
};

// Gives the run the piercing ability and holds a damage factor for the way back: a featureValue of
// 0.5 makes it 1.5.
class PierceFeature : public WeaponFeature {
public:
    using WeaponFeature::WeaponFeature;
    void Start() override { Grant(Abilities::AbilityType::Pierce); }
    float GetDamageFactorOnReturn() const { return 1 + featureValue; }
};

}  // namespace Korvath::Model::Skills::Heroic::Features
