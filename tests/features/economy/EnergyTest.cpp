#include <optional>

#include "../../data/GameData.h"
#include "data/Price.h"
#include "data/ServerTimeSynchronization.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/EnergyController.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/RestoreEnergyService.h"
#include "features/run/Boosters.h"
#include "services/GameSettings.h"

using Korvath::GameRegister;
using Korvath::Model::Price::Price;
using Korvath::Network::Controllers::EnergyController;

namespace {

constexpr int64_t NOW = 1'700'000'000;

class Energy : public GameData {
protected:
    Energy() {
        initialize();
        Korvath::Settings::GameSettings::reset();
        GameRegister::Get<Korvath::Dao::UserProfileDao>()->Wipe(false);
        time.Init(NOW);
        service.OnRestoreEnergy.add([this](int64_t seconds) { restored = seconds; });
        service.OnChangeEnergy.add([this](int64_t seconds) { untilNext = seconds; });
    }
    void has(int32_t energy, int64_t updateTime) {
        profile.SetEnergy(energy);
        profile.SetLastEnergyUpdateTime(updateTime);
    }
    void tick() {
        restored = untilNext = std::nullopt;
        service.Tick(0);
    }

    Korvath::Model::UserProfile& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    Korvath::Model::ServerTimeSynchronization& time = *GameRegister::Get<Korvath::Model::ServerTimeSynchronization>();
    EnergyController& controller = *GameRegister::Get<EnergyController>();
    Korvath::Services::RestoreEnergyService& service = *GameRegister::Get<Korvath::Services::RestoreEnergyService>();
    std::optional<int64_t> restored, untilNext;
};

TEST_F(Energy, ComesBackWithTime) {
    const struct {
        int32_t energy;
        int64_t elapsed;
        int32_t then;
        int64_t counted;  // of the elapsed seconds
        std::optional<int64_t> restored, untilNext;
    } cases[] = {
        {3, 2000, 5, 1440, 560, {}},   {0, 86'400, 20, 86'400, 0, {}},
        {5, 720, 5, 0, {}, 0},         {5, 721, 6, 720, 1, {}},
        {5, 20, 5, 0, {}, 700},        {-20, 3 * 720 + 1, -17, 2160, 1, {}},
        {20, 5000, 20, 0, {}, {}},     {35, 5000, 35, 0, {}, {}},
        {5, -3600, 5, -3600, {}, 720},  // the device's clock was ahead
    };
    for (const auto& [energy, elapsed, then, counted, restoredThen, untilNextThen] : cases) {
        SCOPED_TRACE(Runtime::format("{0} after {1} s", energy, elapsed));
        has(energy, NOW - elapsed);
        tick();
        EXPECT_EQ(profile.GetEnergy(), then);
        EXPECT_EQ(profile.GetLastEnergyUpdateTime(), NOW - elapsed + counted);
        EXPECT_EQ(restored, restoredThen);
        EXPECT_EQ(untilNext, untilNextThen);
    }
}

TEST_F(Energy, AWrongDeviceClockGivesNoneAway) {
    time.InitByDevice(NOW - 86'400);
    has(5, NOW);
    tick();
    EXPECT_EQ(profile.GetLastEnergyUpdateTime(), NOW);
    time.Init(NOW + 30);
    tick();
    EXPECT_EQ(profile.GetEnergy(), 5);
    EXPECT_EQ(untilNext, 690);
}

TEST_F(Energy, SpendingFromTheCapRestartsTheClock) {
    const struct {
        int32_t energy, cost, then;
        bool restarts;
    } cases[] = {{20, 5, 15, true}, {25, 5, 20, true}, {19, 5, 14, false}, {5, 30, -20, false}};
    auto& products = *GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>();
    for (const auto& [energy, cost, then, restarts] : cases) {
        for (const bool asPrice : {false, true}) {
            has(energy, 1000);
            if (asPrice)
                products.SubtractPrice(Price().ParseText("FAST_BATTLE_TOKEN:0&ENERGY:" + std::to_string(cost)));
            else
                controller.SpendEnergy(cost);
            EXPECT_EQ(profile.GetEnergy(), then);
            EXPECT_EQ(profile.GetLastEnergyUpdateTime(), restarts ? NOW : 1000) << energy << " - " << cost;
        }
    }
}

TEST_F(Energy, BoostersShortenThePeriod) {
    auto& boosters = *GameRegister::Get<Korvath::Services::Boosters::BoosterService>();
    const std::pair<std::vector<std::string>, int32_t> cases[] = {
        {{}, 720}, {{"ENERGY_REGEN:2"}, 360}, {{"ENERGY_REGEN:24"}, 60}, {{"ENERGY_REGEN:2", "ENERGY_REGEN:3"}, 120}};
    for (const auto& [active, period] : cases) {
        boosters.SetActiveBoosters(active);
        EXPECT_EQ(controller.GetEnergyRestorePeriod(), period);
    }
}

}  // namespace
