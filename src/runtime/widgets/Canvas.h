#pragma once

#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/motion/Fading.h"
#include "runtime/scene/Component.h"

namespace Runtime {

class Camera;

// The root of widgets. On the screen it spans all of it: 1080 × 1920 units at least, scaled so that both fit, and
// world positions below it are pixels. A canvas in the world keeps its own place and is seen through a camera.
// One below another canvas only adds its switches.
class Canvas final : public Component, public FlatRoot {
public:
    static constexpr Vector2 REFERENCE{1080, 1920};
    static float screenScale();  // pixels per unit

    int order() const { return rank; }  // canvases with a higher one lie in front
    void setOrder(int order) { rank = order; }
    bool touchable() const { return touches; }  // its widgets get touches; it stays visible without
    void setTouchable(bool touchable) { touches = touchable; }

    bool inWorld() const { return world; }
    void setInWorld(bool inWorld) { world = inWorld; }  // before it is first active
    Camera* camera() const;                             // the main one unless set
    void setCamera(Camera* camera);

    static const Canvas* rootOf(const SceneObject& object);  // the uppermost one above it, or none
    static std::vector<const Canvas*> shown();               // the enabled ones, from back to front

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDestroyed() override;

private:
    void fitScreen();

    int rank = 0;
    bool touches = true;
    bool world = false;
    Ref<Component> seenBy;
};

// Where the units of an object below a canvas go, in pixels; through the camera if the canvas stands in the world.
FlatPlace placeOnScreen(const SceneObject& object);

// Goes through all canvases; call it once a frame, after the late frame calls and the layout.
const DisplayList& paintCanvases();

// Fades everything at and below its object together.
class CanvasGroup : public Component, public FadingGroup {
public:
    float alpha() const override { return opacity; }
    void setAlpha(float alpha) override { opacity = alpha; }

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    float opacity = 1;
};

}  // namespace Runtime
