#include "scene/controls/CameraFit.h"

#include <algorithm>
#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Scene {

namespace {

constexpr float LEAST_HEIGHT = 1.5f;  // of the width: a wide window shows land beside the arena, not less of it
constexpr float UNITS = 100;

}  // namespace

void CameraFit::onEnabled() {
    camera = object().get<Runtime::Camera>();
    if (!camera) camera = Runtime::Camera::main();
    resized = Runtime::Screen::resized().connect({this, &CameraFit::ChangedCameraSize});
}

void CameraFit::ChangedCameraSize() {
    const Runtime::Vector2 screen = camera->pixels();
    const float shape = std::max(screen.y / screen.x, LEAST_HEIGHT);
    camera->orthographicSize = shape * static_cast<float>(Settings::GameSettings::GUI_SCREEN_WIDTH) * 0.5f / UNITS;
    const float designed = static_cast<float>(Settings::GameSettings::GUI_SCREEN_HEIGHT) * 0.5f / UNITS;
    LiftView(std::max(designed - camera->orthographicSize, 0.0f));
}

// Only its height changes, the other axes belong to who follows the hero.
void CameraFit::LiftView(float distance) {
    Runtime::SceneObject& eye = camera->object();
    const float rise = (eye.rotation() * Runtime::Vector3::UP).y;
    if (rise <= 0) return;
    eye.setPosition(eye.position() + Runtime::Vector3::UP * ((distance - std::exchange(lifted, distance)) / rise));
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::CameraFit>;
