#pragma once

#include "runtime/base/Ref.h"

namespace Runtime {
class Joystick;
}
namespace Korvath::Advertising {
class AdvertisingBehaviour;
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

    // The menu's; null as long as there is none.
    Scene::SceneMenu* sceneMenu() const;
    Common::RewardingPopup* rewardingPopup() const;
    Advertising::AdvertisingBehaviour* advertising() const;
};

}  // namespace Korvath::GUI
