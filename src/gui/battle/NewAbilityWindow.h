#pragma once

#include <cstdint>

#include "gui/framework/GamePausingUIWindow.h"
#include "gui/framework/TweenableWindow.h"
#include "runtime/base/Signal.h"

namespace Korvath::Game::Player {
class AdventureAbilitiesController;
}
namespace Korvath::Model::Abilities {
enum class AbilityType : int32_t;
}

namespace Korvath::GUI::Ability {

class AbilityScrollView;

// The roulette: a strip of abilities spins and stops, and the player takes one of those in view.
class NewAbilityWindow : public Common::TweenableWindow<Common::GamePausingUIWindow> {
public:
    using AbilityType = Model::Abilities::AbilityType;
    static constexpr int32_t BASE_SCROLL_REPEATS = 9;

    void Init() override;
    // `lvl` is the level that was reached; none for −1. With nothing left to offer it stays closed and `onHide` runs.
    void Show(int32_t lvl, Runtime::Action<AbilityType> onSelected, Runtime::Action<> onHide);
    void ForceStopSpin();
    bool IsSpinning() const;

    void describe(Runtime::Fields& fields) override;

private:
    using GamePausingUIWindow::Show;
    void OnAbilitySelected(AbilityType type);

    Runtime::Ref<Runtime::Text> title;
    Runtime::Ref<AbilityScrollView> abilityScrollView;
    Game::Player::AdventureAbilitiesController* abilitiesController = nullptr;
    Runtime::Action<AbilityType> onSelected;
    Runtime::Action<> onHide;
    bool isSelected = false;
};

}  // namespace Korvath::GUI::Ability
