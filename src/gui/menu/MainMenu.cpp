/*
 * Holds the main menu together: a sideways view of tabs, the windows in front of it, and the links
 * from the services to those windows. Init finds the tabs, subscribes to the services, sets up the
 * screens and goes to the map. Later moves pass through GoToScreen, which closes what lies in
 * front, moves the view and raises OnScreenChanged. Show and Hide swap the menu with the scene
 * menu of a run. The array tabs, ordered by screen type, and heading, the goal of a glide, are
 * shared by most of the navigation.
 */
#include "gui/menu/MainMenu.h"

#include <algorithm>

#include "common/ObjectPool.h"
#include "common/Wait.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/economy/BankMessage.h"
#include "features/economy/EnergyController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/InboxController.h"
#include "features/rewards/OffersController.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/CrystalPurchaseBox.h"
#include "gui/bank/OffersPopup.h"
#include "gui/bank/OpenChestWindow.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battlepass/BattlePassWindow.h"
#include "gui/battlepass/BuyBattlePassPopup.h"
#include "gui/economy/AwardPopups.h"
#include "gui/economy/CurrencyItemInfoPopup.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/equipment/HeroSelectionMenu.h"
#include "gui/fastbattle/FastBattlePopup.h"
#include "gui/items/DisassemblePopup.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/items/FuseResultWindow.h"
#include "gui/items/ItemInfoPopup.h"
#include "gui/items/ItemPropertiesPopup.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/NewChapterUnblockedWindow.h"
#include "gui/menu/RateApplicationPopup.h"
#include "gui/menu/SettingsMenu.h"
#include "gui/menu/TopMenu.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "gui/offers/WelcomePopup.h"
#include "gui/rewards/ChapterRewardWindow.h"
#include "gui/rewards/GdprPopup.h"
#include "gui/rewards/InboxLetterPopup.h"
#include "gui/rewards/InboxPopup.h"
#include "gui/rewards/TimeRewardPopup.h"
#include "gui/talents/TalentUpgradeWindow.h"
#include "gui/talents/TalentsMenu.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/ArrowPointer.h"
#include "windows/ExitApplicationUtils.h"
#include "windows/LoadingScreen.h"
#include "windows/MessageBoxBehaviour.h"
#include "windows/PopupMessage.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI {

using Generated::Korvath::Common::WithdrawKindEnum;
using Main::MainMenuTab;

namespace {

// A screen in front of the tabs goes when another one is wanted, also when it is only just opening.
template <class Screen>
void GiveWay(Screen& screen) {
    // A moving window is dropped at once, a resting one is hidden the usual way, and a closed one
    // is left alone, so this may be called for windows that aren't open.
    if (screen.IsAnimating()) return Utils::WindowTweenHelper::Drop(screen);
    if (screen.object().activeSelf()) screen.Hide();
}

}  // namespace

