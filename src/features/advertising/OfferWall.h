#pragma once

#include <string>
#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::Advertising {

// Tasks of other makers. The game server rewards them with letters.
class OfferWall {
public:
    static constexpr const char* DEFAULT_OFFER_WALL = "DefaultOfferWall";

    void Init();
    void SetAuthorized();  // the game server is reached
    bool IsOfferwallAvailable();
    // Tasks may be rewarded long after the wall has closed: `succeeded` waits for it.
    void ShowOfferwall(const std::string& placementName, Runtime::Action<> succeeded, Runtime::Action<> failed,
                       bool checkServerReachable);
    void UpdateOfferwallCredits();
    bool IsAdsShowInProgress() const { return adsShowInProgress; }

    Runtime::Action<bool> onOfferwallAvailableAction;

private:
    void OnAvailability(bool available);
    void OnClosed();

    std::vector<Runtime::Subscription> subscriptions;
    Runtime::Action<> onSucces, onFail;
    bool isAuthorized = false;
    bool canShowOfferwall = false;
    bool adsShowInProgress = false;
};

}  // namespace Korvath::Advertising
