/*
 * Declares the offer wall's state: the SDK's signals and the login to the game server together set
 * whether it can be shown, and one request at a time waits for its result.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/AdRequest.h"

namespace Korvath::Advertising {

// Tasks of other makers. The game server rewards them with letters.
class OfferWall {
public:
    static constexpr const char* DEFAULT_OFFER_WALL = "DefaultOfferWall";

    // Comes before the other calls, since without the subscriptions neither results nor changes of
    // availability arrive.
    void Init();
    void SetAuthorized();  // the game server is reached
    bool IsOfferwallAvailable();
    void ShowOfferwall(const std::string& placementName, Runtime::Action<> onSucces, Runtime::Action<> onFail,
                       bool checkServerReachable);
    void UpdateOfferwallCredits();
    bool IsAdsShowInProgress() const { return adsShowInProgress; }

    // Told of each availability report and of SetAuthorized, with the combined flag and not the
    // SDK's own answer.
    Runtime::Action<bool> onOfferwallAvailableAction;

private:
    void OnAvailability(bool available);
    void OnClosed();
    void Finish(bool success);

    std::vector<Runtime::Subscription> subscriptions;
    // The latest ShowOfferwall replaces what was here.
    AdRequest request;
    bool isAuthorized = false;
    bool canShowOfferwall = false;
    // True from the moment the SDK is asked to show the wall until it reports credits, a failure
    // or the closing.
    bool adsShowInProgress = false;
};

}  // namespace Korvath::Advertising
