#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Moves a widget aside in a window that is wider than the design.
class WideAnchor : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    void FitScreen();

    float across = 0.5f;  // of its parent's width, in wide windows
    float usual = 0.5f;
};

}  // namespace Korvath::GUI::Common
