/*
 * Times how long UserProfileDao takes to store a profile of 500 items. It works in a temporary
 * folder of its own, chosen before the first service is fetched and removed after the last is
 * gone.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "protocol/Items.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ItemProperty;
using Korvath::GameRegister;

namespace {

// A profile of 500 items, written in the middle of play.
void PersistProfile(benchmark::State& state) {
    const auto data = std::filesystem::temp_directory_path() / ("korvath-tables-" + std::to_string(getpid()));
    // Has to come before the registry makes anything that could look up the data folder.
    setenv("XDG_DATA_HOME", data.c_str(), 1);
    auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    auto& table = *GameRegister::Get<Korvath::Dao::UserProfileDao>();
    table.Wipe(true);
    for (int16_t i = 0; i < 500; ++i) {
        // Spreads the items over 60 ids: item 130 gets 8110 and the second value 130 % 40 = 10.
        const auto item = Korvath::makeShared<EquipmentItem>(static_cast<Korvath::Common::CurrencyType>(8100 + i % 60),
                                                             static_cast<int16_t>(i % 40));
        item->props = {ItemProperty(static_cast<int16_t>(i % 9), i), ItemProperty(3, 150)};
        profile.AddBackpack(item);
    }
    for (auto _ : state) table.Persist();
    // Lets go of the services before their folder is deleted.
    GameRegister::reset();
    std::filesystem::remove_all(data);
}
BENCHMARK(PersistProfile)->Unit(benchmark::kMicrosecond);

}  // namespace
