/*
 * Spends, restores and buys the player's energy. Spending and restoring change the profile at once
 * and persist it. The two ways of getting more first check that the server can be reached and that
 * the player can pay or has a try left, then leave the rest to ProductReceivingService, with
 * failures going to BankMessage::onError.
 */
#include "features/economy/EnergyController.h"

#include <algorithm>

#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/BankMessage.h"
#include "features/economy/Energy.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/run/Boosters.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Common::WithdrawKindEnum;
namespace BankMessage = GUI::BankMessage;

// Both pointers are fetched once and not owned, so the profile and the service have to be
// registered before this controller is made.
EnergyController::EnergyController()
    : profile(GameRegister::Get<Model::UserProfile>()),
      productReceivingService(GameRegister::Get<GUI::Bank::ProductReceivingService>()) {}

void EnergyController::SpendEnergy(int32_t cost) {
    TakeEnergy(*profile, cost);
    GameRegister::Get<Dao::UserProfileDao>()->Persist();
}

int32_t EnergyController::GetEnergyRestorePeriod() const {
    using ::Korvath::Common::Boosters::IEnergyRegenBooster;
    auto period = static_cast<float>(ENERGY_RESTORE_PERIOD);
    // Each booster gets the period that the one before it left, so their effects build on one
    // another in the order of collection. Boosters of other types are passed over.
    for (const auto& booster : GameRegister::Get<Services::Boosters::BoosterService>()->CollectBoosters())
        if (const auto* regen = dynamic_cast<const IEnergyRegenBooster*>(booster.get()))
            period = regen->ModifyEnergyRestorePeriod(period);
    // Rounded only after the last booster, then held at the minimum: a period brought down to 40
    // seconds becomes 60.
    return std::max(MIN_ENERGY_RESTORE_PERIOD, Runtime::toInt(Runtime::roundEven(period)));
}

void EnergyController::RestoreEnergy(int32_t count, int64_t energyUpdateTime) {
    profile->SetEnergy(std::min(profile->GetEnergy() + count, Settings::GameSettings::MAX_ENERGY));
    // Energy and its clock are both set before the single Persist, so that the stored pair belongs
    // together.
    profile->SetLastEnergyUpdateTime(energyUpdateTime);
    GameRegister::Get<Dao::UserProfileDao>()->Persist();
}

void EnergyController::BuyEnergyByCredits(BuyCallback onSuccess) {
    if (!BankMessage::CheckServerReachable()) return;
    const auto pack = GUI::Bank::FindProduct(GUI::Bank::ENERGY_BY_CREDITS_PAYMENT_NAME);
    // Too few credits raise the signal and send no request; `onSuccess` isn't called then.
    if (!GUI::Bank::IsEnoughMoneyInProfileByKind(*profile, pack, WithdrawKindEnum::CREDITS))
        return OnNotEnough.raise(WithdrawKindEnum::CREDITS);
    productReceivingService->ReceiveProduct(pack, WithdrawKindEnum::CREDITS, std::move(onSuccess),
                                            BankMessage::onError);
}

void EnergyController::ReceiveEnergyByAds(BuyCallback onSuccess) {
    if (!BankMessage::CheckServerReachable()) return;
    // Callers are expected to check the tries first. Without one this only writes to the console:
    // the player sees nothing and `onSuccess` isn't called.
    if (profile->GetBuyByAdEnergyAttempts() < 1)
        return Runtime::Console::error("Attempt to get energy for an advertisement with no attempts left");
    productReceivingService->ReceiveProduct(GUI::Bank::FindProduct(GUI::Bank::ENERGY_BY_ADS_PAYMENT_NAME),
                                            WithdrawKindEnum::ADS_PER_DAY, std::move(onSuccess), BankMessage::onError);
}

}  // namespace Korvath::Network::Controllers