void MainMenu::describe(Runtime::Fields& fields) {
    fields.ref("topMenu", topMenu);
    fields.ref("bottomMenu", bottomMenu);
    fields.ref("bankMenu", bankMenu);
    fields.ref("equipmentMenu", equipmentMenu);
    fields.ref("mapMenu", mapMenu);
    fields.ref("talentsMenu", talentsMenu);
    fields.ref("settingsMenu", settingsMenu);
    fields.ref("energyPurchaseBox", energyPurchaseBox);
    fields.ref("chapterSelectionWindow", chapterSelectionWindow);
    fields.ref("newChapterUnblockedWindow", newChapterUnblockedWindow);
    fields.ref("rateApplicationPopup", rateApplicationPopup);
    fields.ref("rateAppByRewardPopup", rateAppByRewardPopup);
    fields.ref("chapterRewardWindow", chapterRewardWindow);
    fields.ref("timeRewardPopup", timeRewardPopup);
    fields.ref("inboxPopup", inboxPopup);
    fields.ref("inboxLetterPopup", inboxLetterPopup);
    fields.ref("fastBattlePopup", fastBattlePopup);
    fields.ref("battlePassWindow", battlePassWindow);
    fields.ref("buyBattlePassPopup", buyBattlePassPopup);
    fields.ref("firstPaymentOfferPopup", firstPaymentOfferPopup);
    fields.ref("welcomePopup", welcomePopup);
    fields.ref("premiumSubscriptionsPopup", premiumSubscriptionsPopup);
    fields.ref("talentUpgradeWindow", talentUpgradeWindow);
    fields.ref("openChestWindow", openChestWindow);
    fields.ref("simpleBankMenu", simpleBankMenu);
    fields.ref("crystalPurchaseBox", crystalPurchaseBox);
    fields.ref("offersPopup", offersPopup);
    fields.ref("itemSpecificationMenu", itemSpecificationMenu);
    fields.ref("itemInfoPopup", itemInfoPopup);
    fields.ref("itemPropertiesPopup", itemPropertiesPopup);
    fields.ref("disassemblePopup", disassemblePopup);
    fields.ref("fuseEquipmentMenu", fuseEquipmentMenu);
    fields.ref("fuseResultWindow", fuseResultWindow);
    fields.ref("heroSelectionMenu", heroSelectionMenu);
    fields.ref("currencyItemInfoPopup", currencyItemInfoPopup);
    fields.ref("arrowPointersPool", arrowPointersPool);
    fields.ref("subsInformer", subsInformer);
    fields.ref("loadingScreen", loadingScreen);
    fields.ref("fpsCounter", fpsCounter);
    fields.ref("gdprPopup", gdprPopup);
    fields.ref("rewardingPopup", rewardingPopup);
    fields.ref("advertising", advertising);
    fields.ref("resourceCellsPool", resourceCellsPool);
    fields.ref("sceneMenu", sceneMenu);
    fields.ref("screenMenuScrollView", screenMenuScrollView);
    fields.ref("graphicRaycaster", graphicRaycaster);
    fields.ref("background", background);
}

// In this order: later screens ask earlier ones.
void MainMenu::Init() {
    // Has to be first: GoToScreen below looks tabs up in the array filled here.
    FindTabs();
    ListenToServices();
    topMenu->Init();
    bottomMenu->Init();
    mapMenu->Init(*chapterRewardWindow);
    talentsMenu->ReInit();
    equipmentMenu->Init(*resourceCellsPool);
    fuseEquipmentMenu->Init(*resourceCellsPool);
    fuseResultWindow->Init();
    chapterRewardWindow->Init();
    chapterSelectionWindow->Init();
    itemSpecificationMenu->Init();
    sceneMenu->Init();
    sceneMenu->SetEnabled(false);
    GoToScreen(MainMenuScreenIndex::MAP, true);
    start(*this, PlayMainTheme());
    fpsCounter->setActive(Settings::GameSettings::SHOW_MAIN_MENU_FPS);
    // Added only after the jump to the map, so a selection raised during that jump doesn't reach
    // OnTabChanged.
    screenMenuScrollView->onSelected.add({this, &MainMenu::OnTabChanged});
    buyBattlePassPopup->Init();
    itemInfoPopup->Init();
    itemPropertiesPopup->Init();
}

// On behalf of windows that nobody has opened yet. The tabs listen themselves.
void MainMenu::ListenToServices() {
    using namespace Network::Controllers;
    GameRegister::Get<OffersController>()->OnOffers.add({this, &MainMenu::ShowOffers});
    GameRegister::Get<EnergyController>()->OnNotEnough.add({this, &MainMenu::OfferToBuy});
    GameRegister::Get<Bank::ProductReceivingService>()->OnAwardsReceived.add({this, &MainMenu::ShowAwards});
    // The handler is bound to the popup itself rather than to the menu, as with the windows below.
    GameRegister::Get<InboxController>()->OnInboxChanged.add({inboxPopup.get(), &Inbox::InboxPopup::Refresh});
    GameRegister::Get<TimeRewardController>()->OnPopupDue.add(
        {timeRewardPopup.get(), &Equipment::TimeRewardPopup::Show});
    auto& pass = *GameRegister::Get<BattlePassController>();
    pass.OnRewarded.add({battlePassWindow.get(), &BattlePass::BattlePassWindow::OnBattlePassRewardNotification});
    pass.OnPanelVisibility.add({battlePassWindow.get(), &BattlePass::BattlePassWindow::OnSeasonToggle});
    // True means the run is taken up again and the menu leaves; false brings it back on the map
    // with everything refreshed.
    const auto leaveOrStay = [this](bool runGoesOn) { runGoesOn ? Hide() : Show(true, true); };
    GameRegister::Get<Services::SavePointService>()->OnResumeDecided.add({this, leaveOrStay});

    auto& progress = *GameRegister::Get<UserProgressController>();
    auto* levelUp = GameRegister::Get<AppMenu>()->lvlUpPopup.get();
    progress.OnLevelUp.add({levelUp, [levelUp](const auto& earned, bool closesByTap, bool showTweensOnClosePopup) {
                                // The levels are set before the popup is shown with their awards.
                                levelUp->SetRewardedLevels(earned.passedLevels);
                                levelUp->Show(earned.awards, "Rewards", closesByTap, {}, showTweensOnClosePopup);
                            }});
    progress.OnRunSynced.add({levelUp, [levelUp] { levelUp->RefreshButtons(false); }});
}

