/*
 * Signs the player in with a Google account, hooks up push messages and picks the download page on
 * Android. InitAsyncSignIn either ends at once or starts the SDK's sign-in, whose answer goes
 * through OnAuthenticationFinished. Only a success keeps the account in player and reaches the
 * caller's callback. PostInitialize separately starts a routine that hands push tokens to
 * RegisterForNotify.
 */
#include "platform/AndroidPlatform.h"

#include "common/MobileLogger.h"
#include "common/RoutineManager.h"
#include "platform/AnalyticsPushService.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"

namespace Korvath::Depend {

namespace Console = Runtime::Console;
using Quorvane::Logging::MobileLogger;
using Settings::GameSettings;

namespace {

// The setting wins when it is filled in; otherwise the link is built from the package name and
// opens in the store app.
std::string storePage() {
    const std::string page = Runtime::Application::setting("KORVATH_STORE_PAGE");
    return page.empty() ? std::string("market://details?id=") + GameSettings::PACKAGE_NAME : page;
}

}  // namespace

void AndroidPlatform::InitAsyncSignIn(ChangeCredentialsCallback changeCredentialsCallback) {
    // The player already has credentials of the true platform. The callback isn't called, as there
    // is nothing to change.
    if (IsTruePlatform(GetCredentials())) return;
    // A sign-in of this run is used again, without asking the SDK a second time.
    if (player) {
        changeCredentialsCallback(AsCredentials(*player));
        return;
    }
    gpgsSilently = false;
    StartGoogleSignIn(std::move(changeCredentialsCallback));
}

void AndroidPlatform::StartGoogleSignIn(ChangeCredentialsCallback callback) {
    MobileLogger::log("---- let's try to authorize in Google", true);
    Runtime::AccountSdk::current().signIn(gpgsSilently, [callback = std::move(callback)](const Account& account) {
        // The answer may come when the game is about to end.
        if (auto* platform = GameRegister::Find<AndroidPlatform>())
            platform->OnAuthenticationFinished(account, callback);
    });
}

void AndroidPlatform::OnAuthenticationFinished(const Account& account, const ChangeCredentialsCallback& callback) {
    using Outcome = Runtime::AccountSdk::Outcome;
    // Failure and cancelling are logged but not passed on: the caller's callback stays silent, and
    // the old credentials remain in use.
    if (account.outcome == Outcome::Failed) {
        if (account.error.empty())
            return MobileLogger::log("--- Google Sign In : OnAuthenticationFinished, got Unexpected Exception: ", true);
        Utils::DebugUtils::reportBug(Runtime::Error(account.error), false);
        return MobileLogger::log(
            "--- Google Sign In : OnAuthenticationFinished, error: Got Error: Failed " + account.error, true);
    }
    if (account.outcome == Outcome::Cancelled) {
        Console::error("Canceled");
        return MobileLogger::log("Google Sign In : OnAuthenticationFinished, Canceled", true);
    }
    // Kept before the callback runs, so a further InitAsyncSignIn, even from within it, can be
    // answered from here.
    player = account;
    const PlatformCredentials found = AsCredentials(account);
    MobileLogger::log("----- Google Credentials=" + found.ToString(), true);
    callback(found);
}

void AndroidPlatform::PostInitialize() {
    try {
        Utils::RoutineManager::Start(InitPushRoutine());
    } catch (const std::exception& error) {
        // An error in starting the push routine is reported and goes no further, so the rest of
        // the start isn't held up by it.
        Utils::DebugUtils::reportBug(error, true);
        Console::exception(error);
    }
}

Runtime::Routine AndroidPlatform::InitPushRoutine() {
    // The service is looked up a frame later, not while PostInitialize is still running.
    co_await Runtime::nextFrame();
    GameRegister::Get<Services::AnalyticsPushService>()->OnTokenReceivedEvent(RegisterForNotify);
}

std::string AndroidPlatform::GetAppUrl() const {
    const std::string trial = Runtime::Application::setting("KORVATH_TRIAL_DOWNLOAD");
    // The condition covers both cases before the question mark: a production server gives the
    // store page whatever the setting says, and so does an empty setting on another server. Only a
    // filled setting on a server that isn't production gives the trial download.
    return GameSettings::SERVER_MAIN().IsProduction || trial.empty() ? storePage() : trial;
}

// Uses the store page directly, never the trial download that GetAppUrl may give.
void AndroidPlatform::RequestUserReview() { Runtime::Device::openLink(storePage()); }

}  // namespace Korvath::Depend
