/*
 * Times two steps of the economy on services from the registry: receiving ten pieces of equipment
 * into a full backpack, and one tick of the energy clock. The first runs inside a started program;
 * the second sets just the time and the profile that it needs. Both keep their starting state
 * alike from pass to pass.
 */
#include <benchmark/benchmark.h>

#include "../runtime/Allocations.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/RestoreEnergyService.h"
#include "protocol/Awards.h"
#include "protocol/Items.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Korvath::GameRegister;
using Korvath::makeShared;

namespace {

// Ten items out of a bunch of chests, for a player who has 500: from the answer to the stored profile.
void ReceiveTenItems(benchmark::State& state) {
    Runtime::Probe probe({.assets = KORVATH_ASSETS});
    probe.run(1);
    Korvath::List<Korvath::Shared<GenericAwardStructure>> awards;
    for (int16_t i = 0; i < 10; ++i) {
        const auto award = makeShared<GenericAwardStructure>();
        award->awardKind = AwardKindEnum::EQUIPMENT;
        // Five ids, each used twice: awards 2 and 7 are both 8002 and differ in their property.
        award->itemId = static_cast<int16_t>(8000 + i % 5);
        award->count = 1;
        award->props = {Generated::Korvath::Model::ItemProperty(3, i)};
        awards.push_back(award);
    }
    auto& service = *GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>();
    auto& backpack = GameRegister::Get<Korvath::Model::UserProfile>()->GetBackpack();
    // The size is checked after a whole round of ten, so it can end above 500; the resize in the
    // loop then cuts it to size.
    while (backpack.size() < 500)
        for (const auto& award : awards) service.AddAward(*award);
    for (auto _ : state) {
        service.InitProfile(awards, nullptr, nullptr, true, false);
        // Drops what this pass added at the end, or the backpack and the cost of storing it would
        // grow with the iterations.
        backpack.resize(500);
    }
}
BENCHMARK(ReceiveTenItems)->Unit(benchmark::kMillisecond);

void EnergyTick(benchmark::State& state) {
    GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->Init(1000);
    auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    auto& service = *GameRegister::Get<Korvath::Services::RestoreEnergyService>();
    // Gives the event a listener, so that telling somebody is part of the tick.
    service.OnChangeEnergy.add([](int64_t seconds) { benchmark::DoNotOptimize(seconds); });
    profile.SetEnergy(5);
    profile.SetLastEnergyUpdateTime(1000);
    // One tick ahead of the count keeps first-time allocations out of the average.
    service.Tick(0);
    const size_t before = allocations();
    for (auto _ : state) service.Tick(0);
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
    // The function may be called several times while the iterations are being chosen; without this
    // the listeners would add up.
    GameRegister::reset();
}
BENCHMARK(EnergyTick);

}  // namespace