void MainMenu::ShowOffers(const Generated::Korvath::Messages::Server::OffersNotification& offers) {
    // Done before the list is passed on, since the offers popup and the bank both take it.
    Offers::DropUnreadable(offers.specialOffers);
    if (Settings::GameSettings::OfferButtonInMapMenu) offersPopup->InitByNotify(offers.specialOffers);
    bankMenu->InitSpecialOfferSection(offers.specialOffers);
    bankMenu->InitStarterOfferResource(offers.actualStarterOffer);
    firstPaymentOfferPopup->InitByNotify(offers.firsPaymentRewardOffer);
}

void MainMenu::ShowAwards(const Awards& awards) {
    Common::Awards shown = awards;
    // Works on a copy, as the awards belong to the sender. A list of one null and one award shows
    // the one award; a list of nulls alone opens no popup.
    std::erase(shown, nullptr);
    if (!shown.empty()) rewardingPopup->Show(shown, "Rewards", true, {}, true);
}

void MainMenu::OfferToBuy(WithdrawKindEnum priceKind) {
    // Energy has a box of its own and leaves the current screen alone. For crystals and coins the
    // player gets a message and is taken to the bank, where GoToScreen has to come before the
    // scrolling. Other kinds are ignored.
    if (priceKind == WithdrawKindEnum::ENERGY) return energyPurchaseBox->Show();
    if (priceKind != WithdrawKindEnum::CREDITS && priceKind != WithdrawKindEnum::COINS) return;
    BankMessage::ShowNotEnoughPopup(priceKind);
    GoToScreen(MainMenuScreenIndex::BANK, false);
    if (priceKind == WithdrawKindEnum::CREDITS)
        bankMenu->ScrollToCrystals();
    else
        bankMenu->ScrollToCoins();
}

// Whatever lies in the view, each in its own place.
void MainMenu::FindTabs() {
    // The slot is the numeric value of the tab's type, whatever its position in the view. Screens
    // without a tab leave an empty slot, hence the null checks in every loop over tabs. EnableTab
    // relies on this order.
    for (const auto* element : screenMenuScrollView->elements())
        if (auto* tab = element->object().get<MainMenuTab>()) tabs[static_cast<size_t>(tab->Type)] = tab;
}

Runtime::Routine MainMenu::PlayMainTheme() {
    // Waits one frame, so the music doesn't start within Init.
    co_await Runtime::nextFrame();
    Runtime::Audio::startPlaylist("MainThemeController", "MainTheme");
}

// Gives null for a screen without a tab, where TabOf throws. GoToScreen uses this one because a
// missing tab is no error there.
MainMenuTab* MainMenu::Find(MainMenuScreenIndex screen) const {
    const auto found = std::ranges::find_if(tabs, [&](const auto& tab) { return tab && tab->Type == screen; });
    return found == tabs.end() ? nullptr : found->get();
}

void MainMenu::CloseScreens() {
    GiveWay(*fuseEquipmentMenu);
    GiveWay(*chapterRewardWindow);
    GiveWay(*chapterSelectionWindow);
    GiveWay(*fastBattlePopup);
    GiveWay(*inboxLetterPopup);
    GiveWay(*inboxPopup);
    // This window decides for itself how to give way; the others go through the helper above.
    openChestWindow->GiveWay();
}

