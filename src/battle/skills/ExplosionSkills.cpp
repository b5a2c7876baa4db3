/*
 * Holds attacks that hurt an area or the owner itself: one blast around the owner, a row of blasts
 * that moves away from it, and an end that kills it. The row makes one blast per attack and keeps
 * its start, direction and count between attacks, so one run draws one straight line.
 */
#include "battle/Creature.h"
#include "battle/skills/OwnerMoves.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "common/EngineUtils.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"

namespace Korvath::Model::Skills {

using Drund::Skills::WeaponSkill;

// Blasts whoever is near its owner.
class ExplodeSkill : public WeaponSkill {
public:
    static const CustomParams<ExplodeSkill> PARAMS;

    ExplodeSkill(const SkillDef& def, Creature& owner) : WeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    // Centered on the owner wherever it stands at that moment; the target position below plays no
    // part in it.
    void PerformAttack() override { Blast(owner.pos, def.damage, radius, effect); }
    DVector3 GetTargetPosition() const override { return TargetOrOwnPosition(); }

private:
    float radius = 1;
    std::string effect;
};

const CustomParams<ExplodeSkill> ExplodeSkill::PARAMS{
    WeaponSkill::PARAMS, {{"radius", &ExplodeSkill::radius}, {"effect", &ExplodeSkill::effect}}};

// Growing blasts in a line from the mouth toward the target, up to the edge of the arena.
class ExplosionsChainSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<ExplosionsChainSkill> PARAMS;

    ExplosionsChainSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        RequireAiView();
        PARAMS.Read(def.customParams, *this);
    }

    void Start() override {
        // Cleared before the base starts the run, as a count of 0 is what makes the first attack
        // take aim.
        explosions = 0;
        TargetedWeaponSkill::Start();
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        // Aims for the first blast alone, so a target that moves later doesn't bend the line. If
        // there is no position to aim at, the count stays 0 and the next attack tries again.
        if (explosions == 0 && !Aim()) return;
        const auto done = static_cast<float>(explosions);
        const DVector3 place = startPoint + direction * (explosionsOffsetStep * done);
        const auto point = Runtime::Vector3(place);
        // The next blast would lie off the walkable surface, so the whole run ends here instead of
        // going on without effect.
        if (!Quorvane::Utils::EngineUtils::IsPointInColliderBounds(*Stage().levelRunner->WalkSurface(), point))
            return Halt();
        // With the defaults the third blast has done = 2: it lies 2 from the start and has a
        // radius of 2.5. The damage is this skill's own parameter and not def.damage.
        Blast(place, damage, startRadius + radiusIncreaseStep * done, explosionPrefabName);
        PlaySound(SoundKey::Attack);
        ++explosions;
    }

    bool PassesBlocks() const override { return true; }

private:
    bool Aim() {
        if (!AttackedPosition()) return false;
        startPoint = owner.GetBarrelPoint();
        // Brought down to the ground, because the blasts are laid from here along the floor. The
        // heading is taken from the owner's position, not from the mouth.
        startPoint.y = 0;
        direction = OwnerMoves::Heading(owner.pos, *targetPos);
        return true;
    }

    float startRadius = 2;
    float radiusIncreaseStep = 0.25f;
    float explosionsOffsetStep = 1;
    int32_t damage = 200;
    std::string explosionPrefabName = "DeathExplosion";
    int32_t explosions = 0;  // in this run
    DVector3 startPoint;
    DVector3 direction;
};

const CustomParams<ExplosionsChainSkill> ExplosionsChainSkill::PARAMS{
    TargetedWeaponSkill::PARAMS,
    {{"startRadius", &ExplosionsChainSkill::startRadius},
     {"radiusIncreaseStep", &ExplosionsChainSkill::radiusIncreaseStep},
     {"explosionsOffsetStep", &ExplosionsChainSkill::explosionsOffsetStep},
     {"damage", &ExplosionsChainSkill::damage},
     {"explosionPrefabName", &ExplosionsChainSkill::explosionPrefabName}}};

// Its owner dies when the run ends, however that comes.
class SuicideSkill : public WeaponSkill {
public:
    using WeaponSkill::WeaponSkill;

    // The attack itself does nothing; the effect comes with the end of the run.
    void PerformAttack() override {}
    DVector3 GetTargetPosition() const override { return TargetOrOwnPosition(); }

    void Halt() override {
        WeaponSkill::Halt();
        // Comes after the base halt, so the run is already over when the owner's health drops to
        // 0. An interrupted run kills as well.
        owner.hp.ChangeTo(0, true);
    }
};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::ExplodeSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::ExplosionsChainSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::SuicideSkill>;
