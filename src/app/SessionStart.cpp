/*
 * Holds the steps of a start, from the stored settings and tables over the connection and the
 * controllers to the first check-in. Connect has to precede whatever sends, and StartControllers
 * has to precede InitialCheckin, so that the server's answers find their handlers. Handshakes and
 * syncs are passed on to PostInitializeService; the answer to the first check-in goes through
 * OnCheckedIn, which also begins the sign-in. Errors in the stored data are reported and don't
 * stop the start.
 */
#include "app/SessionStart.h"

#include "app/ApplicationManager.h"
#include "app/PostInitializeService.h"
#include "app/SignInController.h"
#include "app/TickEngine.h"
#include "app/UsageStatistics.h"
#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "common/TimeUtils.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/ab/ABTestService.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/HandshakeController.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/GameSettingsDao.h"
#include "features/dao/SavePointDao.h"
#include "features/dao/UserProfileDao.h"
#include "features/rewards/ConcurrentPopupCollisionController.h"
#include "features/rewards/InboxController.h"
#include "features/rewards/OffersController.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "network/AbstractPlatformDependent.h"
#include "network/MainConnection.h"
#include "network/NetworkMonitor.h"
#include "protocol/Handshake.h"
#include "protocol/Session.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Device.h"
#include "runtime/system/Preferences.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"
#include "windows/AppMenu.h"