void MainMenu::GoToScreen(MainMenuScreenIndex screen, bool instant) {
    if (!instant) CloseScreens();  // else the view may only find its place again
    MainMenuTab* tab = Find(screen);
    // A locked tab is inactive, so the request ends here: no movement and no signal, though the
    // windows in front are already closed if the move wasn't instant.
    if (!tab || !tab->object().active()) return;
    const auto elements = screenMenuScrollView->elements();
    // The index is looked up among the current elements and not taken from the type, because
    // locked tabs are out of the view. With the second of five tabs locked, the third has index 1.
    const auto element =
        std::ranges::find_if(elements, [&](const auto* rectangle) { return &rectangle->object() == &tab->object(); });
    const int index = static_cast<int>(element - elements.begin());
    // Remembers where a glide is going until OnTabChanged reports a selection. A jump has no way
    // to go, so it clears the goal.
    heading = instant ? nullptr : tab;
    if (instant)
        screenMenuScrollView->jump(index);
    else
        screenMenuScrollView->glide(index);
    if (screen == MainMenuScreenIndex::BANK) bankMenu->Refresh();
    // Raised when the move is requested, not when a glide arrives.
    OnScreenChanged.raise(screen);
}

void MainMenu::LeadToShop(const Runtime::SceneObject& pressed) {
    constexpr float LOOK_TIME = 1, HABIT = 3;  // many press once in a second or two, for one level after the other
    // The move comes first; then touches are held for 1 second so the player sees where he has
    // landed. The pressed object and the 3 seconds go to Touch::renew because he may still be
    // tapping out of habit.
    GoToScreen(MainMenuScreenIndex::BANK, false);
    IgnoreTouches(LOOK_TIME);
    Runtime::Touch::renew(pressed, HABIT);
}

void MainMenu::OnTabChanged(Runtime::SceneObject* selected) {
    // Whatever was selected, the way there is over. Every tab is told, so that the one left behind
    // can react as well as the new one.
    heading = nullptr;
    for (const auto& tab : tabs)
        if (tab) tab->OnNewTabSelected(selected);
}

// Refreshes the tabs, the top panel and the timers of the offers. The two flags concern the top
// panel alone; the rest is refreshed regardless of them.
void MainMenu::UpdateAllParameters(bool updateCoins, bool updateCredits) {
    mapMenu->UpdateMenu();
    topMenu->UpdateAllParameters(updateCoins, updateCredits);
    talentsMenu->ReInit();
    equipmentMenu->UpdateMenu();
    bankMenu->Init();
    offersPopup->UpdateTimers();
}

void MainMenu::Show(bool updateCoins, bool updateCredits) {
    // A run may have left the time slowed or stopped.
    Runtime::Time::setScale(1);
    // Must come before GoToScreen, which goes nowhere while the tab's object is inactive.
    object().setActive(true);
    background->setActive(true);
    screenMenuScrollView->reread();
    // Needed on its own, because an instant GoToScreen doesn't close the windows in front.
    CloseScreens();
    GoToScreen(MainMenuScreenIndex::MAP, true);
    UpdateAllParameters(updateCoins, updateCredits);
    sceneMenu->SetEnabled(false);
}

void MainMenu::Hide() {
    sceneMenu->SetEnabled(true);
    object().setActive(false);
    background->setActive(false);
    GameRegister::Get<Popup::PopupMessage>()->EndWithMenu();
}

// False during a run, when Hide has switched the menu's object off. ScrollAfterTabToggle does
// nothing then.
bool MainMenu::IsShowed() const { return object().active(); }

void MainMenu::OnExit() { Utils::ExitApplicationUtils::OnExit(); }

// All tabs: which one is selected may change until the window closes.
void MainMenu::SetEnableTabRender(bool enable, bool mindTopPanel) {
    // Without mindTopPanel the top panel stays as it is, shown or hidden.
    if (mindTopPanel) topMenu->object().setActive(enable);
    bottomMenu->object().setActive(enable);
    background->setActive(enable);
    for (const auto& tab : tabs)
        if (tab) tab->SetEnable(enable);
}

// The callback is empty: what counts is the hold it captures, which is released together with it.
// With overlapping calls of 1 and 3 seconds touches return after 3, when the last hold is gone.
void MainMenu::IgnoreTouches(float seconds) {
    ::Korvath::Utils::Wait::ForSeconds(seconds, [held = HoldTouches()] {});
}

