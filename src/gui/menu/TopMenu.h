#pragma once

#include <cstdint>
#include <functional>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::Model {
class UserProfile;
}

namespace Korvath::GUI::Main {

// Level, energy, coins and crystals.
class TopMenu : public Runtime::Component {
public:
    static constexpr float TWEEN_DURATION = 1;

    void Init();
    void UpdateAllParameters(bool updateCoins, bool updateCredits);
    void ShowSpendEnergyInformer(Runtime::Action<> callback);  // what a run costs slides down, then it begins
    void EnableBtns(bool enable);

    // What was spent is gone from the counters, and what was earned isn't there yet.
    void ShowBeforeFlight(int32_t earnedCoins, int32_t earnedCredits);
    // What was earned flies from the middle of the screen to its counter, which counts up meanwhile.
    // Some may come before they are booked.
    void TweenCoinsFromCenter(Runtime::Action<> onFinish, std::function<int32_t()> notBookedYet = {});
    void TweenCrystalsFromCenter(Runtime::Action<> onFinish);
    // Both, one after the other; none when neither was earned.
    Runtime::Action<> GetTweensFromCenter(bool hasCreditsAward, bool hasCoinsAward, Runtime::Action<> onFinish);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onFrame() override;

    Runtime::Ref<Runtime::Rectangle> body;

private:
    // An amount and the text that shows it.
    struct Counter {
        Runtime::Ref<Runtime::Text> text;
        int32_t shown = 0;

        void Write(int32_t value);
        void Set(int32_t value);  // at once, also while it counts
    };

    static constexpr float internalProgressWidth = 208;
    static constexpr int32_t REFRESH_FRAMES = 30;

    void UpdateUserLevelPanel();
    void UpdateEnergyPanel();
    void updateRestoreTimerVisibility();
    void OnEnergyTime(int64_t seconds);
    void OnBtnClick(const Runtime::Ref<Runtime::Button>& button, Runtime::Action<> then);
    void OnEnergyBtnClick();
    void OnCoinsBtnClick();
    void OnCreditsBtnClick();
    void FlyFromCenter(Runtime::Particles& particles, Counter& counter, std::function<int32_t()> amount,
                       const Runtime::Action<>& onFinish);

    Runtime::Ref<Runtime::Text> userLevel, currentEnergyText, restoreTimerText;
    Counter coins, credits;
    Runtime::Ref<Runtime::Particles> coinsParticles, crystalsParticles;
    Runtime::Ref<Runtime::Image> experienceProgressbar, energyProgressbar;
    Runtime::Ref<Runtime::Button> energyBtn, coinsBtn, creditsBtn;
    Runtime::Ref<Runtime::Rectangle> spendEnergyInformer;
    int32_t frameCounter = REFRESH_FRAMES;
    int32_t lastEnergy = -1;
    Model::UserProfile* profile = nullptr;
};

}  // namespace Korvath::GUI::Main
