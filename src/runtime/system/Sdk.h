#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "runtime/base/Json.h"
#include "runtime/base/Signal.h"

// Services of other makers that a phone's build links. A desktop has none of them: what stands in for each succeeds and
// notes the call for headless runs, never a key or token. All answers arrive on the main thread.
namespace Runtime {

class SocialSdk {
public:
    static constexpr const char* EVENT_PREFIX = "sn_";  // of the events that it knows by itself

    virtual ~SocialSdk() = default;
    virtual bool initialised() const = 0;
    virtual void initialise(std::function<void()> done) = 0;
    virtual void activated() = 0;  // the player sees the game again
    virtual void event(const std::string& name, const Value::Map& values) = 0;
    virtual bool setTracking(bool allowed) = 0;  // whether that took effect

    static SocialSdk& current();
};

class PublisherSdk {
public:
    struct Start {
        std::string appId;
        std::string clientSecret;
        std::string trackerKey;
        bool forwardMetrics = false;
        bool debug = false;
    };

    virtual ~PublisherSdk() = default;
    virtual void start(const Start& how) = 0;
    virtual void setUser(const std::string& id) = 0;
    virtual void reportRegistration() = 0;
    virtual void reportLogin() = 0;
    // Whether the game has linked it rightly, in words for developers.
    virtual void check(std::function<void(const std::string&)> answer) = 0;

    static PublisherSdk& current();
};

class AccountSdk {
public:
    enum class Outcome { SignedIn, Cancelled, Failed };
    struct Answer {
        Outcome outcome = Outcome::Failed;
        std::string email;
        std::string idToken;
        std::string error;
    };

    virtual ~AccountSdk() = default;
    // Silent: only with an account that is known already.
    virtual void signIn(bool silent, std::function<void(const Answer&)> answer) = 0;

    static AccountSdk& current();
};

// The sign-in of the other phones.
class GameCentreSdk {
public:
    virtual ~GameCentreSdk() = default;
    virtual void authenticate(std::function<void(bool success, const std::string& playerId)> answer) = 0;

    static GameCentreSdk& current();
};

class AnalyticsSdk {
public:
    virtual ~AnalyticsSdk() = default;
    virtual void check(std::function<void(bool ready)> answer) = 0;
    virtual void event(const std::string& name, const Value::Map& values) = 0;
    Signal<const std::string&> pushToken;

    static AnalyticsSdk& current();
};

class AttributionSdk {
public:
    struct Start {
        std::string key;
        std::string appId;
        std::string address;  // where it reports to, if not to its maker
        bool debug = false;
    };

    virtual ~AttributionSdk() = default;
    virtual void start(const Start& how) = 0;
    virtual void setCustomer(const std::string& id) = 0;
    virtual void setUninstallToken(const std::string& token) = 0;
    virtual void event(const std::string& name, const Value::Map& texts) = 0;
    virtual std::string installId() const = 0;  // empty until known

    // Where the installation came from, and the link that opened the game: texts in JSON. Of a failure the reason.
    Signal<const std::string&> conversionData, conversionFailed, openedByLink, linkFailed;

    static AttributionSdk& current();
    static AttributionSdk& ofMaker();  // the second one, which reports to the maker's own server
};

// Rewarded videos, full-screen advertisements between runs, and the wall of offers.
class AdsSdk {
public:
    virtual ~AdsSdk() = default;
    virtual void start(const std::string& key, bool debug) = 0;
    virtual void setUser(const std::string& id) = 0;
    virtual void setPaused(bool paused) = 0;

    virtual bool rewardedReady() const = 0;
    virtual bool rewardedCapped(const std::string& placement) const = 0;
    virtual void showRewarded(const std::string& placement) = 0;
    struct {
        Signal<> opened, started, ended, closed;
        Signal<const std::string&> rewarded, clicked, failed;  // the placement; of a failure the reason
        Signal<bool> availability;
    } rewarded;

    virtual void loadInterstitial() = 0;
    virtual bool interstitialReady() const = 0;
    virtual void showInterstitial(const std::string& placement) = 0;
    struct {
        Signal<> ready, loadFailed, opened, shown, clicked, closed;
        Signal<const std::string&> failed;
    } interstitial;

    virtual bool wallAvailable() const = 0;
    virtual void showWall(const std::string& placement) = 0;
    virtual void askCredits() = 0;
    struct {
        Signal<> opened, closed, credited, creditsFailed;
        Signal<const std::string&> failed;
        Signal<bool> availability;
    } wall;

    // Simulated: the game's own card stands in for each video; without a card it ends at once. The setting
    // KORVATH_ADS=none takes all of them away.
    static AdsSdk& current();
    static inline std::function<void(std::function<void(bool watched)> closed)> card;
};

// What stand-ins answer from now on, for tests; null takes it back.
//   account.signIn         {"email":"…","idToken":"…"}, "cancelled", "failed"; without one nobody answers
//   gameCentre.signIn      a player's id, "failed"; without one nobody answers
//   analytics.pushToken    a token, which arrives at once
//   attribution.installId  an id
//   attribution.conversion, attribution.link  data, which arrive at once
//   ads.rewarded           "early" (closed before the reward), "failed", "capped", "none"
//   ads.interstitial       "failed", "none"
//   ads.wall               "credited", "closed"; without one there is no wall
void setSdkAnswer(std::string_view call, Value answer);

}  // namespace Runtime
