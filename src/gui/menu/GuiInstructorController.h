#pragma once

#include <memory>

#include "gui/menu/MainMenuTab.h"
#include "runtime/base/Signal.h"

namespace Korvath::GUI {
class MainMenu;
}
namespace Korvath::GUI::Common {
class BaseUIWindow;
}
namespace Korvath::Network::Controllers {
class UserProgressController;
}

namespace Korvath::GUI::Helpers {

class UIInstructionGuide;

// Keeps the equipment and the talents locked until the player has something to do there, then guides him through it
// once. Until both guides are over nothing extra is offered to him.
class GuiInstructorController {
public:
    using MainMenuScreenIndex = Common::MainMenuScreenIndex;
    static constexpr const char* EQUIP_TUTORIAL_PASSED = "EQUIP_TUTORIAL_PASSED";
    static constexpr const char* TALENTS_TUTORIAL_PASSED = "TALENTS_TUTORIAL_PASSED";

    GuiInstructorController();
    ~GuiInstructorController();

    void Init();              // once, right after the menu's
    void OnProfileUpdated();  // also after a run
    void FinishTutorial();    // another player's profile has come
    void CheckMainMenuTabs();
    void ToggleTab(MainMenuScreenIndex type, bool enable);
    bool IsTutorialPassed() const { return !equip.pending && !talents.pending; }

    Runtime::Signal<> GuiTutorialComplete;

private:
    struct Lesson {
        MainMenuScreenIndex tab;
        const char* key;  // 1 when it is over, 0 before
        bool (Network::Controllers::UserProgressController::*isUnlocked)() const;
        bool pending = false;
        std::shared_ptr<UIInstructionGuide> guide;
    };

    bool NeedToInstruct(const Lesson& lesson) const;
    void Finish(Lesson& lesson);
    void OnInstructionFinished(Lesson& lesson);
    void OnWindowToggle(Common::BaseUIWindow& window, bool shown);
    void OnScreenChanged(MainMenuScreenIndex screen);
    void OnGuiTutorialComplete();

    Network::Controllers::UserProgressController* progressController;
    Runtime::Ref<MainMenu> menu;
    Lesson equip, talents;
};

}  // namespace Korvath::GUI::Helpers
