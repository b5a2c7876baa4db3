#pragma once

#include "runtime/scene/Component.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Common {

// Lies behind a panel and closes it when a click misses the panel.
class GuiCloseByClickingOutside : public Runtime::Component, public Runtime::ClickHandler {
public:
    bool donNotClose = false;

    void onPointerClick(Runtime::Pointer& pointer) override;
    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::SceneObject> guiObject;
};

}  // namespace Korvath::GUI::Common
