/*
 * Declares the maker that fills a stage with pickups and the controller that calls it for a
 * monster. The Create methods add to the lists during the fight, CollectAll starts the flight and
 * ConsumeAll settles the rest without one. The maker keeps references to the root and the pools,
 * so both must outlive it.
 */
#pragma once

#include <string>
#include <vector>

#include "data/DropLayout.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Korvath::Game::Behaviours {
class PickupBehaviour;
}
namespace Korvath::Utils {
class ObjectPoolContainer;
}

namespace Korvath::Game::Scene {

// Throws coins, globes and loot into a stage, and gives them to the hero at its end.
class PickupMaker {
public:
    using Vector3 = Runtime::Vector3;
    using LootItem = Resources::Loot::DropLayout::Drops::value_type;
    // MaxCoins limits a single CreateCoins call whatever its caller asks for, not the coins of a
    // whole stage.
    static constexpr int32_t MaxCoins = 20, MaxCoinTrails = 30, DefaultCoinsPerMonster = 10;

    PickupMaker(Runtime::SceneObject& root, ::Korvath::Utils::ObjectPoolContainer& pools,
                Runtime::MeshCombiner* coinBaker);

    void CreateCoins(Vector3 position, int32_t totalValue, int32_t maxCoins);
    void CreateHealthGlobe(Vector3 position);
    void CreateLoot(Vector3 position, const LootItem& item);
    void CollectAll();
    void ConsumeAll();

private:
    using Pickup = Behaviours::PickupBehaviour;
    using Pickups = std::vector<Runtime::Ref<Pickup>>;

    Pickup* Take(const std::string& pool, Vector3 position, int32_t value);
    void BakeCoins();
    void CollectCoins();
    static void ConsumeEach(Pickups& pickups);

    // The parent that every pickup gets when it is thrown.
    Runtime::SceneObject& root;
    ::Korvath::Utils::ObjectPoolContainer& pools;
    // May be empty; the coins are then not baked and all else works the same.
    Runtime::Ref<Runtime::MeshCombiner> coinBaker;
    // Entries stay until ConsumeAll, even when their pickup is long consumed, so each use must
    // test them first.
    Pickups coins, globes, items;
    // True until CollectCoins, and false from then on for this maker, as flying coins can't stay
    // in a combined mesh.
    bool isBaking = true;
};

}  // namespace Korvath::Game::Scene

namespace Korvath::Game::Behaviours {

class CreatureDropController {
public:
    // What a monster leaves behind.
    void CreateDrop(::Client::Engine::Behaviours::AiCreatureBehaviour& monster) const;
};

}  // namespace Korvath::Game::Behaviours
