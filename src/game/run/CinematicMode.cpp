#include "game/run/CinematicMode.h"

#include "data/Enums.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/SceneLoader.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/system/Input.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Config::Chapter {

static const Runtime::Registered<Runtime::Component(), CinematicModeSettings> registered;
static const Runtime::Registered<Runtime::Component(), CinematicAbilitiySettings> registeredAbilities;

void CinematicModeSettings::describe(Runtime::Fields& fields) {
    fields.value("enabled", enabled);
    fields.value("abilitiesOnStart", abilitiesOnStart);
    fields.value("setMaxLevel", setMaxLevel);
    fields.value("experimentalCamera", experimentalCamera);
}

void CinematicAbilitiySettings::describe(Runtime::Fields& fields) {
    fields.value("abilities", abilities);
    fields.value("key", key);
}

void CinematicAbilitiySettings::onFrame() {
    if (abilities.empty() || !Runtime::Input::keyDown(key)) return;
    auto& controller = *GameRegister::Get<Player::AdventureAbilitiesController>();
    for (const auto ability : abilities) controller.OnAbilitySelected(ability, true);
}

}  // namespace Korvath::Game::Config::Chapter

namespace Korvath::Game::Scene {

void CinematicModeController::Init(Settings* sceneSettings) {
    settings = sceneSettings;
    enabled = settings && settings->enabled;
    loaded.end();
    if (enabled)
        loaded = GameRegister::Get<Korvath::Scene::SceneLoader>()->OnLoadFinished.connect([this] { OnSceneLoaded(); });
}

void CinematicModeController::OnSceneLoaded() {
    loaded.end();
    if (!settings) return;
    auto& levels = *GameRegister::Get<Player::AdventureLevelUpController>();
    levels.GiveAbilitiesForCinematic(settings->abilitiesOnStart);
    if (settings->setMaxLevel) levels.SetMaxLevel();
}

}  // namespace Korvath::Game::Scene
