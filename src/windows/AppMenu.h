#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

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
    Scene::SceneMenu* sceneMenu() const { return battleScreens.get(); }
    Common::RewardingPopup* rewardingPopup() const { return rewards.get(); }
    Advertising::AdvertisingBehaviour* advertising() const { return advertisements.get(); }
    void Share(Runtime::Ref<Scene::SceneMenu> sceneMenu, Runtime::Ref<Common::RewardingPopup> rewardingPopup,
               Runtime::Ref<Advertising::AdvertisingBehaviour> advertising) {
        battleScreens = sceneMenu;
        rewards = rewardingPopup;
        advertisements = advertising;
    }

private:
    Runtime::Ref<Scene::SceneMenu> battleScreens;
    Runtime::Ref<Common::RewardingPopup> rewards;
    Runtime::Ref<Advertising::AdvertisingBehaviour> advertisements;
};

}  // namespace Korvath::GUI
