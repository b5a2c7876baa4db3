/*
 * Shows the resources that came back in the rewarding popup and sends the same list off as an
 * earned-currency event; an empty list does neither, so callers needn't check.
 */
#include "gui/items/Refund.h"

#include "gui/economy/AwardPopups.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Equipment {

void ShowRefund(const List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>& refund) {
    if (refund.empty()) return;
    GameRegister::Get<AppMenu>()->rewardingPopup()->Show(refund, "RefundedResources", true, {}, true);
    ::Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(refund);
}

}  // namespace Korvath::GUI::Equipment
