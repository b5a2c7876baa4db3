/*
 * Sets both horizontal anchors of a widget to one of two places, at creation and again whenever
 * the screen is resized.
 */
#include "windows/WideAnchor.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Common {

void WideAnchor::describe(Runtime::Fields& fields) { fields.value("across", across); }

void WideAnchor::onCreated() {
    // Read before FitScreen overwrites it; afterwards the scene's own value would be lost in a
    // wide window.
    usual = Runtime::rectangle(*this).anchorLow().x;
    FitScreen();
    Runtime::Screen::resized().add({this, &WideAnchor::FitScreen});
}

void WideAnchor::FitScreen() {
    constexpr float WIDE = 0.6f;  // of the height
    // A screen 1000 high counts as wide from 601 on.
    const bool wide =
        static_cast<float>(Runtime::Screen::width()) > WIDE * static_cast<float>(Runtime::Screen::height());
    const float x = wide ? across : usual;
    Runtime::Rectangle& own = Runtime::rectangle(*this);
    own.setAnchors({x, own.anchorLow().y}, {x, own.anchorHigh().y});
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::WideAnchor>;
