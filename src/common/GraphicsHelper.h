#pragma once

#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

// One-line changes of places, widgets and texts. A missing target changes nothing.
namespace Quorvane::Utils::GraphicsHelper {

using Target = Runtime::Ref<Runtime::SceneObject>;
using RectTarget = Runtime::Ref<Runtime::Rectangle>;
using GraphicTarget = Runtime::Ref<Runtime::Graphic>;
using Runtime::Rotation;
using Runtime::Vector3;

inline constexpr float NORMAL_ALPHA = 1;
inline constexpr float HALF_ALPHA = 0.5f;

void SetLocalPosition(Target object, Vector3 position);
void SetLocalPositionX(Target object, float value);
void SetLocalPositionY(Target object, float value);
void SetLocalPositionZ(Target object, float value);
void AddLocalPosition(Target object, Vector3 offset);
void AddLocalPositionX(Target object, float offset);
void AddLocalPositionY(Target object, float offset);
void AddLocalPositionZ(Target object, float offset);

void SetPosition(Target object, Vector3 position);
void SetPositionX(Target object, float value);
void SetPositionY(Target object, float value);
void SetPositionZ(Target object, float value);
void AddPosition(Target object, Vector3 offset);

void SetLocalRotation(Target object, Vector3 angles);
void SetLocalRotation(Target object, Rotation rotation);
void AddLocalRotation(Target object, Vector3 angles);
void SetLocalEulerRotation(Target object, Vector3 angles);
void SetRotation(Target object, Vector3 angles);
void SetRotation(Target object, Rotation rotation);

void SetLocalScale(Target object, Vector3 scale);
void SetLocalScaleX(Target object, float value);
void SetLocalScaleY(Target object, float value);
void SetLocalScaleZ(Target object, float value);
// Multiplies the present x scale by each factor: the result is uniform when the factors are.
void AddLocalScale(Target object, Vector3 factors);

void SetUILocalPosition(RectTarget rectangle, Vector3 position);
void SetSizeDelta(RectTarget rectangle, float x, float y);
void SetSizeDeltaX(RectTarget rectangle, float value);
void SetSizeDeltaY(RectTarget rectangle, float value);
void AddSizeDeltaX(RectTarget rectangle, float offset);
void AddSizeDeltaY(RectTarget rectangle, float offset);
void SetSideOffsets(RectTarget rectangle, float top, float bottom, float left, float right);
void SetSideOffsetLeft(RectTarget rectangle, float value);
void SetSideOffsetBottom(RectTarget rectangle, float value);
void SetSideOffsetRight(RectTarget rectangle, float value);
void SetSideOffsetTop(RectTarget rectangle, float value);
void SetAnchoredPosition(RectTarget rectangle, float x, float y);
void SetAnchoredPositionX(RectTarget rectangle, float value);
void SetAnchoredPositionY(RectTarget rectangle, float value);

void SetAlpha(GraphicTarget graphic, float alpha);
// Also on the graphics of its direct children.
void SetAlphaForAll(GraphicTarget graphic, float alpha);
void SetEnabled(GraphicTarget graphic, bool enable);
void SetParentActive(Runtime::Ref<Runtime::Component> component, bool active);
void SetSprite(Runtime::Ref<Runtime::Image> image, const Runtime::Picture* sprite);
void SetText(Runtime::Ref<Runtime::Text> label, std::string_view text, bool localize = false);

// The text changes as it is punched, after the delay.
void SetTextPunch(Runtime::Ref<Runtime::Text> label, std::string_view text, float delay = 0);
// Fades from `start`, or from the present alpha when that is 0. With `disableAndRestore` the graphic is switched off at
// the end and has its first alpha again.
void TweenAlpha(GraphicTarget graphic, float start, float finish, float duration, float delay = 0,
                bool disableAndRestore = false);

}  // namespace Quorvane::Utils::GraphicsHelper
