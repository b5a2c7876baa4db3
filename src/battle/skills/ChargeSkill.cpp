/*
 * Moves the owner itself as an attack: back from the target at first, then forward in a straight
 * line until it arrives, has gone far enough or runs out of time. Starting a run resets its state,
 * the attack fixes the heading and the goal, and the frame updates make the steps. The random
 * variant replaces the target with a drawn place and also stops at obstacles. Every end goes
 * through the virtual Halt(), which undoes the changes made to the owner.
 */
#include <limits>

#include "battle/Creature.h"
#include "battle/skills/OwnerMoves.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "common/RandomUtils.h"
#include "data/Enums.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"

namespace Korvath::Model::Skills {

// Backs off until its time stamp, then runs through the place where its target stood.
class ChargeSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<ChargeSkill> PARAMS;

    ChargeSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
        // OnUpdate() and TimeLimit() call front() on the time stamps, which needs at least one.
        if (attackTimeStamps.empty()) throw Runtime::ArgumentError("A charge needs the time stamp at which it runs.");
    }

    void Start() override {
        startPos = owner.pos;
        backward = forward = lastMove = {};
        // No limit applies until the attack sets one; without back speed it stays infinite for the
        // whole run.
        timeLeft = std::numeric_limits<float>::infinity();
        TargetedWeaponSkill::Start();
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        if (!AttackedPosition()) return;
        forward = OwnerMoves::Heading(owner.pos, *targetPos);
        // The goal is moved on by the heading, so the run carries past the place where the target
        // stood. TimeLimit() below measures to this moved goal, hence the order.
        targetPos->Add(forward.x, 0, forward.z);
        if (backSpeed > 0) timeLeft = TimeLimit();
        OwnerMoves::RunThroughOthers(owner, true);
        PlaySound(SoundKey::Attack);
    }

    void OnUpdate() override {
        TargetedWeaponSkill::OnUpdate();
        // Checked after the base update, which may have ended the run. A knockback holds back the
        // steps and the time limit alike, since both come after this return.
        if (!active || OwnerMoves::IsKnockedBack(owner)) return;
        const float dTime = Runtime::Time::delta();
        timeLeft -= dTime;
        if (timeLeft <= 0) return Halt();
        // Both moves read *targetPos, so neither may run without an attacked position.
        if (!AttackedPosition()) return;
        if (curTime < attackTimeStamps.front())
            MoveBackward(dTime);
        else
            MoveForward(dTime);
    }

    void Halt() override {
        // Switches off what PerformAttack() switched on; without it the owner would go on running
        // through others after the charge.
        OwnerMoves::RunThroughOthers(owner, false);
        TargetedWeaponSkill::Halt();
    }

protected:
    float maxDistance = 4;
    DVector3 lastMove;  // of the run

private:
    static constexpr double SqrStopDistance = 0.16;

    // Squared distances in it are no slip: monsters are balanced on them.
    float TimeLimit() const {
        const float start = attackTimeStamps.front();
        const auto sqrDistance = static_cast<float>(targetPos->SqrDistance(owner.pos));
        // With a time stamp of 1, back speed 3, charge speed 6 and the goal 6 away, this gives 1 +
        // 0.5 + 36 / 36 + 1 / 6, about 2.67.
        return start + start * backSpeed / chargeSpeed + sqrDistance / (chargeSpeed * chargeSpeed) + 1 / chargeSpeed;
    }

    void MoveBackward(float dTime) {
        if (backSpeed < 0.00001f) return;
        // Unless the aim follows the target, the first heading is kept for the whole retreat. It
        // points at the target, and the negative length in the step makes it a retreat.
        if (def.aimFollowsTarget || backward.IsZero(1e-7)) backward = OwnerMoves::Heading(owner.pos, *targetPos);
        OwnerMoves::Step(owner, backward, -(backSpeed * dTime));
    }

    void MoveForward(float dTime) {
        lastMove = forward * (chargeSpeed * dTime);
        OwnerMoves::Step(owner, lastMove, 1);
        const bool arrived = owner.pos.SqrDistance(*targetPos) < SqrStopDistance;
        // The goal counts as reached within 0.4. A step of 0.9, from speed 9 and a frame of 0.1,
        // can jump over that circle, and then the distance from startPos ends the run. That
        // distance excludes the retreat: after backing off by 1 in a straight line, the owner can
        // run 5 with the default maximum of 4.
        if (arrived || owner.pos.SqrDistance(startPos) >= maxDistance * maxDistance) Halt();
    }

    float backSpeed = 0;
    float chargeSpeed = 9;
    DVector3 startPos;
    DVector3 backward;
    DVector3 forward;
    float timeLeft = 0;
};

const CustomParams<ChargeSkill> ChargeSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                    {{"backSpeed", &ChargeSkill::backSpeed},
                                                     {"chargeSpeed", &ChargeSkill::chargeSpeed},
                                                     {"maxDistance", &ChargeSkill::maxDistance}}};

// Charges somewhere, up to the first obstacle.
class RandomChargeSkill : public ChargeSkill {
public:
    static const CustomParams<RandomChargeSkill> PARAMS;

    RandomChargeSkill(const SkillDef& def, Creature& owner) : ChargeSkill(def, owner) {
        RequireAiView();
        PARAMS.Read(def.customParams, *this);
    }

    // Goes past the checks of the classes between, as this charge picks its own place and needs no
    // target.
    bool CanStart() const override { return PeriodicSkill::CanStart(); }

    void Start() override {
        OwnerMoves::Show(owner, OwnerMoves::Stage::Running);
        ChargeSkill::Start();
        // Set after the base Start(), so the drawn place replaces whatever target was there.
        targetPos = FindPlace();
    }

    void OnUpdate() override {
        // Looks ahead before the base moves the owner. The last step serves as the guess for the
        // next one, and it is zero until the run forward begins.
        if (active && IsBlocked()) Halt();
        ChargeSkill::OnUpdate();
    }

    void Halt() override {
        ChargeSkill::Halt();
        OwnerMoves::Show(owner, OwnerMoves::Stage::Ending);
    }

private:
    static constexpr int32_t Draws = 10;
    static constexpr float SqrFreeWay = 1.44f;

    // One with some free way toward it, if that is found soon.
    DVector3 FindPlace() const {
        const Runtime::Vector3 base(owner.pos);
        Runtime::Vector3 place;
        for (int32_t draw = 0; draw < Draws; ++draw) {
            place = Quorvane::Utils::RandomUtils::GetRandomPos(base, minDistance, maxDistance);
            // The way must be free for at least 1.2, the root of 1.44. If ten draws all fail, the
            // last place is used anyway, and IsBlocked() cuts the run short.
            if ((owner.navigation->GetRaycastHit(place).end - base).lengthSquared() >= SqrFreeWay) break;
        }
        return place;
    }

    bool IsBlocked() const {
        const Runtime::Vector3 next = owner.behaviour->object().position() + Runtime::Vector3(lastMove);
        return owner.navigation->GetRaycastHit(next).blocked;
    }

    float minDistance = 4;
};

// Has to stay below ChargeSkill's table, which it takes in: statics in one file are initialized
// from top to bottom.
const CustomParams<RandomChargeSkill> RandomChargeSkill::PARAMS{ChargeSkill::PARAMS,
                                                                {{"minDistance", &RandomChargeSkill::minDistance}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::ChargeSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::RandomChargeSkill>;
