/*
 * Raises the error for spend(), whose inlined check stays small that way.
 */
#include "protocol/MemoryLimit.h"

#include "runtime/base/Error.h"

namespace Quorvane::Serialization {

void MemoryLimit::refuse() { throw Runtime::FormatError("The message asks for more memory than one may have."); }

}  // namespace Quorvane::Serialization
