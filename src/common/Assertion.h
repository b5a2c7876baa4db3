#pragma once

#include <string>
#include <string_view>

#include "runtime/base/Signal.h"

namespace Quorvane::Common {

class Assertion {
public:
    // Gets the stack and the message of each failure.
    static inline Runtime::Signal<const std::string&, const std::string&> OnAssertionFailed;
    // Whether a failure also raises an AssertionError.
    static inline bool RaiseExceptions = true;

    static void IsTrue(bool condition, std::string_view message = {});
    static void IsFalse(bool condition, std::string_view message = {}) { IsTrue(!condition, message); }
};

}  // namespace Quorvane::Common
