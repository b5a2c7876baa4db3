/*
 * Rethrows the current exception to learn its type, so it must be called while one is being
 * handled.
 */
#include "runtime/base/Guard.h"

#include <exception>

#include "runtime/base/Console.h"

namespace Runtime {

void reportCaught() noexcept {
    try {
        throw;
    } catch (const std::exception& error) {
        Console::exception(error);
    } catch (...) {
        Console::error("Something was thrown that is no exception.");
    }
}

}  // namespace Runtime
