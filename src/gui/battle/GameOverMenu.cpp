/*
 * Offers the fallen hero another life for a held one, for credits or for a video, while a
 * countdown runs. Show stores the callbacks and opens the offer; from then on the state in offer
 * decides what counts. Clicks and the countdown work only while it is Open, and answers to a
 * payment only while it is Paying and the showing is still the one that asked. A revival calls the
 * callback for its kind and raises revivalAttemptNumber, while a refusal or the end of the
 * countdown calls closeCallback.
 */
#include "gui/battle/GameOverMenu.h"

#include <utility>

#include "common/MobileLogger.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/SpendMoneyController.h"
#include "features/run/UserProgressController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/economy/IconsHelper.h"
#include "platform/Placement.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/World.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/SupplyHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Scene {

using Network::Controllers::SpendMoneyController;
using Network::Controllers::UserProgressController;

constexpr int32_t MOST_ATTEMPTS = 3;
constexpr float TIME_TO_SEE = 1;     // before a press beside the buttons counts
constexpr float TIME_TO_DECIDE = 3;  // before a life is sold to who clicks on as he did in the fight

void GameOverMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("buyIcon", buyIcon);
    fields.ref("timerText", timerText);
    fields.ref("price", price);
    fields.ref("attempts", attempts);
    fields.ref("buyBtn", buyBtn);
    fields.ref("advertisingBtn", advertisingBtn);
    fields.ref("adsIcon", adsIcon);
    fields.ref("closeBnt", closeBnt);
    fields.call("Decline", &GameOverMenu::Decline);
}

void GameOverMenu::Show(Runtime::Action<> close, Runtime::Action<> byWastedLife, Runtime::Action<> byPurchasedLife) {
    Utils::WindowTweenHelper::ReOpen(*this);
    offer = Offer::Open;
    // Gives this showing its own number, so that an answer to an earlier one can be told apart and
    // dropped.
    ++showing;
    SeeAnew();
    closeCallback = std::move(close);
    onRevivedByWastedLife = std::move(byWastedLife);
    onRevivedByPurchasedLife = std::move(byPurchasedLife);
    InitBuyBtn();
    InitAdvertisingBtn();
    SetButtonsInteractable(true);
    ShowCounter(SECONDS);
    // On attempt 1 the text gets 3 - 1 = 2.
    attempts->setText(Runtime::Localisation::translate("Attempts", MOST_ATTEMPTS - revivalAttemptNumber));
}

// A life that the player holds comes first, then one for credits.
void GameOverMenu::InitBuyBtn() {
    const bool hasLife = GameRegister::Get<UserProgressController>()->IsAvailableRevivalByWastedLife();
    const std::string icon =
        hasLife ? Utils::SupplyHelper::GetIconKey(Korvath::Common::BonusType::LIFE) : Bank::CRYSTAL_ICON_NAME;
    buyIcon->setPicture(resources().GetSprite(icon));
    price->setText(std::to_string(hasLife ? 1 : Bank::GetOneLifeCost(revivalAttemptNumber)));
    // Icon, price and handler all follow the same hasLife, so the button takes what it shows. A
    // held life costs 1.
    buyBtn->setHandler({this, hasLife ? &GameOverMenu::OnRevivalByLifeBtnClick : &GameOverMenu::OnBuyBtnClick});
}

// A video gives the first life of a run.
void GameOverMenu::InitAdvertisingBtn() {
    auto* videos = GameRegister::Get<AppMenu>()->advertising();
    advertisingBtn->object().setActive(revivalAttemptNumber == 1 && videos && Bank::IsRevivalAdsAvailable(player()) &&
                                       videos->IsRewardedVideoAvailable(true));
    adsIcon->setPicture(Utils::IconsHelper::GetAdsOrPremiumIcon());
    advertisingBtn->setHandler({this, &GameOverMenu::OnAdvertisingBtnClick});
}

