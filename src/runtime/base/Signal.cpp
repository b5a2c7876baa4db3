/*
 * Makes the flag, initially true, that a handler and its subscription share.
 */
#include "runtime/base/Signal.h"

namespace Runtime {

std::shared_ptr<bool> makeConnection() { return std::make_shared<bool>(true); }

}  // namespace Runtime
