/*
 * Carries the game from a loaded profile to a running session by passing each milestone on to the
 * menus, ads, statistics and resources in the register. Loading the profile sets up the main menu
 * and starts the ads; reaching the server takes away the loading screens; a sync refreshes what
 * the menus show; a configuration spreads the server's settings. Two flags tie the steps together:
 * profileInitialized refuses a second start, and adsInitialized tells whether the ads began with a
 * server id.
 */
#include "platform/PostInitializeService.h"

#include "battle/damage/DamageNotifier.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/ab/ABTestService.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/TimeRewardController.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "gui/framework/Intro.h"
#include "gui/framework/LoadingPopup.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "platform/AbstractPlatformDependent.h"
#include "platform/AdvertisingBehaviour.h"
#include "platform/OfferWall.h"
#include "platform/ProfileEventService.h"
#include "platform/UsageStatistics.h"
#include "protocol/Handshake.h"
#include "runtime/system/Device.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services {

// None for a player whom only his device knows.
static std::string LinkedAccount() {
    auto& platform = *GameRegister::platformDependent;
    // The id decides, not the login: a player with the mobile id has a login too, which StartAds
    // may hand to the ads, but the settings menu gets an empty text for him.
    return platform.GetPlatformId() == platform.MOBILE_PLATFORM_ID ? std::string() : platform.GetLogin();
}

void PostInitializeService::OnProfileInitialized(::Korvath::Utils::ObjectPool& damageContainersPool) {
    if (profileInitialized)
        throw Runtime::InvalidOperationError("OnProfileInitialized called multiple times, this is an error.");
    GameRegister::Get<ProfileEventService>()->FireProfileEventAsync(
        ProfileEventService::APP_LAUNCH, {{"deviceModel", Runtime::Device::model()},
                                          {"os", Runtime::Device::system()},
                                          {"ver", Settings::GameSettings::PROTOCOL_VERSION}});
    // The main menu must already exist here, unlike in OnProfileSyncedWithServer, which can run
    // without it.
    auto& menu = *GameRegister::Get<GUI::AppMenu>()->mainMenu;
    menu.Init();
    // Set after Init, so a call that failed in Init isn't refused when it is made again.
    profileInitialized = true;
    GameRegister::Get<Damage::DamageNotifier>()->Init(&menu.sceneMenu->object(), &damageContainersPool);
    StartAds();
    GUI::Bank::RefreshAttempts(*GameRegister::Get<Model::UserProfile>());
    auto& sessions = *GameRegister::Get<Network::Controllers::SessionStatisticController>();
    sessions.InitSessionCount();
    sessions.SendSessionStatistic();
}

// A player whom the server doesn't know yet is known by his login until it does.
void PostInitializeService::StartAds() {
    // Id 57 sets the flag and starts the ads as "57"; id 0 leaves it false and the login is used.
    adsInitialized = GameRegister::Get<Model::UserProfile>()->GetId() >= 1;
    if (adsInitialized) return InitAdsByProfileId();
    GameRegister::Get<GUI::AppMenu>()->advertising->InitByUserId(GameRegister::platformDependent->GetLogin());
}

void PostInitializeService::InitAdsByProfileId() {
    GameRegister::Get<GUI::AppMenu>()->advertising->InitByUserId(
        std::to_string(GameRegister::Get<Model::UserProfile>()->GetId()));
}

void PostInitializeService::OnServerConnectionEstablished() {
    GameRegister::Get<GUI::Popup::LoadingPopup>()->Hide();
    GameRegister::Get<GUI::Intro::Intro>()->Hide();
    GameRegister::platformDependent->PostInitialize();
    GameRegister::Get<GUI::AppMenu>()->advertising->GetOfferWall().SetAuthorized();
}

void PostInitializeService::OnProfileSyncedWithServer(bool updateCoins, bool updateCredits) {
    const auto& screens = *GameRegister::Get<GUI::AppMenu>();
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    // Set before the checks below, so it holds even when there is no menu yet.
    InitialSyncSucceeded = true;
    if (!adsInitialized && screens.advertising) InitAdsByProfileId();
    GUI::Bank::RefreshAttempts(*GameRegister::Get<Model::UserProfile>());
    // A sync can come before the main menu is there: the steps above do without it, those below
    // can't.
    if (!screens.mainMenu) return;
    screens.mainMenu->settingsMenu->InitId(profile.GetId(), LinkedAccount());
    if (screens.mainMenu->IsShowed()) screens.mainMenu->UpdateAllParameters(updateCoins, updateCredits);
}

// In this order: later steps see what earlier ones changed.
void PostInitializeService::OnConfigurationReceived(
    const Generated::Korvath::Messages::Server::HandshakeNotification& notification, bool needReinitLoot) {
    // The test service is optional and is passed over when Find gives null; the objects fetched
    // with Get below have to be registered.
    if (auto* tests = GameRegister::Find<AB::ABTestService>()) tests->OnHandshake(notification);
    auto* resources = GameRegister::Get<Resources::ResourceManager>();
    GameRegister::Get<Model::ServerTimeSynchronization>()->Init(notification.serverTime);
    GameRegister::Get<Network::Controllers::TimeRewardController>()->ChangeMaxTimeRewardValue(
        notification.maxRewardedTime);
    GUI::Bank::UpdateAdsPerDayCountRestrictions(notification.advertisingPerDayCountRestrictions);
    GameRegister::Get<Network::Controllers::BattlePassController>()->InitBattleSeason(notification.battleSeason);
    resources->InitDisassembling(notification.disassembleConfig);
    resources->InitPaymentsDiffResources(notification.paymentsDiff);
    resources->UpdateDifficultyParamsFromServer(notification.chaptersConfig, notification.sandboxSettings,
                                                notification.currencyCategoryFactors);
    // Done only when the caller asks for it, and after the resources have taken the new chapter
    // and difficulty settings.
    if (needReinitLoot) resources->ReinitForChapterLootBoosted();

    auto& publisher = Runtime::PublisherSdk::current();
    // The user is named before the reports, so that they are made for this profile. With an
    // initial profile in the notification a registration is reported and then a login; otherwise a
    // login alone.
    publisher.setUser(std::to_string(GameRegister::Get<Model::UserProfile>()->GetId()));
    if (notification.initialProfile) publisher.reportRegistration();
    publisher.reportLogin();
}

}  // namespace Korvath::Services
