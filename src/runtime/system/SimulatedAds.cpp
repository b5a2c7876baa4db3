/*
 * Plays the part of an advertising SDK: requests are noted, and their outcomes come back as
 * signals handed to post instead of being raised inside the call. The base class lets each request
 * to show something fail. The derived one takes a video, an interstitial or the wall through to
 * its closing, and falls back on the base when the answer set for that call demands it. A setting
 * decides which of the two objects the game gets.
 */
#include "runtime/base/Threads.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/system/Sdk.h"
#include "runtime/system/SdkAnswers.h"

namespace Runtime {

namespace {

// What all advertisements have in common: a desktop shows none, so only the calls are noted.
class NoAds : public AdsSdk {
public:
    void start(const std::string&, bool) override {
        noteSdkCall("ads.start");
        // The virtual call is made when the posted work runs, so a derived class reports its own
        // availability from here.
        post([this] { rewarded.availability.raiseGuarded(rewardedReady()); });
        post([this] { wall.availability.raiseGuarded(wallAvailable()); });
    }
    void setUser(const std::string& id) override { noteSdkCall("ads.user", id); }
    void setPaused(bool paused) override { noteSdkCall("ads.pause", paused ? "on" : "off"); }

    bool rewardedReady() const override { return false; }
    bool rewardedCapped(const std::string&) const override { return false; }
    void showRewarded(const std::string& placement) override {
        noteSdkCall("ads.rewarded", placement);
        post([this] { rewarded.failed.raiseGuarded("There are no videos on this system."); });
    }

    void loadInterstitial() override {
        noteSdkCall("ads.loadInterstitial");
        // Also serves the derived class, which overrides only interstitialReady: that answer alone
        // chooses between ready and loadFailed.
        post([this] { (interstitialReady() ? interstitial.ready : interstitial.loadFailed).raiseGuarded(); });
    }
    bool interstitialReady() const override { return false; }
    void showInterstitial(const std::string& placement) override {
        noteSdkCall("ads.interstitial", placement);
        post([this] { interstitial.failed.raiseGuarded("There are no advertisements on this system."); });
    }

    bool wallAvailable() const override { return false; }
    void showWall(const std::string& placement) override {
        noteSdkCall("ads.wall", placement);
        post([this] { wall.failed.raiseGuarded("There is no wall of offers on this system."); });
    }
    void askCredits() override {
        noteSdkCall("ads.credits");
        post([this] { wall.creditsFailed.raiseGuarded(); });
    }

    void forgetListeners() {
        rewarded = {};
        interstitial = {};
        wall = {};
    }
};

// A card that is set takes over the closing and decides whether the video counts as watched;
// without one it counts as watched at once.
void play(std::function<void(bool watched)> closed) {
    if (AdsSdk::card)
        AdsSdk::card(std::move(closed));
    else
        closed(true);
}

// Every video can be watched, so that the game's rewards can be earned.
class SimulatedAds final : public NoAds {
    bool rewardedReady() const override { return !sdkAnswers("ads.rewarded", "none"); }
    bool rewardedCapped(const std::string&) const override { return sdkAnswers("ads.rewarded", "capped"); }
    void showRewarded(const std::string& placement) override {
        // With "failed" the video is ready and fails only on being shown. The base notes the call
        // itself, so returning before the next line keeps it from being noted twice.
        if (!rewardedReady() || sdkAnswers("ads.rewarded", "failed")) return NoAds::showRewarded(placement);
        noteSdkCall("ads.rewarded", placement);
        // The reward comes before ended and closed, and is left out when the video wasn't watched.
        // The placement is copied, since a card may call this long after showRewarded has
        // returned.
        const auto end = [this, placement](bool watched) {
            if (watched) rewarded.rewarded.raiseGuarded(placement);
            rewarded.ended.raiseGuarded();
            rewarded.closed.raiseGuarded();
        };
        // The answer is read at the call, not when the posted work runs. "early" gives opened,
        // started, ended and closed, with neither card nor reward.
        post([this, end, early = sdkAnswers("ads.rewarded", "early")] {
            rewarded.opened.raiseGuarded();
            rewarded.started.raiseGuarded();
            early ? end(false) : play(end);
        });
    }

    bool interstitialReady() const override { return !sdkAnswers("ads.interstitial", "none"); }
    void showInterstitial(const std::string& placement) override {
        if (!interstitialReady() || sdkAnswers("ads.interstitial", "failed")) return NoAds::showInterstitial(placement);
        noteSdkCall("ads.interstitial", placement);
        post([this] {
            interstitial.opened.raiseGuarded();
            interstitial.shown.raiseGuarded();
            // Closing early makes no difference here, as there is no reward to lose.
            play([this](bool) { interstitial.closed.raiseGuarded(); });
        });
    }

    // Its rewards come from the game's server, so there is one only where a test asks for it.
    bool wallAvailable() const override { return !sdkAnswer("ads.wall").isNull(); }
    // Any answer that isn't null opens and closes the wall; only "credited" raises credited in
    // between.
    void showWall(const std::string& placement) override {
        if (!wallAvailable()) return NoAds::showWall(placement);
        noteSdkCall("ads.wall", placement);
        post([this] {
            wall.opened.raiseGuarded();
            if (sdkAnswers("ads.wall", "credited")) wall.credited.raiseGuarded();
            wall.closed.raiseGuarded();
        });
    }
};

NoAds none;
SimulatedAds simulated;
// Both objects outlive a clearing, so listeners and card must be dropped by hand; both are
// emptied, whichever one was in use.
const OnClear forgetAds([] {
    AdsSdk::card = nullptr;
    none.forgetListeners();
    simulated.forgetListeners();
});

}  // namespace

AdsSdk& AdsSdk::current() {
    // Read anew at each call. The two objects keep separate listeners, so those added to one hear
    // nothing from the other.
    if (Application::setting("KORVATH_ADS") == "none") return none;
    return simulated;
}

}  // namespace Runtime
