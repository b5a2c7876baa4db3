/*
 * Turns a raw hit into its final damage and delivers it to the target. CreatureDamage first
 * applies the bonuses of a hero, pet or monster source, and a hero's hit may end there as a
 * headstrike; a target that is a hero then gets his dodge and defences. The run's damage counter
 * is updated before the hit lands and its kill counter after, as both read the target's hit
 * points. DamageAfterOnHit is the entry that lets a hero's OnHit listeners fill in modifiers
 * first.
 */
#include "battle/damage/DamageController.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/skills/CreatureSkill.h"
#include "data/HeroParams.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Damage {

using Agents::HeroParams;
using Agents::PetCreature;
using Drund::Agents::AiCreature;
using Drund::Agents::Creature;
using Drund::Agents::Hero;

namespace {

// Compared with a squared range, so it stands for a distance of 2.
constexpr float SqrMeleeRange = 4;  // whose first attack reaches further fights from afar

// Null is allowed and gives null, so isBoss and the callers need no test of their own.
const AiCreature* monster(const Creature* creature) { return dynamic_cast<const AiCreature*>(creature); }

// The run's counters are about monsters alone.
bool isFoe(const Creature& creature) { return monster(&creature) && !dynamic_cast<const PetCreature*>(&creature); }

bool isBoss(const Creature* creature) {
    const AiCreature* found = monster(creature);
    return found && found->def->isBoss;
}

// Physical and any element without a case get 1, which leaves the damage as it is.
float elementFactor(const HeroParams& params, DamageElement element) {
    switch (element) {
        case DamageElement::Energy:
            return params.energyDamageModifier;
        case DamageElement::Fire:
            return params.fireDamageModifier;
        case DamageElement::Frost:
            return params.frostDamageModifier;
        case DamageElement::Poison:
            return params.poisonDamageModifier;
        default:
            return 1;
    }
}

}  // namespace

// The instance is a copy, so the crit, miss and value written below do not reach the caller's. The
// modifiers may be null, which means no increases and no forced headshot.
void DamageController::CreatureDamage(DamageInstance instance, bool canHeadstrike, const DamageModifiers* dm) {
    if (!instance.target || !instance.target->behaviour) return;
    Creature& target = *instance.target;
    SceneData& sceneData = *GameRegister::Get<UserProfile>()->GetSceneData();
    // Read before anything lands: it decides whether the hit would kill by itself, and later
    // whether the target was still alive.
    const int32_t hpBefore = target.hp.GetValue();
    Hero* const sourceHero = instance.SourceHero();
    auto damage = static_cast<float>(instance.value);

    if (sourceHero) {
        // Must come before ApplyHeroBonuses, which reads isCrit.
        instance.isCrit = CheckCrit(sourceHero->heroParams->critChance + (dm ? dm->critChanceIncrease : 0));
        damage = ApplyHeroBonuses(*sourceHero, instance, dm);
        // A headstrike is for hits that would not kill anyway. A headshot from the modifiers skips
        // CheckHeadstrike, and with it the rules on bosses and full health; immunity stops both
        // kinds.
        if (static_cast<float>(hpBefore) > damage && !target.immune() &&
            ((dm && dm->isHeadshot) ||
             (canHeadstrike && CheckHeadstrike(&target, sourceHero->heroParams->headshotChance)))) {
            // All the remaining hit points count as damage, and they must be counted before the
            // headstrike. This way ends early: the hero's stats get OnHeadshot instead of
            // OnAttack, and OnDamage is not raised.
            UpdateBattlePassDamage(target, static_cast<float>(hpBefore), sceneData);
            ApplyHeadstrike(target, *sourceHero);
            UpdateBattlePassKills(target, sceneData);
            return;
        }
    } else if (const PetCreature* pet = instance.SourcePet()) {
        // Pets are asked before other creatures, so a pet gets its crit and not a monster's damage
        // modifier.
        instance.isCrit = CheckCrit(pet->petParams->critChance);
        damage = ApplyPetBonuses(instance);
    } else if (const AiCreature* source = instance.SourceAiCreature()) {
        damage = ApplyMonsterBonuses(damage, *source);
    }

    if (const auto* hero = dynamic_cast<const Hero*>(&target)) {
        const bool dodged = CheckDodge(hero->heroParams->dodgeChance, instance.damageType);
        // A miss that was already set stays, even if the hero did not dodge.
        instance.missed |= dodged;
        // Defences may outweigh a hit, but none heals.
        damage = dodged ? 0 : std::max(ApplyDefences(damage, instance.damageType, *hero, instance.source), 0.0f);
    }
    // Before the hit, since the count is held to the hit points still there: 50 damage on 30 hit
    // points counts 30.
    UpdateBattlePassDamage(target, damage, sceneData);
    // Cut to a whole number only now, so the bonuses and defences worked with fractions.
    instance.value = Runtime::toInt(damage);
    target.behaviour->Damage(instance);
    if (hpBefore >= 1) UpdateBattlePassKills(target, sceneData);  // the dead die once
    if (sourceHero) sourceHero->stats.OnAttack(instance);
    if (instance.source) instance.source->OnDamage.raise(instance);
}

