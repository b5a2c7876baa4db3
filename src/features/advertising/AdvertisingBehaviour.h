#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/advertising/AdRequest.h"
#include "runtime/scene/Component.h"

namespace Korvath::Advertising {

class AdvertisementCard;
class Interstitial;
class OfferWall;
struct Placement;

// The game's way to advertisements. A video pays only when it was watched to its end.
class AdvertisingBehaviour : public Runtime::Component {
public:
    AdvertisingBehaviour();
    ~AdvertisingBehaviour() override;

    // Starts the service, or starts it again for another player.
    void InitByUserId(const std::string& userId);
    // Calls one of the two, once. A later request takes the place of one that hasn't ended.
    void ShowRewardedVideo(const Placement& placement, Runtime::Action<> onSucces, Runtime::Action<> onFail,
                           bool checkServerReachable);
    bool IsRewardedVideoAvailable(bool checkServerReachable) const;
    bool IsRewardedVideoCapped() const;
    void AddCallbackOnRewardedVideoAvailable(const Runtime::Action<bool>& onRewardedVideoAvailable);
    bool IsAdsShowInProgress() const { return adsShowInProgress; }
    // Where the latest video was watched; empty when it brought no reward.
    const std::string& GetRewardPlacement() const { return rewardPlacement; }

    Runtime::Signal<bool> OnVideoToggle;  // true when one opens, false when it is over

    Interstitial& GetInterstitial() { return *interstitial; }
    OfferWall& GetOfferWall() { return *offerWall; }

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onAppPaused(bool paused) override;

private:
    void Subscribe();
    void OnClosed();
    void OnFailed(const std::string& reason);

    Runtime::Ref<AdvertisementCard> card;
    std::unique_ptr<Interstitial> interstitial;
    std::unique_ptr<OfferWall> offerWall;
    std::vector<Runtime::Action<bool>> onRewardedVideoAvailable;
    std::vector<Runtime::Subscription> subscriptions;
    AdRequest request;
    std::string rewardPlacement;
    bool adsShowInProgress = false;
};

}  // namespace Korvath::Advertising