void GameOverMenu::SetButtonsInteractable(bool interactable) {
    auto* videos = GameRegister::Get<AppMenu>()->advertising();
    const bool videoAvailable = videos && videos->IsRewardedVideoAvailable(true);
    Runtime::Console::warning("GameOverMenu.SetButtonsInteractable: videoAvailable={0}", videoAvailable);
    closeBnt->setInteractable(interactable);
    buyBtn->setInteractable(interactable);
    // Switching the buttons on again doesn't open this one unless a video is ready.
    advertisingBtn->setInteractable(interactable && videoAvailable);
}

void GameOverMenu::OnAdvertisingBtnClick() {
    if (offer != Offer::Open) return;
    Runtime::Audio::play("Click");
    // The number is copied at the click. If the window has been shown again by the time the video
    // ends, the copy no longer matches and the result is ignored.
    const auto watched = [this, ofShowing = showing] { BuyOneLifeByAds(ofShowing); };
    const auto failed = [this, ofShowing = showing] {
        Quorvane::Logging::MobileLogger::logError("onFailAdsWatch", true);
        if (offer == Offer::Paying && showing == ofShowing) std::exchange(closeCallback, {})();
    };
    Close({this, [this, watched, failed] {
               if (offer == Offer::Paying)
                   GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(
                       Advertising::Placement::REVIVAL, {this, watched}, {this, failed}, true);
           }});
    // Comes after Close, which sets Closed. The callback for the hidden window looks for Paying,
    // and without this line it would start no video.
    offer = Offer::Paying;
}

void GameOverMenu::BuyOneLifeByAds(int32_t ofShowing) {
    const auto isAwaited = [this, ofShowing] { return offer == Offer::Paying && showing == ofShowing; };
    GameRegister::Get<SpendMoneyController>()->BuyOneLifeByAds(
        {this,
         [this, isAwaited](const auto&, const auto&) {
             if (!isAwaited()) return;
             // Closed before the callback runs, so a repeated answer finds nothing awaited and
             // gives no second life.
             offer = Offer::Closed;
             Runtime::Console::warning("GameOverMenu.onBuyOneLifeSucces");
             std::exchange(onRevivedByPurchasedLife, {})();
             ++revivalAttemptNumber;
             Runtime::Audio::play("WindowRevive");
         }},
        {this, [this, isAwaited](ErrorEnum error) {
             Runtime::Console::warning("GameOverMenu.onBuyOneLifeFail(ads): {0}", Runtime::nameOf(error));
             // The window is already hidden, so there is no offer to go back to and the run ends.
             if (isAwaited()) std::exchange(closeCallback, {})();
         }});
}

void GameOverMenu::ShowCounter(int32_t seconds) {
    counter = seconds;
    timerText->setText(std::to_string(counter));
}

void GameOverMenu::onFrame() {
    if (Runtime::World::appPaused()) return;
    // Counted in unscaled time and before the test of offer, so it goes on while a payment is
    // pending. The countdown below stands still then.
    seenFor += Runtime::Time::unscaledDelta();
    if (seenFor > TIME_TO_DECIDE) buyBtn->setRest(Runtime::Rest::None);  // the offer won't wait for his hand to rest
    if (offer != Offer::Open) return;
    oneSecInterval -= Runtime::Time::delta();
    if (oneSecInterval > 0) return;
    // Set to 1 without carrying over the rest, so a frame of three seconds takes only one second
    // off the counter.
    oneSecInterval = 1;
    ShowCounter(counter - 1);
    if (counter <= 0) Decline();
}

// He sees the offer anew, and the press that brings him back was meant for the window.
void GameOverMenu::onAppPaused(bool) { SeeAnew(); }

void GameOverMenu::SeeAnew() {
    seenFor = 0;
    buyBtn->setRest(Runtime::Rest::Long);
}

