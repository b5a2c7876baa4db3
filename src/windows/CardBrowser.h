#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Common {

// For a window of large cards in a line: a click brings the one that it hits to the middle, and the wheel turns them
// one by one, wherever in the window the pointer is.
class CardBrowser : public Runtime::Component, public Runtime::ClickHandler, public Runtime::WheelHandler {
public:
    void describe(Runtime::Fields& fields) override;
    void onPointerClick(Runtime::Pointer& pointer) override;
    void onWheel(Runtime::Pointer& pointer, Runtime::Vector2 turn) override;

private:
    void Move(int by);

    Runtime::Ref<Runtime::SnappingView> cards;
    float movedAt = -1;  // real time
    float turned = 0;    // notches that haven't come to a card yet: touchpads send small parts of them
};

}  // namespace Korvath::GUI::Common
