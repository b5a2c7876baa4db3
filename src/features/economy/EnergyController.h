#pragma once

#include <cstdint>

#include "features/economy/ProductReceivingService.h"

namespace Korvath::Network::Controllers {

// Energy is what runs cost. It comes back by itself up to a cap; bought and given energy may exceed it.
class EnergyController {
public:
    static constexpr int32_t ENERGY_RESTORE_PERIOD = 720;  // seconds for a point
    static constexpr int32_t MIN_ENERGY_RESTORE_PERIOD = 60;
    using BuyCallback = GUI::Bank::ProductReceivingService::BuyCallback;

    EnergyController();

    void SpendEnergy(int32_t cost);
    int32_t GetEnergyRestorePeriod() const;  // with the player's boosters
    // `energyUpdateTime` is the server's time from which the next point grows.
    void RestoreEnergy(int32_t count, int64_t energyUpdateTime);

    void BuyEnergyByCredits(BuyCallback onSuccess);
    void ReceiveEnergyByAds(BuyCallback onSuccess);  // the video has been watched

    Runtime::Signal<Generated::Korvath::Common::WithdrawKindEnum> OnNotEnough;  // to pay for energy

private:
    Model::UserProfile* profile;
    GUI::Bank::ProductReceivingService* productReceivingService;
};

}  // namespace Korvath::Network::Controllers
