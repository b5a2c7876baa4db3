/*
 * Runs the map tab: it shows the selected chapter with its progress and rewards, opens the popups
 * that belong to the map, and starts runs and the tutorial. Init picks the chapter, wires the
 * buttons and subscribes to the services, whose signals then lead back into UpdateMenu or a
 * narrower refresh. A run goes from OnPlayBtnClick through the energy informer to LoadScene, which
 * hides the menu and brings it back if the scene can't be entered. The selected chapter is kept
 * apart from the player's current one and is saved in the preferences at each change.
 */
#include "gui/menu/MapMenu.h"

#include <algorithm>
#include <utility>

#include "common/MobileLogger.h"
#include "common/Wait.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/BankMessage.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/TutorialController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/InboxController.h"
#include "features/rewards/StageRewardController.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/UserProgressController.h"
#include "game/run/SceneLoader.h"
#include "gui/Shortcuts.h"
#include "gui/bank/OffersPopup.h"
#include "gui/battlepass/BattlePassPanel.h"
#include "gui/fastbattle/FastBattlePopup.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/ChapterWorlds.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/FreeCrystalsButton.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/RateAppRewardButton.h"
#include "gui/menu/TopMenu.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "gui/offers/WelcomePopup.h"
#include "gui/rewards/ChapterRewardWindow.h"
#include "gui/rewards/InboxPopup.h"
#include "gui/rewards/TimeRewardPopup.h"
#include "network/NetworkMonitor.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Animator.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/LoadingScreen.h"
#include "windows/NotificationLabel.h"

namespace Korvath::GUI::Main {

using Network::Controllers::StageRewardController;
using Network::Controllers::TimeRewardController;
using Quorvane::Logging::MobileLogger;
using Runtime::format;
using Runtime::Localisation::translate;
using Settings::GameSettings;
namespace Preferences = Runtime::Preferences;

// Holds the number of the chapter that SendBack chose, until that chapter is won or the player
// starts a run in another one.
static constexpr const char* SENT_BACK_TO_PREF = "SENT_BACK_TO_PREF";

static void ForgetWayBack() {
    Preferences::remove(SENT_BACK_TO_PREF);
    Preferences::save();
}

static bool IsServerReachable() { return GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable(); }

// Both ways are needed, since a badge keeps its last state: false takes down what an earlier true
// has shown.
static void ShowCall(Common::NotificationLabel& badge, bool value) {
    if (value)
        badge.SetMessageOnRedBubble("!");
    else
        badge.SetActive(false);
}

// The three chapter clicks are registered by name beside the fields, so a change to one of these
// strings must be matched wherever the name is used.
void MapMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("playBtn", playBtn);
    fields.ref("chapterName", chapterName);
    fields.ref("curChapterProgress", curChapterProgress);
    fields.ref("goalsText", goalsText);
    fields.ref("progressBar", progressBar);
    fields.ref("worlds", worlds);
    fields.ref("animator", animator);
    fields.ref("stageRewardBtn", stageRewardBtn);
    fields.ref("chestInformerText", chestInformerText);
    fields.ref("playedRewardBtn", playedRewardBtn);
    fields.ref("timeRewardNotificationLabel", timeRewardNotificationLabel);
    fields.ref("treasureDecorProgress", treasureDecorProgress);
    fields.ref("letterBtn", letterBtn);
    fields.ref("letterCountText", letterCountText);
    fields.ref("offersButton", offersButton);
    fields.ref("offersButtonLabel", offersButtonLabel);
    fields.ref("offersText", offersText);
    fields.ref("firstPaymentOfferButton", firstPaymentOfferButton);
    fields.ref("firstPaymentOfferButtonLabel", firstPaymentOfferButtonLabel);
    fields.ref("premiumSubscriptionsButton", premiumSubscriptionsButton);
    fields.ref("premiumSubscriptionsButtonLabel", premiumSubscriptionsButtonLabel);
    fields.ref("fastBattleBtn", fastBattleBtn);
    fields.ref("freeCrystalsButton", freeCrystalsButton);
    fields.ref("rateAppRewardButton", rateAppRewardButton);
    fields.ref("battlePassPanel", battlePassPanel);
    fields.call("OnSelectChapterClick", &MapMenu::OnSelectChapterClick);
    fields.call("OnPreviousChapterClick", &MapMenu::OnPreviousChapterClick);
    fields.call("OnNextChapterClick", &MapMenu::OnNextChapterClick);
}

