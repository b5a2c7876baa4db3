#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours {
enum class PickupType : int32_t;
}
namespace Korvath::Model::Abilities {
enum class AbilityType : int32_t;
}

namespace Korvath::GUI::Battle {

// What the player sees over the fight: coins, run level, waves, bosses, the active skill, and what he has just learnt.
class BattleUI : public Runtime::Component {
public:
    static constexpr float PROGRESS_BAR_WIDTH = 752;
    static constexpr float UPDATE_PERIOD = 0.5f;
    static constexpr float INFO_SHOW_TIME = 5;

    void Init();
    void ReInit(Game::GameContext& context);  // for every stage

    void SetLevel(int32_t lvl, bool isMax);
    // Adds a step to the bar's way, which AnimateExpProgress begins. Without `tween` the bar jumps there.
    void AddExpProgress(float progress, bool isLvlUp, bool tween, Runtime::Action<> callback = {});
    void AnimateExpProgress();  // also while the game is paused

    void ShowAbility(Model::Abilities::AbilityType type);
    void ShowInfo(std::string_view title, std::string_view description);
    void UpdateCoins(int32_t coins);
    void UpdateParams(Game::Behaviours::PickupType type);
};

}  // namespace Korvath::GUI::Battle
