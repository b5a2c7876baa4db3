/*
 * Shows those of a figure's weapon models that match the weapon the stage's hero has selected, and
 * hides the rest. It looks the weapon up through the hero's view in the scene each time the
 * component is enabled or SelectCurrentWeapon is called.
 */
#include "scene/hero/CurrentHeroWeaponSelector.h"

#include "battle/Hero.h"
#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "services/GameRegister.h"

namespace Korvath::Common {

void CurrentHeroWeaponSelector::describe(Runtime::Fields& fields) { fields.optional("weapons", weapons); }

// Null when a link is missing, such as no running hero or no view of him; then every model is
// hidden.
const Runtime::SceneObject* CurrentHeroWeaponSelector::CurrentWeapon() {
    const auto& context = *GameRegister::Get<Game::GameContext>();
    if (!context.playerHero || !context.worldScene) return nullptr;
    const auto* view = context.worldScene->GetBehaviour<::Client::Engine::HeroBehaviour>(*context.playerHero);
    const auto* keeper = view ? view->object().get<::Client::Animation::HeroWeaponKeeper>() : nullptr;
    return keeper ? keeper->selectedWeapon.get() : nullptr;
}

void CurrentHeroWeaponSelector::SelectCurrentWeapon() {
    const auto* current = CurrentWeapon();
    for (const auto& weapon : weapons)
        if (weapon) weapon->setActive(current && weapon->name() == current->name());
}

}  // namespace Korvath::Common

template struct Runtime::Registered<Korvath::Common::CurrentHeroWeaponSelector>;
