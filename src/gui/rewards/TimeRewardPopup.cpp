/*
 * Shows the time reward and lets the player take it as it is, with more coins for credits, or with
 * more coins for a video. Show syncs the check-in, waits for the end of the frame, asks for the
 * reward and only then opens the window. UpdateMenu copies the controller's state, from which the
 * texts, cells and offers are filled. While the window is shown, onLateFrame moves the time on and
 * asks for a fresh state about once a minute. The click handlers do nothing without awards and
 * leave the taking to the controller.
 */
#include "gui/rewards/TimeRewardPopup.h"

#include <algorithm>
#include <limits>

#include "common/TimeUtils.h"
#include "common/Wait.h"
#include "data/Price.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/controllers/CheckInController.h"
#include "features/economy/BankMessage.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/IdleBonus.h"
#include "features/rewards/TimeRewardController.h"
#include "gui/Shortcuts.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/menu/MainMenu.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "protocol/Awards.h"
#include "protocol/Rewards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/CashPrice.h"
#include "windows/LoadingPopup.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Generated::Korvath::Common::WithdrawKindEnum;
using Network::Controllers::TimeRewardController;
using Runtime::format;
using Runtime::Localisation::translate;

namespace {

// All in seconds: the wait before the first text update after a new state, the wait between later
// ones, and the wait before the state is asked for again.
constexpr float FIRST_UPDATE = 0.5f, NEXT_UPDATE = 1, RENEWAL = 60;
constexpr float NEVER = std::numeric_limits<float>::infinity();

TimeRewardController& controller() { return *GameRegister::Get<TimeRewardController>(); }
Advertising::AdvertisingBehaviour& videos() { return *GameRegister::Get<AppMenu>()->advertising(); }

// As many as the server counts.
std::string CoinsPerMinute() {
    const auto* scene = resources().GetChapterSceneByNumber(player().GetCurrentChapter());
    const int32_t patience = player().GetTalentLevelByType(::Korvath::Common::TalentType::TIME_REWARD);
    const double coins = scene ? scene->coinsPerMinute : 0;
    // The percentage is of the chapter's base income: 10 coins a minute at 150 percent give 15.
    // Without a scene for the chapter the base is 0. At most two decimals are shown.
    return Utils::WithDecimalMark(format("{0:0.##}", coins * Rewards::IdleCoinsPercent(patience) / 100));
}

}  // namespace

void TimeRewardPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("totalPlaytime", totalPlaytime);
    fields.ref("coinsIncome", coinsIncome);
    fields.ref("itemsIncome", itemsIncome);
    fields.ref("rewardCells", rewardCells);
    fields.ref("takeButton", takeButton);
    fields.ref("adsButton", adsButton);
    fields.ref("creditsButton", creditsButton);
    fields.ref("adsButtonDescription", adsButtonDescription);
    fields.ref("creditsButtonDescription", creditsButtonDescription);
    fields.ref("price", price);
    fields.call("Hide", &TimeRewardPopup::Hide);
    fields.call("OnTakeClick", &TimeRewardPopup::OnTakeClick);
    fields.call("OnCreditsClick", &TimeRewardPopup::OnCreditsClick);
    fields.call("OnAdsClick", &TimeRewardPopup::OnAdsClick);
}

void TimeRewardPopup::Show() {
    // Set before the answers arrive, while state may still be null; that is why HasAwards and
    // onLateFrame check state themselves.
    isShown = true;
    const auto open = [this] {
        Utils::WindowTweenHelper::ReOpen(*this);
        UpdateMenu();
    };
    const auto ask = [this, open] { controller().GetTimeReward({this, open}); };
    // What gear waits depends on the hero, of whom the server hears first. That answer takes the wheel away.
    const auto askBehindIt = [this, ask] { ::Korvath::Utils::Wait::ForEndOfFrame({this, ask}); };
    // The wheel has to be up before the sync starts, since the answer to the sync takes it away.
    GameRegister::Get<Popup::LoadingPopup>()->Show();
    GameRegister::Get<Network::Controllers::CheckInController>()->SyncIfNeedAndThen({this, askBehindIt}, {}, false,
                                                                                    true);
}

void TimeRewardPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    isShown = false;
}

void TimeRewardPopup::UpdateMenu() {
    // The moment from which TimeFromReward counts on, so it has to be set together with the new
    // state.
    responseRealTime = Runtime::Time::sinceStart();
    renewalTime = responseRealTime + RENEWAL;
    timeToUpdate = FIRST_UPDATE;
    state = controller().GetState();
    totalPlaytime->setText(TimeFromReward());
    coinsIncome->setText(format("+{0}/{1}", CoinsPerMinute(), translate("MinutesShort")));
    itemsIncome->setText(translate("Random"));
    takeButton->setInteractable(HasAwards());
    // ShowAwards runs first, because the coins it finds decide the price and size of the bonus.
    ShowBonus(ShowAwards());
}

int32_t TimeRewardPopup::ShowAwards() const {
    // Cells left over from a longer list would otherwise stay visible.
    for (const auto& cell : rewardCells) cell->object().setActive(false);
    int32_t coins = 0;
    // The smaller of the two sizes keeps the index valid in both lists.
    const size_t count = std::min(rewardCells.size(), state->awards.size());
    for (size_t i = 0; i < count; ++i) {
        const auto& award = *state->awards[i];
        auto& cell = *rewardCells[i];
        cell.object().setActive(true);
        cell.Init(award);
        cell.Label->setEnabled(true);  // here items are counted, too
        if (award.awardKind == CommonRewardCell::AwardKindEnum::COINS) coins = award.count;
    }
    // Stays 0 when no coins are among the awards shown.
    return coins;
}

