/*
 * Attacks that carry a monster to its target before they strike. PerformAttack steps from phase to
 * phase, OnUpdate moves the owner while charging is set, and arrival rewrites the last time stamps
 * so that the strike follows soon after. The phases go Waiting, Running, Arrived, Done; a
 * PerformAttack during Running does nothing more than the base call. Subclasses give the stop
 * distance and fill in Strike and, where they need it, OnCharge.
 */
#include <algorithm>

#include "battle/Creature.h"
#include "battle/skills/OwnerMoves.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "data/Enums.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"

namespace Korvath::Model::Skills {

using OwnerMoves::Show;

// Runs at the attacked place and strikes there. The first time stamp begins the run; the last two, the strike and the
// end of the skill, follow where the run ends.
class RunUpSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<RunUpSkill> PARAMS;

    RunUpSkill(const SkillDef& def, Creature& owner, double sqrStopDistance)
        : TargetedWeaponSkill(def, owner), sqrStopDistance(sqrStopDistance) {
        RequireAiView();
        PARAMS.Read(def.customParams, *this);
        // StopCharge overwrites the last two stamps; with three these are at 1 and 2, so the
        // first, which begins the run, is kept.
        if (def.attackTimeStamps.size() < 3)
            throw Runtime::ArgumentError("A run-up needs three time stamps: for the run, the strike and the end.");
    }

    void Start() override {
        // Reset before the base call, so that whatever it sets off finds a fresh phase, also when
        // the skill is used again.
        phase = Phase::Waiting;
        charging = false;
        TargetedWeaponSkill::Start();
        ModifySpeed(baseSpeed);
        Show(owner, OwnerMoves::Stage::Preparing);
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        if (phase == Phase::Waiting) {
            StartCharge();
        } else if (phase == Phase::Arrived) {
            phase = Phase::Done;
            Strike();
        } else if (phase == Phase::Done) {
            Halt();
        }
    }

    void OnUpdate() override {
        TargetedWeaponSkill::OnUpdate();
        if (!active || !charging) return;
        // Speed times frame time: 9 at a delta of 0.02 is a step of 0.18. The heading stays that
        // of the start, while HasArrived asks for the place anew.
        OwnerMoves::Step(owner, forward, chargeSpeed * Runtime::Time::delta());
        if (HasArrived()) StopCharge();
    }

    void Halt() override {
        Show(owner, OwnerMoves::Stage::Ending);
        TargetedWeaponSkill::Halt();
    }

protected:
    virtual void OnCharge() {}
    virtual void Strike() = 0;

private:
    enum class Phase { Waiting, Running, Arrived, Done };
    static constexpr float EndMargin = 0.35f;

    // The order matters: targetPos is read only after AttackedPosition has said yes.
    bool HasArrived() { return AttackedPosition() && owner.pos.SqrDistance(*targetPos) < sqrStopDistance; }

    void StartCharge() {
        phase = Phase::Running;
        if (!AttackedPosition()) return;
        // Already there: no run is shown and OnCharge is not called, but the stamps are still
        // moved.
        if (HasArrived()) return StopCharge();
        charging = true;
        Show(owner, OwnerMoves::Stage::Running);
        forward = OwnerMoves::Heading(owner.pos, *targetPos);
        OnCharge();
    }

    void StopCharge() {
        phase = Phase::Arrived;
        charging = false;
        Show(owner, OwnerMoves::Stage::Ending);
        const size_t count = attackTimeStamps.size();
        // Both stamps stay 0.35 or more short of totalTime, where the run would end by itself.
        // With a totalTime of 5 and arrival at 2, the strike is at 2.1 and the end at 2.6; arrival
        // at 4.6 puts both at 4.65.
        const float last = totalTime - EndMargin;
        attackTimeStamps[count - 2] = std::min(last, curTime + hitTime);
        attackTimeStamps[count - 1] = std::min(last, curTime + hitTime + afterHitRestTime);
    }

    const double sqrStopDistance;
    float chargeSpeed = 9;
    float hitTime = 0.1f;
    float afterHitRestTime = 0.5f;
    Phase phase = Phase::Waiting;
    bool charging = false;
    DVector3 forward;
};

const CustomParams<RunUpSkill> RunUpSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                  {{"chargeSpeed", &RunUpSkill::chargeSpeed},
                                                   {"hitTime", &RunUpSkill::hitTime},
                                                   {"afterHitRestTime", &RunUpSkill::afterHitRestTime}}};

class ChargeAndHitSkill : public RunUpSkill {
public:
    static const CustomParams<ChargeAndHitSkill> PARAMS;

    // The 4 is a squared distance: the run stops within 2 units of the place.
    ChargeAndHitSkill(const SkillDef& def, Creature& owner) : RunUpSkill(def, owner, 4) {
        PARAMS.Read(def.customParams, *this);
    }

protected:
    void Strike() override {
        // The place is asked for again, so the blast goes off there and not where the owner
        // stopped.
        if (!AttackedPosition()) return;
        Blast(*targetPos, damage, radius, "DeathExplosion");
        PlaySound(SoundKey::Attack);
    }

private:
    float radius = 2;
    int32_t damage = 150;
};

const CustomParams<ChargeAndHitSkill> ChargeAndHitSkill::PARAMS{
    RunUpSkill::PARAMS, {{"radius", &ChargeAndHitSkill::radius}, {"damage", &ChargeAndHitSkill::damage}}};

class ChargeAndDamageZoneSkill : public RunUpSkill {
public:
    static const CustomParams<ChargeAndDamageZoneSkill> PARAMS;

    // The 1.44 is squared too, so this one runs up to 1.2 units.
    ChargeAndDamageZoneSkill(const SkillDef& def, Creature& owner) : RunUpSkill(def, owner, 1.44) {
        PARAMS.Read(def.customParams, *this);
    }

protected:
    void OnCharge() override { PlaySound(SoundKey::AttackStart); }

    void Strike() override {
        // The zone lies where the owner's view stands, not at the attacked place. Without a name
        // there is neither zone nor sound.
        if (!damageZoneOnCharge.empty())
            LayZone(damageZoneOnCharge, owner.behaviour->object().position(), SoundKey::Attack);
    }

private:
    std::string damageZoneOnCharge;
};

const CustomParams<ChargeAndDamageZoneSkill> ChargeAndDamageZoneSkill::PARAMS{
    RunUpSkill::PARAMS, {{"damageZoneOnCharge", &ChargeAndDamageZoneSkill::damageZoneOnCharge}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::ChargeAndHitSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::ChargeAndDamageZoneSkill>;
