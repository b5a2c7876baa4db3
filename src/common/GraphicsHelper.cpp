/*
 * Changes places, sizes, alpha and texts of scene objects and widgets, testing the target first so
 * that callers need not. Setters for one axis read the whole vector, replace one part and write it
 * back. SetTextPunch and TweenAlpha also start tweens, whose callbacks run later and go through
 * the same checked helpers.
 */
#include "common/GraphicsHelper.h"

#include <string>

#include "runtime/motion/Tween.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Quorvane::Utils::GraphicsHelper {

namespace {

using Runtime::Vector2;

// The vector is a copy, so the caller's stays as it was; axis 0, 1 and 2 stand for x, y and z.
Vector3 with(Vector3 vector, int axis, float value) {
    vector[axis] = value;
    return vector;
}

// Position (1, 2, 3) with axis 1 and value 5 becomes (1, 5, 3).
void setLocalAxis(Target object, int axis, float value) {
    if (object) object->setLocalPosition(with(object->localPosition(), axis, value));
}

void setWorldAxis(Target object, int axis, float value) {
    if (object) object->setPosition(with(object->position(), axis, value));
}

void setScaleAxis(Target object, int axis, float value) {
    if (object) object->setLocalScale(with(object->localScale(), axis, value));
}

}  // namespace

void SetLocalPosition(Target object, Vector3 position) {
    if (object) object->setLocalPosition(position);
}
void SetLocalPositionX(Target object, float value) { setLocalAxis(object, 0, value); }
void SetLocalPositionY(Target object, float value) { setLocalAxis(object, 1, value); }
void SetLocalPositionZ(Target object, float value) { setLocalAxis(object, 2, value); }
void AddLocalPosition(Target object, Vector3 offset) {
    if (object) object->setLocalPosition(object->localPosition() + offset);
}
void AddLocalPositionX(Target object, float offset) { AddLocalPosition(object, {offset, 0, 0}); }
void AddLocalPositionY(Target object, float offset) { AddLocalPosition(object, {0, offset, 0}); }
void AddLocalPositionZ(Target object, float offset) { AddLocalPosition(object, {0, 0, offset}); }

void SetPosition(Target object, Vector3 position) {
    if (object) object->setPosition(position);
}
void SetPositionX(Target object, float value) { setWorldAxis(object, 0, value); }
void SetPositionY(Target object, float value) { setWorldAxis(object, 1, value); }
void SetPositionZ(Target object, float value) { setWorldAxis(object, 2, value); }
void AddPosition(Target object, Vector3 offset) {
    if (object) object->setPosition(object->position() + offset);
}

void SetLocalRotation(Target object, Vector3 angles) { SetLocalRotation(object, Rotation::euler(angles)); }
void SetLocalRotation(Target object, Rotation rotation) {
    if (object) object->setLocalRotation(rotation);
}
// Adds angle by angle, then turns the sum into a rotation: (0, 90, 0) and (0, 30, 0) give (0, 120,
// 0). In general that differs from applying one rotation after the other.
void AddLocalRotation(Target object, Vector3 angles) {
    if (object) SetLocalRotation(object, object->localAngles() + angles);
}
void SetLocalEulerRotation(Target object, Vector3 angles) {
    if (object) object->setLocalAngles(angles);
}
void SetRotation(Target object, Vector3 angles) { SetRotation(object, Rotation::euler(angles)); }
void SetRotation(Target object, Rotation rotation) {
    if (object) object->setRotation(rotation);
}

void SetLocalScale(Target object, Vector3 scale) {
    if (object) object->setLocalScale(scale);
}
void SetLocalScaleX(Target object, float value) { setScaleAxis(object, 0, value); }
void SetLocalScaleY(Target object, float value) { setScaleAxis(object, 1, value); }
void SetLocalScaleZ(Target object, float value) { setScaleAxis(object, 2, value); }
void AddLocalScale(Target object, Vector3 factors) {
    // Scale (2, 3, 4) with factors (2, 2, 2) becomes (4, 4, 4): the old y and z are lost.
    if (object) object->setLocalScale(object->localScale().x * factors);
}

