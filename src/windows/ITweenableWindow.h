#pragma once

#include "runtime/base/Ref.h"

namespace Runtime {
class Component;
class Image;
class Rectangle;
}  // namespace Runtime

namespace Korvath::GUI::Common {

// An animated popup, as WindowTweenHelper sees it. Windows get it from TweenableWindow.
class ITweenableWindow {
public:
    virtual ~ITweenableWindow() = default;
    virtual bool IsAnimating() const = 0;
    virtual void SetIsAnimating(bool animating) = 0;
    virtual Runtime::Component& GetMainWindow() = 0;                         // its object is shown and hidden
    virtual Runtime::Ref<Runtime::Rectangle> GetPopupTransform() const = 0;  // the panel that moves, or none
    virtual Runtime::Ref<Runtime::Image> GetBackground() const = 0;          // the dim behind it, or none
};

}  // namespace Korvath::GUI::Common
