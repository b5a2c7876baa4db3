/*
 * Enlarges an object once at its start when the screen's height is smaller, relative to its width,
 * than the design's.
 */
#include "windows/ScaleByResolution.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameSettings.h"

void ScaleByResolution::onStarted() {
    using Korvath::Settings::GameSettings;
    const auto ratio = [](int height, int width) { return static_cast<float>(height) / static_cast<float>(width); };
    const float screen = ratio(Runtime::Screen::height(), Runtime::Screen::width());
    const float design = ratio(GameSettings::GUI_SCREEN_HEIGHT, GameSettings::GUI_SCREEN_WIDTH);
    if (screen >= design) return;
    const Runtime::Vector3 scale = object().localScale();
    // With a design ratio of 2 and a screen ratio of 1.6, x and y grow by 1.25. Depth stays
    // unchanged.
    object().setLocalScale({scale.x * design / screen, scale.y * design / screen, scale.z});
}

template struct Runtime::Registered<ScaleByResolution>;
