#pragma once

namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::GUI {

class MainMenu;

// What many screens ask for.
MainMenu& menu();
Model::UserProfile& player();
Resources::ResourceManager& resources();

}  // namespace Korvath::GUI
