#pragma once

#include "gui/battle/VictoryMenu.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Ability {
class NewAbilityWindow;
}
namespace Korvath::GUI::Battle {
class BattleUI;
}
namespace Korvath::GUI::Event {
class AngelEventPopup;
class MerchantEventPopup;
class TrainerEventPopup;
namespace FortuneWheel {
class FortuneWheelEventPopup;
}
}  // namespace Korvath::GUI::Event
namespace Korvath::GUI::Pause {
class PauseMenu;
}

namespace Korvath::GUI::Scene {

class GameOverMenu;

// The screens of a run, and the roads out of it: a revival, the results, or the way back to the menu.
class SceneMenu : public Runtime::Component {
public:
    static constexpr float SHOW_MENU_DELAY = 1.0f;

    void Init();
    void SetEnabled(bool enabled);

    // One of the three answers comes, once; none when the run is left before.
    void ShowReviveMenu(Runtime::Action<> onRevivedByWastedLife, Runtime::Action<> onRevivedByPurchasedLife,
                        Runtime::Action<> onRejected);
    void ShowVictoryMenu();
    void QuitToMainMenu(Runtime::Action<> beforeMainMenu = {});
    void Pause();   // unless there is no stage to pause, or another window does it
    void OnExit();  // the back key during a run
    bool AreResultsDue() const { return end == End::ResultsDue || victoryMenu->IsAnimating(); }
    // Angel, trainer, merchant and wheel go before it, until their window has closed; and from his fall on the offer of
    // a life.
    bool MustChoiceWait() const;

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Event::TrainerEventPopup> trainerEventPopup;
    Runtime::Ref<Event::MerchantEventPopup> merchantEventPopup;
    Runtime::Ref<Event::FortuneWheel::FortuneWheelEventPopup> fortuneWheelPopup;
    Runtime::Ref<Event::AngelEventPopup> angelEventPopup;
    Runtime::Ref<Pause::PauseMenu> pauseMenu;
    Runtime::Ref<Ability::NewAbilityWindow> newAbilityWindow;
    Runtime::Ref<GameOverMenu> gameOverMenu;
    Runtime::Ref<VictoryMenu> victoryMenu;
    Runtime::Ref<Battle::BattleUI> battleUI;

private:
    // How far the run has come to its end. Each step is taken once.
    enum class End { Running, RevivalOffered, ResultsDue, ResultsShown, Left };

    bool Step(End from, End to);
    void After(float seconds, std::function<void()> call);
    void OnGameStarted(bool isResume);
    void OnHeroLost();
    void EndLostRun();
    void OnChapterDone(int32_t number);
    void OnGameContextReinitialized();
    void OnRevived(const Runtime::Action<>& revive);
    void OnReviveRejected();
    void ShowResults();
    void DropQuestions();
    void OnVictoryMenuClosed(const Resources::SceneResource* unlocked, const VictoryMenu::EarnedThings& earned);

    End end = End::Left;
    bool lost = false;  // for good: nobody learns anything for such a run, though coins may still fly and bring levels
    Runtime::Action<> onRejected;
    Runtime::Ref<Runtime::SceneObject> fight;  // stick and numbers, which the results have no use for
    Runtime::Ref<Runtime::SceneObject> fpsCounter;
};

}  // namespace Korvath::GUI::Scene
