/*
 * Two skills that move their owner every frame and hurt a target within hitRange on the way. The
 * first picks a point at the edge of the ground, runs there in a straight line from its first
 * stamp on, and picks another at each turn until its bounces are spent. The second heads for the
 * target's current position from its first stamp until the run ends. Both bracket the run with
 * Show, Running in Start and Ending in Halt.
 */
#include "battle/Creature.h"
#include "battle/skills/OwnerMoves.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "data/Enums.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "scene/AiCreatureBehaviour.h"

namespace Korvath::Model::Skills {

using OwnerMoves::Show;

constexpr int32_t WHIRLWIND_DAMAGE = 125;  // as often as the hero can be hit

// Spins straight across the arena and turns back at its edge.
class WhirlwindChargeSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<WhirlwindChargeSkill> PARAMS;

    WhirlwindChargeSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        RequireAiView();
        PARAMS.Read(def.customParams, *this);
        // Has to follow the reading of the parameters, or a smaller value given there would stand.
        stopRange = std::max(stopRange, Beyond);  // a nearer point lies in the wall
    }

    void Start() override {
        TargetedWeaponSkill::Start();
        Show(owner, OwnerMoves::Stage::Running);
        // Chosen now and not again at the attack, so a target that moves in between isn't
        // followed. The velocity is zero until then.
        ChooseTurningPoint();
        bouncesLeft = maxBounces;
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        // Stays on until Halt switches it off.
        OwnerMoves::RunThroughOthers(owner, true);
        Aim();
        PlaySound(SoundKey::Attack);
    }

    void OnUpdate() override {
        TargetedWeaponSkill::OnUpdate();
        // While it is knocked back it neither steps, turns nor hits.
        if (!active || OwnerMoves::IsKnockedBack(owner)) return;
        OwnerMoves::Step(owner, velocity, Runtime::Time::delta());
        // Arrival counts only after the first attack. When no turn is possible the run ends here,
        // without a hit in this frame.
        if (IsRunning() && HasArrived() && !Turn()) return Halt();
        HitTargetWithin(hitRange, WHIRLWIND_DAMAGE);
    }

    void Halt() override {
        OwnerMoves::RunThroughOthers(owner, false);
        TargetedWeaponSkill::Halt();
        Show(owner, OwnerMoves::Stage::Ending);
    }

private:
    static constexpr float FramesPerSecond = 60;  // "chargeSpeed" counts units a frame of these
    static constexpr int32_t Endless = -1;
    static constexpr double RayLength = 100;
    static constexpr float Beyond = 2;
    static constexpr double Allowance = 0.1;  // at the edge it stands just as far off as the usual "stopRange"

    // Where the ground ends in the target's direction, seen from the world's origin.
    void ChooseTurningPoint() {
        // Scaled from the origin, not from the owner: at (10, 0, 0) with the heading (0, 0, 1) the
        // far point is (0, 0, 100).
        const DVector3 far = OwnerMoves::Heading(owner.pos, TargetOrOwnPosition()).Scale(RayLength);
        const auto way = Runtime::Navigation::cast(Runtime::Vector3(owner.pos), Runtime::Vector3(far));
        turningPoint = way.end;
        velocity = {};
    }

    void Aim() {
        velocity = OwnerMoves::Heading(owner.pos, turningPoint);
        // Uses the bare heading, so it must come before the scaling. An edge at x = 10 moves the
        // point to 12.
        turningPoint.Add(velocity.x * Beyond, 0, velocity.z * Beyond);
        // The default of 0.3 a frame makes 18 units a second, whatever the real frame rate.
        velocity.Scale(chargeSpeed * FramesPerSecond);
    }

    bool IsRunning() const { return nextAttackIndex > 0; }

    // With the point at 12 and a stopRange of 2, it has arrived from 9.9 on, just short of the
    // edge at 10.
    bool HasArrived() const { return owner.pos.Distance(turningPoint) < stopRange + Allowance; }

    bool Turn() {
        // With one bounce the first arrival turns and the second ends the run. Endless runs ignore
        // the count.
        if (maxBounces != Endless && bouncesLeft < 1) return false;
        --bouncesLeft;
        // Takes the target's position at this moment, so each leg is aimed anew.
        ChooseTurningPoint();
        Aim();
        // If the new point is already within reach, the run ends instead of turning on the spot
        // each frame.
        return !HasArrived();
    }

    float chargeSpeed = 0.3f;
    float hitRange = 2;
    float stopRange = 2;
    int32_t maxBounces = 1;
    int32_t bouncesLeft = 0;
    DVector3 turningPoint;
    DVector3 velocity;  // a second
};

const CustomParams<WhirlwindChargeSkill> WhirlwindChargeSkill::PARAMS{
    TargetedWeaponSkill::PARAMS,
    {{"chargeSpeed", &WhirlwindChargeSkill::chargeSpeed},
     {"hitRange", &WhirlwindChargeSkill::hitRange},
     {"stopRange", &WhirlwindChargeSkill::stopRange},
     {"maxBounces", &WhirlwindChargeSkill::maxBounces}}};

// Spins after its target until the run is over.
class WhirlwindChaseSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<WhirlwindChaseSkill> PARAMS;

    WhirlwindChaseSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        RequireAiView();
        PARAMS.Read(def.customParams, *this);
    }

    void Start() override {
        // Cleared before the base Start, since a very short run attacks in there and sets it.
        chasing = false;
        TargetedWeaponSkill::Start();
        Show(owner, OwnerMoves::Stage::Running);
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        chasing = true;
    }

    void Update(float dTime) override {
        TargetedWeaponSkill::Update(dTime);
        // Without a target the owner stands still, but the chase goes on once there is one.
        if (!active || !chasing || !owner.target) return;
        // Started again whenever it has played out, so it lasts as long as the chase.
        if (!sound.playing())
            sound = Common::SoundGroupEx::PlaySoundFollowTransform(&def, SoundKey::Attack, &owner.behaviour->object());
        // The heading is taken anew each frame; at speed 5, a frame of 0.02 seconds gives a factor
        // of 0.1.
        OwnerMoves::Step(owner, OwnerMoves::Heading(owner.pos, owner.target->pos), speed * dTime);
        HitTargetWithin(hitRange, WHIRLWIND_DAMAGE);
    }

    void Halt() override {
        TargetedWeaponSkill::Halt();
        Show(owner, OwnerMoves::Stage::Ending);
    }

private:
    float speed = 5;
    float hitRange = 2;
    bool chasing = false;
    Runtime::Audio::Sound sound;
};

const CustomParams<WhirlwindChaseSkill> WhirlwindChaseSkill::PARAMS{
    TargetedWeaponSkill::PARAMS,
    {{"speed", &WhirlwindChaseSkill::speed}, {"hitRange", &WhirlwindChaseSkill::hitRange}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::WhirlwindChargeSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::WhirlwindChaseSkill>;
