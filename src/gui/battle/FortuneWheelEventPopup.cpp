/*
 * Runs a popup in which a free wheel is followed by a second one that has to be paid for. Show
 * prepares the free wheel, and its reward makes OnRewardSelected bring in the second. That one
 * doesn't choose its own reward: Buy asks the server first, and OnWheelRewardReceived spins to the
 * section that matches the answer. The second reward sets hideTime, at which onFrame closes the
 * window. From the switch until Hide, the menu's top bar is borrowed, and secondaryWheel must be
 * set before anything touches the second wheel's buttons.
 */
#include "gui/battle/FortuneWheelEventPopup.h"

#include <algorithm>
#include <utility>

#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/BankMessage.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "gui/Shortcuts.h"
#include "gui/bank/PremiumSuggest.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "protocol/Shop.h"
#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/PopupMessage.h"
#include "windows/UIManager.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Event::FortuneWheel {

using Generated::Korvath::Common::AwardKindEnum;
using Services::FortuneWheelReward, Services::FortuneWheelRewardService, Services::FortuneWheelType;

namespace {

constexpr float HIDE_DELAY = 1;  // seconds after the second reward
constexpr float OUT_TIME = 0.3f, IN_TIME = 0.2f;
constexpr int X = 0;

// The result is dereferenced unchecked, so each service asked for here must be registered before
// the popup uses it.
template <class Service>
Service& the() {
    return *GameRegister::Get<Service>();
}

// Price and attempts come from the product with suffix 1 in every chapter. The chapter enters only
// through PurchaseKey, which Buy sends along: in chapter 4 that key ends in 4.
Bank::Product SecondTurn() { return Bank::FindProduct(std::string(Bank::WHEEL_BY_ADS_PAYMENT_NAME) + "1"); }

// The reward grows with the chapter, which the key names.
std::string PurchaseKey() {
    // Needs a current run, since its scene data is dereferenced.
    const auto& run = *player().GetSceneData();
    const int32_t chapter = resources().GetSceneById(run.sceneId).chapterNumber;
    return Bank::WHEEL_BY_ADS_PAYMENT_NAME + std::to_string(chapter);
}

// Puts the wheel one width of its own off centre, on the opposite side from where SlideOut ends. A
// wheel 600 wide comes from 600 to 0 and leaves towards -600.
void SetWidthAway(FortuneWheelBehaviour& wheel) {
    auto place = wheel.object().localPosition();
    place.x = Runtime::rectangle(wheel).width();
    wheel.object().setLocalPosition(place);
}

// The wheel is held by reference until the tween ends, so it must live that long. The given
// function runs before the panel is switched off.
void SlideOut(FortuneWheelBehaviour& wheel, std::function<void()> then) {
    Runtime::moveLocalAxis(wheel.object(), X, -Runtime::rectangle(wheel).width(), OUT_TIME)
        .unscaled()
        .onComplete([&wheel, then] {
            then();
            wheel.object().setActive(false);
        })
        .play();
}

// The second wheel covers what the fight tells of it.
void TellAbility(Model::Abilities::AbilityType type) {
    using Runtime::Localisation::translate;
    if (const auto* ability = resources().GetAbility(static_cast<int32_t>(type)))
        the<Popup::PopupMessage>().Show(translate(ability->nameKey) + "\n" + translate(ability->descriptionKey));
}

}  // namespace

void FortuneWheelEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("freeWheel", freeWheel);
    fields.ref("advertisingWheel", advertisingWheel);
    fields.ref("premiumWheel", premiumWheel);
    fields.ref("premiumSuggest", premiumSuggest);
    fields.ref("advertisingIcon", advertisingIcon);
    fields.ref("wheelsLeft", wheelsLeft);
    fields.ref("creditsCountButtonText", creditsCountButtonText);
    fields.ref("backBtn", backBtn);
    fields.call("Hide", &FortuneWheelEventPopup::Hide);
    fields.call("OnStartClick", &FortuneWheelEventPopup::OnStartClick);
    fields.call("OnRubyClick", &FortuneWheelEventPopup::OnRubyClick);
}

// It follows the server's profile, but no purchase: the wheel still has to stop at its reward.
void FortuneWheelEventPopup::Init() {
    GamePausingUIWindow::Init();
    const auto follow = [this](bool coins, bool credits) {
        // The bar is borrowed only while the second wheel is in use, so at other times a sync
        // changes nothing here.
        if (!coins || !credits || !borrowed.topMenu) return;
        borrowed.topMenu->UpdateAllParameters(true, true);
        // SpinWheel hides the back button, so its being active shows that no turn is running.
        // Without this test a sync during the spin would bring the start button back.
        if (backBtn->object().activeSelf()) OfferVideo();
    };
    the<Network::Controllers::CheckInController>().OnProfileSynced.add({this, follow});
    the<FortuneWheelRewardService>().OnAbility.add({this, TellAbility});
}

