/*
 * Measures what the design data costs: reading and indexing the worksheets, one lookup, rolling
 * loot and working out a hero's parameters. The first benchmark builds its own provider and
 * manager in each pass. The others go through indexed(), which fills the registered manager when
 * it finds it empty, so they can run in any order or alone.
 */
#include <benchmark/benchmark.h>

#include "data/ChapterLootConfig.h"
#include "data/DataProvider.h"
#include "data/DropLayout.h"
#include "data/HeroParams.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "protocol/Profile.h"
#include "runtime/base/Files.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using Korvath::Resources::ResourceManager;

void readWorksheets(DataProvider& data) {
    // The lambda is called with the row type of a sheet; the unnamed deque is there just to deduce
    // T, and the name leads to the file.
    data.eachSheet([&]<class T>(std::string_view name, std::deque<T>&) {
        data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
    });
}

// What each start does before the game can look anything up.
void readAndIndexWorksheets(benchmark::State& state) {
    for (auto _ : state) {
        // New in each pass, so that nothing read before can shorten the work.
        DataProvider data;
        readWorksheets(data);
        ResourceManager manager;
        manager.Initialize(data, {});
        benchmark::DoNotOptimize(manager.IsInitialized());
    }
}
BENCHMARK(readAndIndexWorksheets)->Unit(benchmark::kMillisecond);

ResourceManager& indexed() {
    // Static, so the rows outlive this call whatever the manager keeps of them.
    static DataProvider data;
    auto* manager = GameRegister::Get<ResourceManager>();
    if (!manager->IsInitialized()) {
        readWorksheets(data);
        manager->Initialize(data, {});
    }
    return *manager;
}

void lookUpAnItem(benchmark::State& state) {
    ResourceManager& manager = indexed();
    // Takes the address of the result, so that no copy of the resource is timed.
    for (auto _ : state)
        benchmark::DoNotOptimize(&manager.GetCurrencyResource(Korvath::Common::CurrencyType::DRAGON_SKIN_ARMOR));
}
BENCHMARK(lookUpAnItem);

void rollAChaptersLoot(benchmark::State& state) {
    const auto loot = indexed().GetLootConfig(1, 1, 0);
    for (auto _ : state) {
        // A fresh layout per pass; otherwise the items handed out would pile up and later passes
        // would do different work.
        Korvath::Resources::Loot::DropLayout layout;
        for (const auto& slot : {loot->scrollDropSlot, loot->equipDropSlot})
            if (slot->dropChances)
                layout.PreDistributeItems(slot->DiceDropAmount(), *slot->dropChances, *loot->stageChances);
        benchmark::DoNotOptimize(layout.GetDropByStage(1).size());
    }
}
BENCHMARK(rollAChaptersLoot);

void deriveHeroParameters(benchmark::State& state) {
    using namespace Korvath::Common;
    // Called for its effect alone: the registered manager must be filled before parameters can be
    // worked out from items.
    indexed();
    Korvath::Model::UserProfile profile;
    auto hero = Korvath::makeShared<Generated::Korvath::Messages::Structures::HeroStructure>();
    hero->id = 1;
    // Makes room for all slots first; three get an item below and the others stay empty.
    hero->equipment.resize(Korvath::Model::UserProfile::SLOTS);
    profile.SetHeroById(1, hero);
    profile.SetCurrentHero(1);
    using Generated::Korvath::Model::EquipmentItem;
    for (const auto& [slot, item] : {std::pair(EquipmentType::WEAPON, CurrencyType::SPEAR),
                                     std::pair(EquipmentType::ARMOR, CurrencyType::DRAGON_SKIN_ARMOR),
                                     std::pair(EquipmentType::RING, CurrencyType::BULL_RING)})
        profile.SetEquipment(1, slot, Korvath::makeShared<EquipmentItem>(item, int16_t{5}));
    for (auto _ : state) profile.RecalculateParameters();
    // Reading a result after the loop keeps the calculation from looking unused.
    int maxHp = profile.heroParams->maxHp;
    benchmark::DoNotOptimize(maxHp);
}
BENCHMARK(deriveHeroParameters);

}  // namespace
