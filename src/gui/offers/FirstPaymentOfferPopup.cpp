/*
 * Keeps the offer of a reward for the first payment and shows it in a popup. Each notification of
 * the server replaces the offer, the product built from it and the rewards, or removes the offer.
 * The popup may open by itself through the collision controller, or by a call of Show(). Its
 * button depends on the offer: an active one is taken from the server for free, and otherwise the
 * player is led to the shop. Two stored preferences carry over between runs whether there is an
 * offer and when the popup last opened by itself.
 */
#include "gui/offers/FirstPaymentOfferPopup.h"

#include "data/ServerTimeSynchronization.h"
#include "features/economy/BankMessage.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/ConcurrentPopupCollisionController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "network/NetworkMonitor.h"
#include "platform/ProfileEventService.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/Shop.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/Asking.h"
#include "windows/MessageBox.h"
#include "windows/PaymentHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Common {

namespace Preferences = Runtime::Preferences;
using Generated::Korvath::Common::WithdrawKindEnum;
using Network::Controllers::ConcurrentPopupCollisionController;
using Resources::Payments::PaymentResource;
using Runtime::Localisation::translate;

namespace {

// The server's time rather than the device's, so that changing the clock of the device doesn't
// shift the period between two showings.
int32_t Now() {
    return static_cast<int32_t>(GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime());
}

// Saved at once. MayShowByItself() reads the number back and takes anything above 0 as available.
void NoteAvailable(bool available) {
    Preferences::set(FirstPaymentOfferPopup::IS_FIRST_PAYMENT_REWARD_AVAILABLE, available ? 1 : 0);
    Preferences::save();
}

// Dresses the offer up as a shop product, because the receiving service and the bank's award
// window work with products.
Bank::Product ProductOf(const FirstPaymentOfferPopup::Offer& offer) {
    const auto product = makeShared<PaymentResource>();
    product->id = offer.id;
    product->paymentKey = offer.paymentKey;
    product->nameKey = offer.nameKey;
    product->priceString = offer.priceString;
    product->paymentParams = offer.paymentParams;
    product->paymentType = Resources::Payments::PaymentType::BUNDLE;  // several things, shown when they come
    return product;
}

}  // namespace

void FirstPaymentOfferPopup::describe(Runtime::Fields& fields) {
    AbstractAwardPopup::describe(fields);
    fields.ref("buttonText", buttonText);
    fields.ref("descriptionText", descriptionText);
    fields.ref("button", button);
    fields.call("Hide", &FirstPaymentOfferPopup::Hide);
}

// A missing offer and one whose rewards can't be read end the same way, without an offer.
// Otherwise the order matters: NoteAvailable() has to come before MayShowByItself(), which reads
// what it stored.
void FirstPaymentOfferPopup::InitByNotify(const Shared<Offer>& offer) {
    firsPaymentRewardOffer = offer;
    if (!offer) return RemoveOffer();
    const auto rewards = Utils::PaymentHelper::TryExtractPaymentParams(offer->paymentParams, 1);
    if (!rewards) {
        Runtime::Console::error("The reward for the first payment can't be read: " + offer->paymentParams);
        return RemoveOffer();
    }
    menu().mapMenu->InitFirstPaymentOfferButton(offer->isActive);
    resource = ProductOf(*offer);
    awards = *rewards;
    NoteAvailable(true);
    SetUpButton();
    isReadyToShowPopupOnStartup = MayShowByItself();
    // The controller gets a condition that reads the member when it is called, so a later
    // notification that sets the flag anew also counts for a popup already waiting.
    GameRegister::Get<ConcurrentPopupCollisionController>()->PutPopup(
        ConcurrentPopupCollisionController::GROUP_STARTUP, SHOW_ON_START_PRIORITY,
        {this, &FirstPaymentOfferPopup::ShowThis}, [this] { return isReadyToShowPopupOnStartup; }, DELAY_CHECK_SECONDS);
}

void FirstPaymentOfferPopup::RemoveOffer() {
    firsPaymentRewardOffer = nullptr;
    menu().mapMenu->HideFirstPaymentOfferButton();
    NoteAvailable(false);
}