void FortuneWheelEventPopup::Show(Runtime::Action<> hidden) {
    onHide = std::move(hidden);
    for (const auto& wheel : {premiumWheel, advertisingWheel}) wheel->object().setActive(false);
    for (const auto& wheel : {freeWheel, premiumWheel, advertisingWheel}) {
        // A slide left over from an earlier showing would go on moving its panel, and a slide out
        // would switch it off at the end. The start buttons come back here because SpinWheel hid
        // them.
        Runtime::killTweens(wheel->object());
        wheel->startBtn->object().setActive(true);
    }
    advertisingWheel->secondaryBtn->object().setActive(true);
    backBtn->object().setActive(false);
    wheelsLeft->object().setActive(false);
    ShowAdvertisingIcon();

    freeWheel->object().setLocalPosition({});
    freeWheel->object().setActive(true);
    freeWheel->Init({this, &FortuneWheelEventPopup::OnRewardSelected},
                    the<FortuneWheelRewardService>().GetWheelRewards(FortuneWheelType::BOSS));
    premiumSuggest->ConditionalActive({this, &FortuneWheelEventPopup::RefreshButtons});
    // Read once per showing. Premium that is bought later arrives through RefreshButtons, which
    // sets the flag itself.
    premiumBoost = Advertising::AreVideosSpared();
    Utils::WindowTweenHelper::ReOpen(*this, {}, "NpcWindow");
    hideTime = NEVER;
    GamePausingUIWindow::Show();
}

void FortuneWheelEventPopup::ShowAdvertisingIcon() {
    advertisingIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
}

// Takes away every way to pay or leave while the wheel turns. After the free turn
// SwitchToSpecialWheel brings the buttons back; after the second the window closes by itself.
void FortuneWheelEventPopup::SpinWheel(FortuneWheelBehaviour& wheel, WheelSectionItem* target) {
    wheel.StartSpinning(target);
    wheel.startBtn->object().setActive(false);
    if (wheel.secondaryBtn) wheel.secondaryBtn->object().setActive(false);
    backBtn->object().setActive(false);
    wheelsLeft->object().setActive(false);
}

void FortuneWheelEventPopup::OnRewardSelected(const Reward& reward) {
    the<FortuneWheelRewardService>().ProduceReward(*reward);
    const bool isCredits = reward->rewardType == FortuneWheelReward::Credits;
    // Both kinds of coins are reported as coins. A reward that is neither coins nor credits
    // reports zero for both.
    const bool isCoins =
        reward->rewardType == FortuneWheelReward::ExpCoins || reward->rewardType == FortuneWheelReward::Coins;
    Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(isCredits ? reward->value : 0,
                                                                          isCoins ? reward->value : 0, {});
    // Both wheels report to this method. The free wheel's panel stays active until its slide out
    // has ended, so its state tells whose reward this is.
    if (freeWheel->object().activeSelf()) return SwitchToSpecialWheel();

    auto* stage = the<Game::GameContext>().levelRunner;
    // The stage goes on at once, while the window stays for HIDE_DELAY, but not if the manager
    // reports a pausing menu. There may be no stage at all.
    if (stage && !the<Common::UIManager>().IsGamePausingMenuActive(this)) stage->SetPaused(false);
    hideTime = Runtime::Time::realTime() + HIDE_DELAY;
    if (!borrowed.topMenu) return;
    if (isCredits)
        borrowed.topMenu->TweenCrystalsFromCenter({});
    else
        borrowed.topMenu->TweenCoinsFromCenter({});
}

void FortuneWheelEventPopup::SwitchToSpecialWheel() {
    backBtn->object().setActive(true);  // first: whatever fails from here on, the player can leave
    // Has to be chosen before the calls below, since they all work on secondaryWheel.
    secondaryWheel = premiumBoost ? premiumWheel : advertisingWheel;
    SlideInSecondWheel();
    OfferVideo();
    // Runs twice: now, to give the buttons their true state, and again when the free wheel has
    // gone, to reopen those closed for the moment and to ask anew whether a video is ready.
    // Premium needs no video for its button.
    const auto open = [this] {
        auto* videos = the<AppMenu>().advertising();
        secondaryWheel->startBtn->setInteractable(premiumBoost || (videos && videos->IsRewardedVideoAvailable(true)));
        UpdateCreditsPrice();
    };
    open();  // what stays closed is grey from the start
    for (const auto& button : {secondaryWheel->startBtn, secondaryWheel->secondaryBtn})
        if (button && button->interactable()) button->closeForAMoment();
    SlideOut(*freeWheel, open);
    BorrowTopMenu();
}

