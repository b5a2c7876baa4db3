#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/EnumsNames.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/motion/Tween.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Game::Player {
class AdventureAbilitiesController;
class AdventureLevelUpController;
}  // namespace Korvath::Game::Player

namespace Korvath::GUI::Premium {
class PremiumSuggest;
}

namespace Korvath::GUI::Ability {

class AbilityScrollView;

// The roulette: a strip of abilities spins and stops, and the player takes one of those in view.
class NewAbilityWindow : public Common::SuddenWindow<Common::GamePausingUIWindow> {
public:
    using AbilityType = Model::Abilities::AbilityType;
    static constexpr int32_t BASE_SCROLL_REPEATS = 9;
    // What the statistics hear of each choice and each new spin.
    static constexpr const char *ABILITY_CHOICE = "AbilityChoice", *SAMPLE = "Sample", *CHOICE = "Choice",
                                *REPEAT_PRICE = "RepeatPrice", *REPEAT = "REPEAT";

    void Init() override;
    // `lvl` is the level that was reached; none for −1. With nothing left to offer it stays closed and `onHide` runs.
    void Show(int32_t lvl, Runtime::Action<AbilityType> onSelected, Runtime::Action<> onHide);
    using GamePausingUIWindow::Hide;
    void Hide(bool instant);
    void ForceStopSpin();
    void SetCinematicMode(bool value) { cinematicMode = value; }
    bool IsSpinning() const;
    bool IsSpinsAvailable() const;  // whether he may spin again
    std::string getSample() const;  // the numbers of the abilities in view

    void describe(Runtime::Fields& fields) override;

private:
    using GamePausingUIWindow::Show;
    using WithdrawKindEnum = Generated::Korvath::Common::WithdrawKindEnum;
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;

    void OnChoiceDue(int32_t lvl, bool instantSpin);
    void OnCinematicChoices();
    void GiveNewAbilities();
    void OnSpinStop();
    void OnAbilitySelected(AbilityType type);
    void updateSpinAgainButton();
    void ToggleSpinBtns(bool enable);
    void SpinAgain();
    void SpinAgain(WithdrawKindEnum withdrawKind);
    void SpinAgainForAds();
    void OnVideoWatched();
    void AskForSpin(WithdrawKindEnum withdrawKind);
    void OnSpinRefused();

    Runtime::Ref<Runtime::Text> title, spinAgainPrice;
    Runtime::Ref<Runtime::Image> spinAgainIcon, spinAgainForAdsIcon;
    Runtime::Ref<Runtime::Button> spinAgainBtn, spinAgainBtnForAds;
    Runtime::Ref<AbilityScrollView> abilityScrollView;
    Runtime::Ref<Premium::PremiumSuggest> premiumSuggest;
    Game::Player::AdventureAbilitiesController* abilitiesController = nullptr;
    Game::Player::AdventureLevelUpController* levelUpController = nullptr;
    Runtime::Action<AbilityType> onSelected;
    Runtime::Action<> onHide;
    std::optional<Runtime::Tween> waiting;  // for its turn
    bool isSelected = false;
    int32_t spinsForCreditsPerChoiceLeft = -1, spinsForAdsPerChoiceLeft = -1;  // before the first opening
    bool hasDisableAdsBooster = false;
    bool cinematicMode = false;  // spins again for nothing, and at once
};

}  // namespace Korvath::GUI::Ability
