/*
 * Measures where a widget lies, compares that corner with the safe area and shifts the widget by
 * the inset it falls into. onCreated stores the starting position before the first call, because
 * ApplySafeArea goes back to it each time. Depending on SafeStretchSize, the result goes into the
 * position or into the anchored position and size.
 */
#include "common/SafeAreaPosition.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Rectangle.h"

namespace Quorvane::Utils {

void SafeAreaPosition::describe(Runtime::Fields& fields) {
    fields.value("SafeStretchSize", SafeStretchSize);
    fields.value("CorrectPosByStretchSize", CorrectPosByStretchSize);
}

void SafeAreaPosition::onCreated() {
    basePosition = object().position();
    ApplySafeArea(Runtime::Screen::safeArea());
}

Runtime::Box2 SafeAreaPosition::RectToScreenSpace(const Runtime::Rectangle& rectangle) const {
    // With either flag the corner is 0, 0, so it is a left or top inset that takes effect.
    if (CorrectPosByStretchSize || SafeStretchSize) return {0, 0, rectangle.width(), rectangle.height()};
    const Runtime::Vector3 place = rectangle.object().position();
    const Runtime::Vector3 scale = rectangle.object().worldScale();
    const Runtime::Vector2 anchored = rectangle.anchoredPosition();
    // Scene y grows upwards and the result's y downwards, hence the subtraction from the screen's
    // height.
    return {place.x + anchored.x, Runtime::Screen::height() - place.y - anchored.y, rectangle.width() * scale.x,
            rectangle.height() * scale.y};
}

void SafeAreaPosition::ApplySafeArea(const Runtime::Box2& safeArea) {
    Runtime::Rectangle& rectangle = Runtime::rectangle(*this);
    // Measuring has to begin at the stored place, or a second call would measure the widget where
    // the first had moved it.
    object().setPosition(basePosition);
    const Runtime::Box2 place = RectToScreenSpace(rectangle);

    Runtime::Vector2 move, anchor, cut;
    if (place.x < safeArea.x) {
        move.x = anchor.x = safeArea.x;
    } else if (place.x > safeArea.x + safeArea.width) {
        move.x = cut.x = safeArea.x + safeArea.width - Runtime::Screen::width();
    }
    // On a screen 1000 high with a safe area from 50 to 950, a corner at 20 gives 50 and one at
    // 960 gives 950 - 1000 = -50. The sign is turned below, so the first moves down and the second
    // up.
    if (place.y < safeArea.y) {
        move.y = cut.y = safeArea.y;
    } else if (place.y > safeArea.y + safeArea.height) {
        move.y = anchor.y = safeArea.y + safeArea.height - Runtime::Screen::height();
    }

    if (!SafeStretchSize) {
        object().setPosition(basePosition + Runtime::Vector3{move.x, -move.y, 0});
        return;
    }
    const Runtime::Vector2 size = rectangle.size();
    rectangle.setAnchoredPosition(rectangle.anchoredPosition() + Runtime::Vector2{anchor.x, -anchor.y});
    rectangle.setSizeDelta(size - cut);
}

}  // namespace Quorvane::Utils

template struct Runtime::Registered<Quorvane::Utils::SafeAreaPosition>;