// ShowMilestones and ShowTreasure hand these two to the animator, so they must be set before Init
// makes its first UpdateMenu.
void MapMenu::onCreated() {
    timeRewardHash = Runtime::Animator::parameter("HasTimeReward");
    stageRewardHash = Runtime::Animator::parameter("HasStageReward");
}

// Expects a loaded profile and runs once, since a second call would add the handlers and
// subscriptions again. The profile and the resources come first because SelectChapter needs both,
// and UpdateMenu comes last because it reads the selected chapter.
void MapMenu::Init(ChapterReward::ChapterRewardWindow& chapterRewardWindow) {
    profile = &player();
    resourceManager = &resources();
    // Read before SelectChapter, which writes the same preference. Afterwards a first start would
    // look like any other.
    const int32_t saved = Preferences::whole(SELECTED_CHAPTER_NUMBER_PREF);
    freshInstall = saved == 0;
    // The cap keeps SelectChapter from moving the player's progress on at start. With 7 saved and
    // a profile that stands at 4, chapter 4 is chosen; with 3 saved, it stays 3.
    SelectChapter(saved == 0 ? profile->GetCurrentChapter() : std::min(saved, profile->GetCurrentChapter()));
    playBtn->addHandler({this, &MapMenu::OnPlayBtnClick});
    // The handler keeps the window's address, so the window has to live as long as this button can
    // be pressed.
    stageRewardBtn->addHandler({&chapterRewardWindow, &ChapterReward::ChapterRewardWindow::Show});
    letterBtn->addHandler([] { menu().inboxPopup->Show(); });
    playedRewardBtn->addHandler({this, &MapMenu::onPlayedRewardBtnClick});
    fastBattleBtn->setHandler([] { menu().fastBattlePopup->Show(); });
    // Hidden until the methods further down show them, each when its offer or feature is there.
    for (const auto& button : {offersButton, firstPaymentOfferButton, premiumSubscriptionsButton, fastBattleBtn})
        button->object().setActive(false);
    for (const auto& badge : {offersButtonLabel, firstPaymentOfferButtonLabel, premiumSubscriptionsButtonLabel,
                              timeRewardNotificationLabel})
        badge->SetActive(false);
    freeCrystalsButton->SetVisible(false);
    ListenToServices();
    UpdateMenu();
}

// Subscribes for the menu's whole life. What has a state already is also shown at once, since a
// signal tells only of later changes.
void MapMenu::ListenToServices() {
    using namespace Network::Controllers;
    GameRegister::Get<StageRewardController>()->OnRewardTaken.add({this, &MapMenu::UpdateMenu});
    GameRegister::Get<UserProgressController>()->OnChapterWon.add({this, &MapMenu::OnChapterWon});
    // The treasure is drawn again at each change, but the badge lights up only if the controller
    // calls the change worth telling.
    const auto showTimeReward = [this](bool worthTelling) {
        UpdateMenu();
        ShowTimeRewardLabel(worthTelling);
    };
    GameRegister::Get<TimeRewardController>()->OnStateChanged.add({this, showTimeReward});
    GameRegister::Get<InboxController>()->OnInboxChanged.add({this, &MapMenu::ShowLetters});
    ShowLetters();
    auto& pass = *GameRegister::Get<BattlePassController>();
    pass.OnPanelVisibility.add({this, &MapMenu::SetVisibleBattlePassPanel});
    // Comes after the subscription, so that a signal raised during this call isn't missed.
    pass.InitPanelVisibility();
}

