/*
 * Each attack fires missileCount times, each time in a random direction around the way to the
 * attacked place. PerformAttack picks the volley's lifetime before it shoots, because
 * CreateMissile reads it from currentLifetime for every missile. Start sets the count back and
 * takes the missile's own lifetime as the first value.
 */
#include "battle/Creature.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Model::Skills {

// Several missiles at once, each somewhere in a wide angle. Every volley may have a lifetime of its own.
class MissileVolleySkill : public MissileWeaponSkill {
public:
    static const CustomParams<MissileVolleySkill> PARAMS;

    MissileVolleySkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void Start() override {
        volleyCount = 0;
        if (def.missileDef) currentLifetime = def.missileDef->maxLifetime;
        MissileWeaponSkill::Start();
    }

    void PerformAttack() override {
        // Volleys past the end of the list keep the last lifetime: 1 and 2 in the list give 1, 2,
        // 2, 2. With an empty list the value from Start stays.
        if (volleyCount < lifetimePerVolley.size()) currentLifetime = lifetimePerVolley[volleyCount];
        ++volleyCount;
        const auto& aimed = AttackedPosition();
        if (!aimed) return;
        const DVector3 ahead = *aimed - owner.pos;
        // A widthAngle of 60 turns each shot by up to 30 degrees either way. Each call also brings
        // its side shots, so a missileCount of 3 with one side shot on each side makes 9 missiles.
        for (int32_t i = 0; i < missileCount; ++i) ShootMissile(TurnedAtRandom(ahead, widthAngle));
    }

    MissileView* CreateMissile(DVector3 dir, bool /*isFrontShot*/) override {
        MissileView* view = MissileWeaponSkill::CreateMissile(dir, false);
        // Comes after the base class has fitted the missile, so the volley's lifetime follows any
        // adjustment made there.
        if (view) view->UpdateMaxLifetime(currentLifetime);
        return view;
    }

private:
    float widthAngle = 0;
    int32_t missileCount = 1;
    size_t volleyCount = 0;
    float currentLifetime = 0;
    std::vector<float> lifetimePerVolley;
};

const CustomParams<MissileVolleySkill> MissileVolleySkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"widthAngle", &MissileVolleySkill::widthAngle},
     {"missileCount", &MissileVolleySkill::missileCount},
     {"missileLifetimes", &MissileVolleySkill::lifetimePerVolley}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::MissileVolleySkill>;
