/*
 * Fills and drives the season's screen from what the pass controller knows. Init copies the
 * controller's state into the widgets and is the common way back after a claim, a purchase or a
 * season change, so handlers change the controller first and call Init afterwards. Show fills the
 * window before it opens and scrolls a frame later. Claiming is guarded by a weak handle to the
 * pending request, while buying a tier goes through a question box and then the spending
 * controller. The season's end time doubles as the season's identity, which lets late answers be
 * matched to the season on screen.
 */
#include "gui/battlepass/BattlePassWindow.h"

#include <algorithm>

#include "common/MobileLogger.h"
#include "common/TimeUtils.h"
#include "common/Wait.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "features/economy/SpendMoneyController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/ReceiveAwards.h"
#include "gui/Shortcuts.h"
#include "gui/battlepass/BuyBattlePassPopup.h"
#include "gui/economy/AwardPopups.h"
#include "gui/menu/MainMenu.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "protocol/BattlePass.h"
#include "protocol/Shop.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Routine.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/RecyclingList.h"
#include "runtime/widgets/ScrollArea.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/MessageBox.h"
#include "windows/PopupMessage.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::BattlePass {

using Generated::Korvath::Battlepass::Model::BattlePassGrade;
using Generated::Korvath::Common::AwardKindEnum;
using ::Korvath::Utils::Wait;
using Network::Controllers::BattlePassController, Network::Controllers::SpendMoneyController;
using Quorvane::Logging::MobileLogger;
using Runtime::Localisation::translate;

// Upper edge of the tier list and of the lanes behind it, as the y of their top offset: -576
// starts them 76 units lower than -500.
constexpr float ROAD_TOP = -500, ROAD_TOP_BELOW_PLATES = -576;  // the plates name what is owned

static BattlePassController& Pass() { return *GameRegister::Get<BattlePassController>(); }

// Turns zero or negative once the season is over. ShowTimeLeft then says less than a minute, and
// OnUnlockTierClick takes it as a reason not to buy.
static int64_t SecondsLeft() {
    return Pass().GetSeasonEndTime() - GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
}

// silverOwned and goldOwned are optional, so ShowPassButtons tests each before using it; the other
// references are used untested.
void BattlePassWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("unlockTiersButonRectTransform", unlockTiersButonRectTransform);
    fields.ref("description", description);
    fields.ref("currentLevelText", currentLevelText);
    fields.ref("buySilverPassButton", buySilverPassButton);
    fields.ref("buyGoldPassButton", buyGoldPassButton);
    fields.ref("unlockTierButton", unlockTierButton);
    fields.ref("silverPassGradient", silverPassGradient);
    fields.ref("goldPassGradient", goldPassGradient);
    fields.optional("silverOwned", silverOwned);
    fields.optional("goldOwned", goldOwned);
    fields.ref("missionIcon", missionIcon);
    fields.ref("missionText", missionText);
    fields.ref("takeAllButton", takeAllButton);
    fields.ref("progressBar", progressBar);
    fields.ref("scrollRect", scrollRect);
    fields.ref("tierList", tierList);
    fields.ref("unlockTierPrice", unlockTierPrice);
    fields.value("internalProgressWidth", internalProgressWidth);
    fields.call("Hide", &BattlePassWindow::Hide);
}

// The timer redraws the remaining time alone; prices, tiers and buttons wait for the next Init.
void BattlePassWindow::onStarted() {
    Runtime::repeatEvery(*this, REFRESH_INTERVAL, [this] { ShowTimeLeft(); });
}

// Init comes first, so the window opens with current content. The scrolling needs the content
// height, which follows from the rows that Init has just set, and so waits for the next frame.
void BattlePassWindow::Show() {
    if (!Pass().checkBattlePassAndSeason()) return;
    Init();
    Utils::WindowTweenHelper::ReOpen(*this, {this, &BattlePassWindow::OnShown});
    menu().SetEnableTabRender(false, true);
    Wait::ForNextFrame({this, &BattlePassWindow::ScrollToCurrentTier});
}