void TimeRewardPopup::ShowBonus(int32_t coins) {
    const auto bonus = Rewards::IdleBonusOf(coins, player().GetCurrentChapter());
    // Kept for the clicks: OnCreditsClick compares it with the player's credits, and the success
    // callback subtracts it.
    bonusCreditsPrice = bonus.creditsPrice;
    creditsButtonDescription->setText(translate("Coins") + " x2");
    adsButtonDescription->setText(format("{0} +{1}", translate("Coins"), bonus.videoCoins));
    price->setText(std::to_string(bonusCreditsPrice));
    // A price of 0 means there is no bonus, and then both offers are hidden, the one by video too.
    const bool offered = bonusCreditsPrice > 0;
    creditsButton->setInteractable(true);
    creditsButton->object().setActive(offered);
    creditsButtonDescription->object().setActive(offered);
    const bool byVideo = offered && Advertising::AreVideosOffered();
    adsButton->object().setActive(byVideo);
    // The line with the extra coins needs at least as many coins in the reward: with 100 coins and
    // a video bonus of 150 the button appears without it.
    adsButtonDescription->object().setActive(byVideo && coins >= bonus.videoCoins);
    adsButton->setInteractable(videos().IsRewardedVideoAvailable(true));
    // A video can become available or be lost while the window is open; the callback then switches
    // the button without a full update.
    videos().AddCallbackOnRewardedVideoAvailable({this, &TimeRewardPopup::OnRewardedVideoAvailable});
}

void TimeRewardPopup::OnRewardedVideoAvailable(bool value) { adsButton->setInteractable(value); }

std::string TimeRewardPopup::TimeFromReward() const {
    // Counts on locally between answers. If the answer told 3600 seconds and 30.7 have passed
    // since, the text shows 3630, as the cast drops the fraction. The controller's maximum caps
    // the sum.
    const auto passed = static_cast<int32_t>(Runtime::Time::sinceStart() - responseRealTime);
    const int32_t seconds = std::min(passed + state->rewardedTime, controller().GetMaxTimeRewardValue());
    return translate("TotalPlaytime") + " " +
           ::Korvath::Utils::TimeUtils::LongStringTime(seconds, true, true, true, true, false, true, true);
}

void TimeRewardPopup::onLateFrame() {
    timeToUpdate -= Runtime::Time::delta();
    // Without a state there is nothing to count from, and TimeFromReward would read through a null
    // pointer. The first UpdateMenu sets both the state and the timer.
    if (timeToUpdate > 0 || !state) return;
    timeToUpdate = NEXT_UPDATE;
    totalPlaytime->setText(TimeFromReward());
    RenewIfDue();
}

// More gathers while he looks at it. One question is under way at most.
void TimeRewardPopup::RenewIfDue() {
    if (!isShown || Runtime::Time::sinceStart() < renewalTime) return;
    // renewalTime stays in the past here, so the question is tried again at the next update, about
    // a second later.
    if (!GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable()) return;
    // No time reaches infinity, so the check above holds further questions back until OnRenewed or
    // UpdateMenu sets a real time.
    renewalTime = NEVER;
    controller().RenewTimeReward({this, &TimeRewardPopup::OnRenewed});
}

// Also when he has just paid: the server took the new price.
void TimeRewardPopup::OnRenewed(bool told) {
    // Set for a failed answer too; otherwise renewalTime would stay at infinity and the window
    // would not ask again until UpdateMenu next ran.
    renewalTime = Runtime::Time::sinceStart() + RENEWAL;
    if (told) UpdateMenu();
}

bool TimeRewardPopup::HasAwards() const { return state && !state->awards.empty(); }

void TimeRewardPopup::OnTakeClick() {
    if (!HasAwards()) return;
    controller().TakeReward(WithdrawKindEnum::NONE, {});
    Hide();
}

void TimeRewardPopup::OnCreditsClick() {
    if (!HasAwards()) return;
    // Credits equal to the price are enough. With fewer, the window stays open behind the message
    // and nothing is taken.
    if (player().GetCredits() < bonusCreditsPrice) return BankMessage::ShowNotEnoughPopup(WithdrawKindEnum::CREDITS);
    // The credits are not subtracted here but in the callback, once the controller reports
    // success.
    controller().TakeReward(WithdrawKindEnum::CREDITS, {this, &TimeRewardPopup::OnSuccessTakeRewardByCredits});
    // One reward is taken one way, so the other offer is shut. The next ShowBonus sets both
    // buttons anew.
    adsButton->setInteractable(false);
    Hide();
}

void TimeRewardPopup::OnSuccessTakeRewardByCredits() {
    GameRegister::Get<Bank::ProductReceivingService>()->SubtractPriceComponent(
        {WithdrawKindEnum::CREDITS, bonusCreditsPrice});
    menu().UpdateAllParameters(true, true);
}

void TimeRewardPopup::OnAdsClick() {
    if (!videos().IsRewardedVideoAvailable(true)) return BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    if (!HasAwards()) return;
    // The reward is taken in OnSuccessAdsWatch, not here, so a video that does not succeed leaves
    // it with the controller although the window has closed.
    videos().ShowRewardedVideo(Advertising::Placement::BONUS_TIME_REWARD, {this, &TimeRewardPopup::OnSuccessAdsWatch},
                               {}, true);
    creditsButton->setInteractable(false);
    Hide();
}

void TimeRewardPopup::OnSuccessAdsWatch() { controller().TakeReward(WithdrawKindEnum::ADVERTISING, {}); }

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::TimeRewardPopup>;
