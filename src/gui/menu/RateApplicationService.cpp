/*
 * Decides whether to ask the player for a rating, and fetches the reward for it. One stored number
 * carries the state from one start to the next: the level from which to ask again, or the marker
 * for never. RateIfNeed reads it and moves it on, while two of the prompt's buttons come back here
 * to set the marker. The reward is received like a product that costs nothing.
 */
#include "gui/menu/RateApplicationService.h"

#include <algorithm>

#include "common/Wait.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/ReceiveAwards.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/RateApplicationPopup.h"
#include "network/AbstractPlatformDependent.h"
#include "network/NetworkMonitor.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Shop.h"
#include "runtime/system/App.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services {

using Settings::GameSettings;
namespace Preferences = Runtime::Preferences;

RateApplicationService::RateApplicationService() : profile(GameRegister::Get<Model::UserProfile>()) {}

bool RateApplicationService::RateIfNeed(Runtime::Action<> onCloseAction) {
    const int32_t due = Preferences::whole(RATE_APP_SHOWED_PREFS, SHOW_ON_LVLS[0]);
    const int32_t level = profile->GetLevel();
    // The marker needs a test of its own: as -1 it would pass the comparison with the level.
    if (due == NOT_SHOW_AGAIN_KEY || level < due || !HasStorePage() || Runtime::Application::inEditor() ||
        !GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() || !GUI::Bank::IsRateAppAvailable(*profile))
        return false;
    // The first step above both numbers comes next, so steps that were jumped over are dropped:
    // due 5 at level 22 gives 45. Due 45 at level 45 finds none, and the marker ends the asking.
    const auto* next = std::ranges::upper_bound(SHOW_ON_LVLS, std::max(due, level));
    const int32_t nextLevel = next == std::end(SHOW_ON_LVLS) ? NOT_SHOW_AGAIN_KEY : *next;
    Utils::Wait::ForSeconds(1, [this, nextLevel, onCloseAction] {
        // Stored only as the prompt comes, so a game closed within that second asks again later.
        SetShowLvl(nextLevel);
        GUI::menu().rateApplicationPopup->Show(onCloseAction, GameSettings::IsRateAppByRewardAvailable);
    });
    return true;
}

void RateApplicationService::RateApplication() {
    GameRegister::platformDependent->RequestUserReview();
    SetShowLvl(NOT_SHOW_AGAIN_KEY);
    if (GameSettings::IsRateAppByRewardAvailable) ReceiveRateAppReward();
}

void RateApplicationService::DisableShowing() { SetShowLvl(NOT_SHOW_AGAIN_KEY); }

void RateApplicationService::SetShowLvl(int32_t level) {
    Preferences::set(RATE_APP_SHOWED_PREFS, level);
    Preferences::save();
}

void RateApplicationService::ReceiveRateAppReward() {
    using GUI::Bank::ProductReceivingService;
    GameRegister::Get<ProductReceivingService>()->ReceiveProduct(
        GUI::Bank::FindProduct(GUI::Bank::RATE_APP_REWARD_PAYMENT_NAME), GUI::Bank::WithdrawKindEnum::FREE,
        [](const auto& response, const auto&) {
            GUI::menu().mapMenu->InitRateAppRewardButton();
            Rewards::ShowAwards(response->awards);
            Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(response->awards);
        },
        GUI::BankMessage::onError);
}

void RateApplicationService::ShowRateAppRewardPopup() { GUI::menu().rateAppByRewardPopup->Show({}, true); }

bool RateApplicationService::HasStorePage() { return !Runtime::Application::setting("KORVATH_STORE_PAGE").empty(); }

}  // namespace Korvath::Services
