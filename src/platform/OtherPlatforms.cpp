/*
 * Supplies credentials and download pages for iOS and desktop. On iOS, InitAsyncSignIn asks Game
 * Center for a player, and OnAuthenticated turns a valid id into credentials for the caller's
 * callback; without an account, GenerateCredentials makes some from a generated login. Both kinds
 * get their key from GenerateAuthKey, which encrypts the id through AuthUtils. The desktop login
 * comes from the settings or from the device id.
 */
#include "platform/OtherPlatforms.h"

#include "common/DateTimeUtils.h"
#include "platform/AuthUtils.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Depend {

using Runtime::Application::setting;
using Runtime::Console::info;
using Services::ProfileEventService;

// Sends the steps of the sign-in as profile events, all under the name IosPlatform.
static void Tell(const ProfileEventService::Parameters& parameters) {
    GameRegister::Get<ProfileEventService>()->FireProfileEventAsync("IosPlatform", parameters);
}

PlatformCredentials IosPlatform::InitCredentials() {
    info("---> InitCredentials() { Init Social Platform } -> CALLED");
    return GetCredentials();
}

void IosPlatform::InitAsyncSignIn(ChangeCredentialsCallback changeCredentialsCallback) {
    // Credentials of the true platform need no sign-in, so neither an event nor the callback
    // follows.
    if (IsTruePlatform(GetCredentials())) return;
    Tell({{"Action", "TryAuthenticateInGameCenter"}});
    info("---- let's try to authorize in GameCenter");
    // The lambda holds only the callback; OnAuthenticated is static, so a late answer doesn't need
    // this object.
    Runtime::GameCentreSdk::current().authenticate(
        [callback = std::move(changeCredentialsCallback)](bool success, const std::string& playerId) {
            OnAuthenticated(success, playerId, callback);
        });
}

void IosPlatform::OnAuthenticated(bool success, const std::string& playerId,
                                  const ChangeCredentialsCallback& callback) {
    const bool valid = IsValidPlayerId(playerId);
    // Sent before the result is judged, so failed attempts are reported too, with the id that
    // came.
    Tell({{"Action", "AuthenticateInGameCenter"},
          {"IsSuccess", success},
          {"IsValidIosLocalUserId", valid},
          {"LocalUserId", playerId}});
    // A reported success isn't enough, the id must be valid as well. Otherwise the callback isn't
    // called, and the player keeps the present credentials.
    if (!success || !valid) return info("----- authorization in GameCenter FAILED");
    const PlatformCredentials found{IOS_PLATFORM_ID, playerId, GenerateAuthKey(playerId)};
    info("----- Game Center Credentials=" + found.ToString());
    callback(found);
}

std::string IosPlatform::GetAppUrl() const { return setting("KORVATH_IOS_STORE_PAGE"); }

PlatformCredentials IosPlatform::GenerateCredentials() {
    info("---> GenerateCredentials() CALLED");
    const std::string login = GenerateLogin();
    // The key is made from the same login that goes beside it, so the two must not be generated
    // apart. MOBILE_PLATFORM_ID sets these credentials apart from those of Game Center.
    const PlatformCredentials made{MOBILE_PLATFORM_ID, login, GenerateAuthKey(login)};
    info("---- RESULTED credentials: " + made.ToString());
    return made;
}

// For the id G1 the plain text has three lines, such as gameCenterId:G1, timestamp:1700000000000
// and salt:qwert. The time and the salt of 3 to 16 letters make the text differ between calls, so
// a key can't be compared with an earlier one for the same id. A generated login also travels
// under the name gameCenterId.
std::string IosPlatform::GenerateAuthKey(const std::string& gameCenterId) {
    return Utils::AuthUtils::encode(Runtime::format("gameCenterId:{0}\ntimestamp:{1}\nsalt:{2}", gameCenterId,
                                                    Quorvane::Common::DateTimeUtils::currentTimeMillis(),
                                                    Utils::AuthUtils::randomAscii(3, 16)));
}

std::string DesktopPlatform::GetAppUrl() const { return setting("KORVATH_DESKTOP_DOWNLOAD"); }

// A login from the settings is used as it stands, without the prefix. Otherwise the device id
// decides, so the same id leads to the same login again.
std::string DesktopPlatform::GenerateLogin() const {
    const std::string& chosen = Settings::GameSettings::login;
    return chosen.empty() ? DESKTOP_PREFIX + Runtime::Device::uniqueId() : chosen;
}

}  // namespace Korvath::Depend
