/*
 * Runs the hero's close-range attack. Damage comes from the formula shared with the thrown weapon,
 * and a hit goes through a list of missile components, so a blade can place the effects a missile
 * would. The constructor fills that list and applies the hero's attack speed; OnDamage then leads
 * each victim to PlaceOnHitEffects.
 */
#include "battle/hero/HeroMeleeSkill.h"

#include "battle/Hero.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "battle/missiles/MissileComponents.h"
#include "data/HeroParams.h"
#include "runtime/scene/SceneObject.h"
#include "scene/CreatureBehaviour.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/animation/MissileTrailKeeper.h"

namespace Korvath::Model::Skills::Heroic {

using Agents::Missiles::EffectPlacer;

HeroMeleeSkill::HeroMeleeSkill(const SkillDef& def, Creature& owner)
    : MeleeWeaponSkill(def, owner), hero(dynamic_cast<Drund::Agents::Hero&>(owner)) {
    onHitComponents.push_back(std::make_shared<EffectPlacer>(hero.actionsOnHit, hero.effectsOnHit));
    ModifySpeed(hero.heroParams->GetAttackSpeed());
}

HeroMeleeSkill::~HeroMeleeSkill() = default;

int32_t HeroMeleeSkill::GetDamage() const { return GetHeroDamage(hero); }

void HeroMeleeSkill::PlaceOnHitEffects(Creature& victim) {
    if (!victim.behaviour) return;
    // A blade has no missile to pass, so whatever joins this list must accept null as its first
    // argument.
    for (const auto& component : onHitComponents) component->OnCreatureCollision(nullptr, *victim.behaviour);
}

void HeroMeleeSkill::SetTrail(const std::string& trailName) {
    // Stored before the behaviour check, so the name is kept even when the hero has no figure to
    // show it on.
    attackTypeName = trailName;
    if (!hero.behaviour) return;
    const Runtime::SceneObject& figure = hero.behaviour->object();
    if (auto* trails = figure.get<Animation::MissileTrailKeeper>()) trails->SelectTrail(trailName);
    if (auto* weapons = figure.get<::Client::Animation::HeroWeaponKeeper>()) weapons->SetWeaponMaterial(trailName);
}

}  // namespace Korvath::Model::Skills::Heroic

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::HeroMeleeSkill>;
