#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Button;
class Image;
class Rectangle;
class Text;
}  // namespace Runtime
namespace Korvath::Model {
class UserProfile;
}

namespace Korvath::GUI::Main {

// Level, energy, coins and crystals.
class TopMenu : public Runtime::Component {
public:
    void Init();
    void UpdateAllParameters(bool updateCoins, bool updateCredits);
    void ShowSpendEnergyInformer(Runtime::Action<> callback);  // what a run costs slides down, then it begins
    void EnableBtns(bool enable);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onFrame() override;

private:
    static constexpr float internalProgressWidth = 208;
    static constexpr int32_t REFRESH_FRAMES = 30;

    void UpdateUserLevelPanel();
    void UpdateEnergyPanel();
    void updateRestoreTimerVisibility();
    void OnEnergyTime(int64_t seconds);
    void Punch(const Runtime::Ref<Runtime::Button>& button, Runtime::Action<> then);
    void OnEnergyBtnClick();

    Runtime::Ref<Runtime::Text> userLevel, currentEnergyText, restoreTimerText, coins, credits;
    Runtime::Ref<Runtime::Image> experienceProgressbar, energyProgressbar;
    Runtime::Ref<Runtime::Button> energyBtn, coinsBtn, creditsBtn;
    Runtime::Ref<Runtime::Rectangle> spendEnergyInformer;
    int32_t frameCounter = REFRESH_FRAMES;
    int32_t lastEnergy = -1;
    Model::UserProfile* profile = nullptr;
};

}  // namespace Korvath::GUI::Main
