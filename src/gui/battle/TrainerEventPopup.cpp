/*
 * Offers one ability in exchange for a rewarded video or credits and tells the caller once it has
 * been picked. Show stores the caller's handler and prepares the cell, the price and the buttons;
 * a click disables both buttons and starts one way of paying. Success leads to TakeAbility,
 * failure enables the buttons again. The choice itself arrives in OnAbilitySelected, which calls
 * the stored handler and then Hide, and Hide reports the end of the event.
 */
#include "gui/battle/TrainerEventPopup.h"

#include <utility>

#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/economy/Prices.h"
#include "features/economy/SpendMoneyController.h"
#include "gui/bank/PremiumSuggest.h"
#include "gui/battle/AbilityCell.h"
#include "gui/battle/EventsController.h"
#include "gui/economy/IconsHelper.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Event {

using Network::Controllers::SpendMoneyController;

static Advertising::AdvertisingBehaviour& Videos() { return *GameRegister::Get<AppMenu>()->advertising(); }

void TrainerEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("AbilityCell", AbilityCell);
    fields.ref("currencyBtn", currencyBtn);
    fields.ref("currencyPrice", currencyPrice);
    fields.ref("adsBtn", adsBtn);
    fields.ref("adsIcon", adsIcon);
    fields.ref("premiumSuggest", premiumSuggest);
    fields.call("Hide", &TrainerEventPopup::Hide);
}

void TrainerEventPopup::Init() {
    GamePausingUIWindow::Init();
    adsBtn->addHandler({this, &TrainerEventPopup::OnAdsBtnClick});
    currencyBtn->addHandler({this, &TrainerEventPopup::OnCurrencyBtnClick});
    AbilityCell->SetOnClickListener({this, &TrainerEventPopup::OnAbilitySelected});
}

void TrainerEventPopup::Show(AbilityType ability, Runtime::Action<AbilityType> selected) {
    onSelected = std::move(selected);
    // The buttons become clickable in the callback handed to ReOpen, not here.
    Utils::WindowTweenHelper::ReOpen(*this, {this, [this] { ToggleBtns(true); }}, "NpcWindow");
    for (const auto& button : {currencyBtn, adsBtn}) button->closeForAMoment();
    // A flag left set by the previous choice would make both click handlers and OnAbilitySelected
    // return at once.
    isSelected = false;
    // The cell stays locked until TakeAbility, so the ability can't be picked before it is paid
    // for.
    AbilityCell->SetInteractable(false);
    AbilityCell->SetAbility(ability);
    currencyPrice->setText(std::to_string(Bank::GetNpcAbilityCostInCredits()));
    RefreshButtons();
    premiumSuggest->ConditionalActive({this, &TrainerEventPopup::RefreshButtons});
    GamePausingUIWindow::Show();
}

void TrainerEventPopup::RefreshButtons() {
    const bool premium = Advertising::AreVideosSpared();
    adsIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
    // With premium the ads button shows whether or not a video is ready, and the credits button
    // goes. Otherwise each depends on its own source: no video but a reachable server leaves just
    // the credits button, and with neither both are gone.
    adsBtn->object().setActive(premium || Videos().IsRewardedVideoAvailable(false));
    currencyBtn->object().setActive(!premium && GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable());
}

void TrainerEventPopup::ToggleBtns(bool enable) {
    currencyBtn->setInteractable(enable);
    adsBtn->setInteractable(enable);
}

void TrainerEventPopup::TakeAbility() {
    AbilityCell->SetInteractable(true);
    AbilityCell->Pick();
}

void TrainerEventPopup::OnAdsBtnClick() {
    if (isSelected) return;
    Runtime::Audio::play("Click");
    // Both buttons are locked while the answer is awaited, so that one offer isn't paid for twice;
    // OnFailAdsWatch unlocks them.
    ToggleBtns(false);
    Videos().ShowRewardedVideo(Advertising::Placement::NPC_ABILITY, {this, &TrainerEventPopup::OnSuccessAdsWatch},
                               {this, &TrainerEventPopup::OnFailAdsWatch}, false);
}

// The ability is given at once; the server only hears of it.
void TrainerEventPopup::OnSuccessAdsWatch() {
    TakeAbility();
    GameRegister::Get<SpendMoneyController>()->BuyNpcAbilityByAds(
        [](const auto&, const auto&) { Runtime::Console::info("BuyNpcAbilityByAds Success"); },
        [](auto) { Runtime::Console::info("BuyNpcAbilityByAds Fail"); }, false, true);
}

void TrainerEventPopup::OnFailAdsWatch() { ToggleBtns(true); }

void TrainerEventPopup::OnCurrencyBtnClick() {
    if (isSelected) return;
    Runtime::Audio::play("Click");
    ToggleBtns(false);
    // Unlike after a video, the ability waits for the server's success; a failed purchase gives
    // nothing and unlocks the buttons.
    GameRegister::Get<SpendMoneyController>()->BuyNpcAbilityByCredits(
        {this, [this](const auto&, const auto&) { OnPurchaseSuccess(); }}, {this, [this](auto) { OnFailPurchase(); }});
}

void TrainerEventPopup::OnPurchaseSuccess() { TakeAbility(); }
void TrainerEventPopup::OnFailPurchase() { ToggleBtns(true); }

void TrainerEventPopup::OnAbilitySelected(AbilityType type) {
    if (std::exchange(isSelected, true)) return;
    ToggleBtns(false);
    // The handler is emptied before it is called, so it runs once per Show. It comes ahead of
    // Hide, so the caller knows the choice before FinishEvent is called.
    std::exchange(onSelected, {})(type);
    Hide();
}

void TrainerEventPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    GamePausingUIWindow::Hide();
    GameRegister::Get<Game::Player::EventsController>()->FinishEvent();
}

}  // namespace Korvath::GUI::Event

template struct Runtime::Registered<Korvath::GUI::Event::TrainerEventPopup>;