// The opening takes time in which the season may have ended, hence the second check before the
// passes are offered.
void BattlePassWindow::OnShown() {
    if (!Pass().checkBattlePassAndSeason()) return Hide();
    menu().buyBattlePassPopup->ShowOnEntryIfNecessary();
}

// While the window animates or is inactive this does nothing at all, so the tabs aren't switched
// back on by a call that closes nothing.
void BattlePassWindow::Hide() {
    if (IsAnimating() || !object().activeSelf()) return;
    menu().SetEnableTabRender(true, true);
    Utils::WindowTweenHelper::Hide(*this);
}

void BattlePassWindow::Init() {
    if (!Pass().checkBattlePassAndSeason()) return Hide();
    // Kept for two later comparisons: OnSeasonToggle detects a new season by it, and
    // OnUnlockTierClick remembers it while its question is open.
    shownSeasonEnd = Pass().GetSeasonEndTime();
    // The price of one tier, the same number that BuyTier asks for.
    unlockTierPrice->setText(std::to_string(Bank::GetBattlePassTierCost(1)));
    currentLevelText->setText(std::to_string(Pass().GetUnlockedTiersCount()));
    ShowTask();
    takeAllButton->setHandler({this, &BattlePassWindow::OnTakeAllClick});
    // Init may run while a claim is still unanswered. Without the test of asking, such a refresh
    // would switch the button on again in the middle of the request.
    takeAllButton->setInteractable(Pass().GetAwailableAwards() > 0 && asking.expired());
    ShowPassButtons();
    unlockTierButton->setHandler({this, &BattlePassWindow::OnUnlockTierClick});
    ShowTimeLeft();
    ShowTiers();
}

// Awards and passes whose answers got lost come with the next profile, and the next season may begin.
void BattlePassWindow::OnSeasonToggle(bool known) {
    // A hidden window needs no refresh here, because Show calls Init anyway.
    if (!known || !object().activeSelf()) return;
    // Must be read before Init, which overwrites shownSeasonEnd. If both are equal it is still the
    // same season, and the list isn't scrolled away from where the player left it.
    const int32_t before = shownSeasonEnd;
    Init();
    if (shownSeasonEnd != before) Wait::ForNextFrame({this, &BattlePassWindow::ScrollToCurrentTier});
}

void BattlePassWindow::ShowTask() {
    // The name of the task's type builds two keys, lowercased for the picture and unchanged for
    // the text: a type named ABC gives battle_pass_task_abc and TASK_ABC. The season is
    // dereferenced without a test, so this relies on the check at the top of Init.
    const std::string name(Runtime::nameOf(Pass().GetBattleSeason()->task->type));
    missionIcon->setPictureAndSize(resources().GetSprite("battle_pass_task_" + Runtime::toLower(name)));
    // The bar's full length is internalProgressWidth: with 384 and a relative progress of 0.25 it
    // becomes 96 wide, its height unchanged.
    progressBar->setSize({internalProgressWidth * Pass().GetRelativeProgress(), progressBar->height()});
    missionText->setText(Pass().IsTaskComplete() ? translate("BattlePassTaskComplete")
                                                 : Runtime::format(translate(Runtime::format("TASK_{0}", name)),
                                                                   Pass().GetRemainingAmountForNextTier()));
}

// Each lane shows either its offer, a button with a gradient, or its owned plate. Both states are
// set on each call, so a refresh after a purchase also undoes what was shown before.
void BattlePassWindow::ShowPassButtons() {
    const bool silver = Pass().IsUnlocked(BattlePassGrade::SILVER), gold = Pass().IsUnlocked(BattlePassGrade::GOLD);
    buySilverPassButton->object().setActive(!silver);
    silverPassGradient->setActive(!silver);
    buyGoldPassButton->object().setActive(!gold);
    goldPassGradient->setActive(!gold);
    if (silverOwned) silverOwned->setActive(silver);
    if (goldOwned) goldOwned->setActive(gold);
    // One owned pass is enough to lower the road, since its plate already needs the room.
    const float top = silver || gold ? ROAD_TOP_BELOW_PLATES : ROAD_TOP;
    Runtime::rectangle(*scrollRect).setOffsetMax({0, top});
    // The gradients' common parent has to move along with the list, or lanes and tiers would start
    // at different heights. Its own x offset is kept.
    auto& lanes = Runtime::rectangle(*silverPassGradient->parent());
    lanes.setOffsetMax({lanes.offsetMax().x, top});
    for (const auto& button : {buySilverPassButton, buyGoldPassButton})
        button->setHandler({this, &BattlePassWindow::OnBuyPassClick});
    // Gold is tested before silver, so who has both gets the full 1000. The text widens as buy
    // buttons disappear: 365 with neither pass, 685 with silver.
    const float width = gold     ? ALL_PASS_UNLOCKED_DESCR_WIDTH
                        : silver ? SILVER_PASS_LOCKED_DESCR_WIDTH
                                 : ALL_PASS_LOCKED_DESCR_WIDTH;
    description->rectangle().setSize({width, description->rectangle().height()});
}

