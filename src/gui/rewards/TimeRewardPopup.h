#pragma once

#include <cstdint>
#include <vector>

#include "protocol/RewardsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI {
class CommonRewardCell;
}

namespace Korvath::GUI::Equipment {

// What gathered while the player was away. Its time goes on while he looks at it.
class TimeRewardPopup : public Common::TweenableWindow<> {
public:
    static constexpr int32_t SHOW_ON_START_PRIORITY = 0;

    void Show();  // once the server has told what there is
    void Hide();
    void OnTakeClick();
    void OnCreditsClick();
    void OnAdsClick();
    bool IsShown() const { return isShown; }  // or opening

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    void UpdateMenu();
    void RenewIfDue();
    void OnRenewed(bool told);
    int32_t ShowAwards() const;  // gives their coins
    void ShowBonus(int32_t coins);
    std::string TimeFromReward() const;
    bool HasAwards() const;
    void OnRewardedVideoAvailable(bool value);
    void OnSuccessTakeRewardByCredits();
    void OnSuccessAdsWatch();

    Runtime::Ref<Runtime::Text> totalPlaytime, coinsIncome, itemsIncome;
    std::vector<Runtime::Ref<CommonRewardCell>> rewardCells;
    Runtime::Ref<Runtime::Button> takeButton, adsButton, creditsButton;
    Runtime::Ref<Runtime::Text> adsButtonDescription, creditsButtonDescription, price;
    Shared<Generated::Korvath::Messages::Server::TimeRewardStateResponse> state;
    float responseRealTime = 0;
    float timeToUpdate = 1;
    float renewalTime = 0;
    bool isShown = false;
    int32_t bonusCreditsPrice = 0;
};

}  // namespace Korvath::GUI::Equipment
