/*
 * Shows full-screen advertisements and tells the caller how each ended. Init connects the SDK's
 * signals, which keep two flags: whether one can be shown and whether the current one really was.
 * ShowInterstitial stores the request and goes by the first flag; OnClosed answers by the second.
 * Loading is a separate step, asked for with LoadInterstitial.
 */
#include "features/advertising/Interstitial.h"

#include "common/MobileLogger.h"
#include "data/UserProfile.h"
#include "features/advertising/Videos.h"
#include "features/economy/BankMessage.h"
#include "platform/ProfileEventService.h"
#include "platform/StatisticEventsUtils.h"
#include "runtime/base/Console.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Advertising {

using Runtime::AdsSdk;
using Settings::GameSettings;
namespace Console = Runtime::Console;

namespace {

// Every condition must hold: the profile allows it, the setting is on, the level has reached
// InterstitialLevelStart, and the player isn't spared advertisements.
bool IsAllowed() {
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    return profile.IsInterstitialAvailable() && GameSettings::IsInterstitialEnabled &&
           profile.GetLevel() >= GameSettings::InterstitialLevelStart && !AreVideosSpared();
}

// One is added to the progress before comparing. With a coefficient of 0.5 and 10 stages the
// threshold is 5, so a progress of 4 is the first to pass.
bool IsFarEnough(int32_t stageProgress, int32_t stages) {
    return static_cast<float>(stageProgress + 1) >= GameSettings::InterstitialStagesCoeff * static_cast<float>(stages);
}

void Tell(const std::string& message) { Console::info(" +-+-+ " + message); }

}  // namespace

void Interstitial::Init() {
    auto& events = AdsSdk::current().interstitial;
    const auto follow = [this](Runtime::Signal<>& event, const char* name, auto react) {
        // The name and reaction are copied into the handler, which outlives this call; only string
        // literals are passed as names, so the pointers stay valid.
        subscriptions.push_back(event.connect([name, react] {
            Tell(name);
            react();
        }));
    };
    follow(events.ready, "OnReady", [this] { canShowInterstitial = true; });
    follow(events.loadFailed, "OnLoadFailed", [this] { canShowInterstitial = false; });
    follow(events.shown, "OnShowSucceeded", [this] { isShownSucces = true; });
    follow(events.closed, "OnClosed", [this] { OnClosed(); });
    follow(events.opened, "OnOpened", [] {});
    follow(events.clicked, "OnClicked", [] {});
    subscriptions.push_back(events.failed.connect([this](const std::string& reason) { OnFailed(reason); }));
}

void Interstitial::LoadInterstitial() { AdsSdk::current().loadInterstitial(); }

// The assignment is meant: asking also refreshes the flag by which ShowInterstitial decides.
bool Interstitial::IsInterstitialReady() { return canShowInterstitial = AdsSdk::current().interstitialReady(); }

void Interstitial::ShowInterstitialIfNecessary(const std::string& placement, int32_t stageProgress, int32_t stages,
                                               Runtime::Action<> onSucces, Runtime::Action<> onFail,
                                               bool checkServerReachable) {
    // Whoever isn't due one is refused before anything is stored and without a popup.
    if (!IsAllowed() || !IsFarEnough(stageProgress, stages)) return onFail();
    ShowInterstitial(placement, std::move(onSucces), std::move(onFail), checkServerReachable);
}

void Interstitial::ShowInterstitial(const std::string& placement, Runtime::Action<> onSucces, Runtime::Action<> onFail,
                                    bool checkServerReachable) {
    AdRequest asked(std::move(onSucces), std::move(onFail));
    if (checkServerReachable && !GUI::BankMessage::CheckServerReachable()) return asked.Finish(false);
    // Success is forgotten here, or a showing that closes without OnShowSucceeded would count by
    // the previous one.
    isShownSucces = false;
    placementName = placement;
    request = std::move(asked);
    Tell("Try ShowInterstitial: placement=" + placement);
    if (canShowInterstitial) {
        adsShowInProgress = true;
        return AdsSdk::current().showInterstitial(placement);
    }
    Quorvane::Logging::MobileLogger::logWarning(" +-+-+ ShowInterstitial: canShowInterstitial - False", true);
    GUI::BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    request.Finish(false);
}

// Events are sent only for an advertisement that was really shown. The request is finished last,
// because the caller's action may start another showing, which replaces placementName and the
// flag.
void Interstitial::OnClosed() {
    adsShowInProgress = false;
    if (isShownSucces) {
        GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(INTERSTITIAL,
                                                                                  {{PLACEMENT_NAME, placementName}});
        Utils::StatisticEventsUtils::SendInterstitialEvent(placementName);
    }
    request.Finish(isShownSucces);
}

// Some never close after this, and whoever waits must go on.
void Interstitial::OnFailed(const std::string& reason) {
    Tell("OnShowFailed: " + reason);
    // Should a close still follow, it must not be counted as a showing. The request is emptied by
    // Finish, so the caller isn't told a second time.
    isShownSucces = false;
    adsShowInProgress = false;
    request.Finish(false);
}

}  // namespace Korvath::Advertising
