/*
 * Answers the hero's hits with hovering blades. The constructor reads the parameters and connects
 * to the hero's OnHit; each hit performs an attack while fewer blades than the limit are active.
 * CreateMissile scatters the new blade around its start and sets it spinning, and when the view
 * reports that it starts to move, OnStartMove stops the spin and picks the target. The aim is thus
 * chosen at launch and not at the hit.
 */
#include "battle/hero/PhantomWeaponSkill.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/Missile.h"
#include "battle/ObjectLocator.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "runtime/scene/SceneObject.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Model::Skills::Heroic {

namespace {

constexpr float HOVER_HEIGHT = 0.8f;
constexpr float HOVER_WIDTH = 2;
constexpr float SIGHT = 20;

}  // namespace

const CustomParams<PhantomWeaponSkill> PhantomWeaponSkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"spawnChance", &PhantomWeaponSkill::spawnChance},
     {"weaponDamageMultiplier", &PhantomWeaponSkill::weaponDamageMultiplier},
     {"pierce", static_cast<bool PhantomWeaponSkill::*>(&PhantomWeaponSkill::pierce)}}};

PhantomWeaponSkill::PhantomWeaponSkill(const SkillDef& def, Creature& owner)
    : MissileWeaponSkill(def, owner), hero(dynamic_cast<Drund::Agents::Hero&>(owner)) {
    PARAMS.Read(def.customParams, *this);
    heroHits = hero.OnHit.connect([this](auto&...) { OnHeroHit(); });
}

int32_t PhantomWeaponSkill::GetDamage() const {
    // Asks the hero's current weapon on each call, so its upgrades carry over. With the default
    // multiplier a weapon damage of 100 gives 150.
    return Runtime::toInt(weaponDamageMultiplier * static_cast<float>(hero.weapon->GetDamage()));
}

void PhantomWeaponSkill::OnHeroHit() {
    const auto flying = std::ranges::count_if(missiles, [](const auto* missile) { return missile->active; });
    if (flying < weaponsMax) PerformAttack();
}

PhantomWeaponSkill::MissileView* PhantomWeaponSkill::CreateMissile(DVector3 direction, bool isFrontShot) {
    MissileView* view = MissileWeaponSkill::CreateMissile(direction, isFrontShot);
    if (!view) return nullptr;
    Runtime::SceneObject& blade = view->object();
    const Runtime::Vector3 aside = Runtime::Random::inBall() * HOVER_WIDTH;
    const Runtime::Vector3 start = blade.position();
    // Only x and z are scattered; the height is fixed, whatever the random offset's y.
    blade.setPosition({start.x + aside.x, HOVER_HEIGHT, start.z + aside.z});
    // The model's position is separate from the figure's and must follow the shift, or the two
    // would disagree.
    view->missile->pos = blade.position();
    view->spinAxis = Runtime::Vector3::UP;
    view->spinSpeed = 2;
    view->OnStartMove.add([this](MissileView& started) { OnStartMove(started); });
    missiles.push_back(view->missile);
    Common::SoundGroupEx::PlaySoundByName(blade.position(),
                                          Common::SoundGroupEx::GetSound(&def, Common::SoundKey::AttackStart));
    return view;
}

void PhantomWeaponSkill::OnStartMove(MissileView& view) {
    view.spinSpeed = 0;
    Runtime::SceneObject& blade = view.object();
    if (view.missileTransform) view.missileTransform->setLocalRotation({});
    blade.setRotation({});
    Common::SoundGroupEx::PlaySoundByName(blade.position(),
                                          Common::SoundGroupEx::GetSound(&def, Common::SoundKey::Attack));
    const DVector3 from = blade.position();
    const auto* nearest = Stage().objectLocator->GetNearestCreature(
        from, SIGHT, [](const Drund::Agents::AiCreature& creature) { return !creature.hidden; });
    // With nobody visible within SIGHT the blade keeps the direction it was created with.
    if (!nearest) return;
    // The height difference is left out to keep the flight level. A target 3 away in x and 4 in z
    // gives (0.6, 0, 0.8).
    DVector3 way(nearest->pos.x - from.x, 0, nearest->pos.z - from.z);
    way.SafeNormalize();
    view.missile->direction = way;
}

}  // namespace Korvath::Model::Skills::Heroic

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::PhantomWeaponSkill>;
