/*
 * Separates the energy that the server knows of from the change made here, measured as the gap
 * between the profile and the last synced copy. For a check-in the order is OnAnswer, OnSync, then
 * storing the answered profile. A run's cost waits in `atStake` until the run is saved or fails.
 */
#include "features/economy/EnergyAccount.h"

#include <utility>

#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/EnergyController.h"
#include "services/GameRegister.h"

namespace Korvath {

static Dao::UserProfileDao& Table() { return *GameRegister::Get<Dao::UserProfileDao>(); }
static Model::UserProfile& Profile() { return *GameRegister::Get<Model::UserProfile>(); }

// The synced copy moves along with the profile, so OwnChange stays the same.
void EnergyAccount::OnServerChange(int32_t change) { Table().LastSyncStruct()->energy += change; }

int32_t EnergyAccount::OwnChange() const { return counted + Profile().GetEnergy() - Table().LastSyncStruct()->energy; }

void EnergyAccount::OnAnswer(int32_t told) { later = OwnChange() - told; }

void EnergyAccount::OnSync(Generated::Korvath::Messages::Structures::UserProfileStructure& answered, bool syncEnergy) {
    // Must come before the profile takes new energy. With -5 told and 1 point back since,
    // OwnChange is -4, `later` is 1 and this gives -5.
    counted = OwnChange() - later;
    if (syncEnergy) {
        Profile().SetEnergy(answered.energy);
        Profile().SetLastEnergyUpdateTime(answered.energyUpdateTime);
    }
    // Leaves the later change out of the stored number, so that it still counts as untold: a
    // profile of 9 is stored as 8, and OwnChange gives -5 + 9 - 8 = -4 again.
    answered.energy = Profile().GetEnergy() - std::exchange(later, 0);
}

void EnergyAccount::SpendOnRun(int32_t cost) {
    atStake = cost;
    GameRegister::Get<Network::Controllers::EnergyController>()->SpendEnergy(cost);
}

void EnergyAccount::OnRunSaved() {
    // The exchange empties the stake, so a second save point of the same run writes nothing here.
    if (std::exchange(atStake, 0) != 0) Table().Persist();
}

void EnergyAccount::OnRunFailed() {
    Profile().AddEnergy(std::exchange(atStake, 0));
    Table().Persist();
}

}  // namespace Korvath
