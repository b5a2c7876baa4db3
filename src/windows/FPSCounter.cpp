/*
 * Counts frames and their time, and writes the rounded rate once at least half a second has
 * passed.
 */
#include "windows/FPSCounter.h"

#include <cmath>
#include <string>

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"

namespace Quorvane::Gui {

constexpr float PERIOD = 0.5f;

void FPSCounter::onEnabled() { text = object().get<Runtime::Text>(); }

void FPSCounter::onFrame() {
    ++frames;
    passed += Runtime::Time::unscaledDelta();
    if (passed < PERIOD) return;
    // Divides by the time that really passed, as the last frame overshoots the period: 31 frames
    // in 0.51 seconds give 61.
    if (text) text->setText(std::to_string(std::lround(static_cast<float>(frames) / passed)));
    frames = 0;
    passed = 0;
}

}  // namespace Quorvane::Gui

template struct Runtime::Registered<Quorvane::Gui::FPSCounter>;