// With no offer the button leads to the shop, just as with one that isn't active yet. The
// description is shown only in that case.
void FirstPaymentOfferPopup::SetUpButton() {
    const bool active = firsPaymentRewardOffer && firsPaymentRewardOffer->isActive;
    buttonText->setText(translate(active ? "Take" : "GotoShop"));
    button->setHandler({this, active ? &FirstPaymentOfferPopup::Take : &FirstPaymentOfferPopup::GoToShop});
    descriptionText->object().setActive(!active);
}

// Needs an offer, as it is read unchecked. A period below 1 switches this off, and an active offer
// doesn't open by itself. A last time of 0 means never shown; otherwise more than the period must
// have passed: with 3600 and a last time of 10000, 13600 is too early and 13601 will do.
bool FirstPaymentOfferPopup::MayShowByItself() {
    const int32_t period = Settings::GameSettings::AutoShowFirstPaymentRewardPopupPeriodSeconds;
    if (period < 1 || firsPaymentRewardOffer->isActive) return false;
    const int32_t last = Preferences::whole(SHOW_FIRST_POPUP_LAST_TIME);
    const bool may =
        (last == 0 || Now() - last > period) && Preferences::whole(IS_FIRST_PAYMENT_REWARD_AVAILABLE) > 0 &&
        !GameRegister::Get<Popup::MessageBox>()->IsShowed() &&
        GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() && !isWasShown && menu().IsShowed();
    // Set only on success, for ShowThis() to send along with its event.
    if (may) showSource = ON_START_SOURCE;
    return may;
}

// The way in for the controller. Only here are the event sent, the time stored and isWasShown set,
// so opening the popup through Show() doesn't delay the next showing by itself.
void FirstPaymentOfferPopup::ShowThis() {
    GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(
        FIRST_PAYMENT_REWARD_POPUP, {{STATE, SHOW_STATE}, {SOURCE, showSource}});
    isWasShown = true;
    Preferences::set(SHOW_FIRST_POPUP_LAST_TIME, Now());
    Preferences::save();
    Show();
}

// The button is set up again, since the offer may have changed since the last notification
// prepared it.
void FirstPaymentOfferPopup::Show() {
    SetUpButton();
    Utils::WindowTweenHelper::ReOpen(*this);
    BuildRewardCells(awards);
    isShown = true;
}

void FirstPaymentOfferPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    isShown = false;
}

// Both handlers capture asking, so what SwitchOff() returned lives on until they are gone and not
// just until this method returns.
void FirstPaymentOfferPopup::Take() {
    const auto asking = SwitchOff({button, bg->object().get<Runtime::Button>()});
    GameRegister::Get<Bank::ProductReceivingService>()->ReceiveProduct(
        resource, WithdrawKindEnum::FREE,
        {this, [this, asking](const auto& response, const auto&) { OnTaken(*response); }},
        {this, [this, asking](auto error) { OnRefused(error); }});
}

// Only a reward that is already owned ends the offer. After any other error the popup stays open
// and the offer is kept, so the player can try again.
void FirstPaymentOfferPopup::OnRefused(ErrorEnum error) {
    BankMessage::ShowError(error);
    if (!Network::Transport::Generated::ErrorEnumX::IsAlreadyOwnedError(error)) return;
    Hide();
    RemoveOffer();
}

// The popup closes before the bank shows what came. The awards are those of the response, not the
// ones read from the offer.
void FirstPaymentOfferPopup::OnTaken(const PurchaseResponse& response) {
    Hide();
    menu().mapMenu->HideFirstPaymentOfferButton();
    menu().bankMenu->ShowAward(resource, response.awards, {}, WithdrawKindEnum::NONE);
}

// To what costs money there.
void FirstPaymentOfferPopup::GoToShop() {
    Hide();
    menu().GoToScreen(MainMenuScreenIndex::BANK, false);
    menu().bankMenu->ScrollToCrystals();
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::FirstPaymentOfferPopup>;
