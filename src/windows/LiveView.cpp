/*
 * Joins a stage, its camera and the image on this object through a live picture that bears the
 * stage's name. onLaidOut makes the picture in the image's size in pixels and directs the camera
 * to it; onFrame keeps the stage active only while the image is on the screen.
 */
#include "windows/LiveView.h"

#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Common {

void LiveView::describe(Runtime::Fields& fields) {
    fields.ref("stage", stage);
    fields.ref("camera", camera);
}

void LiveView::onDisabled() {
    LiveWidget::onDisabled();
    // No onFrame follows while this is disabled, so the stage would stay awake.
    if (stage) stage->setActive(false);
}

void LiveView::onFrame() { stage->setActive(IsOnScreen(object())); }

void LiveView::onLaidOut() {
    const auto place = Runtime::findRectangle(object())->pixels();
    const int width = static_cast<int>(std::round(place.width)), height = static_cast<int>(std::round(place.height));
    // An image without a size gets no new picture.
    if (width < 1 || height < 1) return;
    object().get<Runtime::Image>()->setPicture(&Runtime::Picture::live(stage->name(), width, height));
    camera->picture = stage->name();
}

bool LiveView::IsOnScreen(const Runtime::SceneObject& object) {
    constexpr float HALF = 0.5f;  // a picture colours a pixel whose middle it reaches; positions are off by a hair
    const auto place = Runtime::findRectangle(object)->pixels();
    // On a screen 1080 wide, an image that starts at 1079.4 counts as visible, one at 1079.6
    // doesn't.
    return place.x < static_cast<float>(Runtime::Screen::width()) - HALF && place.x + place.width > HALF &&
           place.y < static_cast<float>(Runtime::Screen::height()) - HALF && place.y + place.height > HALF;
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::LiveView>;
