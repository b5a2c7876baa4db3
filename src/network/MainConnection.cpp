/*
 * Sets up the connection to the game server and reacts to what becomes of its requests. The
 * factory builds the connection with its context and converter; Initialize has to follow, as it
 * binds the host for routines, the monitor, the report service, the listeners and the
 * authenticator. HandleError takes a failed request through logging, the player's notice and the
 * error callbacks before it passes the result on. OnHttpResult and OnHttpLag keep the notices in
 * step with the requests. An UNAUTHORIZED answer makes AuthErrorHandler drop the user token and
 * renew the platform credentials.
 */
#include "network/MainConnection.h"

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "network/AbstractPlatformDependent.h"
#include "network/ConnectionReportService.h"
#include "network/KorvCommandTransformer.h"
#include "network/NetworkMonitor.h"
#include "network/Notices.h"
#include "protocol/CommandHttpMessageConverter.h"
#include "protocol/KorvModuleContext.h"
#include "protocol/Session.h"
#include "runtime/base/Console.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Network {

namespace Console = Runtime::Console;
namespace Device = Runtime::Device;
namespace Preferences = Runtime::Preferences;
using Generated::Korvath::Messages::Client::CheckInRequest;
using Generated::Korvath::Messages::Server::OutdatedVersionNotification;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractResponse;
using Quorvane::Common::Compatibility::name;
using Quorvane::Logging::MobileLogger;
using Settings::GameSettings;

namespace {

// In seconds.
constexpr float OUTDATED_NOTICE_DELAY = 0.3f;

// The player waits for it.
bool isForeground(const BasicCommand& command) {
    // A command that is no AbstractRequest counts as background here, so its failure brings no
    // notice.
    const auto* request = dynamic_cast<const AbstractRequest*>(&command);
    return request && !request->sentFromBackground;
}

// A code without a name is logged as its number, so that the log line never has a gap there.
std::string nameOrNumber(Common::HttpErrorEnum code) {
    const std::string_view known = Runtime::nameOf(code);
    return known.empty() ? std::to_string(static_cast<int>(code)) : std::string(known);
}

// The store is the only way on: the notice comes back after each visit.
void demandUpdate() {
    Notices::ShowMessage(Runtime::Localisation::translate("NewVersionTitle"),
                         Runtime::Localisation::translate("NewVersionIsAvailable"),
                         Runtime::Localisation::translate("Update"), [] {
                             Device::openLink(GameRegister::platformDependent->GetAppUrl());
                             demandUpdate();
                         });
}

Runtime::Routine demandUpdateSoon() {
    co_await Runtime::seconds(OUTDATED_NOTICE_DELAY);
    demandUpdate();
}

}  // namespace

std::shared_ptr<MainConnection> MainConnectionFactory::createConnection() {
    // Only a weak pointer is kept: callers share one connection as long as any of them holds it,
    // and after the last has let go the next call builds a new one.
    static std::weak_ptr<MainConnection> instance;
    if (auto existing = instance.lock()) return existing;
    if (GameSettings::MAIN_CONNECTION_TYPE != "http")
        throw Runtime::ArgumentError("Invalid main connection type " + GameSettings::MAIN_CONNECTION_TYPE);
    // Static, so that it outlives this call as the converter does.
    static Quorvane::Logging::ConsoleLogger converterLog;
    // The address is handed over as a function, so it can be asked for anew instead of being fixed
    // at creation.
    auto connection =
        std::make_shared<MainConnection>([] { return GameSettings::MainServerUrl(); },
                                         GameSettings::MainHttpConnectTimeout, GameSettings::MainHttpTimeout);
    Quorvane::Logging::ConsoleLoggerFactoryImpl::createFactory();
    connection->Context = std::make_unique<Quorvane::Serialization::ApplicationContext>(
        Quorvane::Logging::LoggerFactory::getLogger("platform"));
    generated::KorvModuleContext::INSTANCE.init(*connection->Context);
    // Takes the serializer out of the context, which therefore has to exist by now.
    connection->Converter = std::make_unique<Quorvane::Serialization::CommandHttpMessageConverter>(
        converterLog, connection->Context->serializer);
    connection->ThresholdLag = GameSettings::MainHttpThresholdLag;
    connection->LagCheckPeriod = GameSettings::MainHttpLagCheckPeriod;
    // Remembered only when complete: if a step above throws, the next call starts afresh instead
    // of finding a half-built connection.
    instance = connection;
    return connection;
}

