#pragma once

#include <array>
#include <string_view>

#include "runtime/base/Enum.h"
#include "runtime/base/Signal.h"
#include "windows/ITweenableWindow.h"

namespace Runtime {
class Tween;
}

namespace Korvath::GUI::Utils {

enum class WindowTweenType : int {
    ScaleBounce = 0,
    DownUpBounce = 1,
};
constexpr auto enumRows(WindowTweenType) {
    return std::to_array<Runtime::EnumRow<WindowTweenType>>(
        {{WindowTweenType::ScaleBounce, "ScaleBounce"}, {WindowTweenType::DownUpBounce, "DownUpBounce"}});
}

// The way all popups open and close, also while the game is paused: how they move, and how they sound unless they have
// a sound of their own. A request that comes while the window moves is dropped, callback and all. Use the same type for
// both ways of one window.
namespace WindowTweenHelper {

using Window = Common::ITweenableWindow;

// Shows the window, or plays its opening again. Without a panel it is simply there, and nothing is called.
void ReOpen(Window& window, WindowTweenType tweenType, Runtime::Action<> onShown = {},
            std::string_view sound = "WindowOpen");
void Hide(Window& window, WindowTweenType tweenType, Runtime::Action<> onHided = {},
          std::string_view sound = "WindowClose");

// Right after ReOpen: the background comes in real time, also while another window holds the game still.
void DarkenInRealTime(const Window& window);

// Gone at once, also while it moves; nobody is called.
void Drop(Window& window);

// The same tween, with the sound of a row or cell that appears.
Runtime::Tween AppearSound(Runtime::Tween tween);

}  // namespace WindowTweenHelper

}  // namespace Korvath::GUI::Utils
