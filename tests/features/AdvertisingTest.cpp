/*
 * Boots the game and checks how rewarded videos, interstitials and the offer wall end, and that
 * the sound and the progress flag are restored afterwards. The callbacks append + or - to ended,
 * so a second answer shows up as a longer text. The probe sets what the SDK answers and moves the
 * game on, which makes the durations between the checks matter.
 */
#include "../common/PlayTest.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Interstitial.h"
#include "features/advertising/OfferWall.h"
#include "features/run/Boosters.h"
#include "platform/Placement.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

using Korvath::GameRegister;
using Korvath::Advertising::Placement;
using Korvath::Settings::GameSettings;

namespace {

struct Advertising : PlayTest {
    static constexpr const char* CARD = "Dialogs/Advertisement";

    Advertising() : PlayTest("boot", KORVATH_ASSETS) {
        GameSettings::ServerPingEnabled = false;
        probe->run(0.5f);
    }
    // The settings are static and would otherwise carry over into the next test.
    ~Advertising() override { GameSettings::reset(); }

    void watch() {
        ended.clear();
        ads().ShowRewardedVideo(
            Placement::ENERGY, [this] { ended += "+"; }, [this] { ended += "-"; }, true);
    }
    std::string interstitial(int32_t progress) {
        ended.clear();
        ads().GetInterstitial().ShowInterstitialIfNecessary(
            "DefaultInterstitial", progress, 10, [this] { ended += "+"; }, [this] { ended += "-"; }, true);
        // An ad that is shown answers when it closes, so it gets the time to run out before ended
        // is read.
        probe->run(3.2f);
        return ended;
    }
    static Korvath::Advertising::AdvertisingBehaviour& ads() {
        return *GameRegister::Get<Korvath::GUI::AppMenu>()->advertising();
    }
    bool sounds() const { return probe->object("Application/Sounds")->active(); }

    std::string ended;
};

TEST_F(Advertising, AVideoPaysWhenItWasWatched) {
    watch();
    // The video ends somewhere between 2.8 and about 3.2 seconds: the card is still up now, and
    // the 0.4 seconds after the back key lead past the end.
    probe->run(2.8f);
    EXPECT_TRUE(probe->visible(CARD));
    EXPECT_FALSE(sounds());
    probe->back();
    probe->step();
    EXPECT_EQ(ended, "") << "the back key doesn't end it";
    probe->run(0.4f);
    EXPECT_EQ(ended, "+");
    EXPECT_EQ(ads().GetRewardPlacement(), "EnergyAds");
    EXPECT_TRUE(sounds());
    EXPECT_FALSE(ads().IsAdsShowInProgress());

    watch();
    probe->run(1);
    EXPECT_TRUE(probe->tap("Dialogs/Advertisement/Panel/Close"));
    // Leads past the time at which the video would have ended. A late reward would turn the text
    // into "-+".
    probe->run(3);
    EXPECT_EQ(ended, "-");
}

TEST_F(Advertising, AFailureIsToldOnceAndLeavesNothingBehind) {
    for (const char* answer : {"failed", "none", "early"}) {
        probe->setSdkAnswer("ads.rewarded", answer);
        watch();
        probe->run(0.2f);
        EXPECT_EQ(ended, "-") << answer;
        EXPECT_FALSE(ads().IsAdsShowInProgress()) << answer;
        EXPECT_TRUE(sounds()) << answer;
    }
    GameRegister::Get<Korvath::Services::Boosters::BoosterService>()->SetActiveBoosters({"DISABLE_ADS"});
    watch();
    // The probe hasn't run since watch, so the reward has to come within the call itself.
    EXPECT_EQ(ended, "+") << "without a video";
}

TEST_F(Advertising, AnInterstitialFollowsALongRun) {
    EXPECT_EQ(interstitial(9), "-") << "unless the server allows it";
    GameSettings::IsInterstitialEnabled = true;
    GameSettings::InterstitialLevelStart = 1;
    EXPECT_EQ(interstitial(0), "-");
    EXPECT_EQ(interstitial(1), "+");
    probe->setSdkAnswer("ads.interstitial", "failed");
    EXPECT_EQ(interstitial(1), "-") << "it never closes";
    GameSettings::InterstitialLevelStart = 2;
    EXPECT_EQ(interstitial(9), "-");
}

TEST_F(Advertising, TheWallsRewardIsToldWheneverItComes) {
    auto& wall = ads().GetOfferWall();
    auto& service = Runtime::AdsSdk::current().wall;
    probe->setSdkAnswer("ads.wall", "silent");
    const auto open = [&] {
        ended.clear();
        wall.ShowOfferwall(
            "DefaultOfferWall", [this] { ended += "+"; }, [this] { ended += "-"; }, false);
    };
    open();
    EXPECT_EQ(ended, "-") << "before the game server is reached";
    wall.SetAuthorized();
    open();
    probe->step();
    // The failure ends the show but gives no answer yet. The credit events come after that, each
    // raised twice, and each kind may be told once only, which makes one - and one +.
    service.failed.raise("");
    EXPECT_EQ(ended, "");
    EXPECT_FALSE(wall.IsAdsShowInProgress());
    for (int i = 0; i < 2; ++i) service.creditsFailed.raise();
    for (int i = 0; i < 2; ++i) service.credited.raise();
    EXPECT_EQ(ended, "-+");
}

TEST_F(Advertising, AListenerIsToldOnce) {
    int told = 0;
    const Runtime::Action<bool> listener([&](bool) { ++told; });
    // The same listener is added twice and must still be called once per event.
    for (int i = 0; i < 2; ++i) ads().AddCallbackOnRewardedVideoAvailable(listener);
    Runtime::AdsSdk::current().rewarded.availability.raise(true);
    EXPECT_EQ(told, 1);
}

}  // namespace
