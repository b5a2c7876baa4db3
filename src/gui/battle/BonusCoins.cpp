/*
 * Offers a run's coins a second time and carries the payment through to the award. Show works out
 * the prices, fills the buttons and keeps the callback, so it has to come before either click.
 * Both clicks go through PayAfterSync to a server request, whose answer ends in Receive and whose
 * error ends in OnFail. After a network error the balance stays in coinsBefore, and HaveCome
 * compares it with the renewed profile to find out whether the award was granted after all.
 */
#include "gui/battle/BonusCoins.h"

#include <algorithm>
#include <utility>

#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/economy/BankMessage.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "gui/Shortcuts.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/GuiInstructorController.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "protocol/Awards.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Scene {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Network::Controllers::ProfileRenewal;

namespace {

// Both ends of the range count: a run with 1 coin or with exactly BonusCoinsOfferLimit coins still
// gets an offer, one with 0 doesn't.
bool IsOffered(int32_t coins) {
    return GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() && coins >= 1 &&
           coins <= Settings::GameSettings::BonusCoinsOfferLimit &&
           GameRegister::Get<Helpers::GuiInstructorController>()->IsTutorialPassed() &&
           player().GetRepeatChapterAwardAttempts() > 0;
}

// The zeros matter: Show reads a credit price of 0 as no offer and hides the whole panel.
struct Prices {
    int32_t credits = 0;      // for all coins once more; 0 without an offer
    int32_t mostByVideo = 0;  // coins that a video is worth in the player's own chapter …
    int32_t byVideo = 0;      // … and in the one that he played
};

// At the rate of the bank's largest pack. None when the server has sent one that can't be read.
Prices WorkOut(int32_t coins, int32_t ownChapter, int32_t playedChapter) {
    using Utils::PaymentHelper;
    Prices prices;
    Runtime::guarded([&] {
        const Bank::Product pack = Bank::FindProduct(Bank::COINS_GROWING_3);
        if (!pack) return;
        const std::string& rate = pack->paymentParams;
        const int32_t price = Bank::GetPriceByKind(pack, WithdrawKindEnum::CREDITS);
        constexpr int32_t LIMIT = PaymentHelper::COINS_LIMIT_IN_CREDITS;
        // Assigned in one go after the three conversions, so whatever breaks off earlier leaves
        // the zeros. The run's coins are priced in the player's own chapter, while the worth of a
        // video is worked out from the same credit limit once for each chapter.
        prices = {PaymentHelper::CoinsToCredits(rate, ownChapter, coins, price),
                  PaymentHelper::CreditsToCoins(rate, ownChapter, LIMIT, price),
                  PaymentHelper::CreditsToCoins(rate, playedChapter, LIMIT, price)};
    });
    return prices;
}

// Takes the first coin award of the answer; an answer without one counts as 0 coins.
int32_t CoinsOf(const Generated::Korvath::Messages::Server::PurchaseResponse& response) {
    const auto coins =
        std::ranges::find(response.awards, AwardKindEnum::COINS, [](const auto& award) { return award->awardKind; });
    return coins == response.awards.end() ? 0 : (*coins)->count;
}

}  // namespace

void BonusCoins::describe(Runtime::Fields& fields) {
    fields.ref("price", price);
    fields.ref("creditsButtonDescription", creditsButtonDescription);
    fields.ref("adsButtonDescription", adsButtonDescription);
    fields.ref("adsIconImage", adsIconImage);
    fields.ref("buyBtn", buyBtn);
    fields.ref("watchAdsBtn", watchAdsBtn);
    fields.call("OnBuyBtnClick", &BonusCoins::OnBuyBtnClick);
    fields.call("OnWatchAdsClick", &BonusCoins::OnWatchAdsClick);
}

bool BonusCoins::Show(int32_t coins, int32_t playedChapter, Runtime::Action<int32_t> received) {
    onReceived = std::move(received);
    // A balance kept for an earlier offer would make HaveCome credit this one with coins from
    // elsewhere.
    coinsBefore.reset();
    const int32_t ownChapter = player().GetCurrentChapter();
    // Without an offer no product is looked up, and the default price of 0 leads to the early
    // return below.
    const Prices prices = IsOffered(coins) ? WorkOut(coins, ownChapter, playedChapter) : Prices{};
    bonusCreditsPrice = prices.credits;
    object().setActive(bonusCreditsPrice > 0);
    if (bonusCreditsPrice <= 0) return false;

    const std::string name = Runtime::Localisation::translate("Coins");
    // Say a video is worth 500 coins in the player's own chapter and 300 in the played one. A run
    // of 800 then reads "+300" under the video button. A run of 400 gets the "x2" text, but that
    // line is hidden below, since it is shown just for limited offers.
    const bool limited = coins >= prices.mostByVideo;
    price->setText(std::to_string(bonusCreditsPrice));
    creditsButtonDescription->setText(name + " x2");
    adsButtonDescription->setText(limited ? Runtime::format("{0} +{1}", name, prices.byVideo) : name + " x2");
    adsIconImage->setPicture(Utils::IconsHelper::GetAdsOrPremiumIcon());
    adsButtonDescription->object().setActive(limited);
    auto* videos = GameRegister::Get<AppMenu>()->advertising();
    // Without a video at hand the offer still stands, with the credits button alone.
    watchAdsBtn->object().setActive(videos && videos->IsRewardedVideoAvailable(true));
    return true;
}

