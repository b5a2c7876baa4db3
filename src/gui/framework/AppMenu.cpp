#include "gui/framework/AppMenu.h"

#include "gui/menu/MainMenu.h"

namespace Korvath::GUI {

Scene::SceneMenu* AppMenu::sceneMenu() const { return mainMenu ? mainMenu->sceneMenu.get() : nullptr; }

}  // namespace Korvath::GUI
