/*
 * Keeps the three parts that identify a player, in a copy for this run and in the preferences.
 * GetCredentials looks at the run's copy, then at the preferences, and at last calls
 * GenerateCredentials and has SaveCredentials write the result to both places. GenerateLogin reads
 * the stored set back to keep an earlier random login, so it has to run before that set is removed
 * or overwritten.
 */
#include "network/AbstractPlatformDependent.h"

#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "network/MainConnection.h"
#include "protocol/Commands.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Depend {

namespace Console = Runtime::Console;
namespace Preferences = Runtime::Preferences;
using Settings::GameSettings;

namespace {

constexpr const char* PLATFORM_ID = "auth.platform.id";
constexpr const char* LOGIN = "auth.platform.userId";
constexpr const char* AUTH_KEY = "auth.platform.token";
constexpr const char* SERVER = "auth.server";
constexpr size_t DEVICE_KEY_LENGTH = 16;

}  // namespace

std::string PlatformCredentials::ToString() const {
    return Runtime::format("{platformId={0}, accountId={1}}", platformId,
                           Quorvane::Common::NetworkUtils::shortLogin(login));
}

PlatformCredentials AbstractPlatformDependent::GetCredentials() {
    if (credentials) return *credentials;
    // A stored set is returned without filling the member, so the preferences are read again at
    // the next call until something is saved.
    if (const auto stored = LoadCredentials()) return *stored;
    SaveCredentials(GenerateCredentials());
    // The member is private, so an override of SaveCredentials has to call the one here, or this
    // would dereference an empty optional.
    return *credentials;
}

void AbstractPlatformDependent::RenewCredentials() { SaveCredentials(GenerateCredentials()); }

std::optional<PlatformCredentials> AbstractPlatformDependent::LoadCredentials() const {
    PlatformCredentials stored{static_cast<int16_t>(Preferences::whole(PLATFORM_ID)), Preferences::text(LOGIN),
                               Preferences::text(AUTH_KEY)};
    // One absent part voids the whole set: platform 11 with a login but no key gives nullopt.
    if (stored.platformId == 0 || stored.login.empty() || stored.authKey.empty()) return std::nullopt;
    return stored;
}

void AbstractPlatformDependent::SaveCredentials(const std::optional<PlatformCredentials>& newCredentials) {
    credentials = newCredentials;
    // Null forgets the set in both places, after which GetCredentials generates another.
    if (!credentials) {
        for (const char* key : {PLATFORM_ID, LOGIN, AUTH_KEY}) Preferences::remove(key);
        return;
    }
    Preferences::set(PLATFORM_ID, credentials->platformId);
    Preferences::set(LOGIN, credentials->login);
    Preferences::set(AUTH_KEY, credentials->authKey);
}

std::string AbstractPlatformDependent::GenerateLogin() const {
    const std::string device = Runtime::Device::uniqueId();
    // The text "n/a" counts as having no device ID and leads to the random login.
    if (device != "n/a") {
        Console::info("---- USE Device ID");
        return Prepend(DEV_PREFIX, device);
    }
    // Another login would be another player.
    const auto stored = LoadCredentials();
    // A stored login without the 2:: prefix isn't taken over.
    if (stored && stored->login.starts_with(GEN_PREFIX)) return stored->login;
    Console::info("---- Device ID COULD NOT BE USED, Generating Random Id !!!");
    return Prepend(GEN_PREFIX, Runtime::randomGuid());
}

int AbstractPlatformDependent::PreValidateCredentials() const {
    const std::string& current = GameSettings::MainServerUrl();
    const std::string previous = Preferences::text(SERVER);
    // The comparison leaves SERVER as it was, so calling again gives 2 again until the current
    // address is stored.
    if (previous == current) return 0;
    const std::string notice = "CLEARED remembered auth token: detected last server mismatch - current " + current +
                               " differs from previous " + previous;
    const bool firstStart = previous.empty();  // nothing to warn the player of
    Quorvane::Logging::MobileLogger::logWarning(notice, !firstStart);
    if (firstStart) Console::info(notice);
    return 2;
}

bool AbstractPlatformDependent::IsTruePlatform(const PlatformCredentials& of) const {
    return !of.login.empty() && of.platformId == GetTruePlatformId();
}

std::string AbstractPlatformDependent::DeviceAuthKey() {
    if (std::string built = Runtime::Application::setting("KORVATH_DEVICE_AUTH_KEY"); !built.empty()) return built;
    // A key of 40 characters is cut to its first 16; a shorter one stays whole.
    return Runtime::Device::key().substr(0, DEVICE_KEY_LENGTH);
}

void AbstractPlatformDependent::RegisterForNotify(const std::string& token) {
    const auto request = makeShared<Generated::Korvath::Messages::Client::RegisterForNotifyRequest>();
    request->registrationId = token;
    request->sentFromBackground = true;
    GameRegister::Get<Network::MainConnection>()->SendMessage(request);
}

}  // namespace Korvath::Depend
