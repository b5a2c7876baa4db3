#pragma once

#include <string_view>

#include "features/economy/ProductReceivingService.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Main {

// Sells energy to whoever lacks it for a run: for crystals, and a few times a day for a video.
class EnergyPurchaseBox : public Common::TweenableWindow<> {
public:
    void Show();
    void Close();

    void onRewardedVideoAvailable(bool value);
    void OnWatchAdBtnClick();
    void onSuccesAdsWatch();
    void OnBuyEnergyBtnClick();

    void describe(Runtime::Fields& fields) override;

private:
    using PurchaseResponse = Bank::ProductReceivingService::PurchaseResponse;

    void onReceiveEnergyCallback(const Shared<PurchaseResponse>& response, const Bank::Product& payment);
    void onBuyEnergyCallback(const Shared<PurchaseResponse>& response, const Bank::Product& payment);
    static void showRewards(const PurchaseResponse& response, std::string_view title);

    Runtime::Ref<Runtime::Text> buyEnergyAttemptsText, buyEnergyCreditsPrice;
    Runtime::Ref<Runtime::Button> watchAdBtn, buyEnergyBtn;
    Runtime::Ref<Runtime::SceneObject> adWatchPanel;
};

}  // namespace Korvath::GUI::Main
