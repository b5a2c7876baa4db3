/*
 * Runs the clock of an attack: it scales the definition's times by a speed, and each Update fires
 * the stamps that have come due and then calls OnUpdate. Subclasses supply PerformAttack and read
 * nextAttackIndex, which is raised before the call. The frame flags and the overrun hold for a
 * single Update and are reset at its beginning.
 */
#include "battle/skills/WeaponSkill.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/damage/DamageController.h"
#include "data/Enums.h"
#include "runtime/base/Text.h"

namespace Drund::Skills {

using ::Korvath::Model::Agents::PetCreature;
using ::Korvath::Model::Damage::DamageController;

const ::Korvath::Model::CustomParams<WeaponSkill> WeaponSkill::PARAMS{{"baseSpeed", &WeaponSkill::baseSpeed},
                                                                      {"lockedShotDir", &WeaponSkill::lockedShotDir},
                                                                      {"aimDir", &WeaponSkill::aimDir}};

WeaponSkill::WeaponSkill(const SkillDef& def, Creature& owner)
    : PeriodicSkill(def, owner),
      ownerIsHero(dynamic_cast<Agents::Hero*>(&owner) || dynamic_cast<PetCreature*>(&owner)) {
    PARAMS.Read(def.customParams, *this);
    // Written as a negation so that NaN is refused too.
    if (!(baseSpeed > 0))
        throw Runtime::ArgumentError("\"baseSpeed\" must be above 0, not " + Runtime::toText(baseSpeed) + ".");
    // During construction this reaches WeaponSkill's own OnSpeedModified, not a subclass's.
    ModifySpeed(baseSpeed);
}

void WeaponSkill::ModifySpeed(float speedFactor, float durationModifier) {
    // Starts from the definition each time, so factors don't pile up. With the factor 2 and its
    // default duration, 1 second becomes 0.5 and a stamp at 0.4 moves to 0.2.
    totalTime = def.totalTime * durationModifier;
    attackTimeStamps = def.attackTimeStamps;
    for (float& stamp : attackTimeStamps) stamp *= 1 / speedFactor;
    OnSpeedModified(speedFactor);
}

void WeaponSkill::Start() {
    PeriodicSkill::Start();
    isActionFrame = false;
    nextAttackIndex = 0;
    // Such a run strikes at once, with nextAttackIndex still 0.
    if (totalTime < SHORTEST_RUN) PerformAttack();
    PlaySound(SoundKey::AttackStart);
}

void WeaponSkill::Update(float dTime) {
    constexpr float LONGEST_FRAME = 0.05f;
    const bool wasActive = active;
    isActionFrame = false;
    isDeactivationFrame = false;
    overrun = 0;
    PeriodicSkill::Update(dTime);
    if (!active) {
        isDeactivationFrame = wasActive;
        // After a long step the next run begins anew, or it might end before its blow.
        if (wasActive && dTime <= LONGEST_FRAME) overrun = std::min(curTime - totalTime, dTime);
        return;
    }
    CheckAndPerformAttacks();
    OnUpdate();
}

void WeaponSkill::CheckAndPerformAttacks() {
    const auto due = [this] {
        return nextAttackIndex < std::ssize(attackTimeStamps) && curTime >= attackTimeStamps[nextAttackIndex];
    };
    // A long frame may pass several stamps, which then fire in order. Only the next one is tested,
    // so they must be sorted ascending.
    while (due()) {
        const int32_t fired = ++nextAttackIndex;
        PerformAttack();
        isActionFrame = true;
        if (!active || nextAttackIndex != fired) return;  // the attack ended its run, and maybe began another
    }
}

// False without stamps, and also at the exact time of the last one.
bool WeaponSkill::HasAttacked() const { return !attackTimeStamps.empty() && curTime > attackTimeStamps.back(); }

bool WeaponSkill::CanStart() const { return owner.target && PeriodicSkill::CanStart() && Reaches(*owner.target); }

bool WeaponSkill::Reaches(const Creature& target) const {
    // A range of 3 and a radius of 0.5 reach up to, but not including, 3.5.
    const float reach = range + target.radius;
    return owner.pos.SqrDistance(target.pos) < reach * reach;
}

WeaponSkill::DVector3 WeaponSkill::TargetOrOwnPosition() const { return owner.target ? owner.target->pos : owner.pos; }

void WeaponSkill::HitTarget(int32_t value, bool canHeadstrike) {
    if (!owner.target || !owner.target->behaviour) return;
    DamageController::CreatureDamage({.source = &owner, .sourceSkill = this, .target = owner.target, .value = value},
                                     canHeadstrike);
}

void WeaponSkill::HitTargetWithin(float reach, int32_t value) {
    // Unlike Reaches, this leaves out the target's radius and includes the limit itself.
    if (owner.target && owner.pos.SqrDistance(owner.target->pos) <= reach * reach) HitTarget(value);
}

}  // namespace Drund::Skills
