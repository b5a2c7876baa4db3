#include "runtime/Quality.h"

namespace Runtime {

Quality& Quality::current() {
    static Quality quality;
    return quality;
}

}  // namespace Runtime
