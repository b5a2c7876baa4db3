#pragma once

#include <string_view>
#include <utility>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/ITweenableWindow.h"

namespace Korvath::GUI::Utils {

// The way all popups open and close, also while the game is paused: how they move, and how they sound unless they have
// a sound of their own. A request that comes while the window moves is dropped, callback and all.
namespace WindowTweenHelper {

using Window = Common::ITweenableWindow;

// Shows the window, or plays its opening again. Without a panel it is simply there, and nothing is called.
void ReOpen(Window& window, WindowTweenType tweenType, Runtime::Action<> onShown = {},
            std::string_view sound = "WindowOpen");
void Hide(Window& window, WindowTweenType tweenType, Runtime::Action<> onHided = {},
          std::string_view sound = "WindowClose");

// As the window's TweenType says. Leave an empty callback out: `{}` alone would be a type.
inline void ReOpen(Window& window, Runtime::Action<> onShown = {}, std::string_view sound = "WindowOpen") {
    ReOpen(window, window.TweenType(), std::move(onShown), sound);
}
inline void Hide(Window& window, Runtime::Action<> onHided = {}, std::string_view sound = "WindowClose") {
    Hide(window, window.TweenType(), std::move(onHided), sound);
}

// Right after ReOpen: the background comes in real time, also while another window holds the game still.
void DarkenInRealTime(const Window& window);

// Gone at once, also while it moves; nobody is called.
void Drop(Window& window);

// The same tween, with the sound of a row or cell that appears.
Runtime::Tween AppearSound(Runtime::Tween tween);

}  // namespace WindowTweenHelper

}  // namespace Korvath::GUI::Utils
