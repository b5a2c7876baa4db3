/*
 * Fills a panel with the count of unlocked tiers, the number of available awards and a progress
 * bar, all read from BattlePassController. The values are read when Init runs, so later changes
 * show after the next Init; the bar alone follows a frame later. A click goes through
 * CheckInController, and the battle pass window opens in the callback.
 */
#include "gui/battlepass/BattlePassPanel.h"

#include "common/Wait.h"
#include "features/controllers/CheckInController.h"
#include "features/rewards/BattlePassController.h"
#include "gui/Shortcuts.h"
#include "gui/battlepass/BattlePassWindow.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "windows/NotificationLabel.h"

namespace Korvath::GUI::BattlePass {

using Network::Controllers::BattlePassController, Network::Controllers::CheckInController;

void BattlePassPanel::describe(Runtime::Fields& fields) {
    fields.ref("progressBar", progressBar);
    fields.ref("levelText", levelText);
    fields.ref("notificationLabel", notificationLabel);
    fields.ref("button", button);
}

void BattlePassPanel::Init() {
    const auto& controller = *GameRegister::Get<BattlePassController>();
    button->setHandler({this, &BattlePassPanel::onClick});
    levelText->setText(std::to_string(controller.GetUnlockedTiersCount()));
    notificationLabel->SetCountOnRedBubble(controller.GetAwailableAwards());
    const auto showProgress = [this] {  // once the map is laid out
        // The share is fetched when the callback runs, not at Init. It is taken of the parent's
        // width: 0.4 of 300 gives a bar of 120.
        const float share = GameRegister::Get<BattlePassController>()->GetRelativeProgress();
        progressBar->setSize({progressBar->parent()->width() * share, progressBar->height()});
    };
    ::Korvath::Utils::Wait::ForNextFrame({this, showProgress});
}

void BattlePassPanel::onClick() {
    GameRegister::Get<CheckInController>()->SyncIfNeedAndThen([] { menu().battlePassWindow->Show(); }, {}, false, true);
}

}  // namespace Korvath::GUI::BattlePass

template struct Runtime::Registered<Korvath::GUI::BattlePass::BattlePassPanel>;
