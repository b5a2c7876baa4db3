/*
 * Hurts on touch, by what the touching object is: spikes take a fixed damage from the hero, the
 * kill zone takes a monster's whole life.
 */
#include "scene/hazards/Spikes.h"

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/damage/DamageController.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/HeroBehaviour.h"

namespace Korvath::Game::Behaviours::Obstacles {

using Client::Engine::HeroBehaviour;
using Client::Engine::Behaviours::AiCreatureBehaviour;

void Spikes::describe(Runtime::Fields& fields) { fields.value("damage", damage); }

// Whoever has no HeroBehaviour passes unhurt.
void Spikes::onTouch(Runtime::SceneObject& other) {
    if (auto* hero = other.get<HeroBehaviour>())
        Model::Damage::DamageController::CreatureDamage({.target = hero->hero, .value = damage}, false);
}

void CreatureKillZone::onTouch(Runtime::SceneObject& other) {
    auto* view = other.get<AiCreatureBehaviour>();
    if (!view || !view->aiCreature) return;
    // Deals exactly what is left, so 340 hp bring a hit of 340. One already at 0 is not struck
    // again.
    const int32_t hp = view->aiCreature->hp.GetValue();
    if (hp > 0) view->Damage({.value = hp});
}

}  // namespace Korvath::Game::Behaviours::Obstacles

template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::Spikes>;
template struct Runtime::Registered<Korvath::Game::Behaviours::Obstacles::CreatureKillZone>;
