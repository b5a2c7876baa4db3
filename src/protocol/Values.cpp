/*
 * Raises the error for using an empty Shared or Slot.
 */
#include "protocol/Values.h"

namespace Quorvane {

void throwMissing(const std::type_info& type) {
    throw Runtime::NullReferenceError("There is no " + Runtime::simpleTypeName(type) + " here.");
}

}  // namespace Quorvane