// Selects a chapter and saves the choice. Asking for one beyond the player's current chapter also
// moves the profile there, so callers that only want to look must cap the number themselves, as
// Init does.
void MapMenu::SelectChapter(int32_t number) {
    selectedChapter = &FindChapter(number);
    // The first half makes sure that the chapter was really found and isn't FindChapter's
    // stand-by. At current chapter 5, asking for 6 makes 6 the current one with progress 0; if 6
    // doesn't exist, chapter 5 is selected and the profile stays as it was.
    if (selectedChapter->chapterNumber == number && number > profile->GetCurrentChapter()) {
        profile->SetCurrentChapter(number);
        profile->SetChapterProgress(0);
    }
    // Saves the chapter that was found, which may differ from the number asked for.
    Preferences::set(SELECTED_CHAPTER_NUMBER_PREF, selectedChapter->chapterNumber);
    Preferences::save();
}

// Selects the chapter before the current one and remembers it, without lowering the profile's own
// chapter. A player at 5 gets 4 selected, and OnChapterWon leads him to 5 again once 4 is won.
void MapMenu::SendBack() {
    SelectChapter(profile->GetCurrentChapter() - 1);
    Preferences::set(SENT_BACK_TO_PREF, selectedChapter->chapterNumber);
    Preferences::save();
}

void MapMenu::OnChapterWon(int32_t chapter) {
    // Winning any other chapter leaves the selection alone.
    if (chapter != Preferences::whole(SENT_BACK_TO_PREF)) return;
    ForgetWayBack();
    SelectChapter(profile->GetCurrentChapter());
}

// In place of one that isn't there the player's own; where that is missing too, the last before it.
const Resources::SceneResource& MapMenu::FindChapter(int32_t number) const {
    if (const auto* chapter = resourceManager->GetChapterSceneByNumber(number)) return *chapter;
    MobileLogger::logError(format("There is no chapter {0}", number), true);
    // The first round tries the player's own chapter, the next ones those before it. At 5, with 5
    // missing, it takes 4; only when 1 is missing too does it throw.
    for (int32_t own = profile->GetCurrentChapter(); own > 0; --own)
        if (const auto* chapter = resourceManager->GetChapterSceneByNumber(own)) return *chapter;
    throw Runtime::KeyNotFoundError("The game has no chapters.");
}

// Draws everything that depends on the chapter and may be called as often as needed. The steps
// after the cap all read the selected chapter, so the cap has to stay ahead of them.
void MapMenu::UpdateMenu() {
    ShowGoal();
    // The profile can fall behind the selection, for instance when 6 is selected and the profile
    // now says 4. Passing the profile's own number never raises its progress.
    if (profile->GetCurrentChapter() < selectedChapter->chapterNumber) SelectChapter(profile->GetCurrentChapter());
    const int32_t number = selectedChapter->chapterNumber;
    worlds->Show(number);
    chapterName->setText(format("{0}. {1}", number, translate("ChapterName" + std::to_string(number))));
    const int32_t progress = Progress(number);
    curChapterProgress->setText(translate("ChapterProgress", format("{0}/{1}", progress, selectedChapter->stages)));
    // The cast comes before the division, so 7 of 20 stages fill 0.35 of the bar and not 0. A
    // chapter without stages is divided by 1 instead of 0.
    progressBar->setFill(static_cast<float>(progress) / static_cast<float>(std::max(selectedChapter->stages, 1)));
    ShowMilestones();
    ShowTreasure();
}

// Rewards that wait shake their button until they are taken.
void MapMenu::ShowMilestones() {
    const int32_t waiting = GameRegister::Get<StageRewardController>()->GetAvailableRewardsCount();
    // The shaking loops without end and this runs at each UpdateMenu, so the old one has to go
    // first or they would pile up. It also stops the button once nothing waits.
    Runtime::killTweens(stageRewardBtn->object());
    if (waiting > 0)
        Runtime::shakePosition(stageRewardBtn->object(), 5, {.strength = {2, 2, 1}, .vibrato = 4, .randomness = 32})
            .ease(Runtime::Ease::InElastic)
            .loop()
            .play();
    // The count sits on a parent object that is hidden with it, so no empty bubble stays behind.
    chestInformerText->object().parent()->setActive(waiting > 0);
    chestInformerText->setText(std::to_string(waiting));
    animator->setBool(stageRewardHash, waiting > 0);
}

