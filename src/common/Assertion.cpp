#include "common/Assertion.h"

#include "runtime/base/Error.h"

namespace Quorvane::Common {

void Assertion::IsTrue(bool condition, std::string_view message) {
    if (condition) return;
    const std::string text(message);
    if (!OnAssertionFailed.empty()) OnAssertionFailed.raise(Runtime::callStack(1), text);
    if (RaiseExceptions) throw Runtime::AssertionError(text);
}

}  // namespace Quorvane::Common