// The limit of 59 also catches zero and negative values after the season's end; from 60 on the
// time is spelled out.
void BattlePassWindow::ShowTimeLeft() {
    const int64_t seconds = SecondsLeft();
    description->setText(translate("SeasonTimeRemaining") + " " +
                         (seconds <= 59
                              ? translate("LessThanMinute")
                              : ::Korvath::Utils::TimeUtils::LongStringTime(seconds, true, true, true, false)));
}

// The rows must be set before ShowUnlockTierButton, which compares the finished tiers with their
// number.
void BattlePassWindow::ShowTiers() {
    tierList->setRows(static_cast<int>(Pass().GetBattleSeason()->tiers.size()));
    tierList->reload();
    ShowUnlockTierButton();
}

// Above the tier that it unlocks.
void BattlePassWindow::ShowUnlockTierButton() {
    // Rows run downwards, so y is negative: with 3 finished tiers the button sits at -786, where
    // the fourth row begins. Once as many tiers are finished as there are rows, nothing is left to
    // unlock and the button goes.
    const int finished = Pass().GetUnlockedTiersCount();
    unlockTiersButonRectTransform->setAnchoredPosition(
        {unlockTiersButonRectTransform->anchoredPosition().x, -CELL_HEIGHT * static_cast<float>(finished)});
    unlockTierButton->object().setActive(finished < tierList->rows());
}

// Brings back the button that OnUnlockTierClick has hidden. The state is read when the delay ends,
// not when it starts.
void BattlePassWindow::ShowUnlockTierButtonSoon() {
    Wait::ForSeconds(0.3f, {this, &BattlePassWindow::ShowUnlockTierButton});
}

// Position 1 is the top of the list and 0 its end. With a content of 2620, a view of 1000, rows of
// 262 and 5 unlocked tiers, 3 tiers go above the view: 786 / 1620 is about 0.485, so the target is
// about 0.515.
void BattlePassWindow::ScrollToCurrentTier() {
    const float content = scrollRect->content().height();
    const float beyondView = content - Runtime::rectangle(*scrollRect).height();
    // A list that fits its view can't scroll, and the division below would be by zero or a
    // negative number.
    if (beyondView <= 0) return;
    // Leaves the last two finished tiers in sight; with fewer than two the list stays at its top.
    const int tiersAbove = std::max(Pass().GetUnlockedTiersCount() - 2, 0);
    const float share = static_cast<float>(tiersAbove) * tierList->rowSize() / beyondView;
    // Near the end of the road the share exceeds 1, as with 9 unlocked tiers in the example above
    // (1834 / 1620), and the target is held at 0.
    Runtime::scrollTo(*scrollRect, {0, std::max(1 - share - share / content, 0.0f)}, TWEEN_SCROLL_TIME).play();
}

void BattlePassWindow::OnBuyPassClick() { menu().buyBattlePassPopup->Show(); }

// The same code in both places asks for each tier and each grade at once.
void BattlePassWindow::OnTakeAllClick() { SendBattlePassRewardRequest(ALL_ITEMS_CODE, ALL_ITEMS_CODE); }

