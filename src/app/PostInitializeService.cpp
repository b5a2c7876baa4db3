/*
 * Carries news of the player's profile and of the server to the menu, the bank, the advertising
 * and the publisher's SDK. OnProfileInitialized prepares the menu once; a sync or a configuration
 * may come before or after that, so steps that need the prepared menu test profileInitialized
 * first. Advertising runs under the profile's id, or under the login while there is no id yet.
 * Both a sync and a configuration can lead to LogInAtPublisher, where publishersUser keeps the
 * same login from being reported twice.
 */
#include "app/PostInitializeService.h"

#include <utility>

#include "app/UsageStatistics.h"
#include "battle/damage/DamageNotifier.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/ab/ABTestService.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/OfferWall.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/FastBattleService.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/TimeRewardController.h"
#include "gui/bank/BankMenu.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "network/AbstractPlatformDependent.h"
#include "platform/ProfileEventService.h"
#include "protocol/Handshake.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "runtime/system/Sdk.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/Intro.h"
#include "windows/LoadingPopup.h"
#include "windows/MessageBoxBehaviour.h"

namespace Korvath::Services {

// None for a player whom only his device knows.
static std::string LinkedAccount() {
    auto& platform = *GameRegister::platformDependent;
    return platform.GetPlatformId() == platform.MOBILE_PLATFORM_ID ? std::string() : platform.GetLogin();
}

void PostInitializeService::OnProfileInitialized(::Korvath::Utils::ObjectPool& damageContainersPool) {
    // A second call only logs its call stack and returns, so the menu isn't prepared twice and the
    // session statistic isn't sent twice.
    if (profileInitialized)
        return Runtime::Console::error("OnProfileInitialized called multiple times, this is an error.\n" +
                                       Runtime::callStack());
    GameRegister::Get<ProfileEventService>()->FireProfileEventAsync(
        ProfileEventService::APP_LAUNCH, {{"deviceModel", Runtime::Device::model()},
                                          {"os", Runtime::Device::system()},
                                          {"ver", Settings::GameSettings::PROTOCOL_VERSION}});
    auto& menu = *GameRegister::Get<GUI::AppMenu>()->mainMenu;
    menu.Init();
    GameRegister::Get<GUI::Helpers::GuiInstructorController>()->Init();
    // Set only after the menu and the instructor are initialised, because from here on RefreshMenu
    // and OnProfileSyncedWithServer work on them.
    profileInitialized = true;
    GameRegister::Get<Damage::DamageNotifier>()->Init(&menu.sceneMenu->object(), &damageContainersPool);
    StartAds();
    GUI::Bank::RefreshAttempts(*GameRegister::Get<Model::UserProfile>());
    menu.bankMenu->Init();
    auto& sessions = *GameRegister::Get<Network::Controllers::SessionStatisticController>();
    sessions.InitSessionCount();
    sessions.SendSessionStatistic();
}

// A player whom the server doesn't know yet is known by his login until it does.
void PostInitializeService::StartAds() {
    // A known player's id is 1 or more. With id 0 the flag stays false and the login names the
    // player, until a sync calls InitAdsByProfileId.
    adsInitialized = GameRegister::Get<Model::UserProfile>()->GetId() >= 1;
    if (adsInitialized) {
        InitAdsByProfileId();
        return RefreshSettingsMenu();
    }
    GameRegister::Get<GUI::AppMenu>()->advertising()->InitByUserId(GameRegister::platformDependent->GetLogin());
}

void PostInitializeService::InitAdsByProfileId() {
    GameRegister::Get<GUI::AppMenu>()->advertising()->InitByUserId(
        std::to_string(GameRegister::Get<Model::UserProfile>()->GetId()));
}

void PostInitializeService::OnServerConnectionEstablished() {
    GameRegister::Get<GUI::Popup::LoadingPopup>()->Hide();
    GameRegister::Get<GUI::Intro::Intro>()->Hide();
    GameRegister::platformDependent->PostInitialize();
    GameRegister::Get<GUI::AppMenu>()->advertising()->GetOfferWall().SetAuthorized();
}

void PostInitializeService::RefreshSettingsMenu() {
    GameRegister::Get<GUI::AppMenu>()->mainMenu->settingsMenu->InitId(GameRegister::Get<Model::UserProfile>()->GetId(),
                                                                      LinkedAccount());
}

// During a run nobody sees the menu, which follows the profile when it comes back.
void PostInitializeService::RefreshMenu(bool updateCoins, bool updateCredits) {
    const auto& menu = GameRegister::Get<GUI::AppMenu>()->mainMenu;
    if (profileInitialized && menu->IsShowed()) menu->UpdateAllParameters(updateCoins, updateCredits);
}

void PostInitializeService::OnProfileSyncedWithServer(bool updateCoins, bool updateCredits) {
    InitialSyncSucceeded = true;
    // For a newcomer this is the call that logs in, since OnConfigurationReceived leaves it out
    // until the profile has come.
    LogInAtPublisher();
    RefreshMenu(updateCoins, updateCredits);
    if (profileInitialized) GameRegister::Get<GUI::Helpers::GuiInstructorController>()->OnProfileUpdated();
    if (!adsInitialized && GameRegister::Get<GUI::AppMenu>()->advertising()) InitAdsByProfileId();
    auto& profile = *GameRegister::Get<Model::UserProfile>();
    GUI::Bank::RefreshAttempts(profile);
    // The rest touches parts of the prepared menu. If the sync comes first, OnProfileInitialized
    // later initialises the bank menu itself, and StartAds fills the settings menu when the id is
    // known.
    if (!profileInitialized) return;
    GameRegister::Get<GUI::AppMenu>()->mainMenu->bankMenu->Init();
    RefreshSettingsMenu();
    auto& map = *GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu;
    map.InitFreeCrystalsButton();
    map.SetVisibleFastBattleButton(FastBattle::FastBattleService::IsFastBattleAllowed(profile));
    map.InitRateAppRewardButton();
}

// In this order: later steps see what earlier ones changed.
void PostInitializeService::OnConfigurationReceived(
    const Generated::Korvath::Messages::Server::HandshakeNotification& notification, bool needReinitLoot) {
    // Find, with a test for null, because the factory that Services.cpp registers for this service
    // throws.
    if (auto* tests = GameRegister::Find<AB::ABTestService>()) tests->OnHandshake(notification);
    auto* resources = GameRegister::Get<Resources::ResourceManager>();
    GameRegister::Get<Model::ServerTimeSynchronization>()->Init(notification.serverTime);
    GameRegister::Get<Network::Controllers::TimeRewardController>()->ChangeMaxTimeRewardValue(
        notification.maxRewardedTime);
    GUI::Bank::UpdateAdsPerDayCountRestrictions(notification.advertisingPerDayCountRestrictions);
    GameRegister::Get<Network::Controllers::BattlePassController>()->InitBattleSeason(notification.battleSeason);
    resources->InitDisassembling(notification.disassembleConfig);
    resources->InitPaymentsDiffResources(notification.paymentsDiff);
    RefreshMenu(true, true);
    resources->UpdateDifficultyParamsFromServer(notification.chaptersConfig, notification.sandboxSettings,
                                                notification.currencyCategoryFactors);
    if (needReinitLoot) resources->ReinitForChapterLootBoosted();
    ShowSubscriptionNotice(notification.subsNotify);

    // Forgetting the named user makes LogInAtPublisher report again after each handshake, even
    // when the id is the same as before.
    publishersUser = 0;
    // Joined with the old value, not assigned: if a second handshake without initialProfile comes
    // before the profile does, the pending registration is still reported.
    isNewcomer |= notification.initialProfile;
    if (!isNewcomer) LogInAtPublisher();  // a newcomer's profile comes behind the handshake
}

// Once for each handshake, and again when the account is another one.
void PostInitializeService::LogInAtPublisher() {
    const int32_t id = GameRegister::Get<Model::UserProfile>()->GetId();
    // The id is tested first, so an unknown player doesn't overwrite publishersUser. With id 42
    // after a handshake, the exchange gives back 0, stores 42 and the login goes out; at the next
    // sync it gives back 42 and the method ends here.
    if (id < 1 || std::exchange(publishersUser, id) == id) return;
    auto& publisher = Runtime::PublisherSdk::current();
    publisher.setUser(std::to_string(id));
    // The exchange clears the mark, so one newcomer is registered once. It stands behind the early
    // return above, so the mark also outlives calls that come before the id is known.
    if (std::exchange(isNewcomer, false)) publisher.reportRegistration();
    publisher.reportLogin();
}

void PostInitializeService::ShowSubscriptionNotice(const std::string& term) {
    using Runtime::Localisation::translate;
    // The order of the tests matters: the exchange runs only for a real term and a prepared menu.
    // A notice that comes too early thus doesn't use up the one showing, and a later handshake can
    // still bring it.
    if (term.empty() || !profileInitialized || std::exchange(subsInformerShowed, true)) return;
    GameRegister::Get<GUI::AppMenu>()->mainMenu->subsInformer->ShowQueued(
        {.title = translate("Attention"),
         .msg = translate(term),
         .callback =
             [] {
                 // The page is looked up when the button is pressed; without a configured one the
                 // platform's own address for the app opens.
                 const std::string page = Runtime::Application::setting("KORVATH_SUBSCRIPTIONS_PAGE");
                 Runtime::Device::openLink(page.empty() ? GameRegister::platformDependent->GetAppUrl() : page);
             },
         .okBtnText = translate("SubsFixPaymentMethodBtn"),
         .doNotCloseByClickOutside = true});
}

}  // namespace Korvath::Services
