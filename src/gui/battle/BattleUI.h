#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string_view>

#include "data/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours {
enum class PickupType : int32_t;
}
namespace Korvath::Model::Skills::Heroic::Active {
class ActiveSkill;
}

namespace Korvath::GUI::Battle {

class BossHpBar;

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
    void OnPauseClick();

    // The way of a bar to a share of its full width; none if it is there already.
    static std::optional<Runtime::Tween> TweenBar(Runtime::Image& bar, float value, Runtime::Action<> callback = {});
    static void SetBar(Runtime::Image& bar, float value);

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;
    void onAppPaused(bool paused) override;

private:
    // The experience bar goes to a level's end, where it begins anew, or to a share of it.
    struct ExpStep {
        float progress;
        bool isLvlUp;
        Runtime::Action<> callback;
    };

    void OnNewGameStart(bool isResume);
    void OnStageLoaded();
    void UpdateWave();
    void HideWave();
    void UpdateInfo();
    void HideInfo();
    void UpdateActiveSkillBtn(int32_t charge);
    void LetHeroBeSeen();
    void OnActiveSkillClick();
    bool IsLost() const;
    void PauseUnattended();
    Model::Skills::Heroic::Active::ActiveSkill* ActiveSkill() const;

    Runtime::Ref<Runtime::Text> coinsCount, level, wave, infoTitle, infoDescription;
    Runtime::Ref<Runtime::Image> levelProgressBar, activeAbilityProgressBar, activeAbilityIcon, infoIcon;
    Runtime::Ref<Runtime::Button> activeAbilityBtn;
    Runtime::Ref<Runtime::SceneObject> charged;  // the light of a skill that can be fired
    Runtime::Ref<BossHpBar> bossHpBar;

    float updateTime = UPDATE_PERIOD;
    float infoShowTime = -1;  // while nothing is shown
    int32_t coinsValue = 0;
    int32_t lastWaveValue = -1;  // while the waves are hidden
    std::deque<ExpStep> expSteps;
    std::optional<Runtime::Tween> expStep;  // that runs now
    Game::GameContext* gameContext = nullptr;
    Runtime::Subscription pickedUp;
};

}  // namespace Korvath::GUI::Battle