// As many as the day has left; a lost answer may have used one up.
void FortuneWheelEventPopup::OfferVideo() {
    const int32_t attempts = Bank::GetBuyByAdWheelAttempts(player().GetAdvertisingCountPurchases());
    // With no attempts left, both the start button and the counter disappear. The button for
    // credits isn't touched, so that way stays.
    const bool offered = attempts > 0 && Advertising::AreVideosOffered();
    secondaryWheel->startBtn->object().setActive(offered);
    wheelsLeft->setText(Runtime::Localisation::translate("BuyEnergyAttempts", attempts));
    wheelsLeft->object().setActive(offered);
}

void FortuneWheelEventPopup::SlideInSecondWheel() {
    secondaryWheel->Init({this, &FortuneWheelEventPopup::OnRewardSelected},
                         the<FortuneWheelRewardService>().GetWheelRewards(FortuneWheelType::ADVERTISING));
    auto& panel = secondaryWheel->object();
    // An unfinished slide would pull the panel away from the place it is given next.
    Runtime::killTweens(panel);
    SetWidthAway(*secondaryWheel);
    panel.setActive(true);
    Runtime::moveLocalAxis(panel, X, 0, IN_TIME).ease(Runtime::Ease::OutElastic).unscaled().play();
}

void FortuneWheelEventPopup::UpdateCreditsPrice() {
    if (!advertisingWheel->secondaryBtn) return;
    const int32_t price = Bank::GetPriceByKind(SecondTurn(), WithdrawKindEnum::CREDITS);
    // A price of 0 or less means that there is nothing to sell, so the button is greyed instead of
    // giving a turn for nothing.
    advertisingWheel->secondaryBtn->setInteractable(price > 0);
    creditsCountButtonText->setText(std::to_string(price));
}

// Premium was bought meanwhile. The free wheel still has its turn.
void FortuneWheelEventPopup::RefreshButtons() {
    premiumBoost = true;
    ShowAdvertisingIcon();
    // Nothing has to be swapped yet: the flag set above makes SwitchToSpecialWheel choose the
    // premium wheel later.
    if (freeWheel->object().activeSelf()) return;
    // SlideOut gets the old wheel now, but the lambda reads secondaryWheel when the slide ends. By
    // then it is the premium wheel, so that is the one whose button is enabled.
    SlideOut(*secondaryWheel, [this] { secondaryWheel->startBtn->setInteractable(true); });
    secondaryWheel = premiumWheel;
    SlideInSecondWheel();
    secondaryWheel->startBtn->setInteractable(true);
}

// Whoever has begun to pay can neither pay twice nor leave before the reward.
FortuneWheelEventPopup::Asked FortuneWheelEventPopup::StopTaps() {
    return Common::SwitchOff({secondaryWheel->startBtn, secondaryWheel->secondaryBtn, backBtn});
}

void FortuneWheelEventPopup::OnStartClick() {
    // With no target the free wheel picks a section by itself. The second wheel waits for the
    // server's answer instead.
    if (freeWheel->object().activeSelf()) return SpinWheel(*freeWheel, nullptr);
    if (!BankMessage::CheckServerReachable()) return;
    // Both callbacks share this handle. Each way out has to settle it, or the buttons would stay
    // off: a failed video does so at once, a watched one passes it on to Buy.
    const Asked asked = StopTaps();
    the<AppMenu>().advertising()->ShowRewardedVideo(Advertising::Placement::WHEEL,
                                                    {this, [this, asked] { onSuccesAdsWatch(asked); }},
                                                    {this, [asked] { asked->Settle(); }}, true);
}

void FortuneWheelEventPopup::onSuccesAdsWatch(const Asked& asked) {
    // The server is checked again because the connection may have gone during the video. Then
    // there is no purchase, and the window closes.
    if (BankMessage::CheckServerReachable()) return Buy(WithdrawKindEnum::ADS_PER_DAY, asked);
    asked->Settle();
    Hide();
}

