#pragma once

#include <memory>

#include "battle/skills/MissileWeaponSkill.h"

namespace Korvath::Model::Agents {
struct PetParams;
}

namespace Korvath::Model::Skills::Heroic {

class IPetSkill {
public:
    virtual ~IPetSkill() = default;

    const std::string& HitSfx() const { return hitSfx; }  // heard at whoever is hit
    void SetHitSfx(std::string value) { hitSfx = std::move(value); }

private:
    std::string hitSfx;
};

}  // namespace Korvath::Model::Skills::Heroic

namespace Korvath::Model::Skills {

// A pet's gun, as strong as the pet.
class PetWeaponSkill : public MissileWeaponSkill, public Heroic::IPetSkill {
public:
    PetWeaponSkill(const SkillDef& def, Creature& owner);

    int32_t GetDamage() const override;

private:
    std::shared_ptr<Agents::PetParams> petParams;
};

}  // namespace Korvath::Model::Skills
