#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Quorvane::Gui {

// Writes the frame rate of the last half second on the text beside it.
class FPSCounter : public Runtime::Component {
public:
    void onEnabled() override;
    void onFrame() override;

private:
    Runtime::Ref<Runtime::Text> text;
    float passed = 0;
    int frames = 0;
};

}  // namespace Quorvane::Gui
