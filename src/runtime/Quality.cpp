/*
 * Keeps one shared Quality, which an OnClear hook resets to its defaults.
 */
#include "runtime/Quality.h"

#include "runtime/World.h"

namespace Runtime {

Quality& Quality::current() {
    static Quality quality;
    return quality;
}

static const OnClear forget([] { Quality::current() = {}; });

}  // namespace Runtime
