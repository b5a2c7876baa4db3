#pragma once

#include "runtime/scene/Component.h"

namespace Runtime {
class Text;
}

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
