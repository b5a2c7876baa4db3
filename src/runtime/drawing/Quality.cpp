/*
 * Keeps one shared Quality, which an OnClear callback sets back to its defaults.
 */
#include "runtime/drawing/Quality.h"

#include "runtime/scene/World.h"

namespace Runtime {

Quality& Quality::current() {
    static Quality quality;
    return quality;
}

static const OnClear forgetQuality([] { Quality::current() = {}; });

}  // namespace Runtime
