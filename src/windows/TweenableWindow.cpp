/*
 * Lays an invisible widget over a window so that touches stop there. The shield is made on first
 * use, kept in the caller's reference and from then on just switched on and off. Switching off can
 * wait for a delay, which the next call cancels.
 */
#include "windows/TweenableWindow.h"

#include <limits>

#include "runtime/motion/Tween.h"
#include "runtime/scene/Scene.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Common {

// Nothing to see; it swallows every kind of touch.
class TouchShield : public Runtime::Graphic,
                    public Runtime::ClickShield,
                    public Runtime::DownHandler,
                    public Runtime::DragHandler,
                    public Runtime::WheelHandler {
public:
    void onPointerDown(Runtime::Pointer&) override {}
    void onDragBegin(Runtime::Pointer&) override {}
    void onDrag(Runtime::Pointer&) override {}
    void onDragEnd(Runtime::Pointer&) override {}
    void onWheel(Runtime::Pointer&, Runtime::Vector2) override {}
};

namespace {

TouchShield& makeShield(Runtime::SceneObject& window) {
    Runtime::SceneObject& object = Runtime::Scene::create("TouchShield");
    object.setParent(&window, Runtime::Keep::Local);
    auto& place = Runtime::rectangle(object);
    // Anchors at the parent's corners and no size of its own: it covers the window at whatever
    // size.
    place.setAnchors({0, 0}, {1, 1});
    place.setSizeDelta({0, 0});
    place.setAnchoredPosition({0, 0});
    // A layout on the window would otherwise give it a place among the contents.
    object.add<Runtime::LayoutElement>().setIgnored(true);
    return object.add<TouchShield>();
}

}  // namespace

void shieldFromTouches(Runtime::Component& window, Runtime::Ref<TouchShield>& shield, bool on, float longer) {
    if (!shield) {
        if (!on) return;
        shield = makeShield(window.object());
    }
    Runtime::SceneObject& object = shield->object();
    // A switch-off still waiting from an earlier call would otherwise take down a shield that is
    // wanted again.
    Runtime::killTweens(*shield);
    if (!on && longer > 0) {
        Runtime::tweenDelay(shield, longer).unscaled().onComplete([&object] { object.setActive(false); }).play();
        return;
    }
    object.setActive(on);
    // As the last child it lies over whatever was added to the window since.
    object.setChildIndex(std::numeric_limits<int>::max());
}

}  // namespace Korvath::GUI::Common
