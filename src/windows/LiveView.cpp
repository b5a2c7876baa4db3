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
    if (stage) stage->setActive(false);
}

void LiveView::onFrame() { stage->setActive(IsOnScreen()); }

void LiveView::onLaidOut() {
    const auto place = Runtime::findRectangle(object())->pixels();
    const int width = static_cast<int>(std::ceil(place.width)), height = static_cast<int>(std::ceil(place.height));
    if (width < 1 || height < 1) return;
    object().get<Runtime::Image>()->setPicture(&Runtime::Picture::live(stage->name(), width, height));
    camera->picture = stage->name();
}

bool LiveView::IsOnScreen() const {
    const auto place = Runtime::findRectangle(object())->pixels();
    return place.x < static_cast<float>(Runtime::Screen::width()) && place.x + place.width > 0 &&
           place.y < static_cast<float>(Runtime::Screen::height()) && place.y + place.height > 0;
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::LiveView>;