// The answer's callback owns the Asking and the window holds it weakly. If the callback is dropped
// without an answer, asking expires by itself and a new request may go out.
void BattlePassWindow::SendBattlePassRewardRequest(int32_t tierIx, int32_t gradeId) {
    if (!asking.expired()) return;
    const auto switchedOff = Common::SwitchOff({takeAllButton});
    asking = switchedOff;
    const auto onRewards = [this, switchedOff](const auto& response) {
        switchedOff->Settle();
        // The running callback still owns the Asking, so it wouldn't count as expired yet. Without
        // the reset, the Init or OnRewards that follows would leave or set the button by a request
        // that is already answered.
        asking.reset();
        OnRewards(*response);
    };
    Pass().SendBattlePassRewardRequest(tierIx, gradeId, {this, onRewards}, {});
}

// An empty answer just refreshes the window. Otherwise the awards are granted before the popup
// appears, so they don't depend on how it is closed.
void BattlePassWindow::OnRewards(const BattlePassRewardResponse& response) {
    if (response.rewards.empty()) return Init();
    const auto awards = Rewards::StackAwards(response.rewards);
    Rewards::GrantAwards(awards);
    // Stays hidden until the Init that follows the popup's closing decides about it anew.
    unlockTierButton->object().setActive(false);
    takeAllButton->setInteractable(Pass().GetAwailableAwards() > 0);
    // Runs as the popup's close callback and puts the refresh another half second later.
    const auto refreshSoon = [this] { Wait::ForSeconds(0.5f, {this, &BattlePassWindow::Init}); };
    GameRegister::Get<AppMenu>()->rewardingPopup()->Show(awards, "BattlePassUnlockedRewards", true, {this, refreshSoon},
                                                         true);
    ::Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
}

// The button is hidden while the question is open. Refusal and failure bring it back through
// ShowUnlockTierButtonSoon, a purchase or a finished season through Init.
void BattlePassWindow::OnUnlockTierClick() {
    unlockTierButton->object().setActive(false);
    // The season's end is captured by value, because OnSeasonToggle may change the member before
    // the player answers.
    const auto onAnswer = [this, seasonEnd = shownSeasonEnd](bool buys) {
        if (!buys) return ShowUnlockTierButtonSoon();
        const bool isOver = seasonEnd != Pass().GetSeasonEndTime() || SecondsLeft() <= 0;
        isOver ? Init() : BuyTier();  // the server would finish a tier of the next season
    };
    auto& box = *GameRegister::Get<Popup::MessageBox>();
    box.ShowOkCancel(translate("BattlePassUnlockedRewards"), translate("BattlePassUnlockTierDescription"),
                     {this, onAnswer});
    // The hidden button returns through onAnswer, so the question is to be left by one of its two
    // buttons and not by a tap beside it.
    box.DisableCloseByBackground();
}

void BattlePassWindow::BuyTier() {
    const auto onFail = [this](auto error) {
        MobileLogger::logWarning("BattlePassWindow.onBuyBattlePassTierFail(): " + std::string(Runtime::nameOf(error)),
                                 true);
        ShowUnlockTierButtonSoon();
    };
    GameRegister::Get<SpendMoneyController>()->BuyBattlePassTierByCredits(
        1, {this, [this](const auto& response, const auto&) { onBuyBattlePassTierSucces(*response); }}, {this, onFail});
}

// The awards may hold empty entries and other kinds. The first progress entry is added to the
// controller; if there is none, the rest still runs. Adding comes before InitPanelVisibility and
// Init, which are to see the new progress.
void BattlePassWindow::onBuyBattlePassTierSucces(const PurchaseResponse& response) {
    MobileLogger::logWarning("BattlePassWindow.onBuyBattlePassTierSucces", true);
    const auto progress = std::ranges::find_if(response.awards, [](const auto& award) {
        return award && award->awardKind == AwardKindEnum::BATTLE_PASS_PROGRESS;
    });
    if (progress != response.awards.end()) Pass().AddProgress((*progress)->count);
    GameRegister::Get<Popup::PopupMessage>()->Show(translate("Successfully"), Popup::MessageColor::Green,
                                                   Popup::PopupPriority::Low);
    Pass().InitPanelVisibility();
    Init();
}

}  // namespace Korvath::GUI::BattlePass

// Explicitly instantiates the registration for the window, since nothing else here would.
template struct Runtime::Registered<Korvath::GUI::BattlePass::BattlePassWindow>;