void MapMenu::ShowTreasure() {
    const auto& treasure = *GameRegister::Get<TimeRewardController>();
    // The cast drops the fraction, so a heap appears only when its step is complete. If the step
    // were 0.25, a factor of 0.6 would show the first two heaps.
    const auto heaps = static_cast<size_t>(treasure.TimeRewardFactor() / TREASURE_DECOR_PROGRESS_STEP);
    for (size_t i = 0; i < treasureDecorProgress.size(); ++i) treasureDecorProgress[i]->setActive(i < heaps);
    animator->setBool(timeRewardHash, treasure.HasRewards());
}

// A finished chapter is full.
int32_t MapMenu::Progress(int32_t chapter) const {
    // The length of a finished chapter is taken from the selected one, so the number passed must
    // be that of the selection, as in UpdateMenu. With 20 stages and the player at 5, chapter 4
    // gives 20, chapter 6 gives 0, and chapter 5 gives what the profile holds.
    if (chapter == profile->GetCurrentChapter()) return profile->GetChapterProgress();
    return chapter > profile->GetCurrentChapter() ? 0 : selectedChapter->stages;
}

void MapMenu::ShowGoal() {
    const auto* next = GameRegister::Get<StageRewardController>()->GetNextReward();
    // Without a next reward the whole line disappears, and its old text may stay since nobody sees
    // it.
    goalsText->object().parent()->setActive(next);
    if (next) goalsText->setText(format("{0} {1}-{2}", translate("Reach"), next->chapter, next->stage));
}

// After a first start Init could only go by the profile of that moment. Once the profile has moved
// on, this brings the selection after it, for example from 1 to 6.
void MapMenu::RestoreChapterOnReinstall(bool force) {
    // The flag is used up by the first call, whatever the checks below decide. Later calls do
    // something only with force.
    const bool fresh = std::exchange(freshInstall, false);
    if (!force && !fresh) return;
    const auto log = [](const std::string& text) {
        MobileLogger::logWarning("MapMenu.RestoreChapterOnReinstall: " + text, true);
    };
    log(format("freshInstall={0}, force={1}", fresh, force));
    const int32_t was = selectedChapter->chapterNumber, now = profile->GetCurrentChapter();
    if (!profile->GetSceneData()->AtMainMenu()) return log("not in main menu");
    // Only moves forward; a selection that has reached the current chapter is kept.
    if (was >= now) return log(format("same chapter {0}", was));
    log(format("changing chapters {0} -> {1}", was, now));
    SelectChapter(now);
    UpdateMenu();
}

// Takes the price at once, but leaves only when the informer has finished and calls LoadScene.
// Without enough energy nothing is spent and the purchase box opens instead.
void MapMenu::OnPlayBtnClick() {
    if (profile->GetEnergy() >= ENERGY_PLAY_COST) {
        // Stays off until LoadScene, so that a second tap during the informer can't pay twice.
        playBtn->setInteractable(false);
        leaving = menu().HoldTouches();  // what opened now would greet the player after the run
        // Paid before the top menu is refreshed, so that the refresh already finds the lower
        // amount.
        GameRegister::Get<EnergyAccount>()->SpendOnRun(ENERGY_PLAY_COST);
        menu().topMenu->UpdateAllParameters(true, true);
        menu().topMenu->ShowSpendEnergyInformer({this, &MapMenu::LoadScene});
    } else {
        menu().energyPurchaseBox->Show();
    }
    Runtime::Audio::play("ButtonPlay");
}

