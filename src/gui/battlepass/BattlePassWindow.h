#pragma once

#include <cstdint>
#include <memory>

#include "features/economy/Prices.h"
#include "protocol/BattlePassNames.h"
#include "protocol/ShopNames.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Common {
class Asking;
}

namespace Korvath::GUI::BattlePass {

// The season: its task, the road of its tiers and what they give. Everything it shows is read anew with each refresh.
class BattlePassWindow : public Common::TweenableWindow<> {
public:
    static constexpr float TWEEN_SCROLL_TIME = 0.3f, REFRESH_INTERVAL = 60;
    static constexpr float CELL_HEIGHT = 262, TIER_ITEM_HEIGHT = 262;
    static constexpr int32_t ALL_ITEMS_CODE = -1;
    static constexpr float ALL_PASS_LOCKED_DESCR_WIDTH = 365;
    static constexpr float SILVER_PASS_LOCKED_DESCR_WIDTH = 685;
    static constexpr float ALL_PASS_UNLOCKED_DESCR_WIDTH = 1000;

    // Nothing opens, and what is open closes, while the pass isn't one of the season.
    void Show();
    void Hide();
    void Init();  // refreshes it
    void SendBattlePassRewardRequest(int32_t tierIx, int32_t gradeId);
    void OnBattlePassRewardNotification() { Init(); }  // the rewards are granted already
    void OnSeasonToggle(bool known);

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

private:
    using BattlePassRewardResponse = Generated::Korvath::Messages::Server::BattlePassRewardResponse;
    using PurchaseResponse = Generated::Korvath::Messages::Server::PurchaseResponse;

    void ShowTask();
    void ShowPassButtons();
    void ShowTimeLeft();
    void ShowTiers();
    void ShowUnlockTierButton();
    void ShowUnlockTierButtonSoon();
    void ScrollToCurrentTier();
    void OnShown();
    void OnTakeAllClick();
    void OnBuyPassClick();
    void OnUnlockTierClick();
    void BuyTier();
    void onBuyBattlePassTierSucces(const PurchaseResponse& response);
    void OnRewards(const BattlePassRewardResponse& response);

    Runtime::Ref<Runtime::Rectangle> unlockTiersButonRectTransform;
    Runtime::Ref<Runtime::Text> description, currentLevelText;
    Runtime::Ref<Runtime::Button> buySilverPassButton, buyGoldPassButton, unlockTierButton;
    Runtime::Ref<Runtime::SceneObject> silverPassGradient, goldPassGradient;
    Runtime::Ref<Runtime::SceneObject> silverOwned, goldOwned;  // say so on top of their lanes
    Runtime::Ref<Runtime::Image> missionIcon;
    Runtime::Ref<Runtime::Text> missionText;
    Runtime::Ref<Runtime::Button> takeAllButton;
    Runtime::Ref<Runtime::Rectangle> progressBar;
    Runtime::Ref<Runtime::ScrollArea> scrollRect;
    Runtime::Ref<Runtime::RecyclingList> tierList;
    Runtime::Ref<Runtime::Text> unlockTierPrice;
    float internalProgressWidth = 384;
    int32_t shownSeasonEnd = 0;            // no two seasons end at once
    std::weak_ptr<Common::Asking> asking;  // for rewards; one request at a time
};

}  // namespace Korvath::GUI::BattlePass