void FortuneWheelEventPopup::OnRubyClick() { Buy(WithdrawKindEnum::CREDITS, StopTaps()); }

void FortuneWheelEventPopup::Buy(WithdrawKindEnum kind, const Asked& asked) {
    const auto received = [this, asked](const auto& response, const auto&) {
        // Settled before the award is handled, because SpinWheel then hides the buttons, and an
        // award that matches no section throws.
        asked->Settle();
        OnWheelRewardReceived(*response);
    };
    // Only the answer may be lost: then he has paid, and the turn stays for sale.
    const auto refused = [asked](auto error) {
        BankMessage::ShowError(error);
        // The buttons wait for the renewal, so that the next offer rests on the newest profile.
        // Its result is ignored: even a failed renewal frees them.
        the<Network::Controllers::ProfileRenewal>().Start([asked](bool) { asked->Settle(); }, false);
    };
    the<Bank::ProductReceivingService>().ReceiveProduct(SecondTurn(), kind, {this, received}, {this, refused},
                                                        PurchaseKey());
}

void FortuneWheelEventPopup::OnWheelRewardReceived(
    const Generated::Korvath::Messages::Server::PurchaseResponse& response) {
    // Only the first award counts. An empty list makes at() throw.
    const auto& award = *response.awards.at(0);
    const auto& sections = secondaryWheel->Sections();
    // The server's award must be among the rewards that Init dealt to this wheel, since the wheel
    // can only stop at a section it has.
    const auto won =
        std::ranges::find_if(sections, [&](const auto& section) { return section->Resource().IsSameReward(award); });
    if (won == sections.end())
        throw Runtime::InvalidOperationError(Runtime::format("No such reward in advertising wheel! ({0}:{1})",
                                                             Runtime::nameOf(award.awardKind), award.count));
    // Gives the bar the amounts that are still to fly in: an award of 50 CREDITS makes (0, 50),
    // and one of another kind (0, 0).
    const auto earned = [&](AwardKindEnum kind) { return award.awardKind == kind ? award.count : 0; };
    if (borrowed.topMenu)  // it tells at once what the turn has cost
        borrowed.topMenu->ShowBeforeFlight(earned(AwardKindEnum::COINS), earned(AwardKindEnum::CREDITS));
    SpinWheel(*secondaryWheel, won->get());
}

void FortuneWheelEventPopup::Hide() {
    // With a pausing menu reported, only this window is switched off. The base class's Hide is
    // left out, so the other menu keeps its pause.
    if (the<Common::UIManager>().IsGamePausingMenuActive(this)) {
        Runtime::Audio::play("WindowClose");
        object().setActive(false);
    } else {
        Utils::WindowTweenHelper::Hide(*this);
        GamePausingUIWindow::Hide();
    }
    hideTime = NEVER;
    // The callback is taken out before it runs, so if it shows the window again, the new callback
    // it stores isn't lost.
    std::exchange(onHide, {})();
    ReturnTopMenu();
}

void FortuneWheelEventPopup::onFrame() {
    // NEVER is -1 and fails the first test. A reward at 50 seconds sets 51, and the first frame
    // from then on closes the window.
    if (hideTime > 0 && Runtime::Time::realTime() >= hideTime) Hide();
}

void FortuneWheelEventPopup::BorrowTopMenu() {
    const auto& bar = menu().topMenu;
    auto& object = bar->object();
    bar->UpdateAllParameters(true, true);  // the run may have changed them
    // Must be noted before the bar moves, since afterwards its parent is the popup.
    borrowed = {bar, object.parent(), object.childIndex(), bar->body->anchoredPosition()};
    object.setParent(&popupTransform->object(), Runtime::Keep::Local);
    bar->body->setAnchoredPosition(borrowed.position);
}

void FortuneWheelEventPopup::ReturnTopMenu() {
    // Emptying the field first makes a second return do nothing, so Hide can call this even when
    // nothing was borrowed.
    const auto bar = std::exchange(borrowed.topMenu, nullptr);
    if (!bar) return;
    bar->object().setParent(borrowed.parent.get(), Runtime::Keep::Local);
    // The index counts among the parent's children, so it is set after the parent.
    bar->object().setChildIndex(borrowed.index);
    bar->body->setAnchoredPosition(borrowed.position);
    the<Popup::PopupMessage>().EndWithMenu();  // what told of an ability
}

}  // namespace Korvath::GUI::Event::FortuneWheel

template struct Runtime::Registered<Korvath::GUI::Event::FortuneWheel::FortuneWheelEventPopup>;
