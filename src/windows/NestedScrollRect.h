#pragma once

#include "runtime/base/Names.h"
#include "runtime/widgets/ScrollArea.h"

namespace Korvath::GUI::Common {

// A list in one of the menu's tabs: a swipe to the side moves the tabs, not the list.
class NestedScrollRect : public Runtime::ScrollArea, public Runtime::DownHandler, public Runtime::UpHandler {
public:
    void onStarted() override;
    void onDisabled() override;
    void onPointerDown(Runtime::Pointer& pointer) override;
    void onPointerUp(Runtime::Pointer& pointer) override;
    void onPotentialDrag(Runtime::Pointer& pointer) override;
    void onDragBegin(Runtime::Pointer& pointer) override;
    void onDrag(Runtime::Pointer& pointer) override;
    void onDragEnd(Runtime::Pointer& pointer) override;

private:
    Runtime::SceneObject* Parent(const char* event) const;
    bool BelongsToParent(const Runtime::Pointer& pointer) const;

    Runtime::Ref<Runtime::SnappingView> parentScrollView;
    bool routeToParent = false;  // the drag that is under way
};

}  // namespace Korvath::GUI::Common
