/*
 * Lays a damage zone when the attack comes, either at the owner's position and turned to the
 * attacked place, or held at the mouth and moved along on each update. The skill keeps a handle to
 * the zone and to its sound, and halting ends both.
 */
#include "battle/Creature.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "common/ObjectPool.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/sound/Audio.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/makers/SceneObjectMaker.h"

namespace Korvath::Model::Skills {

// Breathes a zone at its target. It can stay at the mouth as long as the run lasts.
class BreathSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<BreathSkill> PARAMS;

    BreathSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        // CreateBreathZone() reads the template name through missileDef without a check, so a
        // definition lacking it is refused here.
        if (!def.missileDef) throw Runtime::ArgumentError("A breath needs a \"missile\", whose prefab is its zone.");
        PARAMS.Read(def.customParams, *this);
    }

    // While the aim follows the target, the attack is never reported as done.
    bool HasAttacked() const override { return !def.aimFollowsTarget && TargetedWeaponSkill::HasAttacked(); }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        // A zone that stays put is turned toward *targetPos, so it needs an attacked position. One
        // at the mouth takes its direction from the mouth and can do without.
        if (!followBarrelPoint && !AttackedPosition()) return;
        CreateBreathZone();
        sound =
            Runtime::Audio::playAt(Common::SoundGroupEx::GetSound(&def, SoundKey::Attack), Runtime::Vector3(owner.pos));
    }

    void Update(float dTime) override {
        TargetedWeaponSkill::Update(dTime);
        if (followBarrelPoint) PlaceAtMouth();
    }

    void Halt() override {
        TargetedWeaponSkill::Halt();
        // The zone may have ended by itself, so the handle is asked for its object first. Clearing
        // the handle afterwards keeps later updates from moving a returned object.
        if (Runtime::SceneObject* object = zone.get()) object->get<DamageZone>()->ReturnObject();
        zone = {};
        sound.stop();
    }

    virtual void CreateBreathZone() {
        DamageZone* made = Stage().maker->CreateZone(def.missileDef->templateName, owner.pos);
        if (!made) return;
        zone = Utils::Borrowed(&made->Transform());
        if (followBarrelPoint)
            PlaceAtMouth();
        else
            Turn(*targetPos);
    }

private:
    void PlaceAtMouth() {
        // Updates come before the first attack and after the zone's end as well. Turn() has no
        // such check and relies on its callers for it.
        if (!zone) return;
        const DVector3 mouth = owner.GetBarrelPoint();
        Turn(mouth);
        zone.get()->setPosition(Runtime::Vector3(mouth));
    }

    // Away from its owner's feet toward that point.
    void Turn(const DVector3& point) {
        // Height is left out to keep the zone level: feet at (2, 0, 3) and a mouth at (2, 1, 4)
        // give the direction (0, 0, 1).
        DVector3 attackDir(point.x - owner.pos.x, 0, point.z - owner.pos.z);
        attackDir.SafeNormalize();
        zone.get()->setRotation(Runtime::Rotation::look(Runtime::Vector3(attackDir)));
    }

    bool followBarrelPoint = false;
    Utils::Borrowed zone;  // the last one; it may end by itself
    Runtime::Audio::Sound sound;
};

const CustomParams<BreathSkill> BreathSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                    {{"followBarrelPoint", &BreathSkill::followBarrelPoint}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::BreathSkill>;