// Reached from the play button as well as from StartTutorial, and expects that the energy has been
// taken. The button and the touches are given back here, since the menu must work again when the
// player returns.
void MapMenu::LoadScene() {
    playBtn->setInteractable(true);
    leaving = nullptr;
    // A copy, because the callback below keeps the name and may run long after this method has
    // ended.
    const std::string scene = selectedChapter->sceneName;
    const auto entered = [scene](bool success) {
        // From here on only failure is handled: it is reported, the energy account learns that the
        // run failed, and the menu comes back with both counters refreshed.
        if (success) return;
        Korvath::Utils::DebugUtils::reportBug("LoadSceneFailure", "Failed to enter scene " + scene, true);
        GameRegister::Get<EnergyAccount>()->OnRunFailed();
        BankMessage::ShowErrorPopup("ChapterNotLoaded", true);
        menu().Show(true, true);
    };
    // Starting any other chapter than the one he was sent back to means that the player has chosen
    // his own way, so a later win there must not move the selection.
    if (selectedChapter->chapterNumber != Preferences::whole(SENT_BACK_TO_PREF)) ForgetWayBack();
    const bool tutorial = ShouldStartTutorial();
    auto& repeats = GameRegister::Get<Network::Controllers::UserProgressController>()->ChaptersRepeatStat;
    if (tutorial && repeats == nullptr) repeats = Empty{};  // a newcomer doesn't wait for the server to tell

    // First, since the loader may answer at once that the scene is gone.
    menu().Hide();
    GameRegister::Get<Korvath::Scene::SceneLoader>()->LoadScene(std::string_view(scene), entered,
                                                                {.startFromTutorial = tutorial});
}

void MapMenu::OpenChapters(int32_t further) {
    Runtime::Audio::play("Click");
    menu().chapterSelectionWindow->Show(further);
}

bool MapMenu::ShouldStartTutorial() const {
    return !GameRegister::Get<Network::Controllers::TutorialController>()->IsTutorialSessionComplete();
}

// The loading screen covers the menu for three frames, until WelcomeNewcomer takes it down again.
void MapMenu::LoadTutorialIfNeeded() {
    if (!ShouldStartTutorial()) return;
    menu().loadingScreen->Show();
    Korvath::Utils::Wait::ForFrames(3, {this, &MapMenu::WelcomeNewcomer});
}

void MapMenu::WelcomeNewcomer() {
    menu().loadingScreen->Hide();
    // The popup gets StartTutorial as a callback, and the branch doesn't ask whether the tutorial
    // is still due, since StartTutorial checks that itself.
    if (GameSettings::ShowPrivacyAndPremiumOnStart) {
        menu().welcomePopup->ShowOnStartIfNecessary({this, &MapMenu::StartTutorial});
    } else if (ShouldStartTutorial()) {
        profile->SetCurrentHero(GameSettings::InitialHeroId);
        StartTutorial();
    }
    // Comes after both branches, so that the hero set above is stored too.
    GameRegister::Get<Dao::UserProfileDao>()->Persist();
}

// It begins also without enough energy, at each start until it brings experience.
void MapMenu::StartTutorial() {
    if (!ShouldStartTutorial()) return;
    // Takes what is there, up to the usual price: if that were 5, a player with 2 would pay 2, and
    // one with 8 would pay 5. The lower bound keeps a negative balance from turning into a gift.
    GameRegister::Get<EnergyAccount>()->SpendOnRun(std::clamp(profile->GetEnergy(), 0, ENERGY_PLAY_COST));
    LoadScene();
}

void MapMenu::onPlayedRewardBtnClick() {
    // The window doesn't open without the server; the player is told why instead.
    if (!IsServerReachable()) return BankMessage::ShowNetworkNotReachablePopup();
    menu().timeRewardPopup->Show();
    Runtime::Audio::play("Click");
}

void MapMenu::ShowTimeRewardLabel(bool value) {
    if (value)
        timeRewardNotificationLabel->SetMessageOnGreenBubble("?");
    else
        timeRewardNotificationLabel->SetActive(false);
}

// The panel is switched on before its Init, which runs again each time the panel is shown.
void MapMenu::SetVisibleBattlePassPanel(bool value) {
    battlePassPanel->object().setActive(value);
    if (value) battlePassPanel->Init();
}

