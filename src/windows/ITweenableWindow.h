#pragma once

#include <array>

#include "runtime/base/Enum.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::GUI::Utils {

enum class WindowTweenType : int {
    ScaleBounce = 0,
    DownUpBounce = 1,
};
constexpr auto enumRows(WindowTweenType) {
    return std::to_array<Runtime::EnumRow<WindowTweenType>>(
        {{WindowTweenType::ScaleBounce, "ScaleBounce"}, {WindowTweenType::DownUpBounce, "DownUpBounce"}});
}

}  // namespace Korvath::GUI::Utils

namespace Korvath::GUI::Common {

// An animated popup, as WindowTweenHelper sees it. Windows get it from TweenableWindow.
class ITweenableWindow {
public:
    virtual ~ITweenableWindow() = default;
    virtual Utils::WindowTweenType TweenType() const { return Utils::WindowTweenType::ScaleBounce; }
    virtual bool IsAnimating() const = 0;
    virtual void SetIsAnimating(bool animating) = 0;
    virtual Runtime::Component& GetMainWindow() = 0;                         // its object is shown and hidden
    virtual Runtime::Ref<Runtime::Rectangle> GetPopupTransform() const = 0;  // the panel that moves, or none
    virtual Runtime::Ref<Runtime::Image> GetBackground() const = 0;          // the dim behind it, or none
};

}  // namespace Korvath::GUI::Common
