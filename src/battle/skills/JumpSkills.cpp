/*
 * Two skills that send their owner through the air with MovementUtils::Jump and a callback for the
 * landing. The first decides at each attack, by the distance to the target, between a jump and a
 * direct hit. The second spreads its work over several attacks: Start picks the place, the first
 * PerformAttack jumps and the later ones shoot, with the jumped flag telling them apart. Both need
 * an owner who walks, because WalkerOf throws for anyone else.
 */
#include "battle/Creature.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "battle/skills/OwnerMoves.h"
#include "common/RandomUtils.h"
#include "data/Enums.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"
#include "scene/CreatureBehaviour.h"
#include "scene/MovementUtils.h"
#include "scene/Navigation.h"

namespace Korvath::Model::Skills {

using Game::Utils::MovementUtils;
using Runtime::Vector3;

// Jumps at a distant target and strikes a near one.
class JumpSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<JumpSkill> PARAMS;

    JumpSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        if (!owner.target) return;
        // Compared in squares to save the root: with minDistance 1.5 the limit is 2.25. A target
        // exactly at that distance is jumped at, a nearer one is hit where the owner stands.
        if (owner.pos.SqrDistance(owner.target->pos) >= minDistance * minDistance)
            Jump();
        else
            HitTarget(GetDamage());
    }

private:
    void Jump() {
        const std::string& attack = Common::SoundGroupEx::GetSound(&def, SoundKey::Attack);
        Common::SoundGroupEx::PlaySound(&def, SoundKey::JumpStart, nullptr, &owner, attack);
        // The jump ends long after this method has returned. The Ref is tested first, so a skill
        // that is gone by then just makes no landing sound.
        const auto land = [skill = Runtime::Ref<JumpSkill>(this)] {
            if (skill) skill->PlaySound(SoundKey::JumpEnd);
        };
        MovementUtils::Jump(OwnerMoves::WalkerOf(owner), Vector3(*AttackedPosition()), height, duration, ease,
                            jumpDistance, land);
    }

    float height = 1;
    float duration = 0.5f;
    float jumpDistance = 0;
    float minDistance = 1.5f;
    Runtime::Ease ease = Runtime::Ease::Linear;
};

const CustomParams<JumpSkill> JumpSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                {{"height", &JumpSkill::height},
                                                 {"duration", &JumpSkill::duration},
                                                 {"jumpDistance", &JumpSkill::jumpDistance},
                                                 {"minDistance", &JumpSkill::minDistance},
                                                 {"ease", &JumpSkill::ease}}};

// Jumps somewhere or at its target, then shoots.
class JumpAndShootSkill : public MissileWeaponSkill {
public:
    static const CustomParams<JumpAndShootSkill> PARAMS;

    JumpAndShootSkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    // Asks PeriodicSkill directly and so passes over any conditions of the classes between. A
    // random jump may start without a target; the attacks after it shoot nothing unless one has
    // turned up by then.
    bool CanStart() const override { return PeriodicSkill::CanStart() && (randomJump || owner.target); }

    void Start() override {
        // The flag is cleared only here, so each run begins with a jump again, even if the last
        // one was halted in the middle.
        jumped = false;
        // GetTargetPosition answers with jumpPoint, so the point must be found before the base
        // class starts; otherwise it could be given the place of the last run.
        FindJumpPoint();
        MissileWeaponSkill::Start();
        // Set after the base call so that the locked place stands, whatever the base class left
        // there. Halt does the same.
        targetPos = lockedTargetPoint;
    }

    void PerformAttack() override {
        // A run of three attacks gives one jump and two shots.
        if (jumped) {
            MissileWeaponSkill::PerformAttack();
            PlaySound(SoundKey::Attack);
            return;
        }
        jumped = true;
        PlaySound(SoundKey::JumpStart);
        const auto land = [skill = Runtime::Ref<JumpAndShootSkill>(this)] {
            if (skill) skill->Land();
        };
        MovementUtils::Jump(OwnerMoves::WalkerOf(owner), jumpPoint, height, duration, ease, 0, land);
    }

    void Halt() override {
        MissileWeaponSkill::Halt();
        targetPos = lockedTargetPoint;
    }

    DVector3 GetTargetPosition() const override { return jumpPoint; }

private:
    static constexpr float NearestJump = 3, FarthestJump = 4;
    static constexpr int32_t Draws = 5;

    // Keeps two places: lockedTargetPoint is the one wished for, jumpPoint the one jumped to. In a
    // random jump they differ when the navigation's raycast ends short of the drawn place.
    void FindJumpPoint() {
        if (!randomJump) {
            lockedTargetPoint = TargetOrOwnPosition();
            // The target's place is taken as it is, with neither a raycast nor the test against
            // minDistance.
            jumpPoint = Vector3(lockedTargetPoint);
            return;
        }
        const Vector3 base(owner.pos);
        for (int32_t draw = 0; draw < Draws; ++draw) {
            const Vector3 place = Quorvane::Utils::RandomUtils::GetRandomPos(base, NearestJump, FarthestJump);
            lockedTargetPoint = place;
            jumpPoint = owner.navigation->GetRaycastHit(place).end;
            // A ray that ends too close gives a poor jump, so another place is drawn: with
            // minDistance 2, an end at 1.5 counts 2.25 against 4 and is refused. After the fifth
            // draw the last place is kept, however short.
            if ((jumpPoint - base).lengthSquared() >= minDistance * minDistance) return;
        }
    }

    void Land() {
        // The owner may have lost his behaviour during the jump; he then lands without sound or
        // effect.
        if (!owner.behaviour) return;
        PlaySound(SoundKey::JumpEnd);
        PlayEffect(effectOnLanding, owner.pos, effectScale);
    }

    bool randomJump = true;
    float height = 1;
    float duration = 0.5f;
    float jumpDistance = 0;  // no use is made of it
    float minDistance = 2;
    std::string effectOnLanding;
    float effectScale = 1;
    Runtime::Ease ease = Runtime::Ease::Linear;
    bool jumped = false;
    Vector3 jumpPoint;
    DVector3 lockedTargetPoint;
};

const CustomParams<JumpAndShootSkill> JumpAndShootSkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"randomJump", &JumpAndShootSkill::randomJump},
     {"height", &JumpAndShootSkill::height},
     {"duration", &JumpAndShootSkill::duration},
     {"jumpDistance", &JumpAndShootSkill::jumpDistance},
     {"minDistance", &JumpAndShootSkill::minDistance},
     {"effectOnLanding", &JumpAndShootSkill::effectOnLanding},
     {"effectScale", &JumpAndShootSkill::effectScale},
     {"ease", &JumpAndShootSkill::ease}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::JumpSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::JumpAndShootSkill>;
