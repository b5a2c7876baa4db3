/*
 * Builds tweens for properties of widgets by giving tweenTo() an owner, a goal, a duration and two
 * lambdas, one that reads the property and one that writes it. The lambdas hold references, so the
 * owner has to exist whenever they are called.
 */
#include "runtime/widgets/WidgetTweens.h"

#include <cmath>

#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/ScrollArea.h"

namespace Runtime {

// Place and size belong to the object, so these ask for its rectangle each time.
Tween moveAnchoredAxis(Rectangle& place, int axis, float to, float seconds) {
    SceneObject& object = place.object();
    return tweenTo(
        object, to, seconds, [&object, axis] { return rectangle(object).anchoredPosition()[axis]; },
        [&object, axis](float value) {
            // The whole position is read again at each step and only one axis replaced, so that a
            // tween of the other axis can run at the same time without being undone.
            Vector2 position = rectangle(object).anchoredPosition();
            position[axis] = value;
            rectangle(object).setAnchoredPosition(position);
        });
}

Tween resizeTo(Rectangle& place, Vector2 sizeDelta, float seconds, bool wholeUnits) {
    SceneObject& object = place.object();
    return tweenTo(
        object, sizeDelta, seconds, [&object] { return rectangle(object).sizeDelta(); },
        [&object, wholeUnits](Vector2 size) {
            // Rounds what is written, not the goal: a step of 100.4 is set as 100, one of 100.5 as
            // 101.
            rectangle(object).setSizeDelta(wholeUnits ? Vector2{std::round(size.x), std::round(size.y)} : size);
        });
}

Tween colorTo(Graphic& graphic, Color to, float seconds) {
    return tweenTo(
        graphic, to, seconds, [&graphic] { return graphic.color(); },
        [&graphic](Color color) { graphic.setColor(color); });
}

Tween fadeTo(Graphic& graphic, float alpha, float seconds) {
    return tweenTo(
        graphic, alpha, seconds, [&graphic] { return graphic.alpha(); },
        [&graphic](float value) { graphic.setAlpha(value); });
}

Tween fadeTo(CanvasGroup& group, float alpha, float seconds) {
    return tweenTo(
        group, alpha, seconds, [&group] { return group.alpha(); }, [&group](float value) { group.setAlpha(value); });
}

Tween fillTo(Image& image, float fill, float seconds) {
    return tweenTo(
        image, fill, seconds, [&image] { return image.fill(); }, [&image](float value) { image.setFill(value); });
}

// The steps go through leadTo(), which ScrollArea keeps for movements led from outside, and not
// through setPosition().
Tween scrollTo(ScrollArea& area, Vector2 position, float seconds) {
    return tweenTo(
        area, position, seconds, [&area] { return area.position(); }, [&area](Vector2 value) { area.leadTo(value); });
}

}  // namespace Runtime
