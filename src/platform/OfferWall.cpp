/*
 * Shows the ad SDK's offer wall and keeps track of whether it may be shown. Init connects the
 * SDK's signals, and the wall counts as available only when the SDK has one and SetAuthorized was
 * called. ShowOfferwall stores the caller's callbacks in request, and Finish answers them when the
 * SDK reports credits or a failure. Closing the wall makes the client ask the game server for its
 * inbox.
 */
#include "platform/OfferWall.h"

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

void OfferWall::Init() {
    auto& events = AdsSdk::current().wall;
    subscriptions.push_back(events.availability.connect([this](bool available) { OnAvailability(available); }));
    subscriptions.push_back(events.credited.connect([this] { Finish(true); }));
    subscriptions.push_back(events.creditsFailed.connect([this] { Finish(false); }));
    // The reason isn't used: the caller learns only that it failed.
    subscriptions.push_back(events.failed.connect([this](const std::string&) { Finish(false); }));
    subscriptions.push_back(events.closed.connect([this] { OnClosed(); }));
}

void OfferWall::SetAuthorized() {
    isAuthorized = true;
    // The SDK may have reported its wall before the server was reached, which left
    // canShowOfferwall false. Asking again here makes up for that.
    OnAvailability(AdsSdk::current().wallAvailable());
}

void OfferWall::OnAvailability(bool available) {
    canShowOfferwall = available && isAuthorized;
    Quorvane::Common::Actions::DelayedCall(onOfferwallAvailableAction, canShowOfferwall);
}

// An assignment, not a comparison: it refreshes the stored flag that ShowOfferwall goes by, but
// doesn't tell onOfferwallAvailableAction.
bool OfferWall::IsOfferwallAvailable() { return canShowOfferwall = AdsSdk::current().wallAvailable() && isAuthorized; }

void OfferWall::ShowOfferwall(const std::string& placementName, Runtime::Action<> onSucces, Runtime::Action<> onFail,
                              bool checkServerReachable) {
    AdRequest asked(std::move(onSucces), std::move(onFail));
    // The new request is still local here, so an unreachable server fails it without touching the
    // one that is stored.
    if (checkServerReachable && !GUI::BankMessage::CheckServerReachable()) return asked.Finish(false);
    request = std::move(asked);
    if (Runtime::Application::developmentBuild())
        MobileLogger::log(" =-=-= Try OfferWall.ShowOfferwall: placement=" + placementName, true);
    // Goes by the flag as last refreshed and doesn't ask the SDK anew. If it is false, the player
    // sees a popup and onFail is answered through request.
    if (canShowOfferwall) {
        adsShowInProgress = true;
        return AdsSdk::current().showWall(placementName);
    }
    MobileLogger::logWarning(" =-=-= OfferWall.ShowOfferwall: canShowOfferwall - False", true);
    GUI::BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    request.Finish(false);
}

void OfferWall::UpdateOfferwallCredits() { AdsSdk::current().askCredits(); }

void OfferWall::Finish(bool success) {
    adsShowInProgress = false;
    request.Finish(success);
}

// Its reward lies in the inbox, which comes as a notification.
void OfferWall::OnClosed() {
    adsShowInProgress = false;
    GameRegister::Get<Network::MainConnection>()->SendMessage(
        makeShared<Generated::Korvath::Messages::Client::GetInboxRequest>());
}

}  // namespace Korvath::Advertising
