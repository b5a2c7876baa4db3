/*
 * Reads the parts through mainMenu on every call and keeps no copy, so the answer follows the menu
 * that is set at that moment.
 */
#include "gui/framework/AppMenu.h"

#include "gui/menu/MainMenu.h"

namespace Korvath::GUI {

Scene::SceneMenu* AppMenu::sceneMenu() const { return mainMenu ? mainMenu->sceneMenu.get() : nullptr; }

Common::RewardingPopup* AppMenu::rewardingPopup() const { return mainMenu ? mainMenu->rewardingPopup.get() : nullptr; }

Advertising::AdvertisingBehaviour* AppMenu::advertising() const {
    return mainMenu ? mainMenu->advertising.get() : nullptr;
}

}  // namespace Korvath::GUI
