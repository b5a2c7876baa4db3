/*
 * Sets up the hero from shared parameters and owns the weapon, its feature and the active skill.
 * The setters take over ownership, and the getters look at the same weapon or view as a more
 * special kind, giving null if it doesn't fit.
 */
#include "battle/Hero.h"

#include "battle/hero/ActiveSkill.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "battle/hero/IWeaponFeature.h"
#include "battle/skills/WeaponSkill.h"
#include "data/Enums.h"
#include "data/HeroParams.h"
#include "scene/HeroBehaviour.h"

namespace Drund::Agents {

using ::Korvath::Model::Common::ParamValue;
using ::Korvath::Model::Common::SoundKey;
using ::Korvath::Model::Skills::Heroic::IHeroSkill;

// The base adds the id to the name, so hero 7 is "Player7". params is empty after the move; the
// body has to read heroParams, which must not be null.
Hero::Hero(int32_t id, std::shared_ptr<HeroParams> params) : Creature(id, "Player"), heroParams(std::move(params)) {
    sounds = {{SoundKey::Damaged, "CharacterHit"}, {SoundKey::Death, "CharacterDeath"}};
    hp.Reset(heroParams->maxHp);
    // Worked out once: later changes of the parameters don't reach speed, and ReloadHeroParams
    // renews hit points alone.
    speed = heroParams->moveSpeed * heroParams->moveSpeedModifier;
}

Hero::~Hero() = default;

void Hero::ReloadHeroParams() { hp.SetMaxValue(heroParams->maxHp, true, false); }

// The former weapon is destroyed here, so pointers got from RangedWeapon, MeleeWeapon or
// HeroWeapon before are no longer valid.
void Hero::SetWeapon(std::unique_ptr<Skills::WeaponSkill> value) { weapon = std::move(value); }

void Hero::SetWeaponEffect(std::unique_ptr<::Korvath::Model::Skills::Heroic::Features::IWeaponFeature> value) {
    weaponFeature = std::move(value);
}

void Hero::SetActiveSkill(std::unique_ptr<::Korvath::Model::Skills::Heroic::Active::ActiveSkill> value) {
    activeSkill = std::move(value);
}

::Korvath::Model::Skills::Heroic::HeroWeaponSkill* Hero::RangedWeapon() const {
    return dynamic_cast<::Korvath::Model::Skills::Heroic::HeroWeaponSkill*>(weapon.get());
}

::Korvath::Model::Skills::Heroic::HeroMeleeSkill* Hero::MeleeWeapon() const {
    return dynamic_cast<::Korvath::Model::Skills::Heroic::HeroMeleeSkill*>(weapon.get());
}

IHeroSkill* Hero::HeroWeapon() const { return dynamic_cast<IHeroSkill*>(weapon.get()); }

// Null as well when the hero has no view any more.
Hero::HeroView* Hero::HeroBehaviour() const { return dynamic_cast<HeroView*>(behaviour.get()); }

}  // namespace Drund::Agents
