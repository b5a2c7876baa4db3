/*
 * Takes pickups from their pools, throws them under the root and remembers them in three lists.
 * Coins and loot lie until CollectAll sends them to the hero, while globes are marked as collected
 * at birth. ConsumeAll credits whatever is still active at once, without a flight, and empties the
 * lists. Until the collection starts, each new batch of coins also rebuilds the combined mesh, if
 * there is a combiner. CreatureDropController feeds all this with what a monster leaves.
 */
#include "game/run/PickupMaker.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "common/MobileLogger.h"
#include "common/ObjectPoolContainer.h"
#include "common/RandomUtils.h"
#include "data/HeroParams.h"
#include "game/run/GameContext.h"
#include "game/run/PickupBehaviour.h"
#include "protocol/Items.h"
#include "protocol/Record.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/Particles.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene {

using Behaviours::LootPickupBehaviour;
using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;

PickupMaker::PickupMaker(Runtime::SceneObject& root, ::Korvath::Utils::ObjectPoolContainer& pools,
                         Runtime::MeshCombiner* coinBaker)
    : root(root), pools(pools), coinBaker(coinBaker) {}

// Null when the pool gives nothing or the object has no Pickup. What comes back is already thrown,
// so callers set its contents or deadline afterwards.
PickupMaker::Pickup* PickupMaker::Take(const std::string& pool, Vector3 position, int32_t value) {
    Runtime::SceneObject* taken = pools.GetObject(pool);
    auto* pickup = taken ? taken->get<Pickup>() : nullptr;
    if (pickup) pickup->Throw(position, root, value);
    return pickup;
}

// The coins add up to the whole value.
void PickupMaker::CreateCoins(Vector3 position, int32_t totalValue, int32_t maxCoins) {
    maxCoins = std::min(maxCoins, MaxCoins);
    // maxCoins must be at least 1, as it divides the total. For 25 in 10 coins each is 2 and extra
    // 5, so five coins are worth 3 and five worth 2. For 7 in 10 each is 0 and extra 7, so only
    // seven coins fly, worth 1 each.
    const int32_t each = totalValue / maxCoins;
    const int32_t extra = totalValue - maxCoins * each;
    const int32_t count = each >= 1 ? maxCoins : totalValue;
    for (int32_t i = 0; i < count; ++i)
        if (Pickup* coin = Take("Coin", position, i < extra ? each + 1 : each)) coins.emplace_back(coin);
    if (isBaking) BakeCoins();
    Runtime::Audio::playAt("Coins", position);
}

void PickupMaker::BakeCoins() {
    if (!coinBaker) return;
    std::vector<Runtime::SceneObject*> lying;
    // All remembered coins go in again, not just the new ones, because the combiner is cleared
    // before it is filled.
    for (const auto& coin : coins)
        if (coin) lying.push_back(&coin->object());
    coinBaker->clear();
    coinBaker->add(lying);
    coinBaker->apply();
}

void PickupMaker::CreateHealthGlobe(Vector3 position) {
    Pickup* globe = Take("HealthGlobe", position, 1);
    if (!globe) return;
    // Marked at once, so the globe flies off by itself after landing and needs no CollectAll.
    // Landing then replaces this deadline with its own.
    globe->CollectAt(Runtime::Time::gameTime() + globe->lifetime);
    globes.emplace_back(globe);
}

void PickupMaker::CreateLoot(Vector3 position, const LootItem& item) {
    const auto scroll = item.as<ScrollItem>();
    const auto equipment = item.as<EquipmentItem>();
    const auto bonus = item.as<BonusItem>();
    // An item of another kind is logged and dropped before anything is taken from a pool.
    if (!scroll && !equipment && !bonus) {
        const auto record = item.as<Quorvane::Serialization::Record>();
        return Quorvane::Logging::MobileLogger::logError(
            "Unsupported currency category for loot: " + (record ? record->ToString() : ""), true);
    }
    // The object from the pool must carry a LootPickupBehaviour, not just its base, or the item is
    // left out. The value of 1 has no say in what loot gives; count does.
    auto* loot = dynamic_cast<LootPickupBehaviour*>(Take(scroll      ? "ScrollLoot"
                                                         : equipment ? "EquipLoot"
                                                                     : "RuneLoot",
                                                         position, 1));
    if (!loot) return;
    if (scroll)
        loot->SetCurrencyResource(scroll->currency, scroll->count);
    else if (equipment)
        loot->SetCurrencyResource(equipment->currency, 1);
    else
        loot->SetBonusType(bonus->bonus, 1);
    items.emplace_back(loot);
    Runtime::Audio::playAt("ItemDrop", position);
}

// Globes are missing here because CreateHealthGlobe has already marked them.
void PickupMaker::CollectAll() {
    CollectCoins();
    for (const auto& item : items)
        if (item && item->object().active()) item->CollectAt(Runtime::Time::gameTime() + item->lifetime);
}

void PickupMaker::CollectCoins() {
    isBaking = false;
    // Not every coin need get a trail, so shuffling keeps the trails from going to the earliest
    // drops only.
    Runtime::Random::shuffle(coins);
    int32_t trails = 0;
    for (const auto& coin : coins) {
        // Coins stay in the list after they are consumed, so those gone or inactive are passed
        // over.
        if (!coin || !coin->object().active()) continue;
        auto* trail = coin->object().below<Runtime::Particles>(true);
        if (trail && trails++ <= MaxCoinTrails) trail->play();
        coin->CollectAt(Runtime::Time::gameTime() + coin->lifetime);
    }
    if (!coins.empty()) Runtime::Audio::play("CoinsFinal");
}

void PickupMaker::ConsumeAll() {
    ConsumeEach(coins);
    // The coins are gone by now, so their combined mesh has to be emptied too.
    if (coinBaker) {
        coinBaker->clear();
        coinBaker->apply();
    }
    ConsumeEach(globes);
    ConsumeEach(items);
}

void PickupMaker::ConsumeEach(Pickups& pickups) {
    // The list is emptied before the first Consume. Consuming raises OnPickedUp, and a listener
    // that comes back to this maker can then change the list without breaking the loop.
    for (const auto& pickup : std::exchange(pickups, {}))
        if (pickup && pickup->object().active()) pickup->Consume();
}

}  // namespace Korvath::Game::Scene

namespace Korvath::Game::Behaviours {

// The monster must still have its aiCreature and def. Without a maker in the context it drops
// nothing.
void CreatureDropController::CreateDrop(::Client::Engine::Behaviours::AiCreatureBehaviour& monster) const {
    const auto& context = *GameRegister::Get<GameContext>();
    Scene::PickupMaker* maker = context.maker ? context.maker->pickupMaker() : nullptr;
    if (!maker) return;
    const auto& def = *monster.aiCreature->def;
    const Runtime::Vector3 place = monster.object().position();
    maker->CreateCoins(place, def.coins, Scene::PickupMaker::DefaultCoinsPerMonster);
    // Without a hero only the monster's own healDrop counts.
    const float hearts = def.healDrop + (context.playerHero ? context.playerHero->heroParams->heartChanceBonus : 0);
    for (int globes = Quorvane::Utils::RandomUtils::GetValueFromFloatRange(hearts); globes > 0; --globes)
        maker->CreateHealthGlobe(place);
    for (const auto& item : monster.drops) maker->CreateLoot(place, item);
}

}  // namespace Korvath::Game::Behaviours
