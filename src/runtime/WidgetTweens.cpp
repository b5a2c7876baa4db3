/*
 * Builds tweens for widgets from a pair of calls, one that reads the present value and one that
 * writes the next. Nothing moves until the returned tween is played or put into a series, and the
 * start value is read only then, after any delay. Rectangle tweens name the scene object as their
 * target, the others the component itself, which matters for killTweens.
 */
#include "runtime/WidgetTweens.h"

#include <cmath>

#include "runtime/Canvas.h"
#include "runtime/Graphic.h"
#include "runtime/Rectangle.h"
#include "runtime/ScrollArea.h"

namespace Runtime {

Tween moveAnchored(Rectangle& rectangle, Vector2 to, float seconds) {
    return tweenTo(
        rectangle.object(), to, seconds, [&rectangle] { return rectangle.anchoredPosition(); },
        [&rectangle](Vector2 position) { rectangle.setAnchoredPosition(position); });
}

Tween moveAnchoredAxis(Rectangle& rectangle, int axis, float to, float seconds) {
    return tweenTo(
        rectangle.object(), to, seconds, [&rectangle, axis] { return rectangle.anchoredPosition()[axis]; },
        [&rectangle, axis](float value) {
            // Reads the position anew at each step and replaces one coordinate, so tweens of both
            // axes can run together. From (10, 40), axis 0 to 30 gives (20, 40) at half progress.
            Vector2 position = rectangle.anchoredPosition();
            position[axis] = value;
            rectangle.setAnchoredPosition(position);
        });
}

Tween resizeTo(Rectangle& rectangle, Vector2 sizeDelta, float seconds, bool wholeUnits) {
    return tweenTo(
        rectangle.object(), sizeDelta, seconds, [&rectangle] { return rectangle.sizeDelta(); },
        [&rectangle, wholeUnits](Vector2 size) {
            // Rounds what is written, the end included: a target width of 50.4 ends at 50, and
            // 102.5 on the way becomes 103.
            rectangle.setSizeDelta(wholeUnits ? Vector2{std::round(size.x), std::round(size.y)} : size);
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

// Takes the area's normalised position, so {0, 1} ends at the top left.
Tween scrollTo(ScrollArea& area, Vector2 position, float seconds) {
    return tweenTo(
        area, position, seconds, [&area] { return area.position(); },
        [&area](Vector2 value) { area.setPosition(value); });
}

}  // namespace Runtime
