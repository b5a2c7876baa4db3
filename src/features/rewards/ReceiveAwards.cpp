/*
 * Hands awards from the server to the product receiving service and reports earned currency.
 * ReceiveAwards grants first and shows afterwards, so listeners of OnAwardsReceived run when the
 * grant has been made.
 */
#include "features/rewards/ReceiveAwards.h"

#include "features/economy/ProductReceivingService.h"
#include "platform/StatisticEventsUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Rewards {

void GrantAwards(const AwardList& awards) {
    GameRegister::Get<GUI::Bank::ProductReceivingService>()->InitProfile(awards, nullptr, nullptr, false, false);
}

void ShowAwards(const AwardList& awards) {
    GameRegister::Get<GUI::Bank::ProductReceivingService>()->OnAwardsReceived.raise(awards);
}

void ReceiveAwards(const AwardList& awards) {
    GrantAwards(awards);
    ShowAwards(awards);
    Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
}

}  // namespace Korvath::Rewards