void MainConnection::Initialize(Runtime::Component& host) {
    // Read again, so that times changed in the settings since createConnection take effect.
    ConnectTimeout = GameSettings::MainHttpConnectTimeout;
    Timeout = GameSettings::MainHttpTimeout;
    // The transformer keeps a reference to the context's serializer, so the context must outlive
    // it. With binary enabled no transformer is made here.
    if (!GameSettings::MainHttpEnableBinary)
        Transformer = std::make_unique<KorvCommandTransformer>(Context->serializer);
    Device::setServerAddress(GameSettings::MainServerUrl());

    ErrorPopupEnabled = true;
    // Until this is set, StartRoutine drops whatever it is given.
    routineHost = &host;
    networkMonitor = GameRegister::Get<NetworkMonitor>();
    reportService = GameRegister::Get<ConnectionReportService>();
    OnResult().add({this, &MainConnection::OnHttpResult});
    OnLag().add({this, &MainConnection::OnHttpLag});
    AddListener<OutdatedVersionNotification>({this, &MainConnection::OnOutdatedVersionNotification});
    // Registered for all received commands, as an UNAUTHORIZED error can come in an answer of any
    // class; the handler does the sorting itself.
    AddListener<BasicCommand>({this, &MainConnection::AuthErrorHandler});
    InitializeAuthenticator();
}

void MainConnection::InitializeAuthenticator() {
    // Filled as a local and moved into the member at the end, so that Authenticator never holds a
    // half-filled set.
    auto authenticator = std::make_unique<HeaderAuthenticator>();
    authenticator->Set(AuthHeader::DEVICE_ID, Device::uniqueId());
    authenticator->Set(AuthHeader::DEVICE_PLATFORM,
                       std::to_string(GameRegister::platformDependent->GetTruePlatformId()));
    authenticator->Set(AuthHeader::DEVICE_MODEL, Device::model());
    authenticator->Set(AuthHeader::DEVICE_OS, Device::system());
    authenticator->Set(
        AuthHeader::VERSION,
        std::to_string(Quorvane::Common::NetworkUtils::versionFromString(GameSettings::PROTOCOL_VERSION)));
    // An empty token must not be stored: IsAuthorized only asks whether the header is there, so
    // the platform headers would be held back although no token is known.
    if (std::string token = Preferences::text("auth.user.token"); !token.empty())
        authenticator->Set(AuthHeader::USER_AUTH_TOKEN, std::move(token));
    SetPlatformCredentials(*authenticator);
    Authenticator = std::move(authenticator);
}

void MainConnection::SetPlatformCredentials(HeaderAuthenticator& authenticator) {
    // Runs at the start and again after a renewal, so that the headers and the preferences follow
    // the same credentials.
    const auto credentials = GameRegister::platformDependent->GetCredentials();
    authenticator.Set(AuthHeader::PLATFORM_ID, std::to_string(credentials.platformId));
    authenticator.Set(AuthHeader::PLATFORM_USER_ID, credentials.login);
    authenticator.Set(AuthHeader::PLATFORM_AUTH_TOKEN, credentials.authKey);
    Preferences::set("auth.server", GameSettings::MainServerUrl());
    Preferences::set("auth.platform.userId", credentials.login);
    Preferences::save();
}

// What is asked for when the scene has gone already is never sent.
void MainConnection::StartRoutine(Runtime::Routine routine) {
    if (routineHost) Runtime::start(*routineHost, std::move(routine));
}

void MainConnection::HandleError(const Shared<BasicCommand>& command, const Outcome& outcome,
                                 const NetworkErrorCallback& networkErrorCallback) {
    // The two errors are separate: an answer can arrive properly, with httpError OK, and still end
    // here. That is then neither a lost connection nor a matter for the report service.
    const bool transportFailed = outcome.httpError != HttpErrorEnum::OK;
    if (transportFailed && outcome.error != ErrorEnum::NET_NO_RESPONSE)
        networkMonitor->OnResult(false, outcome.elapsedTime, name(outcome.httpError) + " (" + outcome.details + ")",
                                 false);
    const bool foreground = isForeground(*command);
    // A background failure is logged only while ErrorPopupEnabled is on; the notice below goes by
    // foreground alone.
    if (foreground || ErrorPopupEnabled)
        MobileLogger::logError(
            Runtime::format("HTTP FAILED: error {0}, http error {1}, details {2}, elapsed {3} ms / {4} frames",
                            name(outcome.error), nameOrNumber(outcome.httpError), outcome.details, outcome.elapsedTime,
                            outcome.elapsedFrames),
            true);
    // The queue is emptied before any callback runs, so a request that a callback sends in reply
    // isn't dropped along with the old ones.
    const auto dropped = IsSevere(outcome.httpError) ? EmptyQueue() : std::vector<NetworkErrorCallback>();
    if (foreground) {
        // The profile is often asked for since another request has failed.
        Notices::NetworkError(dynamic_cast<const CheckInRequest*>(command.get()) != nullptr);
        // Set only when the player has seen a notice for a transport failure. The |= keeps an
        // earlier loss on record when this failure is of another kind; the next success clears it.
        UserNotifiedOfConnectionLost |= transportFailed;
    }
    if (transportFailed) reportService->ReportConnectionError(static_cast<int>(outcome.httpError));
    InvokeErrorCallback(networkErrorCallback, outcome.error);
    // These requests didn't fail themselves, so they get NET_CANCELED and not the error of the
    // request that emptied the queue.
    for (const auto& callback : dropped) InvokeErrorCallback(callback, ErrorEnum::NET_CANCELED);
    InvokeOnResult(*command, outcome);
}