void BonusCoins::Hide() { object().setActive(false); }

// Ends the offer, also with 0 coins. The callback is taken out of the field before it runs, so it
// isn't called again by a later answer, and one that it sets through a new Show isn't lost.
// Whether the panel is open is read first, because the callback may close it.
void BonusCoins::Receive(int32_t coins) {
    const bool atHome = !object().active();  // whoever closed the results sees the coins in the menu
    std::exchange(onReceived, {})(coins);
    if (atHome) GameRegister::Get<Network::Controllers::CheckInController>()->OnProfileSynced.raise(true, true);
}

// An error outside the network is just shown, and the offer stays open. After a network error
// nobody knows whether the server has granted the award, so the balance is noted and the profile
// renewed: with 1000 coins now and 1250 afterwards, HaveCome hands 250 to Receive.
void BonusCoins::OnFail(ErrorEnum error, const Asking& asking) {
    BankMessage::ShowError(error);
    if (error == ErrorEnum::REPEAT_AWARDS_ERROR) return Receive(0);  // there is nothing to repeat any more
    if (!Network::Transport::Generated::ErrorEnumX::IsNetworkError(error)) return;
    coinsBefore = player().GetCoins();
    // The copy of asking lives as long as this callback, so the click isn't over until the renewal
    // is.
    const auto look = [this, asking](bool renewed) {
        if (renewed) HaveCome();
    };
    GameRegister::Get<ProfileRenewal>()->Start({this, look});
}

// With the server's profile, since only the answer was lost.
bool BonusCoins::HaveCome() {
    // Taken out at once, so that one lost answer is settled by one comparison.
    const auto before = std::exchange(coinsBefore, {});
    if (!before || !object().active()) return false;
    const int32_t coins = player().GetCoins() - *before;
    if (coins > 0) Receive(coins);
    return coins > 0;
}

// The server repeats the last run that it knows of, so nobody pays before it knows of this one; nor twice.
void BonusCoins::PayAfterSync(std::function<void()> pay) {
    const auto synced = [this, pay = std::move(pay)] {
        // Checked when the wait is over, not at the click, so nothing is charged for a panel that
        // has been closed since.
        if (object().active()) pay();  // else the results were closed meanwhile
    };
    if (!coinsBefore)
        return GameRegister::Get<Network::Controllers::CheckInController>()->SyncIfNeedAndThen(
            {this, synced}, BankMessage::onError, false, false);
    const auto look = [this, synced](bool renewed) {
        // HaveCome also returns false for a closed panel, which the check in synced then stops. If
        // the renewal fails, HaveCome isn't called and coinsBefore stays, so the next click comes
        // this way again.
        if (renewed && !HaveCome()) synced();
    };
    GameRegister::Get<ProfileRenewal>()->Start({this, look}, false);
}

void BonusCoins::OnBuyBtnClick() {
    auto& service = *GameRegister::Get<Bank::ProductReceivingService>();
    // Both buttons belong to one asking, so a purchase and a video can't be started side by side.
    // The callbacks share it, and it lives until the last of them is gone.
    const auto asking = Common::SwitchOff({buyBtn, watchAdsBtn});
    const auto onPaid = [this, &service, asking](const auto& response, const Bank::Product& product) {
        // Subtracted once the server has agreed, so a failed request costs nothing here, and
        // before Receive, so the callback already finds the lower balance.
        service.SubtractPrice(product, bonusCreditsPrice, WithdrawKindEnum::CREDITS);
        Receive(CoinsOf(*response));
    };
    PayAfterSync([this, &service, asking, onPaid] {
        service.RepeatLastChapterRunAwardByCreditsRequest(
            {this, onPaid}, {this, [this, asking](ErrorEnum error) { OnFail(error, asking); }});
    });
}

// The order is sync, video, request: nobody watches a video before the server knows of the run.
// The buttons are switched off when onWatched is made, thus from the click on and not just from
// the video's end.
void BonusCoins::OnWatchAdsClick() {
    const auto onWatched = [this, asking = Common::SwitchOff({buyBtn, watchAdsBtn})] {
        GameRegister::Get<Bank::ProductReceivingService>()->RepeatLastChapterRunAwardByAdsRequest(
            {this, [this, asking](const auto& response, const Bank::Product&) { Receive(CoinsOf(*response)); }},
            {this, [this, asking](ErrorEnum error) { OnFail(error, asking); }});
    };
    PayAfterSync([this, onWatched] {
        GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(Advertising::Placement::BONUS_COINS,
                                                                       {this, onWatched}, {}, true);
    });
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::BonusCoins>;
