/*
 * Shares drags between a list and the tab view around it, which is found by its tag at the start.
 * onDragBegin compares the pointer's movement with the directions the list can scroll and keeps
 * the choice in routeToParent; onDrag and onDragEnd follow it. Pointer down, pointer up and the
 * potential drag go to the parent in either case.
 */
#include "windows/NestedScrollRect.h"

#include <cmath>
#include <utility>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/SnappingView.h"

namespace Korvath::GUI::Common {

using Runtime::Pointer;
using Runtime::ScrollArea;

void NestedScrollRect::onStarted() {
    ScrollArea::onStarted();
    if (const Runtime::SceneObject* tabs = Runtime::Scene::findTagged("ScreenMenuScrollView"))
        parentScrollView = tabs->get<Runtime::SnappingView>();
    else
        Runtime::Console::error("ScreenMenuScrollView not found by tag name!");
}

// Its tab may leave the screen under the finger; nobody would tell the tabs of the swipe's end.
void NestedScrollRect::onDisabled() {
    ScrollArea::onDisabled();
    Pointer gone;
    // The flag is cleared as it is read, so an onDragEnd that still comes doesn't end the tabs'
    // drag twice.
    if (std::exchange(routeToParent, false) && parentScrollView) sendDragEnd(parentScrollView->object(), gone);
}

Runtime::SceneObject* NestedScrollRect::Parent(const char* event) const {
    if (parentScrollView) return &parentScrollView->object();
    Runtime::Console::error(std::string(event) + ": parentScrollView is null");
    return nullptr;
}

bool NestedScrollRect::BelongsToParent(const Pointer& pointer) const {
    const float x = std::fabs(pointer.delta.x), y = std::fabs(pointer.delta.y);
    // A vertical list gives up a swipe of 8 across and 3 down, a horizontal one the reverse. Equal
    // parts stay with the list, as does everything when it scrolls both ways.
    if (!scrollsHorizontally() && x > y) return true;
    return !scrollsVertically() && x < y;
}

void NestedScrollRect::onPointerDown(Pointer& pointer) {
    if (auto* parent = Parent("OnPointerDown")) sendDown(*parent, pointer);
}

void NestedScrollRect::onPointerUp(Pointer& pointer) {
    if (auto* parent = Parent("OnPointerUp")) sendUp(*parent, pointer);
}

void NestedScrollRect::onPotentialDrag(Pointer& pointer) {
    // Both are told, since onDragBegin decides only later whose drag it is.
    if (auto* parent = Parent("OnInitializePotentialDrag")) sendPotentialDrag(*parent, pointer);
    ScrollArea::onPotentialDrag(pointer);
}

void NestedScrollRect::onDragBegin(Pointer& pointer) {
    routeToParent = BelongsToParent(pointer);
    auto* parent = Parent("OnBeginDrag");
    if (!parent) return;
    if (routeToParent)
        sendDragBegin(*parent, pointer);
    else
        ScrollArea::onDragBegin(pointer);
}

void NestedScrollRect::onDrag(Pointer& pointer) {
    auto* parent = Parent("OnDrag");
    if (!parent) return;
    if (routeToParent)
        sendDrag(*parent, pointer);
    else
        ScrollArea::onDrag(pointer);
}

void NestedScrollRect::onDragEnd(Pointer& pointer) {
    if (auto* parent = Parent("OnEndDrag")) {
        if (routeToParent)
            sendDragEnd(*parent, pointer);
        else
            ScrollArea::onDragEnd(pointer);
    }
    // Cleared even without a parent, so that onDisabled sends no end for a drag that is over.
    routeToParent = false;
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::NestedScrollRect>;
