/*
 * Two skills that fire missiles by their own timing. The radial one works from Update: while the
 * owner's current skill is active it counts timeToShot down, and each shot puts the delay back on
 * and turns the angle. The retaliating one has no clock of its own: PeriodicSkill ends a run
 * through the virtual Halt, and the missile leaves from there.
 */
#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/Missile.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "battle/skills/OwnerMoves.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Console.h"
#include "runtime/base/Random.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"

namespace Korvath::Model::Skills {

// Shoots round and round while its owner attacks.
class PassiveRadialShotsSkill : public MissileWeaponSkill {
public:
    static const CustomParams<PassiveRadialShotsSkill> PARAMS;

    PassiveRadialShotsSkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
        RequireAiView();
        // The read sits in this constructor because the field defaults are set after the base
        // constructor ends. It must come before startDelay is copied to timeToShot.
        PARAMS.Read(def.customParams, *this);
        timeToShot = startDelay;
    }

    void Update(float dTime) override {
        MissileWeaponSkill::Update(dTime);
        if (RequireAiCreature().IsCurrentSkillActive()) {
            timeToShot -= dTime;
            // One shot an update at the most; a long frame is made up for over the next ones.
            if (timeToShot <= 0) Shoot();
        } else if (shooting) {
            shooting = false;
            timeToShot = startDelay;
        }
    }

private:
    void Shoot() {
        if (!shooting) angle = static_cast<float>(Runtime::Random::whole(0, 360));
        shooting = true;
        ShootMissile(Turned({1, 0, 0}, angle));
        // Adding keeps the overrun: with 0.02 left and a dTime of 0.05 the timer falls to -0.03,
        // so the next shot is due in 0.07, not 0.1.
        timeToShot += shotsDelay;
        angle += angleStep;
    }

    float angleStep = 30;
    float startDelay = 0;
    float shotsDelay = 0.1f;
    float timeToShot;
    float angle = 0;
    bool shooting = false;
};

const CustomParams<PassiveRadialShotsSkill> PassiveRadialShotsSkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"angleStep", &PassiveRadialShotsSkill::angleStep},
     {"startDelay", &PassiveRadialShotsSkill::startDelay},
     {"shotsDelay", &PassiveRadialShotsSkill::shotsDelay}}};

// Answers with a missile at the end of every run, unless the hero is close.
class RetaliationSkill : public PeriodicSkill {
public:
    RetaliationSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner) {
        if (!def.missileDef)
            Runtime::Console::error("RetaliationSkill must receive a WeaponDef with missile configuration!");
    }

    void Halt() override {
        // The base may begin the next run at once; the missile leaves in either case.
        PeriodicSkill::Halt();
        Shoot();
    }

private:
    // The square of 2.8, since it is compared with a squared distance.
    static constexpr double SqrMinDistance = 7.84;

    void Shoot() {
        if (!def.missileDef || !owner.target || owner.pos.SqrDistance(owner.target->pos) < SqrMinDistance) return;
        Drund::Agent& spawner = triggerAgent ? *triggerAgent : owner;
        auto* view = Stage().maker->CreateMissile(*def.missileDef, owner, spawner, def.damage, false, this);
        if (!view) return;
        view->missile->direction = OwnerMoves::Heading(owner.pos, Stage().playerHero->pos);
        // MakeMovement is given the whole view, so the direction is set on its missile first.
        view->missile->movement = Game::Movement::MissileMovementFactory::MakeMovement(*view);
        view->ReInitMissile();
        PlaySound(SoundKey::Attack);
    }
};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PassiveRadialShotsSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::RetaliationSkill>;
