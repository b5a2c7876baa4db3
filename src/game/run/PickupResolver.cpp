/*
 * Turns a consumed pickup into coins and experience, healing or loot in the run's scene data.
 * PickupBehaviour::Consume calls in while the pickup still has its contents, and pickupType picks
 * the branch. Without a hero coins count plainly, a globe gives nothing, and loot is credited as
 * ever.
 */
#include "game/run/PickupResolver.h"

#include "battle/Hero.h"
#include "data/HeroParams.h"
#include "data/Items.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/LevelParams.h"
#include "game/run/PickupBehaviour.h"
#include "runtime/base/Console.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Local {

using Behaviours::PickupType;

// The scene data is fetched once, so the profile must have it by now; another one set there later
// doesn't reach this resolver.
PickupResolver::PickupResolver(Runtime::SceneObject& player, const LevelParams& levelParams)
    : player(player), sceneData(GameRegister::Get<Model::UserProfile>()->GetSceneData()), levelParams(levelParams) {}

::Client::Engine::HeroBehaviour* PickupResolver::Hero() {
    // Looked up on first need and again whenever the reference is empty, so the hero may appear
    // after the resolver.
    if (!heroBehaviour && player) heroBehaviour = player->get<::Client::Engine::HeroBehaviour>();
    if (heroBehaviour && heroBehaviour->hero) return heroBehaviour.get();
    Runtime::Console::warning("Hero is null! (switching levels?)");
    return nullptr;
}

void PickupResolver::Consume(Behaviours::PickupBehaviour& pickup) {
    switch (pickup.pickupType) {
        case PickupType::Coin:
            TakeCoin(pickup.value);
            break;
        case PickupType::Health:
            TakeGlobe();
            break;
        case PickupType::Loot:
            if (const auto* loot = dynamic_cast<const Behaviours::LootPickupBehaviour*>(&pickup)) TakeLoot(*loot);
            break;
    }
    // Raised last, so listeners find the scene data already credited. It goes out even when the
    // pickup gave nothing.
    OnPickedUp.raise(pickup.pickupType);
}

void PickupResolver::TakeCoin(int32_t value) {
    const auto* view = Hero();
    const float coinBonus = view ? view->hero->heroParams->coinBonus : 1;
    const float xpBonus = view ? view->hero->heroParams->xpBonus : 1;
    // The level's modifier applies to coins but not to experience. A value of 4 with a coinBonus
    // of 1.5, a modifier of 2 and an xpBonus of 1 adds 12 coins and 4 experience.
    sceneData->coins += coinBonus * levelParams.coinModifier * static_cast<float>(value);
    sceneData->experience += xpBonus * static_cast<float>(value);
}

void PickupResolver::TakeGlobe() {
    auto* view = Hero();
    if (!view) return;
    view->Heal(view->hero->heroParams->GetCombatHeal());
    Runtime::Audio::play("PickupHeal");
}

void PickupResolver::TakeLoot(const Behaviours::LootPickupBehaviour& loot) {
    const int32_t stage = sceneData->stageProgress;
    // Must come before the resource check, because a bonus has no resource.
    if (loot.bonusType != ::Korvath::Common::BonusType::INDEFINITE)
        return sceneData->AddBonuses(stage, loot.bonusType, loot.count);
    if (!loot.resource) return;
    if (loot.resource->category == ::Korvath::Common::CurrencyCategory::SCROLL)
        return sceneData->AddScrolls(stage, loot.resource->type, loot.count);
    // Each piece is added by its own call: a count of 3 makes three items of 1.
    for (int32_t i = 0; i < loot.count; ++i) sceneData->AddItem(stage, loot.resource->type, 1);
}

}  // namespace Korvath::Game::Local
