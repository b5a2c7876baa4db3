/*
 * Opens the SDK's offer wall and tracks whether it may be opened, which takes both a wall on the
 * SDK's side and a call of SetAuthorized. These may come in either order, as both lead to
 * OnAvailability, which tells the listener. The caller's success comes from the credit signal and
 * not from closing, so his actions can outlast the wall.
 */
#include "features/advertising/OfferWall.h"

#include <utility>

#include "common/MobileLogger.h"
#include "features/economy/BankMessage.h"
#include "network/MainConnection.h"
#include "protocol/Commands.h"
#include "protocol/Rewards.h"
#include "runtime/system/App.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"

namespace Korvath::Advertising {

using Quorvane::Logging::MobileLogger;
using Runtime::AdsSdk;

// Empties the action before calling it, so that it can't be called twice and may itself store a
// new one.
static void TellOnce(Runtime::Action<>& waiting) { std::exchange(waiting, {})(); }

void OfferWall::Init() {
    auto& events = AdsSdk::current().wall;
    subscriptions.push_back(events.availability.connect([this](bool available) { OnAvailability(available); }));
    subscriptions.push_back(events.credited.connect([this] {
        adsShowInProgress = false;
        TellOnce(onSucces);
    }));
    subscriptions.push_back(events.creditsFailed.connect([this] { TellOnce(onFail); }));
    subscriptions.push_back(events.failed.connect([this](const std::string&) { adsShowInProgress = false; }));
    subscriptions.push_back(events.closed.connect([this] { OnClosed(); }));
}

void OfferWall::SetAuthorized() {
    isAuthorized = true;
    // The SDK may have announced a wall before authorization, when the answer was still false, so
    // it is asked again.
    OnAvailability(AdsSdk::current().wallAvailable());
}

void OfferWall::OnAvailability(bool available) {
    canShowOfferwall = available && isAuthorized;
    onOfferwallAvailableAction(canShowOfferwall);
}

// Refreshes the flag that ShowOfferwall reads, but unlike OnAvailability doesn't tell the
// listener.
bool OfferWall::IsOfferwallAvailable() { return canShowOfferwall = AdsSdk::current().wallAvailable() && isAuthorized; }

void OfferWall::ShowOfferwall(const std::string& placementName, Runtime::Action<> succeeded, Runtime::Action<> failed,
                              bool checkServerReachable) {
    // An unreachable server fails only this call; the actions stored by an earlier one go on
    // waiting.
    if (checkServerReachable && !GUI::BankMessage::CheckServerReachable()) return TellOnce(failed);
    onSucces = std::move(succeeded);
    onFail = std::move(failed);
    if (Runtime::Application::developmentBuild())
        MobileLogger::log(" =-=-= Try OfferWall.ShowOfferwall: placement=" + placementName, true);
    if (canShowOfferwall) {
        adsShowInProgress = true;
        return AdsSdk::current().showWall(placementName);
    }
    MobileLogger::logWarning(" =-=-= OfferWall.ShowOfferwall: canShowOfferwall - False", true);
    GUI::BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    TellOnce(onFail);
}

void OfferWall::UpdateOfferwallCredits() { AdsSdk::current().askCredits(); }

// Its reward lies in the inbox, which comes as a notification.
void OfferWall::OnClosed() {
    adsShowInProgress = false;
    GameRegister::Get<Network::MainConnection>()->SendMessage(
        makeShared<Generated::Korvath::Messages::Client::GetInboxRequest>());
}

}  // namespace Korvath::Advertising
