/*
 * Holds three complete sets of drawing settings and puts one in force by name. ApplyGraphicsPreset
 * overwrites the current Quality as a whole, then tells the projected shadow on the main camera's
 * object, if there is one.
 */
#include "gui/menu/GraphicsPresets.h"

#include "gui/menu/SettingsMenu.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/SceneObject.h"
#include "scene/visuals/ProjectedShadow.h"

namespace Korvath::GUI::Main {

using Runtime::Quality;

namespace {

constexpr Quality HIGH{
    .targetFrameRate = 60,
    .pixelLights = 4,
    .masterTextureLimit = 0,
    .anisotropicFiltering = Quality::Filtering::Forced,
    .antiAliasing = 0,
    .softParticles = true,
    .realtimeReflectionProbes = true,
    .billboardsFaceCameraPosition = true,
    .shadowmask = Quality::Shadowmask::DistanceShadowmask,
    .shadows = Quality::Shadows::HardAndSoft,
    .shadowResolution = Quality::Resolution::High,
    .shadowMapSize = 1024,
    .shadowDistance = 150,
    .shadowCascades = 4,
    .skinWeights = 2,
    .verticalSync = 1,
    .lodBias = 2,
    .particleRaycastBudget = 4096,
};
// Fields not named here, such as shadowCascades, take the defaults of Quality and not the values
// of HIGH. The same goes for LOW.
constexpr Quality MEDIUM{
    .targetFrameRate = 60,
    .pixelLights = 1,
    .masterTextureLimit = 0,
    .anisotropicFiltering = Quality::Filtering::On,
    .shadows = Quality::Shadows::Hard,
    .shadowMapSize = 512,
    .shadowDistance = 20,
    .skinWeights = 2,
    .verticalSync = 1,
    .lodBias = 0.7f,
    .particleRaycastBudget = 64,
};
constexpr Quality LOW{
    .targetFrameRate = 30,
    .pixelLights = 0,
    .masterTextureLimit = 1,
    .anisotropicFiltering = Quality::Filtering::Off,
    .shadows = Quality::Shadows::Off,
    .shadowMapSize = 256,
    .shadowDistance = 15,
    .skinWeights = 2,
    .verticalSync = 2,
    .lodBias = 0.3f,
    .particleRaycastBudget = 4,
};

}  // namespace

void ApplyGraphicsPreset(std::string_view name) {
    // Any name other than the high and low ones gives MEDIUM, an unknown or empty one too. Since
    // the whole object is replaced, nothing is left of the preset before: after HIGH, LOW doesn't
    // keep the 4 cascades.
    Quality::current() = name == SettingsMenu::GRAPHIC_HIGH ? HIGH : name == SettingsMenu::GRAPHIC_LOW ? LOW : MEDIUM;
    const auto* camera = Runtime::Camera::main();
    // Comes after the assignment, so that the shadow finds the new preset. A scene without a main
    // camera or without this shadow is passed over.
    if (auto* shadow = camera ? camera->object().get<ProjectedShadow>() : nullptr) shadow->TakeSizeOfPreset();
}

}  // namespace Korvath::GUI::Main
