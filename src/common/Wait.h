#pragma once

#include <functional>
#include <memory>

#include "common/SingletonBehaviour.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Utils {

// Calls that come later, also after a scene change. An action whose owner is gone by then isn't called:
//   Wait::ForSeconds(0.5f, {this, &MapMenu::ShowReward});
class Wait : public SingletonBehaviour<Wait> {
public:
    static void ForSeconds(float delay, Runtime::Action<> action);  // game time: a paused game waits
    static void ForNextFrame(Runtime::Action<> action);
    static void ForFrames(int frames, Runtime::Action<> action);  // inside this call for 0 or less
    static void ForEndOfFrame(Runtime::Action<> action);          // after drawing
    static void WhenDownload(std::shared_ptr<Runtime::Stepper> download, Runtime::Action<> action);
    // Once the condition is false; it is tested at once, then once a frame.
    static void While(std::function<bool()> condition, Runtime::Action<> action);

    // Drops every pending call of everybody.
    static void StopWaiting();
};

}  // namespace Korvath::Utils
