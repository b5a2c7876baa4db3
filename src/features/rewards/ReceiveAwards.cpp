#include "features/rewards/ReceiveAwards.h"

#include "features/economy/ProductReceivingService.h"
#include "gui/economy/AwardPopups.h"
#include "gui/framework/AppMenu.h"
#include "platform/StatisticEventsUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Rewards {

void GrantAwards(const AwardList& awards) {
    GameRegister::Get<GUI::Bank::ProductReceivingService>()->InitProfile(awards, nullptr, nullptr, false, false);
}

void ShowAwards(const AwardList& awards) {
    GUI::Common::Awards shown = awards;
    std::erase(shown, nullptr);
    auto* popup = GameRegister::Get<GUI::AppMenu>()->rewardingPopup();
    if (popup && !shown.empty()) popup->Show(shown, "Rewards", true, {}, true);
}

void ReceiveAwards(const AwardList& awards) {
    GrantAwards(awards);
    ShowAwards(awards);
    Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
}

}  // namespace Korvath::Rewards
