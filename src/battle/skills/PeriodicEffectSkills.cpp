/*
 * Skills that do something to their owner when a run starts: switch an effect on for a while, or
 * heal once. PeriodicSkill drives them through Start, Update and Halt, and the effect classes put
 * their own part into the virtual ToggleEffect. Since a repeatable skill restarts from within
 * Halt, an effect still on goes off and on again between runs.
 */
#include "battle/Creature.h"
#include "battle/skills/PeriodicSkill.h"
#include "data/Enums.h"
#include "scene/CreatureBehaviour.h"

namespace Korvath::Model::Skills {

using Game::Scene::Effects::CreatureEffectType;

// Something that is on for the first seconds of every run.
class PeriodicEffectSkill : public PeriodicSkill {
public:
    static const CustomParams<PeriodicEffectSkill> PARAMS;

    PeriodicEffectSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void Start() override {
        PeriodicSkill::Start();
        // A run that is too short has already halted inside the base call. An effect switched on
        // then would stay on, as curTime no longer moves.
        if (active) ToggleEffect(true);
    }

    void Update(float dTime) override {
        PeriodicSkill::Update(dTime);
        // With a duration of 1 and a totalTime of 3 the effect is on for one second and off for
        // two.
        if (activated && curTime >= endTime) ToggleEffect(false);
    }

    void Halt() override {
        // Off before the base call, which may run Start and switch the effect on for the next run;
        // the other way round would put that one out.
        if (activated) ToggleEffect(false);
        PeriodicSkill::Halt();
    }

    // Overrides must call this one: Update and Halt go by activated to switch off just once.
    virtual void ToggleEffect(bool on) {
        if (on) PlaySound(SoundKey::Attack);
        activated = on;
    }

protected:
    void Show(CreatureEffectType type, bool on) {
        if (owner.behaviour) owner.behaviour->ToggleEffect(type, on);
    }

private:
    float endTime = 1;
    bool activated = false;
};

const CustomParams<PeriodicEffectSkill> PeriodicEffectSkill::PARAMS{{"duration", &PeriodicEffectSkill::endTime}};

class PeriodicImmunitySkill : public PeriodicEffectSkill {
public:
    using PeriodicEffectSkill::PeriodicEffectSkill;

    void ToggleEffect(bool on) override {
        PeriodicEffectSkill::ToggleEffect(on);
        Show(CreatureEffectType::Immunity, on);
        owner.SetImmune(Creature::Immunity::Skill, on);
    }
};

// Shields that are a look only.
class PeriodicShieldsSkill : public PeriodicEffectSkill {
public:
    using PeriodicEffectSkill::PeriodicEffectSkill;

    void ToggleEffect(bool on) override {
        PeriodicEffectSkill::ToggleEffect(on);
        Show(CreatureEffectType::Shields, on);
    }
};

// Heals its owner at the start of every run.
class HealSkill : public PeriodicSkill {
public:
    static const CustomParams<HealSkill> PARAMS;

    HealSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void Start() override {
        PeriodicSkill::Start();
        // Heals anew at each restart of a repeatable skill, and also when the run was so short
        // that it is over already.
        if (owner.behaviour) owner.behaviour->Heal(healValue);
        PlayEffectOnOwner(effectName);
        PlaySound(SoundKey::AttackStart);
    }

private:
    int32_t healValue = 0;
    std::string effectName;
};

const CustomParams<HealSkill> HealSkill::PARAMS{{"healValue", &HealSkill::healValue},
                                                {"effectName", &HealSkill::effectName}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PeriodicEffectSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PeriodicImmunitySkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PeriodicShieldsSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::HealSkill>;
