#pragma once

#include <string>
#include <vector>

#include "features/advertising/AdRequest.h"

namespace Korvath::Advertising {

// The full-screen advertisement after a run, for players who never paid.
class Interstitial {
public:
    static constexpr const char *INTERSTITIAL = "Interstitial", *PLACEMENT_NAME = "PlacementName",
                                *DEFAULT_INTERSTITIAL = "DefaultInterstitial";

    void Init();
    void LoadInterstitial();
    bool IsInterstitialReady();
    // Shows it, or calls `onFail` at once to whom it isn't due.
    void ShowInterstitialIfNecessary(const std::string& placement, int32_t stageProgress, int32_t stages,
                                     Runtime::Action<> onSucces, Runtime::Action<> onFail, bool checkServerReachable);
    void ShowInterstitial(const std::string& placement, Runtime::Action<> onSucces, Runtime::Action<> onFail,
                          bool checkServerReachable);
    bool IsAdsShowInProgress() const { return adsShowInProgress; }

private:
    void OnClosed();
    void OnFailed(const std::string& reason);

    std::vector<Runtime::Subscription> subscriptions;
    AdRequest request;
    std::string placementName;
    bool canShowInterstitial = false;
    bool isShownSucces = false;
    bool adsShowInProgress = false;
};

}  // namespace Korvath::Advertising
