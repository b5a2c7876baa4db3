/*
 * Shows rewarded videos through the ads SDK and turns its signals into one answer for the caller.
 * InitByUserId connects the signals, ShowRewardedVideo stores the caller's actions in the request,
 * and OnClosed or OnFailed finishes it. The rewarded signal only notes the placement, and a close
 * counts as success when one is noted. A reward signalled after the close therefore comes too late
 * for that answer.
 */
#include "features/advertising/AdvertisingBehaviour.h"

#include <algorithm>

#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "features/advertising/AdvertisementCard.h"
#include "features/advertising/Interstitial.h"
#include "features/advertising/OfferWall.h"
#include "features/advertising/Videos.h"
#include "features/economy/BankMessage.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/App.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/UserSettings.h"

namespace Korvath::Advertising {

using Quorvane::Logging::MobileLogger;
using Runtime::AdsSdk;

namespace {

// Warnings go to MobileLogger in every build, other lines only in development builds; elsewhere
// those go to the console.
void Log(const std::string& message, bool warning = false) {
    const std::string line = "AdvertisingBehaiviour." + message;
    if (warning)
        MobileLogger::logWarning(line, true);
    else if (Runtime::Application::developmentBuild())
        MobileLogger::log(line, true);
    else
        Runtime::Console::info(line);
}

}  // namespace

// The constructor and destructor are defined here because the header only declares Interstitial
// and OfferWall, and unique_ptr needs the complete types to destroy them.
AdvertisingBehaviour::AdvertisingBehaviour()
    : interstitial(std::make_unique<Interstitial>()), offerWall(std::make_unique<OfferWall>()) {}
AdvertisingBehaviour::~AdvertisingBehaviour() = default;

void AdvertisingBehaviour::describe(Runtime::Fields& fields) { fields.ref("card", card); }

void AdvertisingBehaviour::onCreated() {
    AdsSdk::card = [shown = card](auto closed) { shown->Play(std::move(closed)); };
}

void AdvertisingBehaviour::onAppPaused(bool paused) { AdsSdk::current().setPaused(paused); }

void AdvertisingBehaviour::InitByUserId(const std::string& userId) {
    // Only the first call connects the signals. Doing it again for another player would have each
    // signal handled twice.
    if (subscriptions.empty()) {
        Subscribe();
        offerWall->Init();
        interstitial->Init();
    }
    Log("InitByUserId: userId=" + Quorvane::Common::NetworkUtils::shortLogin(userId));
    AdsSdk::current().setUser(userId);
    AdsSdk::current().start(Runtime::Application::setting("KORVATH_ADS_KEY"),
                            Settings::UserSettings::IsAdMediationDebug());
}

void AdvertisingBehaviour::Subscribe() {
    auto& video = AdsSdk::current().rewarded;
    const auto on = [this](auto& signal, auto answer) { subscriptions.push_back(signal.connect({this, answer})); };
    on(video.opened, [this] {
        Log("OnOpened");
        OnVideoToggle.raise(true);
    });
    on(video.rewarded, [this](const std::string& placement) {
        Log("OnRewarded: " + placement);
        // Nothing is paid yet: the caller hears of it in OnClosed, when the video is over.
        rewardPlacement = placement;
    });
    on(video.closed, &AdvertisingBehaviour::OnClosed);
    on(video.failed, &AdvertisingBehaviour::OnFailed);
    on(video.availability, [this](bool available) {
        Log(Runtime::format("OnAvailable: {0}", available), true);
        // The loop runs over a copy, since a listener may add another one while it is being told,
        // which could move the vector's elements.
        const auto told = onRewardedVideoAvailable;
        for (const auto& listener : told) listener(available);
    });
    on(video.started, [] { Log("OnStarted"); });
    on(video.ended, [] { Log("OnEnded"); });
    on(video.clicked, [](const std::string&) { Log("OnClicked"); });
}

// A spared player succeeds at once without a video. That case and an unreachable server are
// settled before any member is changed, so they leave a request that is still waiting as it is.
void AdvertisingBehaviour::ShowRewardedVideo(const Placement& placement, Runtime::Action<> onSucces,
                                             Runtime::Action<> onFail, bool checkServerReachable) {
    AdRequest asked(std::move(onSucces), std::move(onFail));
    if (checkServerReachable && !GUI::BankMessage::CheckServerReachable()) return asked.Finish(false);
    if (AreVideosSpared()) return asked.Finish(true);

    // The placement of an earlier video must not make this one count as rewarded.
    rewardPlacement.clear();
    Log("ShowRewardedVideo: placement=" + placement.Name);
    request = std::move(asked);
    if (IsRewardedVideoAvailable(true)) {
        // Set before the SDK is called, so that a close or failure reported during the call isn't
        // overwritten afterwards.
        adsShowInProgress = true;
        return AdsSdk::current().showRewarded(placement.Name);
    }
    Log("ShowRewardedVideo: there is no video", true);
    GUI::BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    request.Finish(false);
}

void AdvertisingBehaviour::OnClosed() {
    Log("OnClosed");
    // The caller's action runs under a guard because the lines below must still be reached if it
    // throws; otherwise the video would seem to be open for good.
    Runtime::guarded([this] { request.Finish(!rewardPlacement.empty()); });
    OnVideoToggle.raise(false);
    adsShowInProgress = false;
}

// Here the caller is told last, when the state is already reset, so his action may ask for another
// video at once. The cleared placement makes GetRewardPlacement report no reward.
void AdvertisingBehaviour::OnFailed(const std::string& reason) {
    Log("OnShowFailed: " + reason, true);
    rewardPlacement.clear();
    adsShowInProgress = false;
    OnVideoToggle.raise(false);
    request.Finish(false);
}

bool AdvertisingBehaviour::IsRewardedVideoAvailable(bool checkServerReachable) const {
    // Where videos are switched off, a spared player still gets true, because ShowRewardedVideo
    // grants him success without one. Where they are shown, the SDK's readiness decides, for
    // spared players too.
    const bool ready = AreVideosShown() ? AdsSdk::current().rewardedReady() : AreVideosSpared();
    const bool available =
        ready && (!checkServerReachable || GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable());
    Log(Runtime::format("IsRewardedVideoAvailable: {0}", available), !available);
    return available;
}

bool AdvertisingBehaviour::IsRewardedVideoCapped() const {
    return AdsSdk::current().rewardedCapped(Placement::REWARD_CHEST.Name);
}

void AdvertisingBehaviour::AddCallbackOnRewardedVideoAvailable(const Runtime::Action<bool>& listener) {
    // Adding the same listener again changes nothing. There is no way to remove one, so it must
    // stay callable as long as this component may signal.
    if (std::ranges::find(onRewardedVideoAvailable, listener) == onRewardedVideoAvailable.end())
        onRewardedVideoAvailable.push_back(listener);
}

}  // namespace Korvath::Advertising

template struct Runtime::Registered<Korvath::Advertising::AdvertisingBehaviour>;
