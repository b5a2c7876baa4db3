/*
 * Shoots missiles that start next to each other and fly the same way. ShootMissile settles one
 * direction for the whole row, launches a missile for each offset and then moves it to its place
 * in the row. DrawAims takes its places from the same Offsets, so the aim lines match the row
 * apart from the random spread.
 */
#include "battle/Creature.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "runtime/scene/SceneObject.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Model::Skills {

using Runtime::Vector3;

// A row of missiles side by side, all on parallel ways.
class MissileRowSkill : public MissileWeaponSkill {
public:
    static const CustomParams<MissileRowSkill> PARAMS;

    MissileRowSkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void ShootMissile(DVector3 dir) override {
        dir.SafeNormalize();
        vec3dir = Vector3(dir);
        // Drawn once for the row, which keeps the ways parallel. That is why Launch is used below:
        // CreateMissile would turn each missile by a draw of its own.
        const DVector3 flight = TurnedAtRandom(dir, spread);
        const Vector3 middle = Vector3(owner.GetBarrelPoint()) + vec3dir * spawnOffset;
        const Vector3 right(Turned(dir, 90));
        const std::vector<float> offsets = Offsets();
        for (const float offset : offsets)
            if (MissileView* view = Launch(flight)) view->object().setPosition(middle + right * offset);
        // With two side shots and a shotsOffset of 1 the offsets are 0, -2, -1, 1, 2 and index 0
        // is the front shot. Without it they are -1.5, -0.5, 0.5, 1.5 and index 2 is the first to
        // the right.
        const size_t heard = noFrontShot ? diagonalShots : 0;  // the front shot, else the first to its right
        // With neither front nor side shots the list is empty, and the sound is played at the
        // owner instead.
        if (heard < offsets.size())
            PlayShotSounds(middle + right * offsets[heard]);
        else
            PlayShotSounds();
    }

protected:
    void DrawAims(const DVector3& dir, Vector3 muzzle) override {
        const Vector3 ahead = Vector3(dir), right = Vector3(Turned(dir, 90));
        for (const float offset : Offsets()) DrawAim(ahead, muzzle + ahead * spawnOffset + right * offset);
    }

private:
    // To the right of the middle, for each missile.
    std::vector<float> Offsets() const {
        std::vector<float> offsets = SideSteps(shotsOffset);
        if (!noFrontShot) offsets.insert(offsets.begin(), 0);
        return offsets;
    }

    float shotsOffset = 1;
    float spawnOffset = 0;
};

const CustomParams<MissileRowSkill> MissileRowSkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"shotsOffset", &MissileRowSkill::shotsOffset}, {"spawnOffset", &MissileRowSkill::spawnOffset}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::MissileRowSkill>;
