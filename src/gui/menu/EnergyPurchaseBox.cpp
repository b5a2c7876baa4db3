/*
 * Offers energy in two ways, for crystals or for a rewarded video, and shows what was received.
 * Show fills the box and decides whether the video is offered at all. Either button starts its
 * request and closes the box at once, so the answers come back to a closed box. A purchase needs
 * one answer, a video two: first that it was watched, then that EnergyController granted the
 * energy. Both ways meet in showRewards.
 */
#include "gui/menu/EnergyPurchaseBox.h"

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/economy/EnergyController.h"
#include "features/economy/PaymentKeys.h"
#include "gui/Shortcuts.h"
#include "gui/economy/AwardPopups.h"
#include "gui/fastbattle/FastBattlePopup.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Main {

using Network::Controllers::EnergyController;

void EnergyPurchaseBox::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("buyEnergyAttemptsText", buyEnergyAttemptsText);
    fields.ref("watchAdBtn", watchAdBtn);
    fields.ref("buyEnergyBtn", buyEnergyBtn);
    fields.ref("buyEnergyCreditsPrice", buyEnergyCreditsPrice);
    fields.ref("adWatchPanel", adWatchPanel);
    fields.call("Close", &EnergyPurchaseBox::Close);
}

void EnergyPurchaseBox::Show() {
    watchAdBtn->setHandler({this, &EnergyPurchaseBox::OnWatchAdBtnClick});
    buyEnergyBtn->setHandler({this, &EnergyPurchaseBox::OnBuyEnergyBtnClick});
    Utils::WindowTweenHelper::ReOpen(*this);

    const int32_t attempts = player().GetBuyByAdEnergyAttempts();
    buyEnergyAttemptsText->setText(Runtime::Localisation::translate("BuyEnergyAttempts", attempts));
    auto& advertising = *GameRegister::Get<AppMenu>()->advertising();
    // The button follows the readiness of a video, now and later through the callback. The
    // callback doesn't touch the panel around it, which is settled below.
    watchAdBtn->setInteractable(advertising.IsRewardedVideoAvailable(true));
    advertising.AddCallbackOnRewardedVideoAvailable({this, &EnergyPurchaseBox::onRewardedVideoAvailable});

    using Generated::Korvath::Common::WithdrawKindEnum;
    // Without this payment resource the label keeps the text it had.
    if (const auto pack = resources().GetPaymentResource(Bank::ENERGY_BY_CREDITS_PAYMENT_NAME))
        buyEnergyCreditsPrice->setText(Runtime::format("x{0}", Bank::GetPriceByKind(pack, WithdrawKindEnum::CREDITS)));

    // All four conditions must hold. With 0 attempts left, for example, the panel stays hidden
    // even when a video is ready, and the purchase for crystals remains.
    adWatchPanel->setActive(Advertising::AreVideosShown() && !Advertising::AreVideosSpared() &&
                            GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() && attempts > 0);
}

void EnergyPurchaseBox::onRewardedVideoAvailable(bool value) { watchAdBtn->setInteractable(value); }

void EnergyPurchaseBox::OnWatchAdBtnClick() {
    // The box closes without waiting for the video to end, so the steps after it mustn't count on
    // an open box.
    GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(
        Advertising::Placement::ENERGY, {this, &EnergyPurchaseBox::onSuccesAdsWatch}, {}, true);
    Runtime::Audio::play("Click");
    Close();
}

// Watching gives nothing by itself: the energy is requested only here, after the video has
// succeeded.
void EnergyPurchaseBox::onSuccesAdsWatch() {
    GameRegister::Get<EnergyController>()->ReceiveEnergyByAds({this, &EnergyPurchaseBox::onReceiveEnergyCallback});
}

void EnergyPurchaseBox::OnBuyEnergyBtnClick() {
    GameRegister::Get<EnergyController>()->BuyEnergyByCredits({this, &EnergyPurchaseBox::onBuyEnergyCallback});
    Close();
}

void EnergyPurchaseBox::onReceiveEnergyCallback(const Shared<PurchaseResponse>& response, const Bank::Product&) {
    showRewards(*response, "Rewards");
}

void EnergyPurchaseBox::onBuyEnergyCallback(const Shared<PurchaseResponse>& response, const Bank::Product&) {
    showRewards(*response, "PurchaseTitle");
}

// Static because it needs nothing from the box. The top panel is refreshed before the popup is
// shown, and both ways differ only in the title.
void EnergyPurchaseBox::showRewards(const PurchaseResponse& response, std::string_view title) {
    menu().topMenu->UpdateAllParameters(true, true);
    GameRegister::Get<AppMenu>()->rewardingPopup()->Show(response.awards, title, true, {}, true);
    menu().fastBattlePopup->Refresh();  // which may be affordable now
}

void EnergyPurchaseBox::Close() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::EnergyPurchaseBox>;
