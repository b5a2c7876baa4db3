#pragma once

#include "battle/skills/TargetedWeaponSkill.h"

namespace Client::Engine {
class MissileBehaviour;
}
namespace Drund::Agents {
class Missile;
}
namespace Korvath::Game::Scene {
class SceneObjectMaker;
}

namespace Korvath::Model::Skills {

// Shoots missiles at its target: one ahead and as many as it says on each side.
class MissileWeaponSkill : public TargetedWeaponSkill {
public:
    using MissileView = ::Client::Engine::MissileBehaviour;

    static constexpr float MinLifetime = 0.1f;
    static const CustomParams<MissileWeaponSkill> PARAMS;

    MissileWeaponSkill(const SkillDef& def, Creature& owner);

    void PerformAttack() override;
    void DrawAimToTarget() override;

    virtual void ShootMissile(DVector3 dir);
    virtual void AddFrontShot();
    virtual void AddDiagonalShots();
    // Null when its template is missing: the shot is lost.
    virtual MissileView* CreateMissile(DVector3 dir, bool isFrontShot);

    MissileView* CreateMissileAtAngle(float angle);  // to the volley's direction
    std::vector<float> GetDiagonalShotsAngles() const;

    int32_t diagonalShots = 0;  // on each side

protected:
    static DVector3 Turned(const DVector3& direction, float yaw);  // degrees, clockwise seen from above
    static DVector3 TurnedAtRandom(const DVector3& direction, float width);

    // Places of the side shots from left to right, 0 being the front shot's. Without it they close its gap.
    std::vector<float> SideSteps(float step) const;
    DVector3 GetShotDir();
    DVector3 GetShotDirByPosition(const DVector3& barrel);
    virtual void DrawAims(const DVector3& dir, Runtime::Vector3 muzzle);  // a line for each shot
    MissileView* Launch(const DVector3& dir);                             // without spread
    void PlayShotSounds(std::optional<Runtime::Vector3> place = {});      // at the owner unless given

    float spread = 0;  // degrees
    float diagonalShotAngle = NOT_SET;
    Game::Scene::SceneObjectMaker* maker;
    Runtime::Vector3 vec3dir;  // of the current volley
    bool noFrontShot = false;
    bool isHomingMissile = false;
    bool isRandomDir = false;

private:
    void AdjustLifetime(Drund::Agents::Missile& missile);
};

}  // namespace Korvath::Model::Skills
