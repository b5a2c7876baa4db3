#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Quorvane::Utils {

// Moves a widget, once, out of the parts of the screen that a notch or rounded corners cover.
class SafeAreaPosition : public Runtime::Component {
public:
    void ApplySafeArea(const Runtime::Box2& safeArea);
    Runtime::Box2 RectToScreenSpace(const Runtime::Rectangle& rectangle) const;

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    // Shrinks the widget instead of moving it.
    bool SafeStretchSize = false;
    // Measures the widget as if it began in the screen's corner.
    bool CorrectPosByStretchSize = false;
    Runtime::Vector3 basePosition;
};

}  // namespace Quorvane::Utils