namespace Korvath::SessionStart {

using Quorvane::Logging::MobileLogger;
using Settings::GameSettings;

namespace {

// OnCheckedIn restores the chapter only for an answer that comes sooner than this.
constexpr float PROMPT = 10;            // seconds in which the first check-in is answered
constexpr size_t LONGEST_TEXT = 65535;  // that a command can carry, in bytes

// What developers need to know about where a report comes from.
std::string withFacts(const std::string& message) {
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    const Model::SceneData& scene = *profile.GetSceneData();
    // The message is argument 0 but stands last in the text: cutToFit cuts at the end, so a long
    // message loses its tail and the facts stay. The scene and stage numbers are shifted for
    // reading: sceneId 3 gives "Chapter #2", and stageProgress 0 gives stage 1.
    return Runtime::format(
        "SocialNetwork: {1}\nSocialUserId: {2}\nUserId: {3}\nMainServer: {4}\nDeviceModel: {5}\nVersion: {6}\n"
        "GameId: {7}\nScene: {8}\nStage: {9}\nUtcNow: {10}\n------\n\n{0}",
        message, GameRegister::platformDependent->GetPlatformId(),
        Quorvane::Common::NetworkUtils::shortLogin(GameRegister::platformDependent->GetLogin()), profile.GetId(),
        GameSettings::MainServerUrl(), Runtime::Device::model(), GameSettings::PROTOCOL_VERSION, 0,
        scene.AtMainMenu() ? "Main menu" : Runtime::format("Chapter #{0}", scene.sceneId - 1), scene.stageProgress + 1,
        Runtime::Time::utcNow().text("yyyy-MM-dd-HH:mm:ss.fff"));
}

std::string cutToFit(std::string text) {
    if (text.size() <= LONGEST_TEXT) return text;
    // The byte at this index is the first one to be dropped, and it exists because the text is
    // longer. If it is a UTF-8 continuation byte (10xxxxxx), the cut would split a character, so
    // it moves back to that character's first byte. With a two-byte character at 65534 and 65535,
    // end becomes 65534 and the whole character goes.
    size_t end = LONGEST_TEXT;
    while ((text[end] & 0xC0) == 0x80) --end;  // within a character
    text.resize(end);
    return text;
}

void SendBugReport(const Utils::BugReportText& text) {
    const auto report = makeShared<Generated::Korvath::Messages::Client::BugReport>();
    report->subject = cutToFit(text.subject);
    // Gathering the facts needs the profile and the platform, and may throw just when something is
    // broken. The report then goes out with the bare text.
    try {
        report->body = cutToFit(withFacts(text.body));
    } catch (const std::exception&) {
        report->body = cutToFit(text.body);
    }
    GameRegister::Get<Network::MainConnection>()->SendMessage(report);
}

void SendAdvertisingIdentifier() {
    Runtime::Device::requestAdvertisingId([](const std::string& id, bool tracking, const std::string& error) {
        using Runtime::Console::info;
        // The answer comes through a callback, so the connection is looked up at that time, and
        // without one there is nothing to do.
        auto* connection = GameRegister::Find<Network::MainConnection>();
        if (!connection) return;
        // This exact text is tested before the general case, which would otherwise log it as an
        // error. An error of blanks alone counts as none.
        if (error == "not supported") return info("AdvertisingIdentifierRequestor: platform not supported");
        if (!Runtime::trim(error).empty()) return info("AdvertisingIdentifierRequestor: error " + error);
        if (!tracking) return info("AdvertisingIdentifierRequestor: tracking disabled");
        info("AdvertisingIdentifierRequestor: id = " + id);
        const auto request = makeShared<Generated::Korvath::Messages::Client::AdvertisingIdSetRequest>();
        request->advertisingId = id;
        request->sentFromBackground = true;
        connection->SendMessage(request);
    });
}

void OnCheckedIn(const Shared<Network::Controllers::CheckInController::CheckInResponse>& response, float waited) {
    MobileLogger::log(Runtime::format("Initial check-in successfully authorized as profile #{0}",
                                      GameRegister::Get<Model::UserProfile>()->GetId()),
                      true);
    // Switched on only here, after the first check-in has succeeded.
    GameRegister::Get<Network::MainConnection>()->ErrorPopupEnabled = true;
    // Later on the player may have chosen a chapter himself.
    if (waited < PROMPT) GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu->RestoreChapterOnReinstall(false);
    auto* followers = GameRegister::Get<Services::PostInitializeService>();
    // The sync comes first, so the menu is brought up to date before OnServerConnectionEstablished
    // hides the loading popup and the intro.
    followers->OnProfileSyncedWithServer(true, true);
    followers->OnServerConnectionEstablished();
    // Follows OnServerConnectionEstablished, which runs the platform's PostInitialize. Credentials
    // found by the sign-in go to the SignInController, which may then replace the profile that was
    // just synced.
    GameRegister::platformDependent->InitAsyncSignIn(
        {GameRegister::Get<Depend::SignInController>(), &Depend::SignInController::OnCredentialsChanged});
    GameRegister::Get<Network::Controllers::UserProgressController>()->RememberStages(*response);
    SendAdvertisingIdentifier();
}

}  // namespace

void RestoreGameSettings() {
    try {
        GameRegister::Get<Dao::GameSettingsDao>()->RestoreGameSettings();
        const auto& handshake = GameSettings::LastSessionHandshake;
        // Without a handshake from an earlier session there is nothing to apply, and the design
        // data stays as it was loaded.
        if (!handshake) return;
        Runtime::Console::info(
            "{0} RestoreGameSettings: UpdateDifficultyParamsFromServer from "
            "LastSessionHandshake... ChapterLootBoosted={1}",
            Runtime::typeName<ApplicationManager>(), GameSettings::ChapterLootBoosted);
        // The same three parts that OnConfigurationReceived applies when a new handshake arrives,
        // so both calls must change together.
        GameRegister::Get<Resources::ResourceManager>()->UpdateDifficultyParamsFromServer(
            handshake->chaptersConfig, handshake->sandboxSettings, handshake->currencyCategoryFactors);
    } catch (const std::exception& error) {
        Runtime::Console::exception(error);
        Utils::DebugUtils::reportBug(error, true);
    }
}

void InitDao() {
    // One block for the whole sequence: if a table fails to load, the tables after it and the
    // recalculation are skipped. The recalculation stands last because it works on the loaded
    // profile.
    try {
        GameRegister::Get<Dao::ChapterRunDao>()->Load();
        GameRegister::Get<Dao::UserProfileDao>()->Load();
        GameRegister::Get<Dao::SavePointDao>()->Load();
        GameRegister::Get<Model::UserProfile>()->RecalculateParameters();
    } catch (const std::exception& error) {
        MobileLogger::logError("DAO ERROR", error, true);
        Utils::DebugUtils::reportBug(error, false);
    }
}

void InitPlatform() {
    // SignInController stores the token under this same key, so the two names have to match.
    if (GameRegister::platformDependent->PreValidateCredentials() == 2) Runtime::Preferences::remove("auth.user.token");
}

void InitAB() {
    // Searched for in the scene, not requested from the register, whose factory for this service
    // throws. A scene without one simply has no tests.
    if (auto* tests = Runtime::Scene::one<Services::AB::ABTestService>()) tests->Init();
}

void Connect(Runtime::Component& host, Common::TickEngine& ticks) {
    // Before sendWith, because SendBugReport sends through this connection.
    GameRegister::Get<Network::MainConnection>()->Initialize(host);
    Utils::DebugUtils::sendWith(SendBugReport);
    auto* monitor = GameRegister::Get<Network::NetworkMonitor>();
    monitor->Init();
    ticks.Add(monitor);
}

void StartControllers() {
    auto* followers = GameRegister::Get<Services::PostInitializeService>();
    auto& handshake = *GameRegister::Get<Network::Controllers::HandshakeController>();
    handshake.Init();
    // The handler holds a plain pointer, so PostInitializeService must live as long as the
    // controller can still raise the signal. The same holds for OnProfileSynced below.
    handshake.OnConfigurationReceived.add({followers, &Services::PostInitializeService::OnConfigurationReceived});
    handshake.OnConfigurationReceived.add([](const auto& notification, bool) {
        GameRegister::Get<Network::Controllers::IngameTimeStatisticController>()->Init(notification.ingameTime);
    });
    auto& checkIn = *GameRegister::Get<Network::Controllers::CheckInController>();
    checkIn.Init();
    checkIn.OnProfileSynced.add({followers, &Services::PostInitializeService::OnProfileSyncedWithServer});
    GameRegister::Get<Network::Controllers::OffersController>()->Init();
    GameRegister::Get<Network::Controllers::TimeRewardController>()->Init();
    GameRegister::Get<Network::Controllers::InboxController>()->Init();
    GameRegister::Get<Network::Controllers::ConcurrentPopupCollisionController>()->Init();
    GameRegister::Get<Network::Controllers::ReturnDayStatisticController>()->Init();
}

void InitialCheckin() {
    // The device's clock serves until a handshake arrives, when OnConfigurationReceived sets the
    // server's time.
    GameRegister::Get<Model::ServerTimeSynchronization>()->InitByDevice(Utils::TimeUtils::Current());
    // First, so that the server hears of it at once.
    if (const auto* unlocked = GameRegister::Get<Services::SavePointService>()->CompleteLostRun())
        GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu->SelectChapter(unlocked->chapterNumber);
    // The moment of asking is captured when the callback is made, so the difference in the
    // callback is the whole wait for the answer, which OnCheckedIn compares with PROMPT.
    GameRegister::Get<Network::Controllers::CheckInController>()->SendInitialCheckIn(
        [asked = Runtime::Time::realTime()](const auto& response) {
            OnCheckedIn(response, Runtime::Time::realTime() - asked);
        });
}

}  // namespace Korvath::SessionStart
