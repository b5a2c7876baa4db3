/*
 * Draws hit points as a bar whose width is their share of the maximum, with a second image that
 * shrinks after it. Init sets the values and Change moves them, while Reset redraws the full width
 * and leaves the values as they are.
 */
#include "scene/HealthBar.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::GUI::Scene {

using Runtime::Image;
using Runtime::Vector2;

static Vector2 withWidth(const Image& image, float width) { return {width, image.rectangle().sizeDelta().y}; }

void HealthBar::describe(Runtime::Fields& fields) {
    fields.ref("progressbar", progressbar);
    fields.ref("tweenProgress", tweenProgress);
    fields.optional("hpText", hpText);
    fields.value("internalProgressWidth", internalProgressWidth);
}

void HealthBar::onStarted() {
    if (auto* canvas = object().get<Runtime::Canvas>()) canvas->setCamera(Runtime::Camera::main());
}

void HealthBar::Init(int32_t maxHp, int32_t curHp) {
    // Starts from full and takes off what is missing in one instant change: 30 of 100 hp become a
    // change of -70.
    maxValue = curValue = maxHp;
    ShowText();
    if (curHp != maxHp) Change(curHp - maxHp, true);
}

void HealthBar::Change(int32_t delta, bool instant) {
    curValue = std::max(curValue + delta, 0);
    // With 50 of 200 hp the share is 0.25, which makes 42.5 of the default width of 170. Hp above
    // the maximum still draw a full bar, not a longer one.
    const float share = std::min(1.0f, static_cast<float>(curValue) / static_cast<float>(maxValue));
    const Vector2 size = withWidth(*progressbar, share * internalProgressWidth);
    progressbar->rectangle().setSizeDelta(size);
    // A tween that is still running would go on pulling the second image to its old size.
    if (following) following->kill();
    if (instant)
        tweenProgress->rectangle().setSizeDelta(size);
    else
        following = resizeTo(tweenProgress->rectangle(), size, 1).play();
    ShowText();
}

void HealthBar::Reset() {
    if (following) following->kill();
    for (const auto& image : {progressbar, tweenProgress})
        image->rectangle().setSizeDelta(withWidth(*image, internalProgressWidth));
}

void HealthBar::ShowText() {
    if (hpText) hpText->setText(std::to_string(curValue));
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::HealthBar>;
