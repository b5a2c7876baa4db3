/*
 * Prepares a run for recording once its scene has loaded, and hands out abilities at a key press.
 * Init keeps the scene's settings and subscribes to the loader's finish signal if they are
 * enabled; the handler then gives abilities, raises the level and swaps the camera, each as the
 * settings say. The key component works on its own every frame and doesn't ask the controller.
 */
#include "game/run/CinematicMode.h"

#include "data/Enums.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/SceneLoader.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/CameraRig.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Input.h"
#include "scene/controls/CameraFit.h"
#include "scene/controls/PlayerCamera.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Config::Chapter {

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
    // Init comes at each run's start. A subscription left over from a run that never finished
    // loading has to go, or it would prepare this one.
    loaded.end();
    if (enabled)
        loaded = GameRegister::Get<Korvath::Scene::SceneLoader>()->OnLoadFinished.connect([this] { OnSceneLoaded(); });
}

void CinematicModeController::OnSceneLoaded() {
    // One run is prepared once; still subscribed, a later load would give the abilities again.
    loaded.end();
    if (!settings) return;
    auto& levels = *GameRegister::Get<Player::AdventureLevelUpController>();
    levels.GiveAbilitiesForCinematic(settings->abilitiesOnStart);
    if (settings->setMaxLevel) levels.SetMaxLevel();
    if (settings->experimentalCamera) ActivateExperimentalCamera();
}

void CinematicModeController::ActivateExperimentalCamera() {
    constexpr Runtime::Vector2 BEHIND{0, -11};
    auto* main = Runtime::Camera::main();
    const auto& hero = GameRegister::Get<GameContext>()->playerObject;
    // Checked before anything is switched off, so that a missing hero or camera leaves the usual
    // camera as it was.
    if (!main || !hero) return;
    auto& camera = main->object();
    // The fit and the follower go to rest first, so that the rig alone steers the camera.
    if (auto* fit = camera.get<GUI::Scene::CameraFit>()) fit->setEnabled(false);
    if (auto* follower = camera.get<Controls::PlayerCamera>()) follower->setEnabled(false);
    camera.add<Runtime::CameraRig>().addTarget(*hero, {1, 1}, BEHIND);
}

}  // namespace Korvath::Game::Scene

template struct Runtime::Registered<Korvath::Game::Config::Chapter::CinematicModeSettings>;
template struct Runtime::Registered<Korvath::Game::Config::Chapter::CinematicAbilitiySettings>;