void SetUILocalPosition(RectTarget rectangle, Vector3 position) {
    // The position belongs to the object that carries the rectangle, not to the rectangle.
    if (rectangle) rectangle->object().setLocalPosition(position);
}
void SetSizeDelta(RectTarget rectangle, float x, float y) {
    if (rectangle) rectangle->setSizeDelta({x, y});
}
void SetSizeDeltaX(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setSizeDelta({value, rectangle->sizeDelta().y});
}
void SetSizeDeltaY(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setSizeDelta({rectangle->sizeDelta().x, value});
}
void AddSizeDeltaX(RectTarget rectangle, float offset) {
    if (rectangle) rectangle->setSizeDelta(rectangle->sizeDelta() + Vector2{offset, 0});
}
void AddSizeDeltaY(RectTarget rectangle, float offset) {
    if (rectangle) rectangle->setSizeDelta(rectangle->sizeDelta() + Vector2{0, offset});
}
void SetSideOffsets(RectTarget rectangle, float top, float bottom, float left, float right) {
    if (!rectangle) return;
    // The maximum corner holds right and top, the minimum corner left and bottom; the values go in
    // with their signs unchanged.
    rectangle->setOffsetMax({right, top});
    rectangle->setOffsetMin({left, bottom});
}
void SetSideOffsetLeft(RectTarget rectangle, float value) {
    // Left shares a vector with bottom, so that part is read back and kept.
    if (rectangle) rectangle->setOffsetMin({value, rectangle->offsetMin().y});
}
void SetSideOffsetBottom(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setOffsetMin({rectangle->offsetMin().x, value});
}
void SetSideOffsetRight(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setOffsetMax({value, rectangle->offsetMax().y});
}
void SetSideOffsetTop(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setOffsetMax({rectangle->offsetMax().x, value});
}
void SetAnchoredPosition(RectTarget rectangle, float x, float y) {
    if (rectangle) rectangle->setAnchoredPosition({x, y});
}
void SetAnchoredPositionX(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setAnchoredPosition({value, rectangle->anchoredPosition().y});
}
void SetAnchoredPositionY(RectTarget rectangle, float value) {
    if (rectangle) rectangle->setAnchoredPosition({rectangle->anchoredPosition().x, value});
}

void SetAlpha(GraphicTarget graphic, float alpha) {
    if (graphic) graphic->setAlpha(alpha);
}
void SetAlphaForAll(GraphicTarget graphic, float alpha) {
    if (!graphic) return;
    graphic->setAlpha(alpha);
    // Children of children keep their alpha, and a child whose graphic reference is empty is
    // skipped by SetAlpha.
    for (const Runtime::SceneObject* child : graphic->object().children()) {
        SetAlpha(child->get<Runtime::Graphic>(), alpha);
    }
}
void SetEnabled(GraphicTarget graphic, bool enable) {
    if (graphic) graphic->setEnabled(enable);
}
void SetParentActive(Runtime::Ref<Runtime::Component> component, bool active) {
    if (!component) return;
    // An object without a parent is left as it is.
    if (Runtime::SceneObject* parent = component->object().parent()) parent->setActive(active);
}
void SetSprite(Runtime::Ref<Runtime::Image> image, const Runtime::Picture* sprite) {
    // Only the image is tested; a null sprite is passed on.
    if (image) image->setPicture(sprite);
}
void SetText(Runtime::Ref<Runtime::Text> label, std::string_view text, bool localize) {
    if (label) label->setText(localize ? Runtime::Localisation::translate(text) : std::string(text));
}

void SetTextPunch(Runtime::Ref<Runtime::Text> label, std::string_view text, float delay) {
    if (!label) return;
    Runtime::SceneObject& object = label->object();
    // Old tweens on the object go first, before the new punch is made, so two punches do not pull
    // at one scale.
    Runtime::killTweens(object, true);
    // The text is copied into the callback because the caller's view may be gone after the delay;
    // SetText tests the label again by then.
    Runtime::punchScale(object, {0.15f, 0.15f, 0.15f}, 0.1f, {.vibrato = 5, .elasticity = 0.5f})
        .delay(delay)
        .onStart([label, text = std::string(text)] { SetText(label, text); })
        .play();
}

void TweenAlpha(GraphicTarget graphic, float start, float finish, float duration, float delay, bool disableAndRestore) {
    if (!graphic) return;
    // Read before setAlpha changes it, as its alpha may be the starting point.
    const Runtime::Color color = graphic->color();
    // With start 0 and a present alpha of 0.8 the fade begins at 0.8; a negative start does the
    // same.
    const float first = start > 0 ? start : color.a;
    // Set at once, so the graphic has its first alpha during the delay too.
    graphic->setAlpha(first);
    const auto end = [graphic, first, disableAndRestore] {
        if (!disableAndRestore) return;
        // Switched off before the alpha returns, so the restored graphic does not flash up.
        SetEnabled(graphic, false);
        SetAlpha(graphic, first);
    };
    Runtime::colorTo(*graphic, color.withAlpha(finish), duration).delay(delay).onComplete(end).play();
}

}  // namespace Quorvane::Utils::GraphicsHelper
