#pragma once

#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"

namespace Runtime {
class Joystick;
}
namespace Korvath::GUI {
class MainMenu;
}
namespace Korvath::GUI::Common {
class BuyItemPopup;
class LevelUpPopup;
class RewardingPopup;
}  // namespace Korvath::GUI::Common
namespace Korvath::GUI::Main {
class CoinsPurchaseBox;
}
namespace Korvath::GUI::Scene {
class SceneMenu;
}

namespace Korvath::GUI {

// The parts of the interface that the menu and the battle share. The start fills it from the scene.
class AppMenu {
public:
    Runtime::Ref<MainMenu> mainMenu;
    Runtime::Ref<Runtime::Joystick> joystick;
    Runtime::Ref<Common::LevelUpPopup> lvlUpPopup;
    Runtime::Ref<Common::BuyItemPopup> buyItemPopup;
    Runtime::Ref<Main::CoinsPurchaseBox> coinsPurchaseBox;

    Scene::SceneMenu* sceneMenu() const { return battleScreens.get(); }
    Runtime::Ref<Scene::SceneMenu> battleScreens;         // until the menu holds them
    Runtime::Ref<Common::RewardingPopup> rewardingPopup;  // the same
    Runtime::Signal<> OnMenuDue;                          // nothing runs any more: here the menu will come up
};

}  // namespace Korvath::GUI
