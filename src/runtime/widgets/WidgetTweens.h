#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/motion/Tween.h"

// Changes over time of what widgets have; the others are in Tween.h. Place and size belong to the object, so killTweens
// of the object ends them; the rest belongs to the component.
namespace Runtime {

class CanvasGroup;
class Graphic;
class Image;
class Rectangle;
class ScrollArea;

Tween moveAnchoredAxis(Rectangle& rectangle, int axis, float to, float seconds);
Tween resizeTo(Rectangle& rectangle, Vector2 sizeDelta, float seconds, bool wholeUnits = false);
Tween colorTo(Graphic& graphic, Color to, float seconds);
Tween fadeTo(Graphic& graphic, float alpha, float seconds);
Tween fadeTo(CanvasGroup& group, float alpha, float seconds);
Tween fillTo(Image& image, float fill, float seconds);
Tween scrollTo(ScrollArea& area, Vector2 position, float seconds);

}  // namespace Runtime
