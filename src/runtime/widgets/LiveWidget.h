#pragma once

#include "runtime/scene/Component.h"

namespace Runtime {

// A widget that moves by itself. While it is active and enabled it gets its calls also when the game is paused.
class LiveWidget : public Component {
public:
    void onEnabled() override;
    void onDisabled() override;

    virtual void onTick() {}     // in the widgets' phase, after the pointers' events
    virtual void onLaidOut() {}  // before drawing, when all layouts are up to date

    static void laidOut();  // calls all of them
};

}  // namespace Runtime