// Touches are off for as long as anybody keeps the returned pointer. The menu itself remembers it
// only weakly, so it never prolongs a hold, and a second caller shares the one that exists.
std::shared_ptr<void> MainMenu::HoldTouches() {
    auto held = heldTouches.lock();
    if (held) return held;
    // Runs when the last holder lets go. It captures the canvas and not the menu, and checks it,
    // since the canvas may be gone by then.
    const auto open = [canvas = graphicRaycaster](MainMenu*) {
        if (canvas) canvas->setTouchable(true);
    };
    graphicRaycaster->setTouchable(false);
    held.reset(this, open);  // it owns nothing: all that counts is when the last one is gone
    heldTouches = held;
    return held;
}

// The selected object is compared by address with those of the tabs. A view with nothing selected,
// or with something that is no tab, makes this throw.
MainMenuTab& MainMenu::GetSelectedTab() const {
    const auto* selected = screenMenuScrollView->selectedObject();
    for (const auto& tab : tabs)
        if (tab && &tab->object() == selected) return *tab;
    throw Runtime::InvalidOperationError("No tab is selected.");
}

Common::MainMenuScreenIndex MainMenu::GetTabIndex(const Runtime::SceneObject& object) const {
    for (const auto& tab : tabs)
        if (tab && &tab->object() == &object) return tab->Type;
    throw Runtime::InvalidOperationError(object.name() + " is no tab.");
}

// For callers to whom a missing tab is an error, such as the locking and unlocking below.
MainMenuTab& MainMenu::TabOf(MainMenuScreenIndex screen) const {
    if (MainMenuTab* tab = Find(screen)) return *tab;
    throw Runtime::InvalidOperationError("There is no such tab.");
}

bool MainMenu::IsTabActive(MainMenuScreenIndex screen) const { return TabOf(screen).object().activeSelf(); }

// A locked tab waits beside the view.
void MainMenu::DisableTab(MainMenuScreenIndex screen) {
    Runtime::SceneObject& tab = TabOf(screen).object();
    // Deactivating and moving out of the view belong together: GoToScreen refuses inactive tabs
    // and looks for the active ones among the view's elements.
    tab.setActive(false);
    tab.setParent(screenMenuScrollView->object().parent(), Runtime::Keep::Local);
    screenMenuScrollView->rearrange();
    // The tab is passed along so that, if it was the selected one, the view isn't sent back to it.
    ScrollAfterTabToggle(&tab);
    bottomMenu->OnTabEnabled(screen, false);
}

void MainMenu::EnableTab(MainMenuScreenIndex screen) {
    Runtime::SceneObject& view = screenMenuScrollView->content().object();
    Runtime::SceneObject& unlocked = TabOf(screen).object();
    unlocked.setParent(&view, Runtime::Keep::Local);
    unlocked.setActive(true);
    // Puts the tabs in the view back into the order of their types, since the unlocked one has
    // just been added to it. Locked and missing tabs still count: with slot 1 locked, the tabs of
    // slots 0 and 2 get the places 0 and 2.
    for (int place = 0; const auto& tab : tabs) {
        if (tab && tab->object().parent() == &view) tab->object().setChildIndex(place);
        ++place;
    }
    bottomMenu->OnTabEnabled(screen, true);
    ScrollAfterTabToggle(nullptr);
}

// The open tab stays in view when others come or go, unless the player is on his way to another.
void MainMenu::ScrollAfterTabToggle(const Runtime::SceneObject* toggled) {
    if (!IsShowed()) return;
    const auto* selected = screenMenuScrollView->selectedObject();
    if (!selected || selected == toggled) return;
    // Makes the indicator below follow without animation while the tabs shift; the flag is taken
    // back once the view is in place.
    bottomMenu->instantIndicatorMove = true;
    // The open tab's type is noted now, before the shift can change the selection, while heading
    // is read a frame later, so a glide begun in between still wins.
    const auto stay = [this, type = GetTabIndex(*selected)] {
        GoToScreen(heading ? heading->Type : type, true);
        bottomMenu->OnSelectionChange(nullptr);
        bottomMenu->instantIndicatorMove = false;
    };
    ::Korvath::Utils::Wait::ForNextFrame({this, stay});
}

Common::ArrowPointer& MainMenu::GetArrowPointer() {
    // Each object in this pool must carry an ArrowPointer, as the result is dereferenced
    // unchecked.
    return *arrowPointersPool->GetObject()->get<Common::ArrowPointer>();
}

}  // namespace Korvath::GUI

template struct Runtime::Registered<Korvath::GUI::MainMenu>;
