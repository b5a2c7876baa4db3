/*
 * Declares the popup for the first payment's reward, with the state it keeps between
 * notifications. InitByNotify() supplies the offer, product and rewards that the other methods
 * use, so it comes before Show(). The private methods are the steps behind the button, the answers
 * of the server and the showing at the start.
 */
#pragma once

#include <string>

#include "features/economy/Prices.h"
#include "gui/economy/AwardPopups.h"
#include "protocol/EnumsNames.h"
#include "protocol/ShopNames.h"

namespace Korvath::GUI::Common {

// What a player gets for his first payment: to look forward to, and later to take.
class FirstPaymentOfferPopup : public AbstractAwardPopup {
public:
    static constexpr int32_t SHOW_ON_START_PRIORITY = 2;
    static constexpr int32_t DELAY_CHECK_SECONDS = 5;
    // This and the next are keys of stored preferences; under a changed key, values saved earlier
    // are no longer found.
    static constexpr const char* IS_FIRST_PAYMENT_REWARD_AVAILABLE = "IsFirstPaymentRewardAvailable";
    static constexpr const char* SHOW_FIRST_POPUP_LAST_TIME = "ShowFirstPopupLastTime";
    static constexpr const char* FIRST_PAYMENT_REWARD_POPUP = "FirstPaymentRewardPopup";
    static constexpr const char *STATE = "State", *SOURCE = "Source", *SHOW_STATE = "Show";
    static constexpr const char *ON_START_SOURCE = "OnStart", *AFTER_TUTORIAL_SOURCE = "AfterTutorial";

    using Offer = Generated::Korvath::Messages::Structures::OfferStructure;

    void InitByNotify(const Shared<Offer>& offer);  // with each notification of the server; null for none
    void Show();
    void Hide();
    bool IsShown() const { return isShown; }

    void describe(Runtime::Fields& fields) override;

private:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;
    using PurchaseResponse = Generated::Korvath::Messages::Server::PurchaseResponse;

    void RemoveOffer();
    void SetUpButton();
    // Not a mere question: when the answer is yes, it also sets showSource.
    bool MayShowByItself();
    void ShowThis();
    void Take();
    void OnRefused(ErrorEnum error);
    void OnTaken(const PurchaseResponse& response);
    void GoToShop();

    Runtime::Ref<Runtime::Text> buttonText, descriptionText;
    Runtime::Ref<Runtime::Button> button;
    // Read from the offer's payment parameters and used to build the cells at each Show().
    RewardParams awards;
    Shared<Offer> firsPaymentRewardOffer;
    // Built from the offer; needed both to ask for the reward and to show it afterwards.
    Bank::Product resource;
    std::string showSource;
    bool isWasShown = false;  // by itself, since the start
    bool isShown = false;
    // Worked out at each notification that brings a readable offer, and read by the controller's
    // condition later.
    bool isReadyToShowPopupOnStartup = false;
};

}  // namespace Korvath::GUI::Common
