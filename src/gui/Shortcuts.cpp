/*
 * Looks up shared objects in GameRegister on each call and dereferences them unchecked, so they
 * must be registered before anyone calls these.
 */
#include "gui/Shortcuts.h"

#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/menu/MainMenu.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI {

MainMenu& menu() { return *GameRegister::Get<AppMenu>()->mainMenu; }
Model::UserProfile& player() { return *GameRegister::Get<Model::UserProfile>(); }
Resources::ResourceManager& resources() { return *GameRegister::Get<Resources::ResourceManager>(); }

}  // namespace Korvath::GUI