// The server would refuse all others too.
bool MainConnection::IsSevere(HttpErrorEnum httpError) {
    // One of these codes costs all waiting requests their place; after others, such as
    // REQUEST_TIMEOUT, the queue stays as it is.
    return httpError == HttpErrorEnum::PROPHYLACTIC_WORK || httpError == HttpErrorEnum::INCORRECT_KEY ||
           httpError == HttpErrorEnum::BANNED || httpError == HttpErrorEnum::UNAUTHORIZED_401;
}

std::vector<NetworkErrorCallback> MainConnection::EmptyQueue() {
    std::vector<NetworkErrorCallback> callbacks;
    // The exchange leaves the member empty before the first parcel is looked at. Parcels without
    // an error callback vanish silently.
    for (Parcel& parcel : std::exchange(commandQueue, {}))
        if (parcel.networkErrorCallback) callbacks.push_back(std::move(parcel.networkErrorCallback));
    return callbacks;
}

void MainConnection::InvokeErrorCallback(const NetworkErrorCallback& callback, ErrorEnum error) {
    // A callback that throws must not keep those of the dropped requests, or the result signal
    // after them, from running.
    try {
        callback(error);
    } catch (const std::exception& failure) {
        MobileLogger::logError("Error callback failed: " + Runtime::errorText(failure));
    }
}

void MainConnection::OnHttpResult(const BasicCommand& command, HttpErrorEnum httpError, int elapsedTime, int) {
    const bool success = httpError == HttpErrorEnum::OK;
    networkMonitor->OnResult(success, elapsedTime, name(httpError), false);
    // Stands before the early return because the loading notice has to go after a failure too.
    Notices::HideLoading();
    if (!success) return;
    // Reads and clears the flag in one step: three failed requests and then two good ones bring a
    // single notice that the connection is back.
    if (std::exchange(UserNotifiedOfConnectionLost, false)) Notices::ConnectionRestored();
    if (Runtime::Application::developmentBuild()) Console::info(command.getClassName() + " HTTP SUCCESS");
}

void MainConnection::OnHttpLag(const BasicCommand& command, int elapsedTime, int elapsedFrames) {
    Console::warning("{0} HTTP LAG {1} ms / {2} frames", command.getClassName(), elapsedTime, elapsedFrames);
    const auto* request = dynamic_cast<const AbstractRequest*>(&command);
    // Unlike isForeground, this lets commands that are no AbstractRequest show the notice too. As
    // the lag signal repeats, it can be shown several times for one request.
    if (!request || !request->sentFromBackground) Notices::ShowLoading();
}

void MainConnection::AuthErrorHandler(const Shared<BasicCommand>& command) {
    const auto response = command.as<AbstractResponse>();
    // This is an error inside an answer that arrived; a 401 of the transport goes through
    // HandleError instead.
    if (!response || response->ErrEnum() != ErrorEnum::UNAUTHORIZED) return;
    MobileLogger::logWarning("AuthErrorHandler: " + name(response->ErrEnum()) + " error in " + command->getClassName(),
                             true);
    // Without the token IsAuthorized turns false, so the following requests carry the platform
    // headers again. The renewal has to come before SetPlatformCredentials, which reads the
    // credentials and would otherwise store the old ones.
    Authenticator->Set(AuthHeader::USER_AUTH_TOKEN, std::nullopt);
    GameRegister::platformDependent->RenewCredentials();
    SetPlatformCredentials(*Authenticator);
}

void MainConnection::OnOutdatedVersionNotification(const Shared<BasicCommand>& command) {
    // The cast fits because the listener is registered for exactly this class.
    const auto notice = command.as<OutdatedVersionNotification>();
    MobileLogger::logWarning("APP VERSION '" + GameSettings::PROTOCOL_VERSION + "' IS OUTDATED, required '" +
                                 Quorvane::Common::NetworkUtils::versionToString(notice->version) + "' or higher",
                             true);
    StartRoutine(demandUpdateSoon());
}

}  // namespace Korvath::Network