// The button depends on the letters, the number on the unread ones. With three letters that have
// all been read, the button stays and the number is hidden.
void MapMenu::ShowLetters() {
    const auto& inbox = *GameRegister::Get<Network::Controllers::InboxController>();
    const int32_t unread = inbox.UnreadCount();
    letterCountText->setText(std::to_string(unread));
    letterCountText->object().parent()->setActive(unread > 0);
    letterBtn->object().setActive(!inbox.Inbox().empty());
}

void MapMenu::SetVisibleFastBattleButton(bool value) { fastBattleBtn->object().setActive(value); }

void MapMenu::InitOfferButton(std::string_view expireTime) {
    offersButton->setHandler({this, &MapMenu::OnOffersButtonClick});
    offersText->setText(expireTime);
}

void MapMenu::SetVisibleOfferButton(bool value) { offersButton->object().setActive(value); }

void MapMenu::SetVisibleRedLabelOnOfferButton(bool value) { ShowCall(*offersButtonLabel, value); }

void MapMenu::OnOffersButtonClick() { menu().offersPopup->Show(); }

void MapMenu::InitFirstPaymentOfferButton(bool isOfferActivated) {
    firstPaymentOfferButton->object().setActive(true);
    firstPaymentOfferButton->setHandler({this, &MapMenu::OnFirstPurchaseAwardButtonClick});
    // Only ever lights the badge. A call with false leaves it as it is, which after Init means
    // dark.
    if (isOfferActivated) ShowCall(*firstPaymentOfferButtonLabel, true);
}

void MapMenu::OnFirstPurchaseAwardButtonClick() { menu().firstPaymentOfferPopup->Show(); }

void MapMenu::HideFirstPaymentOfferButton() { firstPaymentOfferButton->object().setActive(false); }

void MapMenu::InitPremiumSubscriptionsButton(bool showRedLabel) {
    premiumSubscriptionsButton->object().setActive(true);
    premiumSubscriptionsButton->setHandler({this, &MapMenu::OnPremiumSubscriptionsButtonClick});
    ShowCall(*premiumSubscriptionsButtonLabel, showRedLabel);
}

void MapMenu::OnPremiumSubscriptionsButtonClick() { menu().premiumSubscriptionsPopup->ShowByClickInMapMenu(); }

// A player who still follows the menu's guides isn't led astray.
void MapMenu::InitFreeCrystalsButton() {
    auto& advertising = *GameRegister::Get<AppMenu>()->advertising();
    if (!advertising.IsRewardedVideoAvailable(true))
        return advertising.AddCallbackOnRewardedVideoAvailable({this, &MapMenu::onRewardedVideoAvailable});
    auto& guides = *GameRegister::Get<Helpers::GuiInstructorController>();
    const Runtime::Action<> again(this, &MapMenu::InitFreeCrystalsButton);
    // Removed before it may be added, so that repeated calls leave one subscription at most, and
    // none once the guides are passed.
    guides.GuiTutorialComplete.remove(again);
    if (!guides.IsTutorialPassed()) guides.GuiTutorialComplete.add(again);
    freeCrystalsButton->SetVisible(IsServerReachable() && Bank::IsCreditsByAdsAvailable(*profile) &&
                                   guides.IsTutorialPassed());
}

void MapMenu::onRewardedVideoAvailable(bool value) {
    // Word that no video is available changes nothing here and doesn't hide the button.
    if (value) InitFreeCrystalsButton();
}

// All four conditions must hold at the moment of the call; nothing here listens for later changes,
// so it has to be called again after one. The starting level itself already counts.
void MapMenu::InitRateAppRewardButton() {
    rateAppRewardButton->SetVisible(IsServerReachable() && GameSettings::IsRateAppByRewardAvailable &&
                                    Bank::IsRateAppAvailable(*profile) &&
                                    profile->GetLevel() >= GameSettings::RateAppButtonLevelStart);
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::MapMenu>;
