#pragma once

#include <utility>

#include "runtime/base/Signal.h"

// Callbacks that may be absent, or whose owner may be gone by the time they are due.
namespace Quorvane::Common::Actions {

// For whatever runs a frame or more after it was asked for.
template <class... Parameters, class... Arguments>
void DelayedCall(const Runtime::Action<Parameters...>& callback, Arguments&&... arguments) {
    callback(std::forward<Arguments>(arguments)...);
}

template <class Callback, class... Arguments>
void TryCall(const Callback& callback, Arguments&&... arguments) {
    if (callback) callback(std::forward<Arguments>(arguments)...);
}

}  // namespace Quorvane::Common::Actions
