#include "scene/controls/CameraFit.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Scene {

static const Runtime::Registered<Runtime::Component(), CameraFit> registered;

namespace {

constexpr float LEAST_HEIGHT = 4.0f / 3;  // of the width: a wide window shows land beside the arena, not less of it
constexpr float UNITS = 100;

}  // namespace

void CameraFit::onEnabled() {
    camera = object().get<Runtime::Camera>();
    if (!camera) camera = Runtime::Camera::main();
}

void CameraFit::ChangedCameraSize() {
    const Runtime::Vector2 screen = camera->pixels();
    const float shape = std::max(screen.y / screen.x, LEAST_HEIGHT);
    camera->orthographicSize = shape * static_cast<float>(Settings::GameSettings::GUI_SCREEN_WIDTH) * 0.5f / UNITS;
}

}  // namespace Korvath::GUI::Scene
