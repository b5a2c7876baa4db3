/*
 * Gives creatures effects that last for a time: damage in ticks, slowing, standstill, immunity,
 * pushes and the hero's answer to a dodge. Each type hands its timing to TemporalEffect and
 * overrides the hooks it needs for being placed, triggered, updated, merged or removed. Clone lets
 * one effect serve as a pattern for many creatures. It builds a new object from the values that
 * define the effect, so a visual held by the old one stays behind; KnockbackEffect copies itself
 * whole instead.
 */
#pragma once

#include "battle/DVector3.h"
#include "battle/damage/DamageElement.h"
#include "battle/effects/Effects.h"
#include "common/ObjectPool.h"

namespace Client::Engine {
class HeroBehaviour;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
}

// What can befall a creature for a while.
namespace Korvath::Model::Effects {

// The same damage with each tick.
class DotEffect : public TemporalEffect {
public:
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    void Trigger(View& view) override;
    // The derived class has to supply the count, because the base is handed only a period and a
    // duration, and not every effect that ticks has an end to count towards.
    virtual int32_t GetTickCount() const = 0;

    const int32_t totalDamage;  // of one tick

protected:
    DotEffect(Damage::DamageElement element, const char* vfxName, int32_t totalDamage, float period, float duration);
    // A tick's share of the bonus is added before the factor.
    static int32_t DamageOfTick(int32_t rawDamage, int32_t damageBonus, float damageModifier, int32_t tickCount);

private:
    Damage::DamageElement element;
    // Only the pointer is kept, so the text has to outlive the effect. A string literal does.
    const char* vfxName;
    Utils::Borrowed vfx;
};

class BurnEffect : public DotEffect {
public:
    static constexpr const char* Name = "Burn";
    // Seven periods of 0.3 end at 2.1, and the extra 0.01 leaves room for the seventh tick despite
    // rounding in the added frame times. An eighth would need 2.4. Whoever changes one of these
    // must check TickCount too.
    static constexpr float Period = 0.3f, Duration = 2.11f;
    static constexpr int32_t TickCount = 7;

    // Takes the finished damage of one tick. Clone goes through here with totalDamage, so the
    // bonus and the factor are not applied a second time.
    explicit BurnEffect(int32_t totalDamage);
    BurnEffect(int32_t damage, int32_t damageBonus, float damageModifier);
    int32_t GetTickCount() const override { return TickCount; }
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<BurnEffect>(totalDamage); }
};

// Lasts until its creature's end.
class PoisonEffect : public DotEffect {
public:
    static constexpr const char* Name = "Poison";
    static constexpr float Period = 1;
    // With no Duration here, a tick count cannot follow from one. This fixed ten is what
    // GetTickCount answers instead, however long the poison really lasts.
    static constexpr int32_t NominalTickCount = 10;

    explicit PoisonEffect(int32_t totalDamage);
    PoisonEffect(int32_t damage, int32_t damageBonus, float damageModifier);
    int32_t GetTickCount() const override { return NominalTickCount; }
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<PoisonEffect>(totalDamage); }
};

// Slows. Whoever is no boss stands still besides, until a hit breaks the ice.
class FreezeEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "Freeze";
    static constexpr float SlowFactor = 0.5f;

    // Period and duration are the same number, so the effect has no shorter rhythm within its
    // life.
    explicit FreezeEffect(float duration) : TemporalEffect(duration, duration) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    void Merge(View& view, const TemporalEffect& other) override;
    std::string GetName() const override { return Name; }
    // SlowFactor is a constant of the class, so the time is all that a clone must be given.
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<FreezeEffect>(expireTime); }
};

class ImmunityEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "Immunity";

    explicit ImmunityEffect(float duration) : TemporalEffect(duration, duration) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    std::string GetName() const override { return Name; }
    // Passes on the time alone. The clone begins with an empty vfx and never shares the visual of
    // the effect it came from.
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<ImmunityEffect>(expireTime); }

private:
    Utils::Borrowed vfx;
};

// A push in ten steps.
class KnockbackEffect : public TemporalEffect {
public:
    using DVector3 = ::Engine::Physics::DVector3;
    static constexpr const char* Name = "Knockback";
    // 0.15 / 0.015 gives the ten steps. Since direction holds the share of one step, changing
    // either number alone also changes how far the push reaches.
    static constexpr float Period = 0.015f, Duration = 0.15f;

    explicit KnockbackEffect(const DVector3& push);
    void Trigger(View& view) override;
    std::string GetName() const override { return Name; }
    // Copies the object because the constructor expects a whole push, while direction holds only a
    // step of it. Handing direction to that constructor would treat one step as the full push.
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<KnockbackEffect>(*this); }

    DVector3 direction;  // of one step
};

// Nothing touches whoever leaps.
class LeapEvasionEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "LeapEvasion";

    explicit LeapEvasionEffect(float duration) : TemporalEffect(duration, duration) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<LeapEvasionEffect>(expireTime); }
};

// Immune again and again. A second one changes nothing.
class PeriodicImmunityEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "PeriodicImmunity";
    static constexpr float DefaultImmunityDuration = 2;

    explicit PeriodicImmunityEffect(float period, float immunityDuration = DefaultImmunityDuration);
    void Trigger(View& view) override;
    // The empty body drops the newcomer's values, even if its immunity would last longer or come
    // more often.
    void Merge(View&, const TemporalEffect&) override {}
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override {
        return std::make_shared<PeriodicImmunityEffect>(period, immunityDuration);
    }

    float immunityDuration;
};

// The hero answers a dodged hit with a wave, at most once in a while.
class ShockWaveOnDodgeEffect : public TemporalEffect {
public:
    using HeroView = ::Client::Engine::HeroBehaviour;
    static constexpr const char* Name = "ShockWaveOnDodge";

    // Endless fills both base times, so the pause between waves cannot come from the base's
    // period. It has its own pair of fields, nextWavePeriod and nextWaveTimeout.
    explicit ShockWaveOnDodgeEffect(float period) : TemporalEffect(Endless, Endless), nextWavePeriod(period) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    void AfterUpdate(View& view, float dTime) override;
    void OnDodge(HeroView& view, const Damage::DamageInstance& instance);
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override {
        // Only the period is passed on. The clone's nextWaveTimeout starts at 0, whatever was left
        // of the original's.
        return std::make_shared<ShockWaveOnDodgeEffect>(nextWavePeriod);
    }

    float nextWavePeriod;
    float nextWaveTimeout = 0;
};

class SlowdownEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "Slowdown";

    SlowdownEffect(float duration, float slowFactor) : TemporalEffect(duration, duration), slowFactor(slowFactor) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override {
        // Unlike FreezeEffect, the factor belongs to the single effect, so the clone needs it
        // along with the time.
        return std::make_shared<SlowdownEffect>(expireTime, slowFactor);
    }

    float slowFactor;
};

class StunEffect : public TemporalEffect {
public:
    static constexpr const char* Name = "Stun";

    explicit StunEffect(float duration) : TemporalEffect(duration, duration) {}
    void OnPlaced(View& view) override;
    void OnRemoved(View& view) override;
    std::string GetName() const override { return Name; }
    std::shared_ptr<TemporalEffect> Clone() const override { return std::make_shared<StunEffect>(expireTime); }

private:
    Utils::Borrowed vfx;
};

}  // namespace Korvath::Model::Effects