// Beside the buttons it ends the run. One that was still meant for the fight doesn't, however long he holds it.
void GameOverMenu::onPointerDown(Runtime::Pointer&) { pressedUnseen = seenFor < TIME_TO_SEE; }

void GameOverMenu::onPointerClick(Runtime::Pointer& pointer) {
    // The time of the press decides, not that of the release: pressed at 0.8 and let go at 2
    // seconds, it doesn't count. A press on the popup's own contents is ignored too.
    if (!pressedUnseen && pointer.pressed && !pointer.pressed->isBelow(popupTransform->object())) Decline();
}

void GameOverMenu::Close(Runtime::Action<> hidden) {
    offer = Offer::Closed;
    SetButtonsInteractable(false);
    Utils::WindowTweenHelper::Hide(*this, std::move(hidden));
}

void GameOverMenu::Decline() {
    if (offer != Offer::Open) return;
    // Closing first means that a second refusal, even from inside the callback, stops at the test
    // above.
    Close();
    std::exchange(closeCallback, {})();
}

void GameOverMenu::OnRevivalByLifeBtnClick() {
    if (offer == Offer::Open) Revive(std::exchange(onRevivedByWastedLife, {}));
}

void GameOverMenu::Revive(Runtime::Action<> revive) {
    revive();
    ++revivalAttemptNumber;
    Close();
    Runtime::Audio::play("WindowRevive");
}

void GameOverMenu::OnBuyBtnClick() {
    if (offer != Offer::Open) return;
    // Stops the countdown, so the time can't run out during the payment, and shuts out the other
    // handlers.
    offer = Offer::Paying;
    SetButtonsInteractable(false);
    PayForLife(&GameOverMenu::OnFirstBuyFail);
}

void GameOverMenu::PayForLife(void (GameOverMenu::*onFail)(ErrorEnum)) {
    // The way back from the bank also leads here, and the offer may have been dropped in the
    // meantime.
    if (offer != Offer::Paying) return;
    const auto isAwaited = [this, ofShowing = showing] { return offer == Offer::Paying && showing == ofShowing; };
    GameRegister::Get<SpendMoneyController>()->BuyOneLifeByCredits(
        revivalAttemptNumber,
        {this,
         [this, isAwaited](const auto&, const auto&) {
             if (!isAwaited()) return;
             Runtime::Console::warning("GameOverMenu.onBuyOneLifeSucces");
             Revive(std::exchange(onRevivedByPurchasedLife, {}));
         }},
        {this, [this, isAwaited, onFail](ErrorEnum error) {
             if (isAwaited()) (this->*onFail)(error);
         }});
}

// Who comes back from the reduced bank with enough crystals pays at once.
void GameOverMenu::OnFirstBuyFail(ErrorEnum error) {
    // Too few credits is an ordinary case and isn't logged.
    if (error != ErrorEnum::NOT_ENOUGH_CREDITS)
        Runtime::Console::warning("GameOverMenu.onBuyOneLifeFail: {0}", Runtime::nameOf(error));
    Bank::HelpToPay(Bank::GetOneLifeCost(revivalAttemptNumber),
                    {this, [this] { PayForLife(&GameOverMenu::OnSecondBuyFail); }},
                    {this, [this, error] { OnSecondBuyFail(error); }});
}

// The offer stands again, with the seconds that were left.
void GameOverMenu::OnSecondBuyFail(ErrorEnum error) {
    Runtime::Console::warning("GameOverMenu.onBuyOneLifeFail(2): {0}", Runtime::nameOf(error));
    offer = Offer::Open;
    // The buttons are back where he may still be tapping, so the wait before a purchase starts
    // again.
    SeeAnew();
    SetButtonsInteractable(true);
}

// Takes the offer away without calling any callback. Answers still on their way find it Closed and
// do nothing.
void GameOverMenu::Drop() {
    offer = Offer::Closed;
    object().setActive(false);
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::GameOverMenu>;
