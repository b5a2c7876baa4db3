/*
 * Packs and unpacks whole buffers of bytes in gzip form, with the work left to the runtime.
 */
#pragma once

#include "runtime/base/Bytes.h"

namespace Korvath::Utils::GZipUtils {

inline Runtime::Bytes GZip(Runtime::BytesView rawData) { return Runtime::gzip(rawData); }
// Damaged data raises FormatError.
inline Runtime::Bytes GUnzip(Runtime::BytesView zippedData) { return Runtime::gunzip(zippedData); }

}  // namespace Korvath::Utils::GZipUtils