void DamageController::DamageAfterOnHit(const DamageInstance& instance, bool canHeadstrike) {
    DamageModifiers modifiers;
    // Raised before the damage is worked out, so what listeners write to the modifiers still
    // counts. A hit from a hero must have a target here, as it is dereferenced before
    // CreatureDamage tests it.
    if (Hero* hero = instance.SourceHero()) hero->OnHit.raise(*hero, *instance.target, instance, modifiers);
    CreatureDamage(instance, canHeadstrike, &modifiers);
}

bool DamageController::CheckCrit(float chance) { return Runtime::Random::unit() < chance; }

float DamageController::ApplyHeroBonuses(const Hero& hero, const DamageInstance& instance, const DamageModifiers* dm) {
    const HeroParams& params = *hero.heroParams;
    const AiCreature* target = monster(instance.target);
    // The order matters. With 100 damage, a 0.2 increase, a boss factor of 1.5, an elemental bonus
    // of 20, a fire factor of 1.1 and a crit of 2, it goes 120, 180, 200, 220, 440. The flat
    // bonuses for air or ground and ranged or melee come last, so nothing multiplies them.
    float damage = (1 + (dm ? dm->damageBonusIncrease : 0)) * static_cast<float>(instance.value);
    if (isBoss(target)) damage *= params.bossDamageModifier;
    if (instance.element != DamageElement::Physical)
        damage = (damage + static_cast<float>(params.elementalBonus)) * elementFactor(params, instance.element);
    if (instance.damageType == DamageType::Ranged) damage *= params.rangedDamageModifier;
    if (instance.damageType == DamageType::Melee) damage *= params.meleeDamageModifier;
    if (instance.isCrit) damage *= params.critBonus + (dm ? dm->critBonusIncrease : 0);
    // The flat bonuses depend on the monster's definition and skills, so other targets go without
    // them.
    if (!target) return damage;
    damage += static_cast<float>(target->def->flying ? params.airBonus : params.groundBonus);
    // Judged by the first skill alone: a range of 3 gives 9 and is ranged, a range of 2 gives 4
    // and is not. A monster without skills counts as melee.
    const bool ranged = !target->skills.empty() && target->skills.front()->SqrRange() > SqrMeleeRange;
    return damage + static_cast<float>(ranged ? params.rangedBonus : params.meleeBonus);
}

bool DamageController::CheckHeadstrike(const Creature* target, float chance) {
    // The draw comes last, so a random number is used up only for a monster at full health that is
    // no boss.
    return monster(target) && !isBoss(target) && target->hp.IsFull() && Runtime::Random::unit() < chance;
}

void DamageController::ApplyHeadstrike(Creature& target, Hero& hero) {
    target.behaviour->Headstrike();
    hero.stats.OnHeadshot();
}

float DamageController::ApplyPetBonuses(const DamageInstance& instance) {
    const auto damage = static_cast<float>(instance.value);
    // The source is looked up only on a crit, where it must be a pet; CreatureDamage sees to that.
    return instance.isCrit ? instance.SourcePet()->petParams->critBonus * damage : damage;
}

float DamageController::ApplyMonsterBonuses(float baseDamage, const AiCreature& source) {
    return baseDamage * source.combatParams.damageModifier;
}

bool DamageController::CheckDodge(float chance, DamageType damageType) {
    // Other damage types cannot be dodged, and no random number is drawn for them.
    return (damageType == DamageType::Melee || damageType == DamageType::Ranged) && Runtime::Random::unit() < chance;
}

float DamageController::ApplyDefences(float baseDamage, DamageType damageType, const Hero& hero,
                                      const Creature* source) {
    const HeroParams& params = *hero.heroParams;
    const auto* view = hero.HeroBehaviour();
    float damage = baseDamage;
    // Block helps only while the hero moves and takes half at most: of 100 damage a block of 30
    // takes 30, but a block of 80 takes 50. A hero without a view gets none.
    if (view && view->IsMoving()) damage -= std::min(0.5f * damage, static_cast<float>(params.block));
    if (isBoss(source)) damage *= 1 - params.bossDamageReduction;
    if (damageType == DamageType::Ranged) damage *= 1 - params.missileDamageReduction;
    if (damageType == DamageType::Melee) damage *= 1 - params.collisionDamageReduction;
    const auto fixed = static_cast<float>(params.generalDamageReductionFixed);
    // The fixed part goes first, then the share: 45 with 5 fixed and 0.5 general leaves 20. A
    // large fixed part can bring this below 0, which the caller raises to 0.
    return (damage - fixed) * (1 - params.generalDamageReduction);
}

void DamageController::UpdateBattlePassDamage(const Creature& creature, float damage, SceneData& sceneData) {
    // Needs the hit points from before the hit, and an immune foe adds nothing.
    if (isFoe(creature) && !creature.immune())
        sceneData.damageToEnemies += std::min(damage, static_cast<float>(creature.hp.GetValue()));
}

void DamageController::UpdateBattlePassKills(const Creature& creature, SceneData& sceneData) {
    // Needs the hit points from after the hit. It cannot tell a fresh kill from an old one, so the
    // caller must make sure the target was alive before.
    if (isFoe(creature) && creature.hp.GetValue() < 1) ++sceneData.enemiesKilled;
}

}  // namespace Korvath::Model::Damage
